// The head-up display with every button that it has room for, in the city and on the world map.
#include "data/config/lord.hpp"
#include "data/player/tasks.hpp"
#include "data/texts.hpp"
#include "display/chat_line.hpp"
#include "display/display.hpp"
#include "engine/scene/stage.hpp"
#include "game/rewards.hpp"
#include "kit/gallery_entry.hpp"
#include "kit/screen.hpp"
#include "model/feature_buttons.hpp"

namespace gallery {
namespace {

using enum DisplayPlace;

// The number is a template argument, not a parameter, so that each instance is a plain function
// without arguments, as .face wants it. The end is counted from the clock at the time of the call,
// not from when the list of buttons was built: endsIn<118> ends 1 hour 58 minutes after the call,
// endsIn<1421> 23 hours 41 minutes after it.
template<int MINUTES>
ButtonFace endsIn()
{
    return {.end = EndTime(session().device.clock, std::chrono::minutes(MINUTES))};
}

// Made like endsIn, but sets the quality alone and leaves the rest of the face at its defaults.
template<int QUALITY>
ButtonFace framed()
{
    return {.quality = QUALITY};
}

// Puts together a fresh set of contents at each call, with the buttons of the city and of the maps
// in one list; the scenes of a button say where it belongs. So battleBtn and homeBtn can both have
// place Way and order 0: one is for the city, the other for the maps. Only battleBtn names a
// feature, the one that inventLord notes as open and that Button_unlock announces.
DisplayContents everything()
{
    const auto dot = [] { return Hint::dot(true); };
    // Name, place, order, scenes, icon, caption. Each stands for one that a feature declares.
    std::vector<DisplayButton> buttons{
        {"buildBtn", Menu, 5, IN_CITY, "build", "mtext_084"_key},
        {"taskBtn", Menu, 10, EVERYWHERE, "quest", "IMG_CITY_QUEST"_key},
        {"bagBtn", Menu, 20, EVERYWHERE, "backpack", "IMG_CITY_ITEM"_key},
        {"newHeroBtn", Menu, 30, EVERYWHERE, "heroes", "IMG_CITY_HERO"_key},
        {"mailBtn", Menu, 40, EVERYWHERE, "mail", "IMG_CITY_MAIL"_key},
        {"guildBtn", Menu, 50, EVERYWHERE, "alliance", "IMG_CITY_ALLIANCE"_key},
        {"battleBtn", Way, 0, IN_CITY, "world", "IMG_CITY_WORLD"_key, OpenButtonID_Battle},
        {"homeBtn", Way, 0, ON_MAPS, "city", "DISPLAY_CITY"_key},
        {"Button_warning", Alarm, 0, EVERYWHERE, "attack"},
        {"promotionBtn", Activities, 10, EVERYWHERE, "event", "IMG_CITY_EVENT"_key},
        {"growthFundBtn", Activities, 20, IN_CITY, "gift", "DISPLAY_WELFARE"_key},
        {"EveryDayTask", Activities, 30, IN_CITY, "event-task", "DISPLAY_DAILY"_key},
        {"rank_Btn", Activities, 40, EVERYWHERE, "trophy", "IMG_CITY_RANK"_key},
        {"activityPveBtn", Activities, 50, IN_CITY, "trial", "IMG_CITY_CAMIVAL"_key},
        {"vipPremiumBtn", Activities, 60, IN_CITY, "gem-purple", "IMG_CITY_BOUNS"_key},
        {"QQPackage", Activities, 70, IN_CITY, "box-wood", "IMG_CITY_SALE"_key},
        {"openActivityBtn", Activities, 80, IN_CITY, "balloon", "IMG_CITY_OPENACTIVITY"_key},
        {"DoubleActivityBtn", Activities, 90, IN_CITY, "event-party", "DISPLAY_FESTIVAL"_key},
        {"helpCenterBtn", Offers, 10, IN_CITY, "basket", "DAILYPACK_TITLE"_key},
        {.name = "FirstChargeBtn",
         .place = Offers,
         .order = 20,
         .scenes = IN_CITY,
         .icon = "box-gold",
         .face = endsIn<1421>},
        {.name = "limitPackageBtn",
         .place = Offers,
         .order = 30,
         .scenes = IN_CITY,
         .icon = "sack-food",
         .face = endsIn<118>},
        {.name = "warPackageBtn",
         .place = Offers,
         .order = 40,
         .scenes = IN_CITY,
         .icon = "event-legion",
         .face = endsIn<42>},
        {"Button_Arch", Tools, 10, ON_MAPS, "dig", "IMG_CITY_ARCH"_key},
        {"Search_Btn", Tools, 20, ON_MAPS, "search", "IMG_CITY_SEARCH"_key},
        {"fortBtn", Tools, 30, ON_MAPS, "fort", "RANKVIEW_SET"_key},
        {"Button_heroSkill", Tools, 40, EVERYWHERE, "star-bright", "IMG_CITY_SKILL"_key},
        {"BuffBtn", Buffs, 10, IN_CITY, "upgrade"},
        {"maincity_wholebuff", Buffs, 20, EVERYWHERE, "flag"},
        {.name = "Bg_buffshow1", .place = Buffs, .order = 31, .icon = "attack", .face = framed<6>},
        {.name = "Bg_buffshow2", .place = Buffs, .order = 32, .icon = "food", .face = framed<5>},
        {.name = "Bg_buffshow3", .place = Buffs, .order = 33, .icon = "march", .face = framed<4>},
        {.name = "Bg_buffshow4", .place = Buffs, .order = 34, .icon = "build", .face = framed<3>},
        {.name = "icon_protected",
         .place = Buffs,
         .order = 40,
         .scenes = IN_CITY,
         .icon = "truce",
         .face = endsIn<479>},
        {"addfarmerBtn"},
        {"rechargeBtn"}};
    // Hints find their button by its name, so a button renamed above has to be renamed here too.
    // Panel_chatBoard is the one name that is not in the list of buttons.
    return {.buttons = std::move(buttons),
            .hints = {{"taskBtn", [] { return Hint::number(3); }},
                      {"newHeroBtn", [] { return Hint::quiet(2); }},
                      {"Panel_chatBoard", [] { return Hint::number(4); }},
                      {"mailBtn", dot},
                      {"growthFundBtn", dot},
                      {"promotionBtn", dot}}};
}

// Needs the configuration to be loaded, since levels and tasks are looked up in it. The plain
// numbers are free to change.
void inventLord(Player& user, const Clock& clock)
{
    user.lord.name = "Rowan";
    user.lord.lv = 38;
    // Half of the exp in the row for level 39, the one after lv. If that row says 9000, the lord
    // has 4500. The row must exist, as the result of find is used unchecked, and 39 has to move
    // along with lv.
    user.lord.exp = session().config.all<LevelRow>().find(39)->exp / 2;
    user.lord.grade = 1'254'400;
    user.vip.vip = 8;
    user.vip.vipTime = EndTime(clock, 24h);
    user.home.x = 853;
    user.home.y = 404;
    user.wealth.stock = {.food = 12'400'000, .wood = 8'620'000, .stone = 912'000, .gold = 314'000};
    user.wealth.diamond = 1580;
    user.wealth.curfarmer = 12;
    user.wealth.maxfarmer = 96;
    user.wealth.currentPower = 85;
    user.wealth.maxPower = 100;

    TaskData& task = user.get<TasksPart>().taskList[1];
    // The first row serves, whatever its id, so no particular task has to exist; the table only
    // must not be empty.
    task.defid = session().config.all<TaskRow>().begin()->id;
    task.progress = TaskData::Progress::running;
    noteFeatureOpen(OpenButtonID_Battle);
    popNewMsg("USE_ALLIANCE"_key, "Bertha", "Who joins?");
    popNewMsg("CHATVIEW_WORLD_CHAT"_key, "Tamsin", "Selling stone");
}

// The first queue works, the second is idle.
void inventBuilders(CityPart& city, const Clock& clock)
{
    // Both queues get the same basic data. What tells them apart comes after the loop: only the
    // first is given a building site.
    for (const int number : {BQ_BUILDING_QUEUE_FIRST, BQ_BUILDING_QUEUE_SECOND}) {
        BuildingQueue& queue = city.buildingQueue[number];
        queue.queueType = number;
        queue.defid = BuildingQueueId(number);
        queue.curFamer = 12;
    }
    // The plot links the two records: the first queue points to it with buildId, and the date line
    // under the same plot tells which building it is and when it is done. Setting one without the
    // other would leave a queue with no building to show.
    constexpr PlotId SITE(1);
    city.buildingQueue[BQ_BUILDING_QUEUE_FIRST].buildId = SITE;
    // The second queue has a hire that ends in 24 hours but no buildId, and that leaves it idle.
    city.buildingQueue[BQ_BUILDING_QUEUE_SECOND].hireEnd = EndTime(clock, 24h);
    city.buildingDateLine[SITE].defid = session().config.all<BuildingRow>().begin()->id;
    city.buildingDateLine[SITE].end = EndTime(clock, 73min, 4h);
}

// Lends the session an invented player for as long as the screen is open. The real one waits in
// before_ until onExit gives it back, so whatever reads session().user in between sees the
// invented one.
class FullDisplay : public Screen
{
public:
    // The exchange happens after the base class is built and before the body runs, so the invented
    // data goes into an empty Player and never into the real one.
    FullDisplay() : Screen("galleryDisplay"), before_(std::exchange(session().user, Player()))
    {
        inventLord(session().user, session().device.clock);
        inventBuilders(session().user.city, session().device.clock);
        onClick("Button_close", [this] { close(); });
        onClick("Button_city", [this] { show(IN_CITY); });
        onClick("Button_map", [this] { show(ON_WORLD_MAP); });
        onClick("Button_unlock", [] { session().signals.raise(FeatureEarned{OpenButtonID_Battle}); });
        // Both handlers copy this list, for it ends with the constructor.
        const ItemAmounts won{{FOOD_GET, 25'000}, {GOLD_GET, 800}, {DIAMOND_GET, 50}};
        onClick("Button_rewards", [won] { getItemAnim(won); });
        onClick("Button_flight", [won] { playPackMoveToBackAni(won); });
        // Holds beyond this screen, so onExit has to switch it off again.
        showRewardsOnAnyScene(true);
        show(IN_CITY);
    }

private:
    // Builds the whole display anew for the scene; the old one has to go first, or the two would
    // lie on top of each other.
    void show(DisplayScenes scene)
    {
        Panel& holder = the("Panel_display");
        holder.removeChildren();
        holder.make<Display>(session().device.stage.size(), scene, everything());
        // The button announces the battle feature, whose battleBtn is for the city alone.
        setShown("Button_unlock", scene == IN_CITY);
    }
    // The session is held weakly because it can end before this screen does; then there is no
    // player to put back. The player is moved out of before_, so it can be given back only once.
    void onExit() override
    {
        Screen::onExit();
        if (!session_) // it may have ended first
            return;
        session_->user = std::move(before_);
        showRewardsOnAnyScene(false);
    }

    const Weak<Session> session_{&session()};
    Player before_;
};
// Defining the entry is enough to get a button: setUpScreens goes through all entries. This one's
// button is called Button_Thefulldisplay.
const GalleryEntry fullDisplay("The full display", [] { open<FullDisplay>(); });

} // namespace
} // namespace gallery
