#include "realm/pace.hpp"

namespace realm {
namespace {

const Feature pace({
    .name = "pace",
    .tables = {"CREATE TABLE pace (player INTEGER, kind TEXT, time INTEGER, PRIMARY KEY (player, kind))"},
});

} // namespace

void keepPace(const Player& player, std::string_view kind, Millis apart, const char* refusal)
{
    if (player.db()
            .query("SELECT 1 FROM pace WHERE player = ? AND kind = ? AND time > ?", player.id(), kind,
                   (player.now() - apart).count())
            .first())
        throw Refusal{refusal};
    player.db().run("INSERT OR REPLACE INTO pace VALUES (?, ?, ?)", player.id(), kind, player.now().count());
}

} // namespace realm
