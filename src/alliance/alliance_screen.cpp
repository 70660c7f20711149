#include "alliance/alliance_screen.hpp"

#include "data/texts.hpp"
#include "display/buttons.hpp"
#include "game/open/alliance.hpp"
#include "kit/property_text.hpp"

namespace alliance {
namespace {

bool hasNews()
{
    if (!hasAlliance())
        return !session().user.get<AlliancesPart>().familyRequestList.empty();
    const AlliancePart& own = ownAlliance();
    return rallyHint().any() || own.allianceBounshint || waitingApplications() > 0;
}

const DisplayButtons button({{.name = "guildBtn",
                              .place = DisplayPlace::Menu,
                              .order = 50,
                              .scenes = EVERYWHERE & ~ON_OCEAN,
                              .icon = "alliance",
                              .caption = "IMG_CITY_ALLIANCE"_key,
                              .open = [] { openAllianceView(AllianceEntry::ALLIANCECREATE); }}});
const DisplayHints dot({{"guildBtn", [] { return Hint::dot(hasNews()); }}});

} // namespace

AllianceScreen::AllianceScreen(std::string_view layout) : TabbedScreen(layout, {.popIn = "bg_frame"})
{
    on<AllianceLeft>([this](const AllianceLeft&) {
        const std::vector<Screen*> screens = openScreens();
        for (auto screen = std::ranges::find(screens, this); screen != screens.end(); ++screen)
            if ((*screen)->layer() == MAXZORDER)
                (*screen)->close();
    });
}

int waitingApplications()
{
    return hasRight(AllianceRight::Admit) ? int(ownAlliance().familyInviteMemberInit.size()) : 0;
}

FamilyData ownRecord()
{
    return ownAlliance().famliyInit.value_or(FamilyData());
}

std::string taggedName(const FamilyData& alliance)
{
    return alliance.shorName.empty() ? alliance.name : concat('[', alliance.shorName, "] ", alliance.name);
}

void showNotice(const Form& form, std::string_view text, const FamilyData& alliance)
{
    form.setText(text, alliance.notice.empty() ? tr("ALLIANCE_NO_NOTICE") : alliance.notice);
    form.the<Text>(text).setColourName(alliance.notice.empty() ? "faint" : "ink");
}

std::string bonusName(const std::string& property)
{
    const LordInfoRow* const row = session().config.all<LordInfoRow>().find(property);
    return row ? row->name : property;
}

std::string bonusValue(const std::string& property, double value)
{
    const LordInfoRow* const row = session().config.all<LordInfoRow>().find(property);
    return '+' + (row ? propertyValueText(*row, value) : decimalText(value));
}

} // namespace alliance
