#include "kit/help.hpp"

#include "data/config_row.hpp"
#include "data/texts.hpp"
#include "engine/base/log.hpp"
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

} // namespace

void showHelp(HelpId help)
{
    if (const HelpRow* const row = session().config.find(help))
        open<ServantMoreInforView>(*row);
    else
        logError("there is no help text ", help.number());
}

std::string withLineBreaks(std::string text)
{
    constexpr std::string_view WRITTEN_BREAK = "\\r\\n";
    for (std::size_t at = text.find(WRITTEN_BREAK); at != text.npos; at = text.find(WRITTEN_BREAK, at))
        text.replace(at, WRITTEN_BREAK.size(), "\n");
    return text;
}
