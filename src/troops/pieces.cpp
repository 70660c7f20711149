#include "troops/pieces.hpp"

#include "data/resources.hpp"
#include "kit/form.hpp"
#include "kit/number_text.hpp"
#include "kit/pieces.hpp"
#include "kit/time_text.hpp"
#include "model/session.hpp"

namespace troops {

ArmyPart& army()
{
    return session().user.get<ArmyPart>();
}

std::string soldierBigType(SoldierKind kind)
{
    constexpr std::pair<SoldierKind, std::string_view> CAPTIONS[] = {
        {SoldierKind::Infantry, "USE_INFANTY"_key},
        {SoldierKind::Cavalry, "USE_CAVALRY"_key},
        {SoldierKind::Archers, "USE_ARCHER"_key},
        {SoldierKind::Siege, "USE_VECHICU"_key},
        {SoldierKind::Trap, "USSE_TRAP"_key}};
    for (const auto& [line, caption] : CAPTIONS)
        if (line == kind)
            return std::string(tr(caption));
    return {};
}

std::string outOf(std::int64_t part, std::int64_t whole)
{
    return concat(numberText(part), '/', numberText(whole));
}

std::string orderText(const TrainData& order)
{
    return concat(session().config[order.sid].name, " x ", numberText(order.num));
}

int unitPercent(const TrainData& order)
{
    return int(100 * order.unitShare(session().device.clock));
}

const TrainData* orderAt(PlotId plot)
{
    const auto order = army().produceSoldierData.find(plot);
    return order == army().produceSoldierData.end() ? nullptr : &order->second;
}

std::string timeLeftText(Millis left)
{
    return concat(tr("SECIENCE_SURPLUS_TIME"), ": ", formartSecTime(left));
}

void showNeeds(Node& needs, const Stock& price, std::string_view enough)
{
    for (const Resource& resource : RESOURCES) {
        const Form tile(Form(needs).the<Node>(concat("Cost_", resource.key)));
        const std::int64_t need = price.*resource.amount;
        tile.setText("Text_amount", need);
        tile.the<Text>("Text_amount")
            .setColourName(need > session().user.wealth.stock.*resource.amount ? "bad" : enough);
    }
}

void showDiamonds(Node& button, std::int64_t price)
{
    setPrice(button, price);
    Form(button)
        .the<Text>("Text_detail")
        .setColourName(price > session().user.wealth.diamond ? "bad" : "ink");
}

} // namespace troops
