#include "kit/work_price.hpp"

#include "data/resources.hpp"
#include "kit/dialogs.hpp"
#include "kit/form.hpp"
#include "kit/pieces.hpp"
#include "kit/time_text.hpp"
#include "model/city.hpp"
#include "net/msg/city.hpp"

std::string timeLeftText(Millis left)
{
    return tr("LABEL_AND_VALUE", tr("SECIENCE_SURPLUS_TIME"), formartSecTime(left));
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

void finishForDiamonds(PlotId plot, std::function<void()> ordered)
{
    const auto order = [plot, ordered = std::move(ordered)] {
        session().send(msg::buildQuickGem(plot));
        if (ordered)
            ordered();
    };
    confirmPrice([plot] { return getImmeCost(workAt(plot)); }, order);
}
