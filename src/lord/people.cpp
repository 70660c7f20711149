#include "data/config/lord.hpp"
#include "data/texts.hpp"
#include "engine/draw/textures.hpp"
#include "engine/io/audio.hpp"
#include "game/greetings.hpp"
#include "lord/screens.hpp"

namespace lord {

CountyInfoLayer::CountyInfoLayer(CountryId country) : Screen("countyInfoLayer", {.popIn = "boxBg"})
{
    const CountryRow& row = session().config[country];
    const auto field = [&row](std::size_t number) {
        return number <= row.ext.size() ? row.ext[number - 1] : "";
    };
    setText("raceName", row.name);
    if (const std::string picture = "title/" + field(1); textures().has(picture))
        setPicture("Image_Title", picture);
    setText("Text_Title", field(2) + field(3));
    setText("Text_suggestion", tr("LABEL_AND_VALUE", tr("RACEVIEW_SUGGESTION"), field(5)));
    showEach(the<ListView>("infolist"), row.desc, [](const Form& entry, const CountryFeature& feature) {
        entry.setPicture("Image_4", "icon/" + feature.image);
        entry.setText("txt", tr("LABEL", feature.title));
        entry.setText("Text_1", feature.text);
    });
    onClick("boxBg", [this] { close(); });
    playCountryMusic(country);
}

// It ends with the panel.
void CountyInfoLayer::playCountryMusic(CountryId country)
{
    const std::string_view sound = greetingOf(country);
    if (sound.empty() || !effectsAreOn())
        return;
    Audio& audio = session().device.audio;
    keep(Scoped([&audio, play = audio.playEffect(sound)] { audio.stopEffect(play); }));
}

} // namespace lord
