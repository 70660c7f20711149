/*
 * Turns a CellLook into nodes and keeps them in step with later looks. show() compares the parts
 * with shown_, removes the nodes of a part that differs and makes them anew; the plates are
 * refilled in place each time. The icon goes before the flag, the mark and the pins, which take
 * their places from its footing or its height. shown_ is replaced at the end, as the comparisons
 * need the former look. Countdowns on the plates report back through the callback given to the
 * constructor.
 */
#include "world/objects/map_obj.hpp"

#include "data/texts.hpp"
#include "engine/anim/armature.hpp"
#include "engine/base/text.hpp"
#include "kit/countdown.hpp"
#include "kit/form.hpp"
#include "kit/motion.hpp"
#include "kit/time_text.hpp"
#include "world/world_view.hpp"

namespace {

constexpr Seconds FADE(0.5);
constexpr Vec2 SMALL_FLAG_PLACE{-165, -10}; // by the gate of a city
constexpr Vec2 FORT_FLAG_PLACE{0, -30};     // on its front tower, clear of the signs over the keep
constexpr Vec2 THRONE_FLAG_PLACE{0, 130};
constexpr int FLAG_ORDER = 1; // before a picture that is made after it
constexpr float PIN_SCALE = 0.7f;
constexpr float PIN_STEP = 48;
constexpr float OPEN_LAND_SIGN = -40; // clear of the name of a city behind it
constexpr float HIGHEST_SIGN = 250; // above a tile in the middle of the window, it stays clear of the display

// Takes a node away, if there is one.
template<class Kind>
void drop(Kind*& node)
{
    if (node)
        std::exchange(node, nullptr)->remove();
}

Sprite& addCentred(Node& parent, std::string_view picture)
{
    Sprite& sprite = parent.make<Sprite>(picture);
    sprite.setAnchor({0.5f, 0.5f});
    return sprite;
}

Armature& addPlaying(Node& parent, std::string_view figure, std::string_view movement)
{
    Armature& armature = parent.make<Armature>(figure);
    armature.play(movement, Armature::Repeat::Loop);
    return armature;
}

void shakeTopBtn(Node& flag)
{
    std::vector<ActionPtr> steps;
    // The turns add up to zero (18 - 18 - 18 + 18, then the same with 10), so the flag ends
    // upright and does not drift as the action repeats. A shake takes 8 x 0.06 = 0.48 s, then the
    // flag rests for 3 s.
    for (const float degrees : {18.f, -18.f, -18.f, 18.f, 10.f, -10.f, -10.f, 10.f})
        steps.push_back(act::rotateBy(0.06s, degrees));
    steps.push_back(act::delay(3s));
    flag.run(act::forever(act::sequence(std::move(steps))));
}

bool sameIcon(const CellLook& a, const CellLook& b)
{
    return a.icon == b.icon && a.iconScale == b.iconScale && a.footing.side == b.footing.side;
}

} // namespace

MapObj::MapObj(WorldLand& land, Tile tile, Vec2 place, std::function<void()> timeIsUp)
    : land_(land), tile_(tile), timeIsUp_(std::move(timeIsUp)),
      body_(land.unitLayer().make<Node>(concat("cell_", tile.x, '_', tile.y))),
      signs_(land.unitNameLayer().make<Node>(concat("signs_", tile.x, '_', tile.y)))
{
    body_.setPosition(place);
    signs_.setPosition(place);
}

MapObj::~MapObj()
{
    // The overlay lies in the occupy layer and not under body_, so it has to be removed by itself.
    drop(overlay_);
    body_.remove();
    signs_.remove();
}

void MapObj::show(CellLook look)
{
    const bool otherIcon = !sameIcon(look, shown_);
    if (look.overlay != shown_.overlay || look.overlayTint != shown_.overlayTint)
        showOverlay(look);
    if (otherIcon || look.halo != shown_.halo || look.figure != shown_.figure || look.shield != shown_.shield)
        showIcon(look);
    if (otherIcon || look.flag != shown_.flag)
        showFlag(look);
    // A tap hides a big flag; the next look brings it back, even if nothing about the flag
    // changed.
    if (flag_)
        flag_->setVisible(true);
    if (otherIcon || look.mark != shown_.mark || look.markPicture != shown_.markPicture)
        showMark(look);
    if (otherIcon || look.pins != shown_.pins)
        showPins(look);
    showPlates(look);
    shown_ = std::move(look);
}

void MapObj::fadeIn()
{
    for (Node* const node : std::initializer_list<Node*>{overlay_, &body_, &signs_})
        if (node) {
            node->setOpacity(0);
            node->run(act::fadeIn(FADE));
        }
}

void MapObj::showTwinkleAni(bool on)
{
    // Kept even without an icon, as showIcon() reads it to start the effect on each icon it makes.
    twinkles_ = on;
    if (icon_)
        on ? clickAni(*icon_) : stopClickAni(*icon_);
}

void MapObj::showOverlay(const CellLook& look)
{
    drop(overlay_);
    if (look.overlay.empty())
        return;
    overlay_ = &addCentred(land_.occupyLayer(), look.overlay);
    overlay_->setPosition(body_.position());
    overlay_->setTint(look.overlayTint);
}

void MapObj::showIcon(const CellLook& look)
{
    drop(icon_);
    drop(company_);
    body_.setZOrder(look.footing.depthOf(tile_));
    if (look.icon.empty())
        return;
    icon_ = &body_.make<Sprite>(look.icon);
    icon_->setName("icon");
    icon_->setScale(look.iconScale);
    look.footing.stand(*icon_);
    showTwinkleAni(twinkles_);
    company_ = &body_.make<Node>();
    // One order serves the whole group: a halo puts it behind the picture, otherwise it stands at
    // 2, before the flag at 1.
    company_->setZOrder(look.halo ? -1 : FLAG_ORDER + 1);
    if (look.halo) {
        Sprite& halo = addCentred(*company_, "effect/glow-light");
        halo.setFit(Fit::Stretch);
        halo.setSize(cellSize * 1.1f);
        halo.setTint(*look.halo);
    }
    if (!look.figure.name.empty()) {
        Armature& figure = addPlaying(*company_, look.figure.name, "idle2");
        figure.setPosition(look.figure.place);
        figure.setScale(look.figure.scale);
    }
    if (look.shield)
        addPlaying(*company_, "waicheng_baohudun_kaijia", "Animation1").setPosition(look.footing.middle());
}

void MapObj::showFlag(const CellLook& look)
{
    drop(flag_);
    if (look.flag.empty())
        return;
    // A city, with side 2, has the small flag by its gate. A fort with 3 and the throne with 5
    // have a big one, which shakes and can be tapped.
    const bool big = look.footing.side > 2;
    const Vec2 bigPlace = look.footing.side == 3 ? FORT_FLAG_PLACE : THRONE_FLAG_PLACE;
    Image& flag = body_.make<Image>();
    flag_ = &flag;
    flag.setPictureAndSize(look.flag);
    flag.setName(big ? "Image_flagBig" : "Image_flag");
    flag.setAnchor({0.5f, 0});
    flag.setScale(big ? 1.2f : 0.6f);
    flag.setPosition(big ? bigPlace : SMALL_FLAG_PLACE);
    flag.setZOrder(FLAG_ORDER);
    if (!big)
        return;
    shakeTopBtn(flag);
    // It clears the view of who taps it, and what it waves over is chosen all the same.
    flag.onClick([&flag] { flag.setVisible(false); });
    flag.setSwallowing(false);
}

// Where signs hover.
float MapObj::top() const
{
    if (!icon_)
        return OPEN_LAND_SIGN;
    // How far the drawn part of the picture reaches above the anchor, before scaling. With a drawn
    // top of 200, an anchor of 0.5 and a height of 240 that is 80; at scale 1 signs then hover 64
    // above the icon's position, with 250 as the limit.
    const float height = icon_->picture()->drawn.top() - icon_->anchor().y * icon_->size().height;
    return std::min(icon_->position().y + 0.8f * height * icon_->scale().y, HIGHEST_SIGN);
}

void MapObj::showMark(const CellLook& look)
{
    constexpr Vec2 BOB{0, 10};
    constexpr Size FACE{72, 72};
    drop(mark_);
    if (look.mark.empty())
        return;
    mark_ = &signs_.make<Node>(look.mark);
    mark_->setPosition({0, top()});
    addPlaying(*mark_, look.mark, "idle");
    if (!look.markPicture.empty())
        addCentred(*mark_, look.markPicture).setSize(FACE);
    // Equal moves up and down bring the mark back to its place every 3 s.
    mark_->run(act::forever(act::sequence(act::moveBy(1.5s, BOB), act::moveBy(1.5s, -BOB))));
}

void MapObj::showPins(const CellLook& look)
{
    drop(pins_);
    if (look.pins.empty())
        return;
    pins_ = &signs_.make<Node>("pins");
    // Centres the row on the tile: three pins stand at -48, 0 and 48, two at -24 and 24. The early
    // return matters here too, as size() - 1 is unsigned and would wrap with no pins.
    float x = -PIN_STEP * float(look.pins.size() - 1) / 2;
    for (const std::string_view picture : look.pins) {
        Sprite& pin = pins_->make<Sprite>(picture);
        pin.setAnchor({0.5f, 0});
        pin.setScale(PIN_SCALE);
        // A pin grows up from its foot, so its scaled height is taken off the limit: at a height
        // of 100 the foot stays at 250 - 70 = 180 or lower.
        pin.setPosition({x, std::min(top(), HIGHEST_SIGN - pin.size().height * PIN_SCALE)});
        x += PIN_STEP;
    }
}

void MapObj::showPlates(const CellLook& look)
{
    if (look.name.empty() && !look.protection && !look.abandonment && !look.work)
        return drop(plates_);
    // Loaded once and then refilled, until a look has neither a name nor a timer.
    if (!plates_) {
        plates_ = &signs_.add(loadLayout("mapCell"));
        plates_->setAnchor({0.5f, 1});
    }
    plates_->setPosition(look.footing.frontCorner());
    const Form plates(*plates_);
    plates.setShown("nameBg", !look.name.empty());
    plates.setText("name", look.name);
    plates.the<Text>("name").setColourName(look.isOwn ? "bright" : "cream");
    showTime(plates, "Protect_TimeCount", "Protect_TimeText", look.protection, tr("MAPFORTOBJ_PROTECTTIME"));
    showTime(plates, "Image_countDown", "Countdown", look.abandonment);
    showTime(plates, "loadingBar", "Text_time", look.work);
    if (look.work)
        plates.countDown("LoadingBar_time", *look.work);
}

void MapObj::showTime(const Form& plates, std::string_view plate, std::string_view text,
                      const std::optional<EndTime>& end, std::string label) const
{
    plates.setShown(plate, end.has_value());
    Node& shown = plates.the<Node>(text);
    // The text node stays when its plate is hidden, so the countdown of an earlier look must be
    // stopped, or it would still call timeIsUp_ at its end.
    if (!end)
        return stopCountDown(shown);
    countDown(shown, {.end = *end, .then = timeIsUp_, .format = [label = std::move(label)](Millis left) {
                          return label + formartSecTime(left);
                      }});
}
