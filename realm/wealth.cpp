// The purses in a lord's own row: the four resources, diamonds and experience.
#include "data/config/currencies.hpp"
#include "data/config/lord.hpp"
#include "data/item_amounts.hpp"
#include "data/resources.hpp"
#include "net/codes.hpp"
#include "realm/goods.hpp"
#include "realm/item_use.hpp"
#include "realm/properties.hpp"
#include "realm/setups.hpp"

#include <limits>

namespace realm {
namespace {

// The column name is joined into the SQL text, because a placeholder can stand only for a value.
// Callers therefore pass a literal such as "gem" or the key of a Resource, never text that came
// from a client. The lord's id is bound as usual.
std::int64_t read(const Player& player, std::string_view column)
{
    return player.db().integer(concat("SELECT ", column, " FROM lord WHERE id = ?"), player.id());
}

void write(const Player& player, std::string_view column, std::int64_t value)
{
    player.db().run(concat("UPDATE lord SET ", column, " = ? WHERE id = ?"), value, player.id());
}

JsonWriter news(std::int64_t value, Process process)
{
    return JsonWriter().member("value", value).member("process", int(process));
}

// --- Resources ---

const Resource& resourceOf(ItemId item)
{
    // The result is dereferenced unchecked, so the item has to be one of the resources. The purses
    // built by purposeOfResource keep to that, since each is made for a resource's own item.
    return *findResource(&Resource::item, item);
}

std::int64_t amountOfResource(const Player& player, ItemId item)
{
    return read(player, resourceOf(item).key);
}

// A negative change is a payment. The sum is written as it comes, with no floor at zero, so
// whether the lord can afford it has to be settled before this is called.
void addResource(const Player& player, ItemId item, std::int64_t change, Process)
{
    write(player, resourceOf(item).key, amountOfResource(player, item) + change);
}

// Gains come one by one, so that a client can show each; what is left after paying comes at once.
void tellResources(const Player& player, const ItemAmounts& changes, Process process)
{
    // The sign of the first change decides for the whole list. So the list must not be empty, and
    // gains and payments can't share one call.
    if (changes.front().second > 0) {
        for (const auto& [item, change] : changes)
            player.send(resourceOf(item).update, news(amountOfResource(player, item), process));
        return;
    }
    JsonWriter left;
    // Every resource goes into this message, also those that the payment didn't touch.
    for (const Resource& resource : RESOURCES)
        left.member(resource.key, read(player, resource.key));
    player.send(MsgCode::ROLE_RESOURCE_UPDATE, left.member("process", int(process)));
}

// All resources share the same three functions, which find their column by the item that they are
// handed. Only the item and the text of the refusal differ.
Purse purseOfResource(ItemId item)
{
    return {.item = item,
            .shortage = {std::string(resourceOf(item).refusal)},
            .tell = tellResources,
            .amount = amountOfResource,
            .add = addResource};
}

// --- Diamonds ---

std::int64_t diamonds(const Player& player, ItemId = DIAMOND_GET)
{
    // The item is ignored. It is a parameter because a purse's amount function is called with one,
    // and its default lets the code here leave it out.
    return read(player, "gem");
}

void addDiamonds(const Player& player, ItemId, std::int64_t change, Process)
{
    // Only payments go through this check; gains, such as several gifts in a row, pass freely. It
    // stands before the write, so that a refusal leaves the balance as it was.
    if (change < 0)
        player.world().refuseDoubleTap();
    write(player, "gem", diamonds(player) + change);
}

void tellDiamonds(const Player& player, const ItemAmounts&, Process process)
{
    player.send(MsgCode::ROLE_GEM_UPDATE, news(diamonds(player), process));
}

// --- Experience ---

std::int64_t experience(const Player& player, ItemId = EXP_GET)
{
    return read(player, "exp");
}

std::int64_t landLimit(const Player& player)
{
    return std::int64_t(propertyOf(propertiesOf(player), "LandNumAdd"));
}

// It fills the present level; what is too much goes on to the next.
void addExperience(const Player& player, ItemId, std::int64_t change, Process process)
{
    const std::int64_t before = read(player, "level");
    // The stored experience counts from the start of the present level, not from the lord's
    // beginning, so the gain is simply added to it.
    std::int64_t level = before, exp = experience(player) + change;
    ItemAmounts rewards;
    const auto& levels = player.config().all<LevelRow>();
    // A level's row holds what it costs to reach it from the one below, and one gain can pass
    // several. With 50 held, a gain of 300 and next levels at 100 and 200, 350 becomes 250, then
    // 50, two levels higher. An exact match also rises and leaves 0.
    for (const LevelRow* next = levels.find(level + 1); next && exp >= next->exp;
         next = levels.find(level + 1)) {
        exp -= next->exp;
        ++level;
        // The rewards of all levels passed are summed here and given once, after the loop.
        addTo(rewards, next->rewards);
    }
    // At the highest level the surplus is dropped, and the bar is set to that level's own cost.
    if (!levels.find(level + 1))
        exp = levels.find(level)->exp; // a full bar: there is nothing more to gain it for
    std::int64_t landBefore = 0;
    if (level != before) {
        // The old limit has to be read before the level is written, because the level-up message
        // carries both: this one and a fresh reading after the change.
        landBefore = landLimit(player);
        changeProperties(player, [&] { write(player, "level", level); });
    }
    write(player, "exp", exp);
    player.send(MsgCode::ROLE_EXP_UPDATE,
                JsonWriter().member("exp", exp).member("level", level).member("process", int(process)));
    if (level == before)
        return;
    // Level and experience are stored by now, so whatever the rewards set off finds the new values
    // in the row.
    give(player, rewards, Process::Reward);
    player.send(MsgCode::ROLE_LEVELUPINFO, JsonWriter()
                                               .member("oldLevel", before)
                                               .member("level", level)
                                               .member("oldLandNumAdd", landBefore)
                                               .member("landNum", landLimit(player))
                                               .member("awards", asPairs(rewards)));
}

// Adds the costs of the levels above the present one up to the wanted one, and takes off what is
// already held. At level 3 with 40 held and costs of 100 and 200 for levels 4 and 5, level 5 needs
// 300 - 40 = 260. Without a level in between the result is zero or negative.
std::int64_t experienceMissingFor(const Player& player, std::int64_t wanted)
{
    const std::int64_t present = read(player, "level");
    std::int64_t needed = -experience(player);
    for (const LevelRow& level : player.config().all<LevelRow>())
        needed += level.id > present && level.id <= wanted ? level.exp : 0;
    return needed;
}

std::int64_t experienceToTheTop(const Player& player)
{
    // No level's id lies above this bound, so the costs of all remaining levels are counted.
    return experienceMissingFor(player, std::numeric_limits<std::int64_t>::max());
}

void readChronicles(Player& player, const ItemRow& item, std::int64_t count)
{
    give(player, {{EXP_GET, std::int64_t(item.useEffect) * count}}, Process::ItemUsed);
}

void raiseLevel(Player& player, Words& words)
{
    const std::int64_t present = read(player, "level"), wanted = words.row<LevelRow>(player.config()).id;
    if (wanted < present)
        throw SetupMistake{concat("the lord has level ", present, " already")};
    // When the wanted level is the present one, the sum is minus the experience held. Without the
    // lower bound of 0, that would be taken from the lord.
    give(player, {{EXP_GET, std::max<std::int64_t>(0, experienceMissingFor(player, wanted))}},
         Process::Reward);
}

// The purse for experience has no tell function, because addExperience sends its own messages:
// only it knows whether a level was passed.
const Feature wealth({
    .name = "wealth",
    .hooks = {purseOfResource(FOOD_GET), purseOfResource(WOOD_GET), purseOfResource(STONE_GET),
              purseOfResource(GOLD_GET),
              Purse{.item = DIAMOND_GET,
                    .shortage = {"GEM_NOT_ENOUGH"},
                    .tell = tellDiamonds,
                    .amount = diamonds,
                    .add = addDiamonds},
              Purse{.item = EXP_GET, .amount = experience, .add = addExperience},
              ItemEffect{ITEM_USE_TYPE_LORDEXP, readChronicles, experienceToTheTop},
              Setup{"level", "LEVEL", "gives the lord the experience for that level", raiseLevel}},
});

} // namespace
} // namespace realm
