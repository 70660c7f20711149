#include "model/kingdom.hpp"

#include "data/resources.hpp"
#include "engine/base/find.hpp"
#include "model/session.hpp"
#include "net/codes.hpp"

namespace {

// --- The throne ---

void takeThrone(Session& session, const Content& c)
{
    Throne_CreateData& throne = session.user.get<ThronePart>().throne_create = {};
    throne.Thronr_type = ThroneState(c["st"].toInt());
    take(c["fsn"], throne.FamilyShorName);
    take(c["fnm"], throne.FamilyName);
    take(c["sc"], throne.PeopleHeart);
    take(c["msc"], throne.PeopleHeartM);
    for (const Json entry : c["list"])
        throne.Steategy.emplace_back(StrategyId(entry["id"].toInt()), entry["curs"].toInt());
    throne.ThroneKingTerm = endInMillis(c["tm"], session.device.clock);
    take(c["xy"], throne.ThroneKingdecl);
    take(c["kingName"], throne.KingName);
}

void takeStrategies(Session& session, const Content& c)
{
    Throne_Strategy& strategies = session.user.get<ThronePart>().throne_Strategy = {};
    strategies.countdown = endInMillis(c["countdown"], session.device.clock);
    for (const Json entry : c["list"])
        strategies.Strategy.push_back({StrategyId(entry["defId"].toInt()), entry["value"].toInt(),
                                       endInMillis(entry["strgCD"], session.device.clock)});
}

void takeMorale(Session& session, const Content& c)
{
    Throne_MorleRank& ranks = session.user.get<ThronePart>().throne_morleRank = {};
    ranks.Thronr_type = ThroneState(c["st"].toInt());
    take(c["msc"], ranks.PeopleHeartM);
    take(c["fnm"], ranks.OccupyFamily);
    for (const Json entry : c["list"])
        ranks.MorleRank.push_back({entry["fsn"].toText(), entry["fnm"].toText(), entry["sc"].toInt()});
}

// --- The kingdom ---

kingdom_officerData& courtOf(Session& session)
{
    return session.user.get<KingdomPart>().kingdom_OfficerData;
}

void reloadOfficerList(Session& session, const Content& c)
{
    std::map<PostId, OfficerData>& list = courtOf(session).list;
    list.clear();
    for (const Json entry : c["list"])
        list[PostId(entry["degree"].toInt())] = {PlayerId(entry["uid"].toInt()), entry["name"].toText(),
                                                 entry["shortName"].toText(), entry["fightPower"].toInt(),
                                                 int(entry["level"].toInt())};
}

void takeCourt(Session& session, const Content& c)
{
    kingdom_officerData& court = courtOf(session) = {};
    reloadOfficerList(session, c);
    court.countDown = endInSeconds(c["countDown"], session.device.clock);
    take(c["kingWorlds"], court.kingWorlds);
    court.updateAble = c["updateAble"].toBool();
    court.identity = c["identity"].toBool();
    if (c.has("autoCountDown"))
        court.autoCountDown = endInSeconds(c["autoCountDown"], session.device.clock);
}

void takeMotto(Session& session, const Content& c)
{
    if (c["result"].toInt() != 1)
        return;
    courtOf(session).kingWorlds = c["kingWorlds"].toText();
    courtOf(session).updateAble = c["updateAble"].toBool();
}

// What isn't told stays.
void takeCrystals(Session& session, const Content& c)
{
    kingdom_foundationData& treasury = session.user.get<KingdomPart>().kingdon_foundationData;
    treasury.crystal = c["crystal"].toInt(treasury.crystal);
    treasury.contribute = c["contribute"].toInt(treasury.contribute);
}

void refreshFoundationData(Session& session, const Content& c)
{
    kingdom_foundationData& treasury = session.user.get<KingdomPart>().kingdon_foundationData = {};
    for (const Resource& resource : RESOURCES)
        treasury.stock.*resource.amount = c[resource.key].toInt();
    for (const Json line : c["exHistory"])
        treasury.exHistory.push_back(line.toText());
    takeCrystals(session, c);
}

void takePolicies(Session& session, const Content& c, PolicyRow::Kind kind)
{
    kingdom_policyData& policies = session.user.get<KingdomPart>().policies(kind) = {};
    take(c["crystal"], policies.crystal);
    if (c.has("list"))
        policies.list.emplace();
    for (const Json entry : c["list"])
        policies.list->push_back({PolicyId(entry["defId"].toInt()),
                                  endInSeconds(entry["dTime"], session.device.clock),
                                  endInSeconds(entry["countdown"], session.device.clock)});
}

void Kingdom_detail(Session& session, const Content& c)
{
    const std::int64_t page = c["type"].toInt();
    if (page == type_officer)
        takeCourt(session, c);
    else if (page == type_foundation)
        refreshFoundationData(session, c);
    else if (page == type_nationalPolicy || page == type_militaryPolicy)
        takePolicies(session, c, policiesOn(KingdomDetail(page)));
}

// The reply doesn't say of which kind its policies are; their rows do.
void takePublication(Session& session, const Content& c)
{
    PolicyRow::Kind kind = PolicyRow::National;
    for (const Json entry : c["list"])
        if (const PolicyRow* const row = session.config.find(PolicyId(entry["defId"].toInt())))
            kind = row->type;
    takePolicies(session, c, kind);
}

const Handles kingdomMessages({{MsgCode::WORLD_THRONE_CREATE, takeThrone},
                               {MsgCode::WORLD_THRONE_STRATEGY, takeStrategies},
                               {MsgCode::WORLD_THRONE_MORALE, takeMorale},
                               {MsgCode::KINGDOM_TYPE_DETAIL, Kingdom_detail},
                               {MsgCode::KINGDOM_CHANGE_MOTTO, takeMotto},
                               {MsgCode::KINGDOM_ADMIN_OFFICER, reloadOfficerList},
                               {MsgCode::KINGDOM_FOUNDATION_DONATE, takeCrystals},
                               {MsgCode::KINGDOM_GIVEN_ITEM, refreshFoundationData},
                               {MsgCode::KINGDOM_NATIONAL_POLICY_PUBLISH, takePublication}});

} // namespace

const OfficerData* kingdom_officerData::holderOf(PostId post) const
{
    return findIn(list, post);
}

PostId kingdom_officerData::postOf(PlayerId lord) const
{
    for (const auto& [post, holder] : list)
        if (holder.uid == lord)
            return post;
    return {};
}
