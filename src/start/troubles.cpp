/*
 * Builds a small box with a title, an explanation and details, and opens it in two cases. A
 * damaged save is told over the login screen, and the game goes on afterwards. A failed start is
 * told over a scene of its own, and the button then raises the signal that ends the game.
 */
#include "start/troubles.hpp"

#include "data/texts.hpp"
#include "game/open/start.hpp"
#include "game/scenes.hpp"
#include "kit/screen.hpp"
#include "kit/time_text.hpp"
#include "start/sign_in.hpp"

namespace {

class TroubleView : public Screen
{
public:
    TroubleView(std::string_view title, std::string_view what, std::string_view details,
                std::function<void()> then)
        : Screen("troubleView", {.popIn = "bg", .layer = MESSAGE_ORDER, .backdropCloses = false})
    {
        setText("Text_title", title);
        setText("Text_what", what);
        setText("Text_details", details);
        // `then` may be empty, as it is for a damaged save, where the button merely closes the
        // box. If there is one, it runs before the box closes.
        onClick("btn_ok", [this, then = std::move(then)] {
            if (then)
                then();
            close();
        });
    }
};

} // namespace

void tellOfDamagedSave(std::string_view keptAs, std::optional<Millis> copiedAt)
{
    if (!copiedAt)
        storeAccount({}); // it went with the save
    if (currentGameState() != GameState::GAME_STATE_LOGON)
        openLogin(); // a phone's first screen passes by itself, and would take the news with it
    const std::string what =
        copiedAt ? tr("START_SAVE_RESTORED", GetSecRankTime(*copiedAt)) : tr("START_SAVE_LOST");
    open<TroubleView>(tr("START_SAVE_DAMAGED"), what, tr("START_SAVE_KEPT", keptAs), nullptr);
}

void tellWhyNothingStarts(std::string_view problem)
{
    showScene(GameState::GAME_STATE_LOADING, std::make_unique<Screen>("troubleScene"));
    open<TroubleView>(tr("START_FAILED"), tr("START_FAILED_WHY"), problem,
                      [] { session().signals.raise(GameEnds{}); });
}
