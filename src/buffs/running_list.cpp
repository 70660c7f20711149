// The lord's running buffs with their times, and the word that the hired workers have left.
#include "city/start_popups.hpp"
#include "data/player/buffs.hpp"
#include "display/unasked.hpp"
#include "game/open/workers.hpp"
#include "kit/gallery_entry.hpp"
#include "kit/icons.hpp"
#include "kit/screen.hpp"
#include "net/msg/city.hpp"

namespace {

// Opens on the server's answer but takes nothing from it directly: show() reads the list from the
// session, at the start as on later changes.
class BuffView : public Screen
{
public:
    explicit BuffView(const Content&) : Screen("buffView", {.popIn = "panel_buff"})
    {
        onClick("panel_buff", [this] { close(); });
        the<ListView>("Panel_list").setSwallowing(false); // a tap on the list closes it too
        keepFresh([this] { show(); });
    }

private:
    void show()
    {
        std::vector<RunningBuff> buffs = session().user.get<BuffsPart>().list;
        // Works on a copy, so the lord's data stays whole. Unknown buffs must go first: the cells
        // below read their rows unchecked, and the word for an empty list should count only what
        // can be shown.
        std::erase_if(buffs, [](const RunningBuff& buff) { return !session().config.find(buff.id); });
        setShown("Panel_none", buffs.empty());
        showEach(the<ListView>("Panel_list"), buffs, [](const Form& cell, const RunningBuff& buff) {
            const BuffRow& row = session().config[buff.id];
            cell.the("Image_quality").setLook(getQuality(row.quality));
            cell.setPicture("Goods_Icon", concat("icon/", row.icon));
            cell.setText("buff_text", row.desc);
            cell.countDown("label_time", buff.countDown);
        });
    }
};

// The tap only asks the server; the screen opens with the answer.
const DisplayButtons button({{.name = "BuffBtn",
                              .place = DisplayPlace::Buffs,
                              .order = 10,
                              .scenes = IN_CITY,
                              .icon = "stopwatch",
                              .open = [] { askThenOpen<BuffView>(msg::BuffInit()); }}});

// The same message opens the screen when it comes without a tap, but only in the city.
const OpensUnasked unasked(MsgCode::BUFF_INIT, IN_CITY, [](const Content& c) { open<BuffView>(c); });

// Tells of the loss and offers two ways on, one to openAddFarmerLayer and one to openAllotLayer.
class BuffOverShow : public Screen
{
public:
    BuffOverShow() : Screen("buffoverShowView", {.popIn = "bg"})
    {
        leadsTo("btn_ok", openAddFarmerLayer);
        leadsTo("btn_cancel", openAllotLayer);
    }
};

// Shared by the popup and the gallery entry, so both show the same screen.
void openBuffOverShow()
{
    open<BuffOverShow>();
}
const StartPopup workersGone(&EventPopAction::farmerBuff, openBuffOverShow);
// The message only arms the popup and opens nothing itself; showing it is left to the start
// popups. Both lines must name the same flag, or the popup would never be armed.
const Handles over({{MsgCode::BUFF_OVER_SHOW,
                     [](Session&, const Content&) { armStartPopup(&EventPopAction::farmerBuff); }}});
const GalleryEntry overEntry("Workers gone home", openBuffOverShow);

} // namespace
