// What no button of the heroes' own screens leads to.
#include "data/config/items.hpp"
#include "data/texts.hpp"
#include "game/hero_details.hpp"
#include "game/open/heroes.hpp"
#include "kit/gallery_entry.hpp"
#include "kit/screen.hpp"
#include "rules/hero_growth.hpp"

namespace heroes {
namespace {

// The draws that bring a hero's fragments.
class ServantSource : public Screen
{
public:
    explicit ServantSource(const HeroRow& hero) : Screen("ServantSource", {.popIn = "bg"})
    {
        constexpr int COMMON = 1, LEGENDARY = 4;
        setText("Text_title", session().config[hero.materials.first].name);
        setText("Text_desc", hero.desc);
        std::vector<std::string> sources;
        if (hero.quality < LEGENDARY)
            sources.push_back(tr("DRAWCARDLAYER_NORMALLCALL"));
        if (hero.quality > COMMON)
            sources.push_back(tr("DRAWCARDLAYER_SENIORCALL"));
        showEach(the<ListView>("List_sources"), sources, [](const Form& row, const std::string& source) {
            row.setText("Text_source", source);
            row.leadsTo("Button_jump", openDrawCard);
        });
    }
};
const GalleryEntry source("Hero sources", [] { open<ServantSource>(session().config[HeroId(102)]); });

// The panels that the screens of god-generals show too.
class DetailSamples : public Screen
{
public:
    DetailSamples() : Screen("heroDetailSamples", {.popIn = "Panel_samples"})
    {
        setHeroSkillStars(the("Panel_star"), 3);
        showHeroSkillDetail(the("Panel_skill"), HeroSkillId(1), false);
        showHeroMaterialDetail(the("Panel_material"), SUMMON_TICKET);
        showHeroSkillDetail(the("Panel_unlocking"), {});
    }
};
const GalleryEntry details("Hero details", [] { open<DetailSamples>(); });

const GalleryEntry sample("Hero picker", [] {
    showSelectView({HeroId(102), HeroId(205), HeroId(307)}, [](HeroId) {});
});

} // namespace
} // namespace heroes
