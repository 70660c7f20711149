#include "realm/buttons.hpp"

#include "data/config/tasks.hpp"
#include "net/codes.hpp"
#include "realm/setups.hpp"

#include <set>

namespace realm {
namespace {

JsonWriter describeButtons(const Player& player)
{
    std::set<std::int64_t> open;
    for (const DbRow& row : player.db().query("SELECT id FROM feature_button WHERE player = ?", player.id()))
        open.insert(row.integer(0));
    for (const Opens& hook : hooks<Opens>())
        if (hook.isOpen(player))
            open.insert(hook.feature);
    return JsonWriter().member("buttonId", std::vector(open.begin(), open.end()));
}

JsonWriter describeTips(const Player& player)
{
    JsonWriter tips;
    for (const TipState& hook : hooks<TipState>())
        hook.write(player, tips);
    return tips;
}

void tellAll(Player& player)
{
    player.send(MsgCode::TASK_BUTTON_STATUS, describeButtons(player));
    player.send(MsgCode::UPDATE_STATE, describeTips(player));
}

void tellChanges(Player& player)
{
    player.sendIfNew(MsgCode::TASK_BUTTON_STATUS, describeButtons(player));
    player.sendIfNew(MsgCode::UPDATE_STATE, describeTips(player));
}

void setUpButton(Player& player, Words& words)
{
    openButton(player, OpenButtonID(words.row<ButtonRow>(player.config()).id));
}

const Feature buttons({
    .name = "buttons",
    .tables = {"CREATE TABLE IF NOT EXISTS feature_button (player INTEGER, id INTEGER,"
               " PRIMARY KEY (player, id)) WITHOUT ROWID"},
    .hooks = {Setup{"button", "ID", "opens the feature of that row of button.json", setUpButton}},
    .tell = tellAll,
    .settle = tellChanges,
    .comesFirst = -1, // a client presents only those features of a task that it doesn't know to be open
});

} // namespace

void openButton(const Player& player, OpenButtonID feature)
{
    player.db().run("INSERT OR IGNORE INTO feature_button VALUES (?, ?)", player.id(), int(feature));
    player.changed();
}

bool hasEarned(const Player& player, OpenButtonID feature)
{
    return player.db().has("SELECT 1 FROM feature_button WHERE player = ? AND id = ?", player.id(),
                           int(feature));
}

void requireEarned(const Player& player, OpenButtonID feature)
{
    if (!hasEarned(player, feature))
        throw Refusal{"PROCESS_NOT_OPEN"};
}

} // namespace realm
