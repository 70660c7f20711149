// A lord who does what the main tasks say and what their windows ask for, and nothing else but to collect
// harvests and taxes. He buys nothing, and plays a quarter of an hour three times a day. So a task that can't
// be done stops him.
#include "data/config/heroes.hpp"
#include "data/config/research.hpp"
#include "data/config/tasks.hpp"
#include "data/mail_kinds.hpp"
#include "net/crood_types.hpp"
#include "realm/alliance/alliance.hpp"
#include "realm/army/army.hpp"
#include "realm/city/buildings.hpp"
#include "realm/deeds.hpp"
#include "realm/goods.hpp"
#include "realm/heroes/heroes.hpp"
#include "realm/map/cells.hpp"
#include "realm/map/homes.hpp"
#include "realm/war/orders.hpp"
#include "rules/guide.hpp"
#include "rules/hero_growth.hpp"
#include "rules/research.hpp"
#include "tests/realm/realm_fixture.hpp"

#include <iostream>

namespace {

using namespace realm;
using enum MsgCode;

// Each glance first collects harvests and taxes, then calls act until it returns false. act claims
// the current task, finishes building work where the realm allows it, or lets follow turn the
// task's goal into a request. The realm itself thus judges whether a goal can be met. Between
// glances the class keeps the task, the last refusal and the plot he set builders to work on.
class MainLine : public RealmFixture
{
protected:
    static constexpr Millis VISIT = 15min, GLANCE = 30s;

    void SetUp() override
    {
        RealmFixture::SetUp();
        lord = newLord("neighbours 8");
        begun = clock.elapsed();
    }

    void visit()
    {
        const Millis end = clock.elapsed() + VISIT;
        lord.enter();
        // task turns null after the last one of the chain, which is why both loops check it. The
        // inner loop has no body: act does the work, and its true means that another step may be
        // possible at once.
        for (; task && clock.elapsed() < end; pass(GLANCE)) {
            harvest();
            while (task && act()) {
            }
        }
        lord.disconnect();
    }

    [[nodiscard]] realm::Player self() { return inRealm(lord); }

    TestPlayer lord;
    const TaskRow* task = &config()[HOUSE_TASK];
    std::string obstacle; // the last refusal of what the task needs
    Millis begun{0};

private:
    bool granted(MsgCode code, const JsonWriter& content)
    {
        // An empty text means that the request was accepted. A later call overwrites the earlier
        // text: act claims the task first, and a request for its goal then replaces that refusal.
        obstacle = lord.refusal(code, content);
        return obstacle.empty();
    }

    Json entry(MsgCode list)
    {
        lord.ask(ROLE_INFO, JsonWriter().member("opt", 1).member("ver", ""));
        return lord.last(list)["list"];
    }

    void harvest()
    {
        for (const Building& building : buildingsOf(self()))
            if (building.row->out2 > 0)
                lord.ask(CITY_GET_RESOURCE, JsonWriter().member("index", building.plot));
        // Sent without granted, so that taxes not yet due don't hide the obstacle of the task.
        lord.refusal(CITY_TAX_GET, JsonWriter().member("useGem", 0).member("itemId", GOLD_GET));
    }

    // False when he has to wait.
    bool act()
    {
        // The realm decides whether the task is done, so it is simply claimed on each round. Tasks
        // that earlier work has already fulfilled thus pass one after the other without a wait.
        if (granted(TASK_COMPLETE, JsonWriter().member("taskDefId", task->id))) {
            if (task->comConType.starts_with("upBuilding:center") || task->comConType == "joinUnions")
                std::cout << task->gole << ": after " << (clock.elapsed() - begun) / 1min << " minutes\n";
            task = config().find(task->next);
            return true;
        }
        if (working && granted(CITY_QUICK_FREE, JsonWriter().member("bid", working))) {
            working = {};
            return true;
        }
        return follow(Goal(task->comConType));
    }

    bool follow(const Goal& goal)
    {
        // Building and staffing return true when a request was granted, so act goes on at once;
        // the rest return false and are tried again at the next glance.
        if (goal.kind == "creBuilding")
            return construct(goal.word(0));
        if (goal.kind == "upBuilding")
            return raise(goal.word(0));
        if (goal.kind == "farmerAllot")
            return staff(goal.word(0), int(goal.number(1, 1)));
        if (goal.kind == "capLand")
            return march(EXPED_STATE_OCC, weakestLand());
        if (goal.kind == "event")
            return march(EXPED_STATE_PILLAGE, locate(EVENTSKIPLAYER_LIUKOU));
        if (goal.kind == "carriageCollect")
            return march(EXPED_STATE_PILLAGE, locate(0));
        if (goal.kind == "joinUnions")
            granted(FAMILY_APPLY,
                    JsonWriter().member("uid", lord.ask(FAMILY_LIST)["list"].at(0)["uid"].toInt()));
        else if (goal.kind == "readReport")
            readReport();
        else if (goal.kind == "summon")
            summon();
        else
            askFor(goal);
        return false;
    }

    // What takes one request.
    void askFor(const Goal& goal)
    {
        // For useSpeedUpItem the order counts: an upgrade must be granted first, since build then
        // stores the plot in working, which the item request sends as its bid.
        if (goal.kind == "taxation")
            granted(CITY_TAX_GET, JsonWriter().member("useGem", 0).member("itemId", GOLD_GET));
        else if (goal.kind == "upTech")
            research(int(goal.numberFor(CountryId(1))));
        else if (goal.kind == "tradeArmy")
            train(goal);
        else if (goal.kind == "help")
            heal();
        else if (goal.kind == "trade")
            sendCaravan();
        else if (goal.kind == "compose")
            granted(BOOK_COMPOUND, JsonWriter().member("id", goal.number(0, 0)).member("num", 1));
        else if (goal.kind == "servantLevelUp")
            granted(SERVANT_UPGRADE, JsonWriter()
                                         .member("defId", heroes::all(self()).at(0).id)
                                         .member("num", 5)
                                         .member("itemUid", stackOf(1401)));
        else if (goal.kind == "useSpeedUpItem" && build(CITY_BUILDING_UPLEVEL, highest("food").plot, {}))
            granted(CITY_QUICK_ITEM,
                    JsonWriter().member("bid", working).member("itemUid", 1102).member("itemNum", 1));
    }

    // The next level, or first what that waits for.
    void research(int techid)
    {
        // Lets the task rules measure the level: for tech 7 the goal reads upTech:college|1,7|1.
        const auto reached = [this](int tech) {
            return int(measure(self(), Goal(concat("upTech:college|1,", tech, "|1")))->value);
        };
        const int level = reached(techid) + 1;
        const TechRow& wanted = *findTech(config(), techid, level, CountryId(1));
        // An unmet need is pursued instead of the tech itself, and only the first one in each
        // call. The recursion goes down to something he can start now, so the needs must not form
        // a circle.
        for (const auto& [other, itsLevel] : wanted.needtekId)
            if (reached(other) < itsLevel)
                return research(other);
        for (const BuildingId needed : wanted.buildLevel)
            if (const BuildingRow& row = config()[needed]; highest(row.type).row->level < row.level)
                return void(raise(row.type));
        granted(CITY_TECH_UPLEVEL, at("college").member("tid", techid).member("lv", level));
    }

    void train(const Goal& goal)
    {
        const SoldierId named = goal.soldierFor(CountryId(1));
        const Building hall = highest(named ? goal.word(0) : BUILDING_TYPE_BARRACK);
        staff(hall.row->type, 1);
        granted(CITY_P_SOLDIER, JsonWriter()
                                    .member("bid", hall.plot)
                                    .member("quick", 0)
                                    .member("sid", named ? named : firstSoldierOf(config(), CountryId(1)))
                                    .member("num", hall.row->capacity));
    }

    void heal()
    {
        std::vector<JsonWriter> wounded;
        for (const auto& [kind, count] : army::at(self(), army::Place::Wounded))
            wounded.push_back(JsonWriter().member("id", kind).member("num", count));
        // A fight can give him someone to heal, so without wounded he marches, and the healing
        // follows at a later glance.
        if (wounded.empty())
            march(EXPED_STATE_PILLAGE, locate(EVENTSKIPLAYER_LIUKOU));
        else
            granted(CITY_P_REVERT_SOLDIER, JsonWriter().member("army", wounded).member("quick", 0));
    }

    void sendCaravan()
    {
        const Json route = lord.ask(MSG_UNION_CITY_TRADE_INIT)["list"].at(0);
        granted(MSG_TRADING_EXCHANGE, JsonWriter()
                                          .member("defId", route["defId"].toInt())
                                          .member("selfNum", highest("market").row->capacity)
                                          .member("selfType", route["source"].toInt())
                                          .member("targetType", route["target"].toInt())
                                          .member("num", 1));
    }

    Building highest(std::string_view type)
    {
        std::vector<Building> all = buildingsOf(self());
        // Buildings of other types count as level 0. The type has to be present: if none is, the
        // values tie at 0 and the first building of the city comes back.
        return std::ranges::max(
            all, {}, [type](const Building& one) { return one.row->type == type ? one.row->level : 0; });
    }

    JsonWriter at(std::string_view type)
    {
        return JsonWriter().member("bid", highest(type).plot).member("quick", 0);
    }

    bool build(MsgCode code, PlotId plot, JsonWriter content)
    {
        if (!granted(code, content.member("index", plot).member("farmer", 0).member("quick", 0)))
            return false;
        working = plot;
        return true;
    }

    // The highest of that kind, or first what its next level waits for.
    bool raise(std::string_view type)
    {
        const Building building = highest(type);
        // If the next level needs another building at 3 and the best of its type is at 2, that one
        // is raised first, by the same rule. The return keeps it to one order per call, and the
        // next round looks at the needs afresh.
        for (const BuildingNeed& need : config()[building.row->nextlvid].buildLevel)
            if (const BuildingRow& row = config()[need.building]; highest(row.type).row->level < row.level)
                return raise(row.type);
        return build(CITY_BUILDING_UPLEVEL, building.plot, {});
    }

    bool construct(std::string_view type)
    {
        const auto& shop = config().all<BuildingShopRow>();
        const auto offer = std::find_if(shop.begin(), shop.end(), [type](const BuildingShopRow& row) {
            return row.countryId == CountryId(1) && config()[row.buildingId].type == type;
        });
        const int ground = config()[offer->buildingId].iconWeight;
        const auto taken = std::ranges::count(buildingsOf(self()), ground,
                                              [](const Building& one) { return one.row->iconWeight; });
        // Plot numbers are the ground times 1000 plus a place counted from 1: on ground 2 with
        // three buildings the next is 2004. This holds as long as places are filled in order and
        // none is given up.
        return build(CITY_BUILDING_STRUCT, PlotId(ground * std::int64_t(1000) + taken + 1),
                     JsonWriter().member("shopId", offer->id).member("isFirst", 1));
    }

    // Fills one building of that kind after the other.
    bool staff(std::string_view type, int workers)
    {
        std::vector<JsonWriter> changes;
        for (const Building& building : buildingsOf(self()))
            if (building.row->type == type) {
                // With 5 workers and two buildings that take 3 each, the first gets 3 and the
                // second 2; later ones get 0 and are left out below.
                const int here = std::min(workers, building.row->inmaxfarmer);
                workers -= here;
                if (building.workers < here)
                    changes.push_back(JsonWriter().member("bid", building.plot).member("num", here));
            }
        return !changes.empty() && granted(CITY_BUILDING_FARMERCHANGE, JsonWriter().member("blist", changes));
    }

    Tile weakestLand()
    {
        return std::ranges::min(freeLandBeside(self()), {},
                                [this](Tile tile) { return cellAt(*world, {tile}).land->landlv; });
    }

    Tile locate(int event)
    {
        const Json found =
            lord.ask(GET_CROOD, JsonWriter().member("type", int(CROOD_EVENT)).member("param", event));
        return {int(found["x"].toInt()), int(found["y"].toInt())};
    }

    bool march(MarchStatus status, Tile target)
    {
        // Orders go to the war rules directly rather than as a message, so the refusal is noted
        // here. The result is false even for an army that left, because it needs time to arrive.
        const SoldierCounts soldiers = war::detach(self(), 1);
        const auto refusal = war::order(self(), status, target, soldiers);
        obstacle = refusal ? refusal->alert : "";
        return false;
    }

    void readReport()
    {
        const Json mails =
            lord.ask(ROLE_MAIL_INFO, JsonWriter().member("type", int(MAILFIGHT)).member("isNew", 0));
        granted(ROLE_MAIL_BATTTLE_REPORT,
                JsonWriter().member("uid", mails["list"].at(0)["uid"].toInt()).member("index", 1));
    }

    // The first draw of either kind brings a whole hero.
    void summon()
    {
        // Without heroes he draws the normal kind, later the senior one. The draw's result isn't
        // read: instead a summon is tried for each hero whose material he owns.
        const int kind = heroes::all(self()).empty() ? DRAWCARDLAYER_NORMAL : DRAWCARDLAYER_SENIOR;
        granted(DRAWCARD_SENDMESSAGE, JsonWriter().member("type", kind).member("times", 1));
        for (const HeroRow& hero : config().all<HeroRow>())
            if (owned(self(), hero.materials.first) > 0)
                granted(SERVANT_SUMMON, JsonWriter().member("defId", hero.id));
    }

    std::int64_t stackOf(int item)
    {
        // Requests take the uid of a stack in his backpack, not the item's own number, so it is
        // looked up by defId; 0 means that he has none.
        for (const Json stack : entry(ROLE_BACKPACK_ITEM))
            if (stack["defId"].toInt() == item)
                return stack["uid"].toInt();
        return 0;
    }

    PlotId working; // where he last set builders to work
};

TEST_F(MainLine, TheMainTasksLeadToTownCentre12WithAnArmyLandResearchAndHeroes)
{
    constexpr TaskId CENTRE_12{1073};
    constexpr int DAYS = 10;
    constexpr Millis BETWEEN_VISITS[]{5h, 7h, 12h};
    // At most 30 visits. The loop ends early once the task in hand comes after the one for level
    // 12.
    for (int number = 0; number < DAYS * 3 && task->sort <= config()[CENTRE_12].sort; ++number) {
        visit();
        // The visit's own 15 minutes are taken off the gap, so visits start 5, 7 and 12 hours
        // apart, 24 in all, and fall at the same times each day.
        pass(BETWEEN_VISITS[number % 3] - VISIT);
    }
    ASSERT_GE(centreLevel(self()), 12) << "stuck at " << task->gole << ": " << obstacle;
    EXPECT_NE(alliance::idOf(self()), 0);
    EXPECT_GE(landsOf(self()).size(), 2u);
    EXPECT_GE(heroes::all(self()).size(), 2u);
    EXPECT_GE(sumOf(army::fit(self())), 300);
    EXPECT_EQ(tally(self(), SPENT, DIAMOND_GET.number()), 0);
}

// Also beyond the first days. Only the gate is left to the town centre's own window.
TEST(MainTasks, AskForNoLevelBeforeWhatItNeeds)
{
    // Walks the task table without a realm and keeps the level that earlier tasks have led to for
    // each type; the centre and the gate stand from the start.
    std::map<std::string, int, std::less<>> levels{{"center", 1}, {"door", 1}};
    int sort = 0;
    for (const TaskRow* task = &config()[HOUSE_TASK]; task; task = config().find(task->next)) {
        // exchange returns the previous sort and stores the current one, so the numbers must rise
        // strictly along the chain.
        EXPECT_GT(task->sort, std::exchange(sort, task->sort)) << task->name;
        const Goal goal(task->comConType);
        if (goal.kind != "creBuilding" && goal.kind != "upBuilding")
            continue;
        const int level = goal.kind == "upBuilding" ? int(goal.number(1, 1)) : 1;
        const BuildingRow& wanted = *findBuilding(config(), CountryId(1), goal.word(0), level);
        EXPECT_TRUE(level == 1 || levels[wanted.type] > 0) << task->name;
        std::vector<BuildingNeed> needs = wanted.buildLevel;
        if (wanted.openLevel)
            needs.push_back({wanted.openLevel});
        for (const BuildingNeed& need : needs)
            if (const BuildingRow& row = config()[need.building]; row.type != BUILDING_TYPE_DOOR) {
                EXPECT_GE(levels[row.type], row.level) << task->name;
            }
        // max keeps a later goal of a lower level from reducing what has been reached.
        levels[wanted.type] = std::max(levels[wanted.type], level);
    }
}

} // namespace
