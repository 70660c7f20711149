// The story's mails and reports, written as a server would.
#include "data/texts.hpp"
#include "game/open/mail.hpp"
#include "guide/story.hpp"
#include "guide/story_cast.hpp"
#include "kit/gallery_entry.hpp"
#include "model/story_mail.hpp"
#include "world/world_view.hpp"

namespace guide {
namespace {

using Lines = std::vector<std::vector<std::int64_t>>;

Json asRecord(const JsonWriter& written)
{
    return Json::parse(written.text()).value_or(Json());
}

JsonWriter at(Tile place)
{
    return JsonWriter().member("x", place.x).member("y", place.y);
}

JsonWriter headOf(StoryMail mail)
{
    const bool defends = mail == StoryMail::Defence;
    const std::string& lord = session().user.lord.name;
    const std::string enemy = tr("STORY_ENEMY_NAME");
    const int level = session().user.lord.lv;
    return at(defends ? majorCityCrood() : ucCrood())
        .member("rType", int(defends ? ReportRole::Defence : ReportRole::Attack))
        .member("ft", int(FightKind::City))
        .member("win", 1)
        .member("tp", int(mail == StoryMail::Conquest))
        .member("nm", defends ? lord : enemy)
        .member("attacker", defends ? enemy : lord)
        .member("alv", defends ? 1 : level)
        .member("defender", defends ? lord : enemy)
        .member("dlv", defends ? level : 1);
}

JsonWriter figures(Tile place, int kill, int lose, int disabled, std::int64_t alive)
{
    return at(place)
        .member("kill", kill)
        .member("lose", lose)
        .member("disabled", disabled)
        .member("alive", alive);
}

BuildingId watchtower()
{
    const auto& buildings = session().config.all<BuildingRow>();
    const auto tower = std::ranges::find(buildings, BUILDING_TYPE_TOWER, &BuildingRow::type);
    return tower == buildings.end() ? BuildingId() : tower->id;
}

// A line: the kind, how many remain, its dead, its kills, its wounded; of a hero also stage and level.
Lines::value_type storyHero(int kills)
{
    const SoldierId kind = session().config[STORY_HERO].soldierId;
    return {kind.number(), 1, 0, kills, 0, STORY_HERO_STAGE, STORY_HERO_LEVEL};
}

Lines::value_type fallenHenchman(HeroId hero, int level)
{
    return {session().config[hero].soldierId.number(), 0, 1, 0, 0, 1, level};
}

struct Side
{
    JsonWriter sums;
    Lines lines;
};

void showBattle(StoryMail mail, const Side& attacker, const Side& defender)
{
    const JsonWriter sums = JsonWriter().member("attacker", attacker.sums).member("defender", defender.sums);
    const JsonWriter lines =
        JsonWriter().member("attacker", attacker.lines).member("defender", defender.lines);
    openBattleReport(
        asRecord(JsonWriter().member("share", headOf(mail)).member("index1", sums).member("index2", lines)));
}

// The story ends before this one is read.
void showConquestReport()
{
    const Lines guards{{GUARDS.number(), STORY_ARMY - 30, 12, 810, 18}, storyHero(490)};
    const Lines garrison{{RAIDERS[1].number(), 0, 500, 14, 0},
                         {RAIDERS[0].number(), 0, 300, 6, 0},
                         {RAIDERS[2].number(), 0, 500, 10, 0}};
    showBattle(StoryMail::Conquest, {figures(majorCityCrood(), 1300, 12, 18, STORY_ARMY - 29), guards},
               {figures(ucCrood(), 30, 1300, 0, 0), garrison});
}
const GalleryEntry conquest("Story: conquest report", showConquestReport);

} // namespace

void addStoryMail(StoryMail mail)
{
    const bool scouts = mail == StoryMail::Scouting;
    MailData data;
    data.uid = MailId(int(mail));
    data.type = scouts ? MAILSPY : MAILFIGHT;
    data.status = MailStatus::Unread;
    data.time = session().serverClock.now();
    data.property = scouts ? TEAM_SPY : EXPED_STATE_OCC;
    data.report.readHead(asRecord(headOf(mail)));
    session().part<StoryMailbox>().dummyMailList.mailList[data.uid] = data;
    session().changed();
}

void showDefenceReport()
{
    const Lines raiders{{RAIDERS[0].number(), 0, 1000, 100, 0},
                        {RAIDERS[1].number(), 0, 1000, 28, 0},
                        {RAIDERS[2].number(), 0, 200, 0, 0},
                        fallenHenchman(HENCHMEN[0], 1),
                        fallenHenchman(HENCHMEN[1], 5)};
    const Lines guards{{GUARDS.number(), STORY_ARMY - 1, 57, 1062, 71},
                       {-watchtower().number(), 1, 0, 348, 0},
                       storyHero(792)};
    showBattle(StoryMail::Defence, {figures(ucCrood(), 128, 2202, 0, 0), raiders},
               {figures(majorCityCrood(), 2202, 57, 71, STORY_ARMY), guards});
}

void showScoutReport()
{
    const Lines garrison{{RAIDERS[1].number(), 500}, {RAIDERS[0].number(), 300}, {RAIDERS[2].number(), 500}};
    openSpyReport(asRecord(headOf(StoryMail::Scouting)
                               .member("army", garrison)
                               .member("trap", JsonWriter().member("num", 0))
                               .member("tower", std::vector<std::int64_t>{watchtower().number(), 140, 3})
                               .member("fightPower", 1)));
}

} // namespace guide
