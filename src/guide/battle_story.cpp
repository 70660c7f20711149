// The battle story's chain: an alarm in the city, then defence, scouting and conquest on the story's map.
#include "data/texts.hpp"
#include "game/open/lord.hpp"
#include "guide/steps.hpp"
#include "guide/story.hpp"
#include "kit/screen.hpp"
#include "world/world_view.hpp"

namespace guide {
namespace {

using enum StoryScene;

Step says(int number, int dialog, Speaker speaker)
{
    return {.name = numbered("Talk_", number), .where = Where::Story, .dialog = dialog, .speaker = speaker};
}

Step watch(std::string name, StoryScene scene, std::string_view tip = {})
{
    return {.name = std::move(name),
            .where = Where::Story,
            .enter = [scene] { runStory(scene); },
            .tip = tip,
            .passed = [scene] { return isOver(scene); }};
}

std::vector<Step> alarm()
{
    return {
        talk("Talk_1", 14),
        {.name = "ClickTowerWarningButton",
         .target = named("Button_warning/Button_open"),
         .enter = [] { showAttackAlert(true); },
         .until = GuideEvent::WarningsOpened},
        {.name = "CloseWarningView", .target = named("Text_name_army"), .until = GuideEvent::WarningFollowed},
        {.name = "GoStoryWorld",
         .where = Where::Anywhere,
         .enter =
             [] {
                 showAttackAlert(false);
                 goStoryWorld();
             },
         .until = GuideEvent::MapEntered}};
}

std::vector<Step> readReport(int number, void (*showReport)())
{
    return {{.name = numbered("ClickMailButton_", number),
             .where = Where::Story,
             .target = named("mailBtn/Button_open"),
             .until = GuideEvent::ReportsListed},
            {.name = numbered("ClickBattleReport_", number),
             .where = Where::Story,
             .target = firstReport,
             .until = GuideEvent::ReportChosen},
            {.name = numbered("ShowBattleReport_", number),
             .where = Where::Story,
             .enter =
                 [showReport] {
                     closeScreens();
                     showReport();
                 },
             .until = GuideEvent::ReportOpened},
            {.name = numbered("RemoveLockLayer_", number),
             .where = Where::Story,
             .leavesFree = true,
             .until = GuideEvent::ReportClosed}};
}

Step chooseTown(int number)
{
    return chooseLand(numbered("ChooseLand_", number), Where::Story, [] { return std::optional(ucCrood()); });
}

Step order(std::string name, Target button, StoryScene scene)
{
    return {.name = std::move(name), .where = Where::Story, .target = std::move(button), .passed = [scene] {
                return hasBegun(scene);
            }};
}

std::vector<Step> ending()
{
    Step defeat = says(7, 20, Speaker::Enemy);
    defeat.savesAhead = true;
    return {defeat,
            {.name = "Talk_8", .where = Where::Anywhere, .begins = true, .dialog = 21},
            {.name = "StoryEnd",
             .where = Where::Anywhere,
             .enter = [] { openLordChangeName(NameChange::TYPE_FORCE_CHANGE, {}); },
             .leavesFree = true,
             .passed = [] { return !openLordChangeName || session().user.lord.updateName != 1; }}};
}

void leaveStory()
{
    showAttackAlert(false);
    if (Node* const warnings = onScene("warningView"))
        warnings->remove();
    if (gameMapKind() == MapKind::Story)
        goCityView();
}

Chain battleStory()
{
    const std::string_view marching = "USE_WAIT_RANK_ARMY_TWEON"_key;
    return {
        .base = guideBattleStory,
        .steps = joined({
            alarm(),
            {watch("LookAtEnermy", LookAtEnemy),
             says(2, 15, Speaker::Adviser),
             {.name = "EnermySendAttack", .where = Where::Story, .enter = [] { runStory(EnemySetsOut); }},
             watch("WaitEnermyAttackFinished", EnemySetsOut),
             says(3, 16, Speaker::Enemy),
             watch("HideTalk", Defence),
             says(4, 17, Speaker::Adviser)},
            readReport(1, showDefenceReport),
            {says(5, 18, Speaker::Enemy), chooseTown(1),
             order("ClickSpyOpt", inHanded("Button_Spy"), Scouting),
             watch("WaitSpyFinished", Scouting, marching)},
            readReport(2, showScoutReport),
            {says(6, 19, Speaker::Enemy), chooseTown(2), clickBattle("ClickBattleOpt", Where::Story),
             order("ClickMarchButton", handed, Conquest), watch("WaitBattleFinished", Conquest, marching)},
            ending(),
        }),
        .tidy = leaveStory};
}

const Chains chain{battleStory};

} // namespace
} // namespace guide
