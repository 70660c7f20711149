/*
 * Builds a gallery page on which particle effects and sounds can be tried out. The constructor
 * fills one table from the particle files and one from the sound files, and a tap on a row hands
 * that row's name to throwParticles or to play. Volume, pause and silence go to the session's
 * audio device, which the page only borrows. The playing methods share paused_ and effect_: pause
 * and resume act on the music and on the effect that play noted last.
 */
#include "engine/draw/particles.hpp"
#include "engine/io/audio.hpp"
#include "engine/io/files.hpp"
#include "gallery/pages.hpp"
#include "kit/screen.hpp"
#include "kit/scroll_row.hpp"
#include "kit/spark_node.hpp"

namespace gallery {
namespace {

class EffectsPage : public Screen
{
public:
    EffectsPage() : Screen("galleryEffects"), audio_(session().device.audio)
    {
        showNames("Table_particles", resources().list("art/particles", ".txt"),
                  [this](const std::string& kind) { throwParticles(kind); });
        showNames("Table_sounds", resources().list("sound", ".ogg"),
                  [this](const std::string& sound) { play(sound); });
        the<Slider>("Slider_volume").onChange([this](int percent) {
            audio_.setMusicVolume(float(percent) / 100);
        });
        onClick("Button_pause", [this] { paused_ ? resume() : pause(); });
        onClick("Button_silence", [this] {
            audio_.stopMusic();
            audio_.stopAllEffects();
        });
        showShine();
        showScrollRow();
    }

private:
    void showShine() const
    {
        Panel& board = the("Panel_shine");
        board.make<SparkNode>(std::make_unique<Text>("Cairnhold", "over-grand bright"))
            .setPosition(board.bounds().centre());
    }

    void showScrollRow() const
    {
        std::vector<NodePtr> flags;
        for (int flag = 1; flag <= 10; ++flag) {
            flags.push_back(std::make_unique<Image>(numbered("heraldry/flag-", flag)));
            flags.back()->setSize({88, 88});
        }
        the("Panel_row").add(createScrollRow(std::move(flags)));
    }

    void showNames(std::string_view table, std::vector<std::string> names,
                   std::function<void(const std::string&)> choose)
    {
        auto& rows = the<TableView>(table);
        showEach(rows, names,
                 [](const Form& row, const std::string& name) { row.setText("Text_name", name); });
        // The handler runs long after this call, so it holds its own copies of names and choose.
        // The table is held by reference, as it is the table itself that calls the handler.
        rows.onTap([&rows, names, choose = std::move(choose)](int index) {
            rows.mark(index);
            choose(names[std::size_t(index)]);
        });
    }

    void throwParticles(const std::string& kind) const
    {
        Panel& sky = the("Panel_sky");
        // One effect at a time: a new choice takes the place of the earlier one.
        sky.removeChildren();
        auto& particles = sky.make<Particles>(kind);
        // The f keeps this a float division; 1 / 3 in integers would be 0. A sky of 600 by 300
        // gives a size of 200 by 100, placed at (200, 100).
        particles.setSize(sky.size() * (1 / 3.f));
        particles.setPosition({sky.size().width / 3, sky.size().height / 3});
    }

    void play(const std::string& sound)
    {
        // A new sound ends a pause first, or the button would still offer "Go on" while the sound
        // plays.
        resume();
        // Music leaves effect_ as it was, so pause and resume still reach the effect played before
        // it.
        if (sound.ends_with("music"))
            audio_.playMusic(sound);
        else
            effect_ = audio_.playEffect(sound, the<CheckBox>("CheckBox_loop").checked());
    }
    void pause()
    {
        audio_.pauseMusic();
        audio_.pauseEffect(effect_);
        setPaused(true);
    }
    void resume()
    {
        audio_.resumeMusic();
        audio_.resumeEffect(effect_);
        setPaused(false);
    }
    void setPaused(bool paused)
    {
        paused_ = paused;
        setText("Button_pause", paused ? "Go on" : "Pause");
    }

    Audio& audio_;
    Audio::PlayId effect_ = 0; // the last one
    bool paused_ = false;
};

} // namespace

NodePtr makeEffectsPage()
{
    return std::make_unique<EffectsPage>();
}

} // namespace gallery
