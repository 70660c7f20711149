#include "archaeology/enhancing.hpp"
#include "data/texts.hpp"
#include "engine/anim/armature.hpp"
#include "game/gear_pieces.hpp"
#include "kit/tips.hpp"
#include "model/finds.hpp"
#include "net/msg/items.hpp"

namespace archaeology {
namespace {

// The armatures of a roll with their movements, one after the other.
constexpr std::pair<std::string_view, std::string_view> ROLL_EFFECT[]{{"EnchantScroll", "Animation"},
                                                                      {"EnchantBreak", "Animation"},
                                                                      {"EnchantBreak", "AnimationReverse"},
                                                                      {"EnchantLight", "Animation"}};

std::string magicText(double value)
{
    return attributeValueText(value, AttributeKind::Magic);
}

// All that a scroll can roll.
class AdditionRollFullView : public Screen
{
public:
    explicit AdditionRollFullView(ItemId scroll) : Screen("AdditionRollFullView", {.popIn = "bg"})
    {
        const std::vector<const AdditionRollRow*> pool = rollPool(session().config, scroll);
        setText("Text_title", session().config[scroll].name);
        showEach(the<ListView>("ListView_cells"), pool, [](const Form& row, const AdditionRollRow* roll) {
            row.setText("Text_itemName", propertyName(roll->addProperty));
            row.setText("Text_itemNum", concat(magicText(roll->min), " – ", magicText(roll->max)));
        });
    }
};

} // namespace

// A stray tap beside it would throw away a roll that has been paid for.
AdditionAttribView::AdditionAttribView(StackId artifact, ItemId scroll)
    : Screen("AdditionAttribView", {.popIn = "bg", .backdropCloses = false}), uid_(artifact), scroll_(scroll)
{
    showItem(the("image_rell_icon"), scroll, {}, ItemTap::Name);
    onClick("btn_search", [this] { openChild<AdditionRollFullView>(scroll_); });
    onClick("btn_addtion", [this] { roll(); });
    onClick("Button_cancel", [this] { enter(State::Ready); });
    onClick("Button_confirm", [this] {
        const auto taken = [this](const Content&) {
            showsRolled_ = false;
            enter(State::Ready);
        };
        ask(msg::determineBookEquipAddtion(uid_), taken, {.waits = true});
    });
    // The scroll is spent, however late the answer comes.
    on(MsgCode::MSG_EQUIPADDITION, [this](const Content& c) {
        if (StackId(c["itemUid"].toInt()) != uid_)
            return;
        showsRolled_ = true;
        enter(State::Rolling);
        playAdditionAnimation(0);
    });
    keepFresh([this] { updateEquipAttributes(); });
}

void AdditionAttribView::enter(State state)
{
    state_ = state;
    updateEquipAttributes();
}

void AdditionAttribView::updateEquipAttributes()
{
    const EtcItemData* const artifact = findOf(uid_);
    if (!artifact)
        return close();
    // A piece that the server has told anew has nothing left to decide on.
    if (state_ == State::Deciding && artifact->tmpPro.empty())
        state_ = State::Ready;
    const bool showsRolled = showsRolled_ && !artifact->tmpPro.empty();
    const std::int64_t scrolls = getArchItemHaveNum(scroll_);
    setText("text_scroll_num", scrolls);
    the<Text>("text_scroll_num").setColourName(showsRolled || scrolls > 0 ? "light-green" : "light-red");
    showGearCell(the("image_item_icon"), uid_);
    setText("Text_name", session().config[artifact->defid].name);
    showList("list_cur_att", artifact->pro);
    showList("list_new_att", showsRolled ? artifact->tmpPro : std::vector<Attribute>());
    the<Node>("list_new_att").setOpacity(state_ == State::Ready ? 0.5f : 1);
    setShown("Text_noMagic", artifact->pro.empty());
    setShown("Text_noRoll", !showsRolled);
    setShown("btn_addtion", state_ == State::Ready);
    setShown("Button_confirm", state_ == State::Deciding);
    setShown("Button_cancel", state_ == State::Deciding);
}

void AdditionAttribView::showList(std::string_view list, const std::vector<Attribute>& attributes)
{
    showEach(the<ListView>(list), attributes, [](const Form& row, const Attribute& attribute) {
        const auto& [property, value] = attribute;
        row.setText("Text_itemName", propertyName(property));
        row.setText("Text_itemNum", magicText(value));
    });
}

void AdditionAttribView::roll()
{
    if (getArchItemHaveNum(scroll_) <= 0)
        return showTips(tr("ADDITIONATTRIBVIEW_TIPS_P1"));
    send(msg::bookEquipAddtion(uid_, scroll_), {.waits = true});
}

void AdditionAttribView::playAdditionAnimation(std::size_t step)
{
    Panel& holder = the("node_attribute");
    holder.removeChildren();
    if (step == std::size(ROLL_EFFECT))
        return enter(State::Deciding);
    auto& effect = holder.make<Armature>(ROLL_EFFECT[step].first);
    effect.setPosition(holder.bounds().centre());
    effect.play(ROLL_EFFECT[step].second);
    after(effect.length(), [this, step] { playAdditionAnimation(step + 1); });
}

} // namespace archaeology
