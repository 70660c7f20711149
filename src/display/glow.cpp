#include "display/glow.hpp"

#include "data/settings.hpp"
#include "display/display.hpp"
#include "game/actors/effects.hpp"
#include "kit/form.hpp"
#include "kit/time_text.hpp"

namespace {

// By the buttons' names.
constexpr Setting<std::string_view> dayOfTap{.key = "dayOfTap", .of = SettingOf::Account};

Node& discOf(Node& button)
{
    return Form(button).the<Node>("Button_open");
}

// They call the lord there once a day; then the button has been heard.
class Sparks : public Node, private Owner
{
public:
    Sparks(std::string_view button, float scale) : Node("Node_sparks"), button_(button)
    {
        add(createAnimation("NewActivityBtn2", playButtonActivity)).setScale(scale);
        keepFresh([this] {
            setVisible(session().device.settings.get(dayOfTap, button_) != getEventTimeMark().value_or(""));
        });
        on<DisplayTapped>([this](const DisplayTapped& tap) {
            if (tap.widget != parent())
                return;
            session().device.settings.set(dayOfTap, button_, getEventTimeMark().value_or(""));
            setVisible(false);
        });
    }

protected:
    void onExit() override { endAll(); }

private:
    const SettingIndex button_;
};

void addSparks(Node& button, float scale)
{
    Node& disc = discOf(button);
    disc.make<Sparks>(button.name(), scale).setPosition(disc.bounds().centre());
}

} // namespace

void addGlow(Node& button)
{
    addSparks(button, 0.65f);
}

void addOfferGlow(Node& button)
{
    addSparks(button, 1);
}

void addRays(Node& button)
{
    Node& rays = discOf(button).add(createAnimation("buttonAnimation4", playButtonActivity));
    const Node& icon = Form(button).the<Node>("Image_icon");
    rays.setPosition(icon.boundsInParent().centre());
    rays.setScale(0.6f);
    rays.setZOrder(-1);
}
