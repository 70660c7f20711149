// Greets the lord's new level, in the city and on the maps. Its rewards are his already: collecting only
// shows where they have gone.
#include "data/item_amounts.hpp"
#include "data/number_text.hpp"
#include "data/player/guide.hpp"
#include "engine/scene/stage.hpp"
#include "game/actors/effects.hpp"
#include "game/rewards.hpp"
#include "game/scenes.hpp"
#include "kit/pieces.hpp"
#include "kit/screen.hpp"
#include "net/codes.hpp"

namespace lord {
namespace {

constexpr Seconds CELEBRATES_AFTER(0.5);

class LevelUpLayer : public Screen
{
public:
    explicit LevelUpLayer(const Json& told)
        : Screen("levelUpLayer", {.popIn = "Image_levelUp"}), awardsData_(readItemAmounts(told["awards"]))
    {
        showGain("Panel_roleLv", told["oldLevel"].toInt(), told["level"].toInt());
        showGain("Panel_roleLandNum", told["oldLandNumAdd"].toInt(), told["landNum"].toInt());
        showRewards(the("Panel_reward"), awardsData_);
        onClick("reward_btn", [this] {
            setActive("reward_btn", false);
            playPackMoveToBackAni(awardsData_);
        });
        after(CELEBRATES_AFTER,
              [this] { the<Node>("Node_yellow").add(createAnimation("TotalLevelupAni", CommonSpecific)); });
    }

private:
    // Of what the server knows nothing, nothing is told.
    void showGain(std::string_view name, std::int64_t before, std::int64_t now) const
    {
        const Form line(the(name));
        setShown(name, now > 0);
        line.setText("Text_nownums", before);
        line.setText("Text_add", concat('+', numberText(now - before)));
    }

    const ItemAmounts awardsData_;
};

void openLevelUpPanel(const Content& told)
{
    if (!isInGameState() || session().user.get<GuidePart>().isCurrentInGuideState ||
        told["level"].toInt() <= 0)
        return;
    // The window has the medal itself, and the banner would hide it.
    if (Node* const banner = session().device.stage.scene().find(ALL_COMMON_LEVELUP))
        banner->remove();
    showScreen(std::make_unique<LevelUpLayer>(told));
}

struct LevelUps : Owner
{
    LevelUps() { on(MsgCode::ROLE_LEVELUPINFO, openLevelUpPanel); }
};
const InEverySession<LevelUps> levelUps;

} // namespace
} // namespace lord
