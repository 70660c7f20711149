#include "display/glow.hpp"

#include "game/actors/effects.hpp"
#include "kit/form.hpp"

void addGlow(Node& button)
{
    Node& disc = Form(button).the<Node>("Button_open");
    Node& glow = disc.add(createAnimation("NewActivityBtn2", playButtonActivity));
    glow.setScale(0.65f);
    glow.setPosition(disc.bounds().centre());
}
