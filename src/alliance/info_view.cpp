// What anybody may know of an alliance.
#include "alliance/alliance_screen.hpp"
#include "data/texts.hpp"
#include "game/lord_card.hpp"
#include "game/open/alliance.hpp"
#include "net/msg/chat.hpp"

namespace alliance {
namespace {

class RanAllianceInfor : public Screen
{
public:
    // Most values go through FamilyData, but the number of members is read straight from the
    // record, so both must come from the same answer.
    explicit RanAllianceInfor(const Json& record) : Screen("rankallianceInfo", {.popIn = "bg_frame"})
    {
        const FamilyData alliance(record, session().device.clock);
        showFlag(*this, "Image_flag", FlagId(alliance.familyFlag));
        setText("Rank_alliance_name", taggedName(alliance));
        setText("owner", alliance.ownerName);
        setText("Rank_level", tr("USE_LEVEL", alliance.level));
        setText("Rank_alliance_number", record["memberNumber"].toText());
        setText("Rank_alliance_fight", alliance.power);
        showNotice(*this, "alliance_notice", alliance);
        // The lord's alliance is remembered as it was when the screen opened. Other news of the
        // alliance leaves the screen open; joining, leaving or changing one closes it.
        on(MsgCode::FAMILY_UPDATA_INFO, [this, own = session().user.home.familyUid](const Content&) {
            if (session().user.home.familyUid != own)
                close(); // with the list that it came from
        });
    }
};

// The constructor needs the whole record, so it is asked for by the alliance's id before the
// screen opens.
const Provides info(openAllianceInfo,
                    [](AllianceId uid) { askThenOpen<RanAllianceInfor>(msg::rankallianceInfor(uid)); });

} // namespace
} // namespace alliance
