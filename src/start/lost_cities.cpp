#include "start/lost_cities.hpp"

#include "data/profile.hpp"
#include "data/settings_records.hpp"
#include "data/texts.hpp"
#include "kit/screen.hpp"
#include "start/login_server.hpp"
#include "start/sign_in.hpp"

namespace {

class LostCitiesView : public Screen
{
public:
    LostCitiesView(const std::vector<LostCity>& cities, std::function<void(const std::string&)> chosen)
        : Screen("lostCities", {.popIn = "bg", .backdropCloses = false}), chosen_(std::move(chosen))
    {
        showEach(the<TableView>("Table_cities"), cities, [this](const Form& row, const LostCity& city) {
            row.setText("Text_lord", city.lord);
            row.setText("Text_about", tr("LOGIN_LOST_CITY", city.level, city.account));
            row.onClick("Button_recover", [this, account = city.account] {
                chosen_(account);
                close();
            });
        });
    }

private:
    const std::function<void(const std::string&)> chosen_;
};

bool keepsPassword(const std::string& account)
{
    const Account stored = storedAccount();
    return (stored.complete() && stored.name == account) ||
           std::ranges::count(getUserHistoryAccounts(session().device.settings), account,
                              &HistoryAccount::account) > 0;
}

} // namespace

void LostCities::load(std::function<void()> then)
{
    const BuildProfile& build = session().device.profile;
    if (build.realmKey.empty() || build.isChannelPackage())
        return then();
    get(loginServer().quickStartCities(build.realmKey),
        [this, then = std::move(then)](const HttpReply& answer) {
            const LoginReply reply(answer);
            inRealm_.clear();
            for (const Json& city : reply.cn)
                inRealm_.push_back({city["account"].toText(), city["name"].toText(), city["level"].toInt()});
            then();
        });
}

std::vector<LostCity> LostCities::all() const
{
    std::vector<LostCity> lost = inRealm_;
    std::erase_if(lost, [this](const LostCity& city) {
        return city.account != distrusted_ && keepsPassword(city.account);
    });
    return lost;
}

bool LostCities::has(const std::string& account) const
{
    return std::ranges::count(all(), account, &LostCity::account) > 0;
}

void LostCities::offer(std::function<void(const std::string&)> chosen) const
{
    open<LostCitiesView>(all(), std::move(chosen));
}

void LostCities::found(const std::string& account)
{
    if (distrusted_ == account)
        distrusted_.clear();
}
