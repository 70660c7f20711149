#include "cell_menu/buttons.hpp"
#include "cell_menu/title.hpp"
#include "engine/base/text.hpp"

#include <gtest/gtest.h>

namespace cell_menu {
namespace {

// A tile with all its records, which a case changes as it needs.
struct Sample
{
    Sample(PointType type, OccState state)
    {
        cell.pointType = type;
        facts = {
            .land = &land, .cell = type == POINT_NONE ? nullptr : &cell, .state = state, .centreLevel = 5};
    }
    void put(MapEventType type)
    {
        event.type = type;
        event.color = 1;
        facts.event = &event;
    }
    void holdFort(bool mine)
    {
        fort.famdata = {"Oak", mine};
        fort.familyDegree = 1;
        facts.fort = &fort;
    }

    LandRow land;
    MapCellData cell;
    MapEventRow event;
    FortData fort;
    BastionData stronghold;
    OverLordData owner;
    Facts facts;
};

std::string namesOf(const Buttons& buttons)
{
    std::string names;
    for (const auto& [button, caption] : buttons)
        if (button != CellButton::Sign)
            names += concat(names.empty() ? "" : " ", lookOf(button).name.substr(std::size("Button")),
                            caption.empty() ? "" : ":", caption);
    return names;
}

TEST(CellButtons, EachKindOfTileOffersWhatItsHolderAllows)
{
    struct Case
    {
        PointType type;
        OccState state;
        void (*change)(Sample&);
        std::string_view buttons;
    };
    constexpr auto AS_IT_IS = [](Sample&) {};
    const Case cases[] = {
        {POINT_NONE, OCC_STATE_NONE, AS_IT_IS, "Spy Battle Fort shareEvents"},
        {POINT_NONE, OCC_STATE_NONE, [](Sample& s) { s.land.wall = true; }, ""},
        {POINT_NONE, OCC_STATE_NONE, [](Sample& s) { s.land.wall = s.facts.news.inAllianceMove = true; },
         "Fort"},
        {POINT_NORMAL, OCC_STATE_HOSTILE, [](Sample& s) { s.facts.archOpen = true; },
         "Spy Battle pveArchaeology shareEvents"},
        {POINT_NORMAL, OCC_STATE_HOSTILE,
         [](Sample& s) {
             s.facts.archOpen = true;
             s.facts.map = MapKind::Cross;
         },
         "Spy Battle Sign_King"},
        {POINT_NORMAL, OCC_STATE_OWN, [](Sample& s) { s.facts.isProtected = true; },
         "Station buildStrongHold Fort shareEvents"},
        {POINT_NORMAL, OCC_STATE_OWN,
         [](Sample& s) {
             s.facts.isGivenUp = true;
             s.facts.centreLevel = 4;
         },
         "Station Fort shareEvents GiveUpCancel"},
        {POINT_NORMAL, OCC_STATE_ALLIED, [](Sample& s) { s.facts.captured = true; }, "shareEvents"},
        {POINT_NORMAL, OCC_STATE_OWN, [](Sample& s) { s.put(EVENTSKIPLAYER_LIUKOU); },
         "Spy Eexplore:TID_EXPLORE_lIUKOU Station buildStrongHold Fort shareEvents GiveUp"},
        {POINT_NORMAL, OCC_STATE_NONE, [](Sample& s) { s.put(EVENTSKIPLAYER_MUCAI); },
         "Eexplore:TID_EXPLORE_MACHE shareEvents"},
        {POINT_NORMAL, OCC_STATE_HOSTILE,
         [](Sample& s) {
             s.put(EVENTSKIPLAYER_MUCAI);
             s.facts.news.gathering = {.name = "Bo", .allied = true};
         },
         "shareEvents"},
        {POINT_NORMAL, OCC_STATE_NONE,
         [](Sample& s) {
             s.put(EVENTSKIPLAYER_MUCAI);
             s.facts.news.gathering = {.name = "Ann", .mine = true, .allied = true};
         },
         "speedUp speedCallback shareEvents"},
        {POINT_NORMAL, OCC_STATE_OWN,
         [](Sample& s) {
             s.put(EVENTSKIPLAYER_MUCAI);
             s.facts.news.gathering = {.name = "Ann", .mine = true, .allied = true};
         },
         "speedUp speedCallback Station buildStrongHold Fort shareEvents GiveUp"},
        {POINT_NORMAL, OCC_STATE_NONE, [](Sample& s) { s.cell.boss.emplace(); }, "Spy ArchBattle"},
        {POINT_NORMAL, OCC_STATE_NONE, [](Sample& s) { s.cell.boss.emplace().bossType = 1; },
         "Battle ArchBattle shareEvents"},
        {POINT_CBASE, OCC_STATE_OWN, AS_IT_IS, "Lord shareEvents"},
        {POINT_CITY, OCC_STATE_HOSTILE, AS_IT_IS, "Spy Battle ArchBattle shareEvents"},
        {POINT_CITY, OCC_STATE_HOSTILE,
         [](Sample& s) {
             s.facts.map = MapKind::Cross;
             s.cell.origin = true;
         },
         "Spy Sign_King"},
        {POINT_CITY, OCC_STATE_ALLIED, [](Sample& s) { s.facts.news.reinforced = true; },
         "ArchDef ArchInfo shareEvents"},
        {POINT_CITY, OCC_STATE_CAPTIVE_ALLYED, [](Sample& s) { s.facts.cityBorder = true; },
         "Spy Battle:TID_COMMON_SAVE shareEvents"},
        {POINT_FORT, OCC_STATE_HOSTILE, [](Sample& s) { s.holdFort(false); },
         "Battle_Fort Spy enter_Fortress ArchBattle"},
        {POINT_FORT, OCC_STATE_ALLIED,
         [](Sample& s) {
             s.holdFort(true);
             s.fort.start = s.facts.news.trialCooling = true;
         },
         "open_once Station enter_Fortress GiveUp_Fortress"},
        {POINT_STRONG_HOLD, OCC_STATE_OWN, AS_IT_IS, "buildImm GiveUp"},
        {POINT_STRONG_HOLD, OCC_STATE_OWN,
         [](Sample& s) {
             s.stronghold.army = {{SoldierId(101), 5}};
             s.facts.stronghold = &s.stronghold;
         },
         "hold_Info mobilize recall GiveUp"},
        {POINT_STRONG_HOLD, OCC_STATE_HOSTILE, AS_IT_IS, "Battle"},
        {POINT_TBASE, OCC_STATE_ALLIED,
         [](Sample& s) {
             s.facts.map = MapKind::Cross;
             s.facts.news.marked = true;
         },
         "occupy_Cross arch_throne_Cross Sign_King SignCancel"},
        {POINT_UNIONCITY, OCC_STATE_NONE, AS_IT_IS, "task CitystateShop"},
        {POINT_UNIONCITY, OCC_STATE_NONE, [](Sample& s) { s.facts.news.guideFinished = false; }, ""},
    };
    for (const Case& each : cases) {
        Sample sample(each.type, each.state);
        each.change(sample);
        EXPECT_EQ(namesOf(initOptBtns(sample.facts)), each.buttons) << "case " << &each - cases;
    }
}

TEST(CellTitle, DefenceIsRoundedSoThatItNeverLooksWholeOrGone)
{
    struct Case
    {
        PointType type;
        bool own;
        std::int64_t left;
        std::int64_t whole;
        std::string_view shown;
    };
    for (const Case& each :
         {Case{POINT_FORT, false, 955, 1000, "95%"}, Case{POINT_FORT, false, 4, 1000, "1%"},
          Case{POINT_FORT, false, 9, 9, "100%"}, Case{POINT_FORT, true, 450, 500, "450/500"},
          Case{POINT_FORT, false, 0, 0, "????"}, Case{POINT_CITY, true, 300, 400, "300/400"},
          Case{POINT_CITY, false, 300, 400, "75%"}, Case{POINT_CITY, false, 5, 4, "100%"}}) {
        Sample sample(each.type, each.own ? OCC_STATE_OWN : OCC_STATE_HOSTILE);
        sample.holdFort(each.own);
        sample.facts.owner = &sample.owner;
        sample.fort.defense = sample.owner.cityDefense = each.left;
        sample.fort.srcDefense = sample.owner.cityMaxDefense = each.whole;
        EXPECT_EQ(initTitle(Config(), sample.facts).defence, each.shown);
    }
}

} // namespace
} // namespace cell_menu
