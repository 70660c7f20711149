// The wall's defence. No server reckons one yet, so only the gallery opens it, and its buttons say what they
// are for.
#include "data/texts.hpp"
#include "kit/gallery_entry.hpp"
#include "kit/screen.hpp"
#include "kit/tips.hpp"

namespace {

constexpr std::pair<std::string_view, std::string_view> TIPS[]{{"Button_ask", "USE_NOT_OPEN"_key},
                                                               {"Button_fire", "USE_PUT"_key},
                                                               {"Button_imm", "USE_ONCE_REACH"_key},
                                                               {"Button_powerup", "USE_ENHANCE_DEFENCE"_key}};

class DefenseView : public Screen
{
public:
    DefenseView() : Screen("defenseView", {.popIn = "bg"})
    {
        for (const auto& [button, tip] : TIPS)
            onClick(button, [key = tip] { showTips(tr(key)); });
    }
};

const GalleryEntry entry("City defence", [] { open<DefenseView>(); });

} // namespace
