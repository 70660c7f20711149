// The army on the city's land: the bars of buildings that train, the abbey's light and its call for the
// wounded, and the ground where the soldiers stand.
#include "city/city_view.hpp"
#include "city/custom_button.hpp"
#include "city/work_signs.hpp"
#include "engine/ui/layout.hpp"
#include "game/open/troops.hpp"
#include "game/sound.hpp"
#include "kit/form.hpp"
#include "kit/icons.hpp"
#include "model/city.hpp"
#include "net/process.hpp"
#include "troops/pieces.hpp"

#include <set>

namespace troops {
namespace {

constexpr Vec2 MARK_LOW{96, 68}, MARK_HIGH{96, 92}; // over the muster ground

std::string_view soundOf(SoldierKind kind)
{
    switch (kind) {
    case SoldierKind::Infantry:
        return MUSIC_EFFECT_CITY_INFANTRY;
    case SoldierKind::Cavalry:
        return MUSIC_EFFECT_CITY_SOWAR;
    case SoldierKind::Archers:
        return MUSIC_EFFECT_CITY_SAPPER;
    case SoldierKind::Siege:
        return MUSIC_EFFECT_CITY_V_SOLDIER;
    default:
        return {};
    }
}

std::vector<PlotId> abbeys()
{
    std::vector<PlotId> plots;
    for (const auto& [plot, building] : session().user.city.building)
        if (session().config[building.defid].type == BUILDING_TYPE_ABBEY)
            plots.push_back(plot);
    return plots;
}

class TrainingBars : public CityFeature
{
public:
    using CityFeature::CityFeature;
    void build() override
    {
        every(0s, [this] { updateProduct(); });
        on(MsgCode::CITY_P_SOLDIER_FINISH, [](const Content& c) {
            const SoldierRow& done = session().config[SoldierId(c["defId"].toInt())];
            if (const std::string_view sound = soundOf(done.bigType); !sound.empty())
                playEffect(sound);
        });
    }

private:
    void updateProduct()
    {
        for (const auto& [plot, order] : army().produceSoldierData)
            training_.insert(plot);
        std::erase_if(training_, [](PlotId plot) {
            const TrainData* const order = orderAt(plot);
            if (order)
                showProduceLayer(plot, soldierIcon(session().config[order->sid]), orderText(*order),
                                 unitPercent(*order));
            else
                hideProduceLayer(plot);
            return !order;
        });
    }

    std::set<PlotId> training_; // whose bars show
};
const InCity<TrainingBars> trainingBars;

class Abbey : public CityFeature
{
public:
    using CityFeature::CityFeature;
    void build() override
    {
        keepFresh([] {
            for (const PlotId plot : abbeys())
                show(plot);
        });
        on(MsgCode::CITY_P_REVERT_SOLDIER_FINISH,
           [](const Content&) { playEffect(MUSIC_EFFECT_CITY_END_STUDY); });
        on(MsgCode::CITY_SOLDIER_UPDATE, [](const Content& c) {
            if (causeOf(c) == Process::HealedAtOnce)
                for (const PlotId plot : abbeys())
                    flashHealingLight(plot);
        });
    }

private:
    static void show(PlotId plot)
    {
        if (army().isDesableSolider)
            showCustomBtnAction(plot, "icon/option-heal", [] { openHealing(); });
        else
            hideCustomBtnAction(plot);
        showHealingLight(plot, army().revertingSoldiers.contains(plot));
    }
};
const InCity<Abbey> abbey;

class MusterGround : public CityFeature
{
public:
    using CityFeature::CityFeature;
    void build() override
    {
        const Vec2 middle = cityMap().point("soldierInfoBtn1");
        put(city().maplayer().floor(), "musterGround", "soldierInfoBtn1", middle);
        Node& mark =
            put(city().maplayer().skyLayer(), "quickTroopsMark", "Button_quickTroops", middle + MARK_LOW);
        mark.run(act::forever(act::sequence(act::moveTo(1.5s, middle + MARK_HIGH, ease::sineInOut),
                                            act::moveTo(1.5s, middle + MARK_LOW, ease::sineInOut))));
        keepFresh([&mark] { mark.setVisible(army().quickTroops.empty()); });
    }

private:
    static Node& put(Node& layer, std::string_view layout, std::string_view button, Vec2 place)
    {
        Node& added = layer.add(loadLayout(layout));
        doLayout(added, added.size());
        added.setAnchor({0.5f, 0.5f});
        added.setPosition(place);
        Form(added).onClick(button, [] { openArmyView(); });
        return added;
    }
};
const InCity<MusterGround> musterGround;

} // namespace
} // namespace troops
