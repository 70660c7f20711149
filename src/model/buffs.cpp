#include "model/buffs.hpp"

#include "data/player/buffs.hpp"
#include "model/session.hpp"
#include "net/codes.hpp"

namespace {

std::vector<RunningBuff> readBuffs(const Session& session, const Json& list)
{
    std::vector<RunningBuff> buffs;
    for (const Json buff : list)
        buffs.push_back({BuffId(buff["id"].toInt()), endInMillis(buff["countDown"], session.device.clock)});
    return buffs;
}

// --- The lord's ---

void takeBuffs(Session& session, const Content& c)
{
    session.user.get<BuffsPart>().list = readBuffs(session, c["list"]);
}

void updateBuff(Session& session, const Content& c)
{
    for (const RunningBuff& buff : readBuffs(session, c["list"]))
        session.user.get<BuffsPart>().Role_Buff[buff.id] = buff.countDown;
}

void takeOwnedBuffs(Session& session, const Content& c)
{
    std::vector<OwnedBuff>& owned = session.user.get<BuffsPart>().ownerBuffData;
    owned.clear();
    for (const Json buff : c["list"])
        owned.push_back({buff["id"].toInt(), BuffKind(buff["type"].toInt()),
                         endInMillis(buff["cd"], session.device.clock)});
}

// --- Of single buildings ---

BoostSale readSale(const Json& record)
{
    BoostSale sale;
    sale.id = BuffSaleId(record["id"].toInt());
    sale.time = Millis(record["time"].toInt());
    sale.itemId = ItemId(record["itemId"].toInt());
    for (const auto& [level, price] : record["useGem"].members())
        sale.useGem[int(parseInt(level).value_or(0))] = price.toInt();
    for (const Json effect : record["list"])
        sale.list.emplace_back(effect["type"].toText(), effect["value"].toNumber());
    return sale;
}

void takeBoosts(Session& session, const Content& c)
{
    BoostsPart& boosts = session.user.get<BoostsPart>();
    boosts = {};
    for (const Json sale : c["sale"])
        boosts.resbuildbuffdata.push_back(readSale(sale));
    for (const Json entry : c["list"])
        boosts.resbuildbuffdatalist[PlotId(entry["index"].toInt())] = readBuffs(session, entry["buff"]);
}

void takeBoughtBoost(Session& session, const Content& c)
{
    session.user.get<BoostsPart>().resbuildbuffdatalist[PlotId(c["index"].toInt())] =
        readBuffs(session, c["list"]);
}

void endBoosts(Session& session, const Content& c)
{
    auto& boosted = session.user.get<BoostsPart>().resbuildbuffdatalist;
    for (const Json entry : c["list"])
        if (const auto found = boosted.find(PlotId(entry["index"].toInt())); found != boosted.end())
            for (RunningBuff& boost : found->second)
                boost.countDown = {};
}

const Handles buffs({
    {MsgCode::BUFF_INIT, takeBuffs},
    {MsgCode::BUFF_TIPSINIT, takeBuffs},
    {MsgCode::ROLE_BUFF_UPDATE, updateBuff},
    {MsgCode::HOWMANYBUFFS_HAVEACTIVE, takeOwnedBuffs},
    {MsgCode::RES_BUILD_BUFF_DATAINIT, takeBoosts},
    {MsgCode::RES_BUILD_BUFF_BUY, takeBoughtBoost},
    {MsgCode::RES_BUILD_BUFF_END, endBoosts},
});

} // namespace

// Servers needn't name a boost's buff: of the offers, a building only feels the one that is made for it.
std::vector<OutputBoost> boostsAt(PlotId plot)
{
    const BoostsPart& boosts = session().user.get<BoostsPart>();
    std::vector<OutputBoost> effects;
    if (boosts.endAt(plot, session().device.clock))
        for (const BoostSale& sale : boosts.resbuildbuffdata)
            for (const auto& [property, value] : sale.list)
                effects.push_back({property, value});
    return effects;
}
