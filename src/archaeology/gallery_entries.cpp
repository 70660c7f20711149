#include "archaeology/spare_screens.hpp"
#include "game/open/archaeology.hpp"
#include "kit/gallery_entry.hpp"
#include "model/finds.hpp"
#include "model/session.hpp"

namespace archaeology {
namespace {

// The gallery's player has nothing: he gets the green and blue things of the atlas, and wears the green ones.
void handOutSamples()
{
    constexpr int GREEN = 3, BLUE = 4;
    for (const ItemRow& item : session().config.all<ItemRow>()) {
        if (!isWearable(item) || item.quality > BLUE)
            continue;
        EtcItemData& find = session().user.get<ItemsPart>().bookEquipData[StackId(item.id.number())];
        find.uid = StackId(item.id.number());
        find.defid = item.id;
        find.count = 1;
        find.locValue = item.quality == GREEN && item.useType != ITEM_USE_TYPE_HERO ? FIND_WORN : FIND_IN_BAG;
    }
}

const GalleryEntry slots("Gear slots", [] {
    handOutSamples();
    openArchDress();
});

const GalleryEntry finds("Finds", [] {
    handOutSamples();
    openArchBackpack();
});

} // namespace
} // namespace archaeology
