/*
 * Turns the server's JSON for battles and scouting into records. A BattleReport is filled by three
 * methods, one for each part of the message, which share its two sides: names and levels come from
 * the head, figures from the summary, troops from the last part. whole() runs them in that order,
 * and the head must come before the troops. Findings are read in one go by their constructor.
 */
#include "data/reports.hpp"

#include "data/item_amounts.hpp"
#include "data/reading.hpp"
#include "data/resources.hpp"

#include <limits>

namespace {

PropertyList readProperties(const Json& list)
{
    PropertyList properties;
    for (const Json pair : list)
        properties.emplace_back(pair.at(0).toText(), pair.at(1).toNumber());
    return properties;
}

void readFigures(const Json& info, ReportSide& side)
{
    side.place = readTile(info);
    side.kill = info["kill"].toInt();
    side.lose = info["lose"].toInt();
    side.disabled = info["disabled"].toInt();
    side.alive = info["alive"].toInt();
    // Left unset where the message has none, which is not the same as 0.
    if (info.has("loseAtkTrap"))
        side.loseAtkTrap = info["loseAtkTrap"].toInt();
    side.property = readProperties(info["property"]);
}

// In old reports heroes of one quality share their kind, and an eighth number says who it is.
std::int64_t kindOf(const Json& line)
{
    constexpr std::int64_t HEROES = 8000; // their kinds follow their ids
    int hero = 0;
    // Stays 0 where there is no eighth number or it doesn't fit an int.
    take(line.at(7), hero);
    constexpr std::int64_t LEAST = -std::numeric_limits<std::int64_t>::max(); // minus it is a number too
    // Hero 12 gives 8012; without a hero the first number counts, and one below zero is a
    // building's.
    return hero > 0 ? HEROES + hero : std::max(LEAST, line.at(0).toInt());
}

std::vector<TroopLine> readLines(const Json& list)
{
    std::vector<TroopLine> lines;
    for (const Json line : list) {
        // Filled by position: the order of TroopLine's fields is that of the numbers in the
        // message. Step and level stay unset where the line lacks them.
        lines.push_back({kindOf(line), line.at(1).toInt(), line.at(2).toInt(), line.at(3).toInt(),
                         line.at(4).toInt(), numberIn<int>(line.at(5)), numberIn<int>(line.at(6))});
    }
    return lines;
}

std::vector<ReportMember> readMembers(const Json& list)
{
    std::vector<ReportMember> members;
    for (const Json member : list)
        members.push_back({member["name"].toText(), readLines(member["army"])});
    return members;
}

Findings::Force readForce(const Json& c)
{
    Findings::Force force;
    // Either a count, {"num": 500}, and kinds stays empty, or pairs such as [[3, 200], [4, 50]],
    // and num stays unset.
    if (c.has("num"))
        force.num = c["num"].toInt();
    else
        for (const Json pair : c)
            force.kinds.emplace_back(SoldierId(pair.at(0).toInt()), pair.at(1).toInt());
    return force;
}

} // namespace

std::int64_t ReportMember::kills() const
{
    std::int64_t sum = 0;
    for (const TroopLine& line : army)
        sum += line.kills;
    return sum;
}

void BattleReport::readHead(const Json& head)
{
    place = readTile(head);
    // The word nil stands for a place without a name.
    name = head["nm"].toText() == "nil" ? "" : head["nm"].toText();
    landLv = int(head["llv"].toInt());
    rType = ReportRole(head["rType"].toInt());
    fighType = FightKind(head["ft"].toInt());
    fightType = NoFight(head["pt"].toInt());
    // Only 1 counts for these two; any other number is false.
    won = head["win"].toInt() == 1;
    belong = head["tp"].toInt() == 1;
    npc = head["npc"].toBool();
    durable = head["zm"].toInt();
    acnm = head["acnm"].toInt();
    attacker.name = head["attacker"].toText();
    attacker.lv = int(head["alv"].toInt());
    attacker.familyFlag = FlagId(head["aFamilyFlag"].toInt());
    attacker.members = int(head["atcNum"].toInt());
    defender.name = head["defender"].toText();
    defender.lv = int(head["dlv"].toInt());
    defender.familyFlag = FlagId(head["dFamilyFlag"].toInt());
    defender.members = int(head["defNum"].toInt());
}

void BattleReport::readSummary(const Json& index1)
{
    for (const Resource& resource : RESOURCES)
        resources.*resource.amount = index1[resource.key].toInt();
    itemList = readItemAmounts(index1["itemList"]);
    readFigures(index1["attacker"], attacker);
    readFigures(index1["defender"], defender);
}

void BattleReport::readTroops(const Json& index2)
{
    // Needs rType and both names, so readHead must have run: on a fresh report isRally() is false
    // and the names are empty.
    if (isRally()) {
        attacker.fullinfo = readMembers(index2["teamAttacker"]);
        defender.fullinfo = readMembers(index2["teamDefneder"]);
    } else {
        // Without a rally each side gets a single member under its own name, so fullinfo can be
        // walked the same way in both cases.
        attacker.fullinfo = {{attacker.name, readLines(index2["attacker"])}};
        defender.fullinfo = {{defender.name, readLines(index2["defender"])}};
    }
}

std::optional<BattleReport> BattleReport::whole(const Json& record)
{
    if (!record["share"].isObject() || !record["index1"].isObject() || !record["index2"].isObject())
        return std::nullopt;
    BattleReport report;
    report.readHead(record["share"]);
    report.readSummary(record["index1"]);
    report.readTroops(record["index2"]);
    return report;
}

Findings::Findings(const Json& c)
    : allResource(c["allResource"].toInt()), plunderingResource(c["plunderingResource"].toInt()),
      punishment(c["punishment"].toNumber()), trap(readForce(c["trap"])), army(readForce(c["army"])),
      property(readProperties(c["property"])), fightPower(c["fightPower"].toInt()), npc(c["npc"].toBool())
{
    // [301, 500, 200] is item 301, of which there are 500 and 200 can be plundered.
    for (const Json goods : c["item"])
        item.push_back({ItemId(goods.at(0).toInt()), goods.at(1).toInt(), goods.at(2).toInt()});
    // An empty list counts as no tower, just as a missing one.
    if (const Json seen = c["tower"]; seen.size() > 0)
        tower = Tower{BuildingId(seen.at(0).toInt()), seen.at(1).toInt(), seen.at(2).toInt()};
}
