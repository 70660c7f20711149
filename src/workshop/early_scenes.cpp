// For the gallery: what greeted players before there was a login screen.
#include "engine/scene/stage.hpp"
#include "kit/gallery_entry.hpp"
#include "kit/screen.hpp"
#include "workshop/sqlite_data.hpp"

namespace {

// The game's name alone, which fades away.
class LogoLayer : public Screen
{
public:
    LogoLayer() : Screen("earlyLogo")
    {
        const TextStyle look{.size = 20, .colour = Colour::hex(0xD94600)};
        the<RichText>("Text_title").show({rich::text("\t\t[Cairnhold]", look), rich::lineBreak()});
        run(act::sequence(act::delay(1s), act::fadeOut(0.8s), act::call([this] { close(); })));
    }
};
const GalleryEntry logo("Early logo", [] { open<LogoLayer>(); });

// Tables came out of a database, a few at a time, while the bar ran.
class LoadLayer : public Screen
{
public:
    LoadLayer() : Screen("earlyLoading")
    {
        the<Bar>("loadbar").setPercent(0);
        steps_ = every(0.01s, [this] { step(); });
    }

private:
    void step()
    {
        constexpr std::pair<int, std::string_view> TABLES[]{
            {1, "cfg_monsters"}, {1, "cfg_heros"},  {10, "cfg_skills"},
            {10, "cfg_map"},     {11, "cfg_buffs"}, {11, "cfg_sEffects"},
            {15, "cfg_item"},    {15, "cfg_bouns"}, {15, "cfg_hero_levelup"}};
        for (const auto& [when, table] : TABLES)
            if (when == step_)
                tables_[table] = data_.LoadSqlite3(table);
        the<Bar>("loadbar").setPercent(float(step_));
        if (step_++ == 100)
            steps_.stop();
    }

    workshop::SqliteData data_{session().device.folder / "game.db"};
    std::map<std::string_view, workshop::SqliteData::Table> tables_;
    int step_ = 1;
    Started steps_;
};
const GalleryEntry loading("Early loading", [] { open<LoadLayer>(); });

} // namespace
