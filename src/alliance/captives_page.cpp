// The lords whose cities have fallen to the alliance.
#include "alliance/member_pages.hpp"
#include "data/config/buildings.hpp"
#include "game/coordinates.hpp"
#include "kit/era_text.hpp"
#include "net/codes.hpp"

namespace alliance {
namespace {

std::int64_t eraOf(const CaptiveData& captive)
{
    const BuildingRow* const centre = session().config.find(captive.clv);
    return centre ? centre->era : 0;
}

void showCaptive(const Form& row, const CaptiveData& captive)
{
    row.setText("m_c_cell_name", captive.name);
    row.setText("m_c_cell_unionName", captive.fname.empty() ? "--" : captive.fname);
    row.setText("m_c_cell_times", eraText(int(eraOf(captive))));
    row.setText("m_c_cell_num", captive.landSize);
    showCoordinates(row.the("Button_Point"), {captive.home, MapKind::Home});
}

} // namespace

CaptivesPage::CaptivesPage(Sorting& sorting)
    : Screen("Node_captive"),
      table_(*this, "m_c_Node_tab", sorting,
             {{"m_c_times", SORT_TIMES, eraOf},
              {"m_c_num", SORT_LANDNUM,
               [](const CaptiveData& captive) { return std::int64_t(captive.landSize); }}},
             showCaptive)
{
    on(MsgCode::FAMILY_CAPTIVE_LIST, [this](const Content&) { rebuild(); });
    keepFresh([this] { setShown("Image_attacked", isCaptured()); });
    rebuild();
}

void CaptivesPage::rebuild()
{
    table_.show(ownAlliance().capticesList);
    setShown("Panel_nobody", table_.rows().empty());
}

} // namespace alliance
