#include "display/glow.hpp"

#include "game/actors/effects.hpp"
#include "kit/form.hpp"

namespace {

Node& addTo(Node& button, std::string_view effect)
{
    Node& disc = Form(button).the<Node>("Button_open");
    Node& glow = disc.add(createAnimation(effect, playButtonActivity));
    glow.setPosition(disc.bounds().centre());
    return glow;
}

} // namespace

void addGlow(Node& button)
{
    addTo(button, "NewActivityBtn2").setScale(0.65f);
}

void addOfferGlow(Node& button)
{
    addTo(button, "NewActivityBtn2");
}

void addRays(Node& button)
{
    Node& rays = addTo(button, "buttonAnimation4");
    const Node& icon = Form(button).the<Node>("Image_icon");
    rays.setPosition(icon.boundsInParent().centre());
    rays.setScale(0.6f);
    rays.setZOrder(-1);
}
