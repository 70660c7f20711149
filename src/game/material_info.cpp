#include "game/material_info.hpp"

#include "data/texts.hpp"
#include "game/coordinates.hpp"
#include "game/open/archaeology.hpp"
#include "kit/pieces.hpp"
#include "kit/tips.hpp"
#include "model/finds.hpp"
#include "net/crood_types.hpp"
#include "net/msg/world.hpp"

static const BookRow* entryOf(ItemId item)
{
    return session().config.all<BookRow>().find(item);
}

static void offerSite(const Content& site)
{
    if (site["type"].toInt() != CROOD_DIG_SITE)
        return;
    const std::int64_t state = site["state"].toInt();
    const MapPlace place{readTile(site), MapKind::Home};
    if (state == CROOD_NOWHERE)
        showTips(tr("SERVANTLEVELUP_TIPS_P1"));
    else if (state == CROOD_LACKS_TOOL)
        confirm(tr("SERVANTLEVELUP_TIPS_P3", coordinatesText(place.tile)),
                [place] { jumpToPlace(place, JumpAsks::Nothing); });
    else
        jumpToPlace(place);
}

MaterialInfo::MaterialInfo(ItemId item, std::function<void(ItemId)> turnTo)
    : Screen("materialInfo", {.popIn = "Panel_material"}), item_(item), turnTo_(std::move(turnTo))
{
    const ItemRow& row = session().config[item];
    showItem(the("Image_etcIcon"), item, {}, ItemTap::Nothing);
    setText("Text_etcName", row.name);
    setText("Text_etcDesc", row.describe);
    setText("Text_address", wayToGet());
    setShown("Button_point", row.useType != ITEM_USE_TYPE_HEROFRAGMENT);
    onClick("Button_point", [this] { locate(); });
}

std::string MaterialInfo::wayToGet() const
{
    const ItemRow& row = session().config[item_];
    if (row.useType == ITEM_USE_TYPE_HEROFRAGMENT)
        return tr("SERVANTLEVELUP_TEXT_ADDRESS_P1");
    return !row.source.empty() ? row.source
                               : tr(entryOf(item_) ? "ARCHLAYER_TEXT_15_P1"_key : "ARCH_GET_WAY"_key);
}

void MaterialInfo::locate()
{
    const BookRow* const entry = entryOf(item_);
    if (!entry)
        return showMessageDialog(tr("SERVANTLEVELUP_TIPS_P2"), [this](Choice choice) {
            if (choice == Choice::Ok)
                askInScene(msg::getCrood(CROOD_DIG_SITE, int(item_.number())), offerSite);
            close();
        });
    if (!session().user.get<AtlasPart>().bookHand.contains(entry->bookId)) {
        showTips(tr("TCN1_NULLPIC"));
    } else if (turnTo_) {
        turnTo_(entry->id);
    } else {
        closeScreens();
        return goToForgeArchItem(entry->id);
    }
    close();
}
