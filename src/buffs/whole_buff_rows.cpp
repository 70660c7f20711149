#include "buffs/whole_buff_rows.hpp"

#include "data/config/constants.hpp"
#include "data/config/cross.hpp"
#include "data/config/lord.hpp"
#include "data/config/map.hpp"
#include "data/texts.hpp"
#include "game/map_pictures.hpp"
#include "kit/property_text.hpp"
#include "model/session.hpp"

namespace buffs {
namespace {

using Rows = std::vector<WholeBuffRow>;
using Effects = std::vector<std::pair<std::string, double>>;

constexpr DebuffId OF_AN_ITEM{5};
constexpr BuffId CROSS_SERVER_BUFF{47};

template<class Row>
WholeBuffRow rowOf(const Row& row)
{
    return {.id = row.id.number(), .title = row.name, .desc = row.desc, .picture = concat("icon/", row.icon)};
}

Effects readEffects(const Json& list)
{
    Effects effects;
    for (const Json entry : list)
        effects.emplace_back(entry["propertyType"].toText(), entry["value"].toNumber());
    return effects;
}

std::string propertyText(const Effects& effects)
{
    std::vector<std::string> texts;
    for (const auto& [key, value] : effects)
        if (const LordInfoRow* const property = session().config.all<LordInfoRow>().find(key))
            texts.push_back(concat(property->name, " +", propertyValueText(*property, value)));
    return joined(texts, tr("LIST_SEPARATOR"));
}

// The people's talent, then what is active, the last first, then the rest.
Rows personalRows(const Json& reply)
{
    Rows rows;
    std::optional<WholeBuffRow> talent;
    for (const Json entry : reply["list"]) {
        const BuffListRow* const known = session().config.find(BuffListId(entry["id"].toInt()));
        if (!known)
            continue;
        WholeBuffRow row = rowOf(*known);
        const std::int64_t activ = entry["activ"].toInt();
        row.active = activ != 0;
        row.unfolds = entry["state"].toInt() != 0;
        if (BuffCode(entry["code"].toInt()) == BuffCode::CountryTalent) {
            row.desc = propertyText(readEffects(entry["list"]));
            talent = row;
        } else if (activ == 0 || activ == 1) {
            row.saysActive = row.active;
            if (entry.has("cd"))
                row.end = endInMillis(entry["cd"], session().device.clock);
            rows.insert(row.active ? rows.begin() : rows.end(), row);
        }
    }
    if (talent)
        rows.insert(rows.begin(), *talent);
    return rows;
}

WholeBuffRow allianceRow(const FamilyBuffRow& buff, const Json& reply)
{
    WholeBuffRow row = rowOf(buff);
    row.active = false;
    Activation& activation = row.activation.emplace();
    for (const Json id : reply["familyBuffUse"])
        activation.usable |= id.toInt() == row.id;
    for (const Json price : reply["familyBuffUseActive"])
        if (price["id"].toInt() == row.id)
            activation.cost = price["use"].toInt();
    for (const Json record : reply["useBuffList"])
        if (record["familyBuffId"].toInt() == row.id)
            row.takePhase(record);
    return row;
}

Rows allianceRows(const Json& reply)
{
    Rows rows;
    if (!reply.has("active")) // of a lord without an alliance
        return rows;
    const Effects office = readEffects(reply["official"]);
    if (std::ranges::any_of(office, [](const auto& effect) { return effect.second != 0; }))
        rows.push_back({.title = tr("NEWWHOLEBUFF_ALLIANCEOFFICE"),
                        .desc = propertyText(office),
                        .picture = "icon/medal"});
    for (const FamilyBuffRow& buff : session().config.all<FamilyBuffRow>())
        rows.push_back(allianceRow(buff, reply));
    return rows;
}

Rows fortRows(const Json& reply)
{
    Rows rows;
    for (const Json entry : reply["list"]) {
        const FortRow* const fort = GFortData(session().config, FortId(entry["frrId"].toInt()));
        if (!fort)
            continue;
        const std::string bonuses = joined(fort->desc, tr("LIST_SEPARATOR"), [](const FortRow::Bonus& bonus) {
            return concat(bonus.label, ' ', bonus.value);
        });
        rows.push_back(
            {.id = fort->id.number(), .title = fort->name, .desc = bonuses, .picture = getFortIcon(*fort)});
    }
    return rows;
}

std::string describe(const DebuffRow& debuff, FortId appoint)
{
    const Config& config = session().config;
    switch (debuff.isarrow) {
    case DebuffRow::Kind::GodGeneral:
        return config[BuffId(std::int64_t(constant(config, ConstKey::CK_HEROATTACKBUFFID)))].desc;
    case DebuffRow::Kind::Castellan:
        return propertyText(config[config[appoint].castellanBuff].effect);
    case DebuffRow::Kind::CrossServer:
        return config[CROSS_SERVER_BUFF].desc;
    case DebuffRow::Kind::FortRings:
        break;
    }
    return debuff.desc;
}

Rows debuffRows(const Json& reply)
{
    const Config& config = session().config;
    Rows rows;
    for (const Json entry : reply["ids"]) {
        const DebuffId id(entry.toInt());
        if (id == OF_AN_ITEM) {
            if (const BuffRow* const buff = config.find(BuffId(reply["bid"].toInt())))
                rows.push_back({.id = id.number(),
                                .title = tr("FORTLAYER_NEWADDDESC18"),
                                .desc = buff->desc,
                                .picture = concat("icon/", buff->icon)});
        } else if (const DebuffRow* const debuff = config.find(id)) {
            WholeBuffRow& row = rows.emplace_back(rowOf(*debuff));
            row.unfolds = debuff->isarrow == DebuffRow::Kind::FortRings;
            if (std::string text = describe(*debuff, FortId(reply["appoint"].toInt())); !text.empty())
                row.desc = std::move(text);
        }
    }
    return rows;
}

} // namespace

void WholeBuffRow::takePhase(const Json& record)
{
    const Millis left(record["familyBuffTime"].toInt());
    if (!activation || left <= 0ms)
        return;
    end = EndTime(session().device.clock, left);
    active = record["familyBuffType"].toInt() == 1;
    activation->cooling = !active;
}

Rows readWholeBuffs(const Json& reply)
{
    switch (WholeBuffKind(reply["type"].toInt())) {
    case WholeBuffKind::NEWWHOLEBUFF_PERSON:
        return personalRows(reply);
    case WholeBuffKind::NEWWHOLEBUFF_ALLIANCE:
        return allianceRows(reply);
    case WholeBuffKind::NEWWHOLEBUFF_FORT:
        return fortRows(reply);
    case WholeBuffKind::NEWWHOLEBUFF_DEBUFF:
        return debuffRows(reply);
    }
    return {};
}

} // namespace buffs
