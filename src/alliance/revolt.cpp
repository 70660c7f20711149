#include "alliance/revolt.hpp"

#include "alliance/alliance_screen.hpp"
#include "data/config/constants.hpp"
#include "data/number_text.hpp"
#include "game/map_pictures.hpp"
#include "game/open/alliance.hpp"
#include "kit/countdown.hpp"
#include "kit/time_text.hpp"
#include "net/msg/alliance.hpp"
#include "rules/troops.hpp"

#include <cmath>

namespace alliance {
namespace {

class CaptiveView : public Screen
{
public:
    explicit CaptiveView(const MasterInfo& master)
        : Screen("CaptiveView", {.popIn = "bg"}), master_(master),
          revolt_(session().config, master, session().user.wealth.stock)
    {
        if (!master.time.over(session().device.clock))
            ::countDown(the<Node>("Text_MasterName"),
                        {.end = master.time,
                         .then = [this] { close(); },
                         .format = [](Millis left) { return tr("mtext_095", formartSecTime(left)); }});
        setText("Text_hint",
                tr("ALLIANCE_REVOLT_HINT", master.name.empty() ? tr("ALLIANCE_CAPTOR") : master.name));
        if (const BuildIngData* const centre = session().user.city.centerBuild(session().config))
            setPicture("Image_city", getCityIcon(session().config[centre->defid]));
        the<Bar>("LoadingBar_1").setPercent(percentOf(master.resource, master.maxResource));
        for (std::size_t i = 0; i < RESOURCES.size(); ++i)
            bindRow(i);
        onClick("Button_study", [this] {
            send(msg::revertCaptive(revolt_.row(0).amount, revolt_.row(1).amount, revolt_.row(2).amount,
                                    revolt_.row(3).amount),
                 {.closes = true});
        });
        update();
        keepFresh([this] {
            const auto& present = gameMap().lasting<CaptivePart>().masterInfo;
            if (!present || present->resource != master_.resource)
                close(); // less is missing than it says
        });
    }

private:
    [[nodiscard]] Form rowAt(std::size_t index) const
    {
        return Form(the(concat("slider_bg_", RESOURCES[index].key)));
    }

    void bindRow(std::size_t index)
    {
        const Form row = rowAt(index);
        row.setText("t_max", concat("MAX ", numberText(revolt_.row(index).owned)));
        row.widget("slider_bar").setEnabled(revolt_.row(index).rate > 0);
        row.the<Slider>("slider_bar").onChange([this, index](int position) {
            revolt_.move(index, position);
            update();
        });
    }

    void update()
    {
        for (std::size_t i = 0; i < RESOURCES.size(); ++i) {
            rowAt(i).the<Slider>("slider_bar").setValue(revolt_.row(i).position);
            rowAt(i).setText("t_amount", revolt_.row(i).amount);
        }
        const std::int64_t points = std::int64_t(revolt_.points()), reached = master_.resource + points;
        setText("Text_integral", '+' + numberText(points));
        setText("Text_paid", fraction(master_.resource, master_.maxResource));
        setText("Text_progress", fraction(reached, master_.maxResource));
        the<Bar>("LoadingBar_1_0").setPercent(percentOf(reached, master_.maxResource));
    }

    const MasterInfo master_;
    Revolt revolt_;
};

const Provides view(openCaptiveView, [] {
    if (const auto& master = gameMap().lasting<CaptivePart>().masterInfo)
        open<CaptiveView>(*master);
});

} // namespace

Revolt::Revolt(const Config& config, const MasterInfo& master, const Stock& owned)
    : missing_(double(std::max<std::int64_t>(0, master.maxResource - master.resource)))
{
    for (std::size_t i = 0; i < RESOURCES.size(); ++i)
        rows_[i] = {
            .owned = owned.*RESOURCES[i].amount,
            .rate = constantFor(config, ConstKey::CK_REVOLT_RESOURCE, double(RESOURCES[i].item.number()))};
}

void Revolt::move(std::size_t row, int position)
{
    Row& moved = rows_[row];
    if (moved.rate <= 0 || (chosen() >= missing_ && position > moved.position))
        return;
    const double need = missing_ - (chosen() - double(moved.amount) * moved.rate);
    moved.position = position;
    moved.amount =
        std::min(moved.owned * position / 100, wholePart(std::ceil(std::max(0.0, need) / moved.rate)));
}

double Revolt::chosen() const
{
    double sum = 0;
    for (const Row& some : rows_)
        sum += double(some.amount) * some.rate;
    return sum;
}

double Revolt::points() const
{
    return std::min(chosen(), missing_);
}

} // namespace alliance
