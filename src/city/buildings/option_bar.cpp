#include "city/buildings/option_bar.hpp"

#include "city/city_view.hpp"
#include "data/player/guide.hpp"
#include "data/texts.hpp"
#include "display/display.hpp"
#include "display/unlock.hpp"
#include "kit/guide.hpp"
#include "kit/keyboard.hpp"
#include "kit/motion.hpp"
#include "kit/screen.hpp"

#include <algorithm>
#include <utility>

namespace {

const InCity<OptionBar> optionBar;

constexpr Seconds SLIDE(0.3);
constexpr float BELOW = 166;

void slideUp(Node& node)
{
    const Vec2 place = node.position();
    node.setPosition(place - Vec2{0, BELOW});
    node.run(act::moveTo(SLIDE, place), 1);
}

} // namespace

OptionBar::OptionBar(CityView& theCity)
    : CityFeature(theCity), bar_(theCity.add(loadLayout("buildingOptMenuLayer")))
{
    bar_.setVisible(false);
    city().maplayer().onTap([this](Vec2) { clearnButton(); });
    city().maplayer().onDrag([this] { clearnButton(); });
    on<DisplayTapped>([this](const DisplayTapped&) { clearnButton(); });
    on<FeaturePresented>([this](const FeaturePresented&) { clearnButton(); });
    on<EscapePressed>([this](const EscapePressed&) {
        if (!session().user.get<GuidePart>().isCurrentInGuideState) // which may wait for a tap on the bar
            clearnButton();
    });
    every(Seconds(0), [this] {
        // A question about an option, or its refusal, leaves the bar where it is.
        const auto isWindow = [](const Screen* screen) { return screen->layer() < MESSAGE_ORDER; };
        if (contents_ && std::ranges::any_of(openScreens(), isWindow))
            clearnButton();
    });
    every(Seconds(1), [this] { refresh(); });
    on<DataChanged>([this](const DataChanged&) { refresh(); });
}

bool OptionBar::show(const OnPlot& selected, std::function<BarContents()> contents)
{
    if (contents_ && selected_.get() == &selected.picture())
        return false;
    clearnButton();
    selected_ = Weak<Node>(&selected.picture());
    clickAni(selected.picture());
    showSigns(&selected.signs());
    contents_ = std::move(contents);
    bar_.setVisible(true);
    doLayout(bar_, city().size());
    refresh();
    if (contents_) {
        city().display().showBottom(false);
        slideUp(*bar_.find("Panel_options"));
        announce(GuideEvent::OptionBarFilled, &bar_);
    }
    return true;
}

void OptionBar::clearnButton()
{
    if (!std::exchange(contents_, nullptr))
        return;
    if (selected_)
        stopClickAni(*selected_);
    showSigns(nullptr);
    bar_.setVisible(false);
    bar_.find("menus")->removeChildren();
    shown_.clear();
    city().display().showBottom(true);
}

// All of them for nullptr.
void OptionBar::showSigns(const Node* only)
{
    for (const NodePtr& sign : city().maplayer().signLayer().children())
        sign->setVisible(!only || sign.get() == only);
}

void OptionBar::refresh()
{
    if (!contents_)
        return;
    const BarContents now = contents_();
    if (now.title.empty())
        return clearnButton();
    const Form form(bar_);
    form.setText("buildName", now.title);
    std::vector<std::string_view> ids;
    for (const BarButton& button : now.buttons)
        ids.push_back(button.id);
    if (ids != shown_) {
        shown_ = ids;
        fill(now.buttons);
    }
    for (const BarButton& button : now.buttons) {
        const Form of(form.the<Node>(button.id));
        of.setShown("buttonAni", button.highlighted);
        of.setShown("Panel_price", button.price.value_or(0) > 0);
        of.setText("Text_price", button.price.value_or(0));
        of.setText("Text_name", tr(button.caption.key));
        of.the<Text>("Text_name").setColourName(button.caption.colour);
        of.setShown("Text_name", !button.end);
        of.setShown("Text_time", button.end.has_value());
        if (button.end)
            of.countDown("Text_time", *button.end);
    }
}

void OptionBar::fill(const std::vector<BarButton>& buttons)
{
    const Form form(bar_);
    Panel& row = form.the("menus");
    row.removeChildren();
    for (const BarButton& button : buttons) {
        Node& node = row.add(copyOf(form.the("Template_option")));
        node.setName(button.id);
        const Form of(node);
        of.setPicture("Image_icon", button.icon);
        of.onClick("Button_open", button.then);
    }
}
