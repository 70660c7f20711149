#include "display/display.hpp"

#include "data/texts.hpp"
#include "engine/scene/stage.hpp"
#include "kit/countdown.hpp"
#include "kit/icons.hpp"
#include "kit/screen.hpp"
#include "model/feature_buttons.hpp"

#include <algorithm>
#include <map>

namespace {

constexpr std::string_view NAME = "display";
constexpr int HIGHEST_HINT = 99;
constexpr Seconds RETREAT(0.15);
constexpr int RETREATS = 0xD15; // the key of the action

// All but the upper row, which tells what the lord is and has.
constexpr std::string_view RETREATING[]{"Panel_lord", "Panel_left", "Panel_right", "Node_alarm", "Panel_20"};

// Where the buttons of a place stand in the frame, and the layout of each.
struct Tray
{
    DisplayPlace place;
    std::string_view holder;
    std::string_view layout;
};
constexpr Tray TRAYS[]{
    {DisplayPlace::Menu, "Node_menu", "hudMenu"},       {DisplayPlace::Way, "Node_way", "hudWay"},
    {DisplayPlace::Alarm, "Node_alarm", "hudAlarm"},    {DisplayPlace::Activities, "Node_buttons", "hudTool"},
    {DisplayPlace::Offers, "Panel_offers", "hudOffer"}, {DisplayPlace::Tools, "Panel_tools", "hudSideTool"},
    {DisplayPlace::Buffs, "Panel_buffs", "hudBuff"},
};
// The frame's own buttons, which show nothing but that they lead somewhere.
constexpr std::string_view PLUS_SIGNS[]{"rechargeBtn", "addfarmerBtn"};

Node& addToTray(const Form& frame, const DisplayButton& button)
{
    const Tray& tray = *std::ranges::find(TRAYS, button.place, &Tray::place);
    Node& node = frame.the(tray.holder).add(loadLayout(tray.layout));
    node.setName(button.name);
    if (!button.icon.empty())
        Form(node).setPicture("Image_icon", concat("icon/", button.icon));
    if (Text* const caption = node.find<Text>("Text_name"))
        caption->setText(button.caption.empty() ? "" : tr(button.caption));
    return node;
}

bool isDue(const DisplayButton& button)
{
    return (button.feature == OpenButtonID_None || isFeatureOpen(button.feature)) &&
           (!button.shows || button.shows());
}

void join(Hint& all, const Hint& one)
{
    if (one.kind > all.kind)
        all = one;
    else if (one.kind == all.kind)
        all.count += one.count;
}

// A button without room for a number shows a dot in its place.
void showHint(const Node& button, const Hint& hint)
{
    Panel* const badge = button.find<Panel>("Image_hint");
    const bool counts = badge && (hint.kind == Hint::Number || hint.kind == Hint::Quiet);
    if (Panel* const dot = button.find<Panel>("Image_mark")) {
        dot->setVisible(!counts && hint.kind >= Hint::New);
        dot->setLook(hint.kind == Hint::New ? "dot-new" : "dot");
    }
    if (badge)
        badge->setVisible(counts);
    if (counts) {
        badge->setLook(hint.kind == Hint::Quiet ? "tip" : "tip-red");
        Form(*badge).setText("Text_count", std::min(hint.count, HIGHEST_HINT));
    }
}

} // namespace

Display* currentDisplay()
{
    return session().device.stage.scene().find<Display>(NAME);
}

Display::Display(Size window, DisplayScenes scene, const DisplayContents& contents)
    : Node(NAME), scene_(scene), layout_(add(loadLayout("cityScene"))), hints_(contents.hints)
{
    setSize(window);
    for (const std::string_view name : PLUS_SIGNS)
        Form(layout_).setShown(name, false);
    parts_.make(*this, scene);
    addButtons(contents.buttons);
    keepFresh([this] { switchButtons(); });
    on<WindowsChanged>([this](const WindowsChanged& windows) { retreat(windows.any); });
}

void Display::retreat(bool away)
{
    away_ = away;
    lift(false);
    for (const std::string_view name : RETREATING)
        Form(layout_).the<Node>(name).run(act::fadeTo(RETREAT, away ? 0 : 1), RETREATS);
}

void Display::showArrivals(Seconds time)
{
    if (!away_)
        return;
    lift(true);
    lowering_ = after(time, [this] { lift(false); });
}

// What has faded must not be tapped through the window.
void Display::lift(bool up)
{
    if (std::exchange(lifted_, up) == up)
        return;
    setZOrder(up ? MAXZORDER + 1 : 0);
    Form(layout_).setShown("Panel_fade", !up);
    for (const std::string_view name : RETREATING)
        Form(layout_).setShown(name, !up);
    switchButtons();
}

void Display::onExit()
{
    parts_.clear();
    endAll();
}

void Display::onTap(Node& widget, std::function<void()> call)
{
    Form(*widget.parent()).onClick(widget.name(), [&widget, call = std::move(call)] {
        session().signals.raise(DisplayTapped{&widget});
        call();
    });
}

void Display::ResUIAction(std::string_view resource)
{
    Node& icon = Form(layout_).the<Node>(concat("icon_", resource));
    icon.run(act::sequence(act::scaleTo(1s, 1.5f), act::scaleTo(1s, 1)), 1);
}

void Display::showBottom(bool shown)
{
    Form(layout_).setShown("Panel_20", shown);
    session().device.stage.windowsChanged(); // a building's options, or a stronghold's card, take its place
}

void Display::makeRoom(bool made)
{
    showBottom(!made);
    Form(layout_).setShown("Panel_left", !made);
}

// --- Buttons ---

void Display::addButtons(std::vector<DisplayButton> buttons)
{
    std::erase_if(buttons, [this](const DisplayButton& button) { return !(button.scenes & scene_); });
    std::ranges::stable_sort(buttons, {}, [](const DisplayButton& button) {
        return button.place == DisplayPlace::Activities ? -button.order : button.order;
    });
    const Form frame(layout_);
    for (const DisplayButton& button : buttons) {
        const bool framed = button.place == DisplayPlace::Frame;
        Node& node = framed ? frame.the<Node>(button.name) : addToTray(frame, button);
        if (button.open)
            onTap(framed ? node : Form(node).the<Node>("Button_open"), button.open);
        if (button.made)
            button.made(node);
        buttons_.push_back({button, &node});
    }
}

Node* Display::buttonOf(OpenButtonID feature) const
{
    const auto found =
        std::ranges::find(buttons_, feature, [](const Placed& placed) { return placed.button.feature; });
    return found == buttons_.end() ? nullptr : found->node;
}

void Display::switchButtons()
{
    for (const auto& [button, node] : buttons_) {
        node->setVisible(isDue(button));
        if (node->visible() && button.face)
            showFace(*node, button.face());
    }
    for (const Tray& tray : TRAYS) {
        Panel& holder = Form(layout_).the(tray.holder);
        holder.setVisible(std::ranges::any_of(holder.children(), &Node::visible));
    }
    showHints();
}

void Display::showFace(Node& node, const ButtonFace& face)
{
    const Form form(node);
    if (!face.picture.empty())
        form.setPicture("Image_icon", face.picture);
    if (Panel* const cell = node.find<Panel>("Image_quality"))
        cell->setLook(face.quality > 0 ? getQuality(face.quality) : "bare");
    if (Node* const time = node.find("Panel_time"))
        time->setVisible(face.end || face.endless);
    if (Node* const name = node.find("Panel_name"))
        name->setVisible(!face.end);
    if (face.endless) {
        stopCountDown(form.the<Node>("Text_time"));
        form.setText("Text_time", "--:--:--");
    }
    if (!face.end)
        return;
    // What was over before has had its turn.
    const bool runs = !face.end->over(session().device.clock);
    form.countDown("Text_time", *face.end, [this, runs] {
        if (runs)
            switchButtons();
    });
}

void Display::showHints()
{
    std::map<std::string_view, Hint> joined;
    for (const DisplayHint& hint : hints_)
        join(joined[hint.button], hint.ask());
    for (const auto& [name, hint] : joined)
        if (const Node* const button = layout_.find(name))
            showHint(*button, hint);
}
