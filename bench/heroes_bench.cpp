// What it costs to open the hero screen when the lord has every hero.
#include "client.hpp"
#include "compare.hpp"
#include "data/config/heroes.hpp"
#include "data/player/heroes.hpp"
#include "engine/io/files.hpp"
#include "engine/scene/canvas.hpp"
#include "game/open/heroes.hpp"
#include "kit/screen.hpp"

namespace {

// Times how long the hero screen takes to open for a lord who owns a hero for each row of the hero
// table. openAnew closes the open screens first, shows the view again and runs one step of 16 ms,
// so a run never finds the screen still standing. The drawing goes into a Canvas.
void measureOpening()
{
    MeasuredClient client;
    client.session.config.loadAll(resources(), "en");
    for (const HeroRow& row : client.session.config.all<HeroRow>())
        client.session.user.get<HeroesPart>().servant[row.id].id = row.id;
    client.stage.play(std::make_unique<Node>());
    client.stage.advance();
    Canvas canvas;
    const auto openAnew = [&] {
        closeScreens();
        showServantInfoView();
        client.clock.pass(16ms);
        client.stage.advance();
        canvas.begin({0, 0, client.stage.size().width, client.stage.size().height});
        client.stage.draw(canvas);
    };
    openAnew(); // the first time reads layouts and pictures
    compare(
        "The hero screen with all forty heroes",
        {{"opening it again, and its first frame outside of the GL calls", openAnew, {.milliseconds = 16}}},
        31);
}

} // namespace

int main()
{
    // Silences the log, so that it neither costs time nor mixes with the printed results.
    setLogSink([](LogLevel, std::string_view) {});
    measureOpening();
}
