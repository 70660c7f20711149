#include "kit/screen.hpp"

#include "data/texts.hpp"
#include "engine/scene/stage.hpp"
#include "kit/costs.hpp"
#include "kit/motion.hpp"

#include <algorithm>
#include <ranges>

namespace {

std::vector<Screen*> screensOn(const Node& scene)
{
    std::vector<Screen*> screens;
    for (const NodePtr& child : scene.children())
        if (auto* const screen = dynamic_cast<Screen*>(child.get()))
            screens.push_back(screen);
    return screens;
}

Node* ribbonOf(const Screen& screen)
{
    const Panel* const box = screen.box();
    return box ? box->find("Panel_ribbon") : nullptr;
}

// One title half above another can't be read.
bool hidesRibbon(const Screen& above, const Node& ribbon)
{
    const Node* const own = ribbonOf(above);
    return own && own->boundsOnStage().overlaps(ribbon.boundsOnStage());
}

// What can't be seen anyway isn't drawn.
void showUncovered(const Node& scene, const Screen* leaving = nullptr)
{
    std::vector<Screen*> screens = screensOn(scene);
    // Those that the leaving one closes with itself have left already.
    std::erase_if(screens, [leaving](const Screen* screen) { return screen == leaving || !screen->stage(); });
    for (auto screen = screens.begin(); screen != screens.end(); ++screen) {
        const std::ranges::subrange above(screen + 1, screens.end());
        (*screen)->setVisible(
            std::ranges::none_of(above, [&](const Screen* other) { return other->covers(**screen); }));
        if (Node* const ribbon = ribbonOf(**screen))
            ribbon->setVisible(std::ranges::none_of(
                above, [&](const Screen* other) { return hidesRibbon(*other, *ribbon); }));
    }
    session().device.stage.windowsChanged();
    session().signals.raise(WindowsChanged{std::ranges::any_of(screens, &Screen::box)});
}

// The one that the player has tapped into.
Screen* askingScreen()
{
    const Weak<Node> tapped = tappedWidget();
    for (Node* place = tapped.get(); place && place->stage(); place = place->parent())
        if (auto* const screen = dynamic_cast<Screen*>(place))
            return screen;
    return nullptr;
}

// The cross in the window's corner, by whatever name the layout calls it.
const Button* crossOf(const Node& node)
{
    const auto* const button = dynamic_cast<const Button*>(&node);
    if (button && button->look() == "close")
        return button;
    for (const NodePtr& child : node.children())
        if (const Button* const cross = crossOf(*child))
            return cross;
    return nullptr;
}

// The light comes back softly, so that a window doesn't end with a cut.
void fadeShade(const Screen& screen)
{
    const auto* const backdrop = dynamic_cast<const Panel*>(screen.children().front().get());
    if (!backdrop)
        return;
    auto& shade = screen.parent()->make<Panel>();
    shade.setLook(backdrop->look());
    shade.setSize(backdrop->size());
    shade.setZOrder(screen.layer());
    shade.run(act::sequence(act::fadeOut(0.15s), act::removeSelf()));
}

} // namespace

Screen::Screen(std::string_view layout, const ScreenSetup& setup)
    : Panel(layout), Form(static_cast<Node&>(*this)), popIn_(setup.popIn), layer_(setup.layer)
{
    setPlacement(fillsParent());
    Panel& backdrop = add(loadLayout(layout));
    if (const Button* const cross = crossOf(backdrop))
        onClick(cross->name(), [this] { close(); });
    if (!popIn_.empty() && setup.backdropCloses)
        backdrop.onClick([this] { close(); });
    if (Screen* const asker = setup.closesWithAsker ? askingScreen() : nullptr)
        asker->ownScreen(this);
}

void Screen::close()
{
    if (box() && stage() && parent() == &stage()->scene() && visible())
        fadeShade(*this);
    remove();
}

Panel* Screen::box() const
{
    return popIn_.empty() ? nullptr : &the<Panel>(popIn_);
}

bool Screen::covers(const Screen& beneath) const
{
    constexpr float RIM = 80; // a frame around a frame isn't worth a look
    const Panel *const own = box(), *const other = beneath.box();
    if (!own || !other || !own->look().starts_with("window"))
        return false;
    const Rect area = own->boundsOnStage(), inner = other->boundsOnStage();
    return area.x <= inner.x + RIM && area.y <= inner.y + RIM && area.right() >= inner.right() - RIM &&
           area.top() >= inner.top() - RIM;
}

void Screen::onEnter()
{
    start(preloadPictures(*this));
    if (parent() != &stage()->scene())
        return; // a page: its holder gives it its size
    setSize(stage()->size());
    keep(stage()->resized.add([this](Size size) { setSize(size); }));
}

void Screen::onExit()
{
    endAll();
    if (parent() == &stage()->scene() && parent()->stage()) // the scene itself stays
        showUncovered(*parent(), this);
}

void Screen::send(const Request& request, Sending sending)
{
    ask(request, {}, std::move(sending));
}

void Screen::ask(const Request& request, OnReply then, Sending sending)
{
    Node* const locks = sending.locks.empty() ? tappedWidget().get() : &the<Node>(sending.locks);
    if (sending.closes)
        then = [this, then = std::move(then)](const Content& reply) {
            if (then)
                then(reply);
            close();
        };
    keepUntilOver([&](auto over) {
        sending.ended = [over, call = std::move(sending.ended)](Outcome outcome) {
            over();
            if (call)
                call(outcome);
        };
        return askServer(request, std::move(then), locks, std::move(sending));
    });
}

void Screen::ownScreen(Screen* child)
{
    if (child)
        keep(Scoped([child = Weak<Screen>(child)] {
            if (child)
                child->close();
        }));
}

void Screen::placePage(std::string_view holder, std::unique_ptr<Screen> page)
{
    Panel& place = the<Panel>(holder);
    for (Screen* const former : screensOn(place))
        former->close();
    page->setSize(place.inside().size()); // it may scroll to its newest line as it enters
    place.add(std::move(page));
    place.arrange();
}

void Screen::showMessageDialog(std::string_view text, OnAnswer answer, const DialogSetup& setup)
{
    ownScreen(&::showMessageDialog(text, std::move(answer), setup));
}

void Screen::confirm(std::string_view text, std::function<void()> then, AsLongAs asLongAs)
{
    ownScreen(&::confirm(text, std::move(then), std::move(asLongAs)));
}

void Screen::confirmDiamonds(std::optional<std::int64_t> price, std::function<void()> then, AsLongAs asLongAs,
                             Spending kind)
{
    ownScreen(::confirmDiamonds(price, std::move(then), std::move(asLongAs), kind));
}

void Screen::confirmPrice(const PriceNow& price, std::function<void()> then)
{
    ownScreen(::confirmPrice(price, std::move(then)));
}

void Screen::pickNumber(int highest, std::function<void(int)> then)
{
    const std::string sure = tr("TID_COMMON_SURE"), cancel = tr("TID_COMMON_CANCEL");
    ownScreen(&showMessageDialogSelectNum(highest, std::move(then), {.confirm = sure, .cancel = cancel}));
}

bool Screen::checkEnough(const Stock& price)
{
    ownScreen(tellShortage(price));
    return isEnough(price);
}

// --- The screens on the running scene ---

std::vector<Screen*> openScreens()
{
    return screensOn(session().device.stage.scene());
}

void closeScreens()
{
    for (Screen* const screen : openScreens())
        screen->close();
}

Screen& showScreen(std::unique_ptr<Screen> screen)
{
    Node& scene = session().device.stage.scene();
    screen->setZOrder(screen->layer());
    Screen& shown = scene.add(std::move(screen));
    if (Node* const box = shown.box())
        showLayer(shown, *box);
    showUncovered(scene); // it may open beneath another
    return shown;
}
