#include "city/work_signs.hpp"

#include "city/building_pictures.hpp"
#include "data/number_text.hpp"
#include "game/actors/effects.hpp"
#include "kit/form.hpp"

namespace {

constexpr std::string_view HEALING_LIGHT = "scene_build_work_3_05", STEADY_LIGHT = "healingLight";

Node& shine(Node& picture, const EffectPlay& play)
{
    Node& light = picture.add(createAnimation(HEALING_LIGHT, play));
    light.setPosition(picture.bounds().centre());
    return light;
}

} // namespace

void showProduceLayer(PlotId plot, std::string_view picture, std::string_view text, int percent)
{
    Node* const signs = buildingSigns(plot);
    if (!signs)
        return;
    const Form bar(*signs);
    bar.setShown("produceLayer", true);
    bar.setPicture("fIcon", picture);
    bar.setText("fInfo", text);
    bar.setText("fInfo_num", percentText(percent));
    bar.the<Bar>("fLoadbar").setPercent(float(percent));
}

void hideProduceLayer(PlotId plot)
{
    if (Node* const signs = buildingSigns(plot))
        Form(*signs).setShown("produceLayer", false);
}

void showHealingLight(PlotId plot, bool shown)
{
    Node* const picture = buildingPicture(plot);
    if (!picture)
        return;
    Node* const light = picture->find(STEADY_LIGHT);
    if (shown && !light)
        shine(*picture, WoundedSoldier).setName(std::string(STEADY_LIGHT));
    else if (!shown && light)
        light->remove();
}

void flashHealingLight(PlotId plot)
{
    if (Node* const picture = buildingPicture(plot))
        shine(*picture, WoundedSoldierOnce);
}
