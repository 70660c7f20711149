#include "model/god_book.hpp"

#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "engine/base/text.hpp"
#include "model/events.hpp"
#include "model/session.hpp"
#include "net/codes.hpp"

#include <cmath>

namespace {

GodBookPart& partOf(Session& session)
{
    return session.user.get<GodBookPart>();
}

double toHundredths(double number)
{
    return std::round(number * 100) / 100;
}

// --- The book ---

FortIdentifyData readEntry(const Config& config, const HeroBookPageRow& page, const Json& list)
{
    const HeroBookRow& first = config[page.herobookid];
    for (const Json told : list)
        if (const HeroBookRow* const row = config.find(HeroBookId(told["herobookId"].toInt()));
            row && row->herobookid == first.herobookid)
            return {row, HeroBookStatus(told["herobookStatus"].toInt())};
    return {&first};
}

void worldHeroIdentifyList(Session& session, const Content& c)
{
    std::vector<FortIdentifyData>& book = partOf(session).heroList = {};
    for (const HeroBookPageRow& page : session.config.all<HeroBookPageRow>())
        book.push_back(readEntry(session.config, page, c["list"]));
}

void worldHeroOpenActivity(Session& session, const Content& c)
{
    if (FortIdentifyData* const entry = partOf(session).entryAt(HeroBookId(c["herobookId"].toInt())))
        entry->herobookStatus = HeroBookStatus(c["herobookStatus"].toInt());
}

void worldHeroUpgradeDetailInfo(Session& session, const Content& c)
{
    if (FortIdentifyData* const entry = partOf(session).entryAt(HeroBookId(c["heroBookId"].toInt()))) {
        entry->progress = toHundredths(c["advancedValue"].toNumber());
        entry->countTime = endInMillis(c["time"], session.device.clock);
        entry->diamondCost = c["diamondCost"].toInt();
    }
}

void worldHeroUpgrading(Session& session, const Content& c)
{
    FortIdentifyData* const entry = partOf(session).entryAt(HeroBookId(c["heroBookId"].toInt()));
    if (!entry)
        return;
    if (c.has("herobookStatus"))
        entry->herobookStatus = HeroBookStatus(c["herobookStatus"].toInt());
    if (c.has("time"))
        entry->countTime = endInMillis(c["time"], session.device.clock);
    if (!c.has("advancedValue"))
        return;
    const double before = std::exchange(entry->progress, c["advancedValue"].toNumber());
    session.signals.raise(ShortNews{concat(tr("FORTIDENTIFYVIEW_NODE_PROERTY_TEXT_PRE_P5"), " + ",
                                           percentText(toHundredths(entry->progress - before)))});
}

void worldHeroUpgradeFinsh(Session& session, const Content& c)
{
    const HeroBookRow* const reached = session.config.find(HeroBookId(c["heroBookId"].toInt()));
    for (FortIdentifyData& entry : partOf(session).heroList)
        if (reached && entry.row->herobookid == reached->herobookid)
            entry = {reached, Hero_Using};
}

// --- Skills ---

std::vector<GodSkillTime> readTimes(const Session& session, const Json& list)
{
    std::vector<GodSkillTime> times;
    for (const Json entry : list)
        times.push_back({GodSkillId(entry["id"].toInt()), endInMillis(entry["tm"], session.device.clock)});
    return times;
}

void setUseSkillData(Session& session, const Content& c)
{
    for (GodSkillTime& skill : partOf(session).heroSkillList)
        if (skill.id.number() == c["id"].toInt())
            skill.end = endInMillis(c["tm"], session.device.clock);
}

void takeSkillStatus(Session& session, const Content& c)
{
    partOf(session).heroSkillStatus = c["hss"].toInt() == 1;
}

// --- Miracle recruits ---

MiracleTraining readTraining(const Session& session, const Json& told, int type)
{
    const Millis each(told["time"].toInt()), spent(told["ptime"].toInt());
    const std::int64_t num = told["num"].toInt();
    // Two damaged numbers must not overflow together.
    constexpr double LONGEST = 1e15;
    const Millis all(std::int64_t(std::clamp(double(each.count()) * double(num), 0.0, LONGEST)));
    return {.type = type,
            .defId = SoldierId(told["defId"].toInt()),
            .num = num,
            .time = each,
            .present = EndTime(session.device.clock, each - spent, each),
            .end = EndTime(session.device.clock, all - spent)};
}

void takeRecruitTypes(Session& session, const Content& c)
{
    GodBookPart& part = partOf(session);
    part.recruitTypes.clear();
    part.trainData = {};
    for (const Json entry : c["list"]) {
        part.recruitTypes.push_back(int(entry["recruitType"].toInt()));
        if (entry.has("defId"))
            part.trainData = readTraining(session, entry, part.recruitTypes.back());
    }
}

void updateTrainData(Session& session, const Content& c)
{
    if (session.config.find(SoldierId(c["defId"].toInt())))
        partOf(session).trainData = readTraining(session, c, int(c["type"].toInt()));
}

const Handles godBook({
    {MsgCode::WORLD_FORT_HERO_IDENTIFY_LIST, worldHeroIdentifyList},
    {MsgCode::WORLD_FORT_HERO_ACTIVITION, worldHeroOpenActivity},
    {MsgCode::WORLD_FORT_HERO_UPGRADE_DETIAL, worldHeroUpgradeDetailInfo},
    {MsgCode::WORLD_FORT_HERO_UPGRADE, worldHeroUpgrading},
    {MsgCode::WORLD_FORT_HERO_UPGRADE_FINISH, worldHeroUpgradeFinsh},
    {MsgCode::ROLE_INFO, takeSkillStatus},
    {MsgCode::WORLD_FORT_HERO_OPEN_SKILL,
     [](Session& s, const Content&) { partOf(s).heroSkillStatus = true; }},
    {MsgCode::WORLD_FORT_HERO_SKILL_LIST,
     [](Session& s, const Content& c) { partOf(s).heroSkillList = readTimes(s, c["list"]); }},
    {MsgCode::WORLD_FORT_HERO_BUFF,
     [](Session& s, const Content& c) { partOf(s).heroBuffList = readTimes(s, c["list"]); }},
    {MsgCode::WORLD_FORT_HERO_USE_SKILL, setUseSkillData},
    {MsgCode::FORT_MIRACLE_RECRUIT_LIST, takeRecruitTypes},
    {MsgCode::FORT_MIRACLE_RECRUIT_TRAN, updateTrainData},
    {MsgCode::FORT_MIRACLE_RECRUIT_SINGLE_TRANED, updateTrainData},
    {MsgCode::FORT_MIRACLE_RECRUIT_PROP_SPEED, updateTrainData},
    {MsgCode::FORT_MIRACLE_RECRUIT_DIAMOND_SPEED, updateTrainData},
});

} // namespace

FortIdentifyData* GodBookPart::entryAt(HeroBookId level)
{
    for (FortIdentifyData& entry : heroList)
        if (entry.row->id == level)
            return &entry;
    return nullptr;
}
