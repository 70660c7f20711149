// The taxes of servers that collect all four resources at once, with a list of the day's collections. Only
// the gallery opens them.
#include "data/resources.hpp"
#include "data/settings_keys.hpp"
#include "kit/gallery_entry.hpp"
#include "kit/pieces.hpp"
#include "kit/screen.hpp"
#include "kit/time_text.hpp"
#include "net/msg/city.hpp"

namespace {

constexpr keys::Text userTaxLog{.key = "KEYS.userTaxLog", .of = keys::OF_ACCOUNT};
constexpr Millis COLLECTING = 1s;

// "08:15:02|food|wood|stone|gold|multiplier;"
std::string recordOf(const Json& result)
{
    std::string record = GetSecToHMSTime(session().serverClock.now());
    for (const Resource& resource : RESOURCES)
        record += concat('|', result[resource.key].toInt());
    return concat(record, '|', result["crit"].toInt(1), ';');
}

void showRecord(const Form& row, std::string_view record)
{
    std::vector<std::string_view> fields = split(record, '|');
    fields.resize(RESOURCES.size() + 2);
    row.setText("Text_time", fields.front());
    for (std::size_t i = 0; i < RESOURCES.size(); ++i)
        row.setText(concat("Text_got_", RESOURCES[i].key), parseInt(fields[i + 1]).value_or(0));
    row.setText("Text_crit", concat("×", fields.back()));
}

class TaxView : public Screen
{
public:
    explicit TaxView(const Json& info) : Screen("taxView", {.popIn = "bg"})
    {
        onClick("Button_collect", [this] { decide(); });
        on(MsgCode::CITY_TAX_INFO, [this](const Content& c) { show(c); });
        on(MsgCode::CITY_TAX_GET, [this](const Content& c) {
            Settings& settings = session().device.settings;
            settings.set(userTaxLog, concat(settings.get(userTaxLog), recordOf(c)));
            showLog();
        });
        show(info);
    }

private:
    void show(const Json& info)
    {
        freeLeft_ = info["freeMaxCount"].toInt() - info["freeCount"].toInt();
        paidLeft_ = info["payMaxCount"].toInt() - info["payCount"].toInt();
        payCost_ = info["payCost"].toInt();
        for (const Resource& resource : RESOURCES)
            setText(concat("Text_", resource.key), info[resource.key].toInt());
        setText("Text_left", freeLeft_ > 0 ? tr("LABEL_AND_VALUE", tr("TAXVIEW_TODAY_FREE_TIME"), freeLeft_)
                                           : concat(tr("EVENT_FREENUM"), paidLeft_));
        setPrice(the<Node>("Button_collect"), freeLeft_ > 0 ? 0 : payCost_);
        if (info["freeCount"].toInt() == 0) // a new day
            session().device.settings.set(userTaxLog, "");
        showLog();
    }

    void showLog()
    {
        const std::string log(session().device.settings.get(userTaxLog));
        std::vector<std::string_view> records = split(log, ';');
        std::erase(records, "");
        the<ListView>("List_log").show(int(records.size()), [&records](Node& row, int index) {
            showRecord(Form(row), records[records.size() - 1 - std::size_t(index)]);
        });
    }

    void decide()
    {
        if (freeLeft_ > 0)
            collect(false);
        else if (paidLeft_ <= 0)
            showMessageDialog(tr("TAXVIEW_TODAY_NO_TIME"), {});
        else if (session().user.wealth.diamond < payCost_)
            showMessageDialog(tr("DIAMOND_SHORTAGE"), {});
        else
            confirmDiamonds(
                payCost_, [this] { collect(true); }, {}, Spending::Collecting);
    }

    void collect(bool paid)
    {
        widget("Button_collect").lock(COLLECTING);
        countDown("LoadingBar_tax", EndTime(session().device.clock, COLLECTING),
                  [this, paid] { send(msg::taxGet(paid, {}), {.locks = "Button_collect"}); });
    }

    std::int64_t freeLeft_ = 0;
    std::int64_t paidLeft_ = 0;
    std::int64_t payCost_ = 0;
};

const GalleryEntry entry("Taxes at once", [] {
    session().device.settings.set(userTaxLog, "08:15:02|4200|4200|2100|420|1;09:40:11|8400|8400|4200|840|2;");
    open<TaxView>(*Json::parse(R"({"freeCount":2,"freeMaxCount":5,"payCount":0,"payMaxCount":20,"payCost":10,
                                   "food":4200,"wood":4200,"stone":2100,"gold":420})"));
});

} // namespace
