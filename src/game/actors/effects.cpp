#include "game/actors/effects.hpp"

#include "engine/draw/sprite.hpp"

void playEffect(Armature& armature, const EffectPlay& play)
{
    const bool once = play.end == EffectPlay::End::Round;
    armature.setVisible(true);
    armature.setSpeed(play.speed);
    armature.onEnd([&armature, once] {
        if (once)
            armature.remove();
        else
            armature.setVisible(false);
    });
    const bool known = armature.play(play.movement, once ? Armature::Repeat::Once : Armature::Repeat::AsFile);
    if (!known && once)
        armature.setVisible(false);
}

std::unique_ptr<Armature> createAnimation(std::string_view armature, const EffectPlay& play)
{
    auto effect = std::make_unique<Armature>(armature);
    playEffect(*effect, play);
    return effect;
}

std::unique_ptr<Armature> createBanner(std::string_view armature, std::string_view picture)
{
    auto banner = createAnimation(armature, CommonSpecific);
    banner->make<Sprite>(picture).setAnchor({0.5f, 0.5f});
    banner->setName(picture);
    return banner;
}
