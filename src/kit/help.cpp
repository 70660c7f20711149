#include "kit/help.hpp"

#include "data/config_row.hpp"
#include "data/texts.hpp"
#include "engine/base/log.hpp"
#include "kit/pieces.hpp"
#include "kit/rule_and_reward.hpp"
#include "kit/screen.hpp"

struct HelpRow
{
    static const Table<HelpRow> TABLE;

    HelpId id;
    std::string desc;

    void read(ConfigRow& in)
    {
        in("id", id).text("desc", desc);
        desc = withLineBreaks(desc);
    }
};
const Table<HelpRow> HelpRow::TABLE("informationTips");

namespace {

class ServantMoreInforView : public Screen
{
public:
    explicit ServantMoreInforView(const HelpRow& help) : Screen("servantMoreInforView", {.popIn = "bg"})
    {
        if (help.id == HELP_GOD_BATTLE)
            setText("Text_title", tr("EVENTHEROFIGHLAYER_RULES"));
        setText("Text_Info", help.desc);
    }
};

class EventHeroFightRuleAndReward : public Screen
{
public:
    EventHeroFightRuleAndReward(std::string_view title, HelpId rules, const std::vector<ItemId>& rewards)
        : Screen("EventHeroFightRule", {.popIn = "bg_frame"})
    {
        setText("Text_title", title);
        setText("Text_Notice", session().config[rules].desc);
        setShown("ScrollView_items", !rewards.empty());
        the<TableView>("Table_strip").show(int(rewards.size()), [rewards](Node& cell, int index) {
            showItem(cell, rewards[std::size_t(index)]);
        });
    }
};

} // namespace

void showRuleAndReward(std::string_view title, HelpId rules, const std::vector<ItemId>& rewards)
{
    open<EventHeroFightRuleAndReward>(title, rules, rewards);
}

std::string helpText(HelpId help)
{
    return session().config[help].desc;
}

void showHelp(HelpId help)
{
    if (const HelpRow* const row = session().config.find(help))
        open<ServantMoreInforView>(*row);
    else
        logError("there is no help text ", help.number());
}

std::string withLineBreaks(std::string text)
{
    return replaced(std::move(text), "\\r\\n", "\n");
}
