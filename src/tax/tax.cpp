// The taxes. Each tile collects one resource: free a few times a day, then for diamonds.
#include "data/player/items.hpp"
#include "data/resources.hpp"
#include "data/settings_keys.hpp"
#include "display/unlock.hpp"
#include "game/actors/effects.hpp"
#include "game/building_options.hpp"
#include "game/open/buffs.hpp"
#include "game/open/buildings.hpp"
#include "kit/icons.hpp"
#include "kit/income_tips.hpp"
#include "kit/screen.hpp"
#include "kit/tips.hpp"
#include "model/feature_buttons.hpp"
#include "net/msg/city.hpp"

namespace {

constexpr int TILES = 4;
constexpr Seconds TILES_REST = 1.4s;
constexpr Colour RESTING{77, 77, 77}, READY{255, 255, 255};
constexpr float LUCK_FALLS_FROM = 7.f / 3;
constexpr Seconds LUCK_FALLS = 0.3s, LUCK_STAYS = 0.9s;
constexpr EffectPlay LUCK{"Animation", 1, EffectPlay::End::Round};

struct TaxOffer
{
    ItemId itemId;
    std::int64_t useGem = 0;
};

class NewTaxView : public Screen
{
public:
    explicit NewTaxView(const Content& info) : Screen("NewTaxView", {.popIn = "Image_bg"})
    {
        for (int number = 1; number <= TILES; ++number)
            onClick(tileName(number), [this, number] { tap(number); });
        onClick("rechargeBtn", [this] { refill(); });
        CheckBox& asks = the<CheckBox>("CheckBox");
        asks.setChecked(session().device.settings.get(keys::TaxOpenTips));
        asks.onChange([](bool checked) { session().device.settings.set(keys::TaxOpenTips, checked); });
        on(MsgCode::CITY_TAX_INFO, [this](const Content& c) { initdata(c); });
        on(MsgCode::CITY_TAX_GET, [this](const Content& c) { showResult(c); });
        onNewDay([this] { send(msg::taxInfo()); });
        initdata(info);
        highlight(1);
    }

private:
    static std::string tileName(int number) { return concat("Image_TaxRes_", number); }
    [[nodiscard]] Form tile(int number) const { return Form(the<Node>(tileName(number))); }
    [[nodiscard]] std::int64_t tributes() const { return session().user.get<ItemsPart>().countOf(freeitem_); }

    void initdata(const Json& info)
    {
        freeitem_ = ItemId(info["defId"].toInt());
        isFree_ = info["freeCount"].toInt() != 0;
        setText("Text_freenum", info["freeCount"].toInt());
        setShown("Panel_tribute", tributes() > 0);
        setPicture("Image_tribute", getItemIcon(freeitem_));
        setText("Text_tributes", concat("× ", tributes()));
        offers_.clear();
        for (int number = 1; number <= TILES; ++number) {
            const Json entry = info["info"].at(std::size_t(number - 1));
            const TaxOffer offer{ItemId(entry["itemId"].toInt()), entry["useGem"].toInt()};
            offers_.push_back(offer);
            setShown(tileName(number), entry.exists());
            const Form form = tile(number);
            form.setPicture("Image_TaxItem_1", getGoodsPicture(offer.itemId));
            form.setText("Text_resource", session().config[offer.itemId].name);
            form.setText("Text_TaxNums_1", entry["num"].toInt());
            form.setShown("bg_free", isFree_);
            form.setShown("bg_1", !isFree_);
            form.setText("Text_Free_1", offer.useGem);
        }
    }

    void highlight(int chosen)
    {
        for (int number = 1; number <= TILES; ++number)
            tile(number).setShown("box_select_1", number == chosen);
    }

    void tap(int number)
    {
        highlight(number);
        const TaxOffer offer = offers_[std::size_t(number - 1)];
        const bool asks = !isFree_ && session().device.settings.get(keys::TaxOpenTips);
        confirmDiamonds(asks ? offer.useGem : 0, [this, offer, paid = !isFree_] {
            send(msg::taxGet(paid, offer.itemId), {.locks = "Panel_tiles"});
            widget("Panel_tiles").lock(TILES_REST);
            tintTiles(RESTING);
            after(TILES_REST, [this] { tintTiles(READY); });
        });
    }

    void tintTiles(Colour tint)
    {
        for (int number = 1; number <= TILES; ++number)
            tile(number).the<Node>("Image_TaxItem_1").setTint(tint);
    }

    void refill()
    {
        if (tributes() > 0)
            send(msg::taxfreeTimes());
        else
            showTips(tr("NEWTAXVIEW_TIPS"));
    }

    void showResult(const Json& result)
    {
        if (const Resource* const resource =
                findResource(&Resource::item, ItemId(result["itemId"].toInt()))) {
            Stock gain;
            gain.*resource->amount = result["num"].toInt();
            showIncomeTips(gain);
        }
        if (const std::int64_t crit = result["crit"].toInt(); crit > 1)
            showLuck(crit);
    }

    void showLuck(std::int64_t crit)
    {
        the<Node>("ArmatureNode_BaoJi").add(createAnimation("TotalLevelupAni", LUCK));
        setText("Image_diamondNum_baoji", concat("×", crit));
        Node& number = the<Node>("Image_diamondNum_baoji");
        number.setScale(LUCK_FALLS_FROM);
        number.run(
            act::sequence(act::show(), act::scaleTo(LUCK_FALLS, 1), act::delay(LUCK_STAYS), act::hide()), 1);
    }

    ItemId freeitem_;
    bool isFree_ = false;
    std::vector<TaxOffer> offers_;
};

const Provides taxView(openTaxView, [] { askThenOpen<NewTaxView>(msg::taxInfo()); });

const BuildingOptions option({{.id = BTN_TAX,
                               .icon = "icon/option-tax",
                               .caption = "IMG_BUILDMENU_TAX"_key,
                               .open = [](PlotId) { openTaxView(); },
                               .shows = [](PlotId) { return isFeatureOpen(OpenButtonID_Tax); }}});

void showWhereTaxesAre()
{
    if (const BuildIngData* const centre = session().user.city.centerBuild(session().config))
        showBuildingMenu(centre->index, BTN_TAX);
}
const PresentsFeature presented({.feature = OpenButtonID_Tax, .scenes = IN_CITY, .then = showWhereTaxesAre});

} // namespace
