#include "kit/screen.hpp"

#include "data/texts.hpp"
#include "engine/scene/stage.hpp"
#include "kit/costs.hpp"
#include "kit/motion.hpp"

#include <algorithm>
#include <ranges>

namespace {

const Placement& fillsParent()
{
    static const auto ALL = [] {
        Placement placement;
        placement.across.fills = placement.up.fills = true;
        return placement;
    }();
    return ALL;
}

std::vector<Screen*> screensOn(const Node& scene)
{
    std::vector<Screen*> screens;
    for (const NodePtr& child : scene.children())
        if (auto* const screen = dynamic_cast<Screen*>(child.get()))
            screens.push_back(screen);
    return screens;
}

// Screens beneath a page can't be seen anyway. They come back when it closes.
void showUncovered(const Node& scene, const Screen* leaving = nullptr)
{
    bool covered = false, windows = false;
    for (Screen* const screen : screensOn(scene) | std::views::reverse) {
        if (screen == leaving || !screen->stage()) // those that it closes with itself have left already
            continue;
        screen->setVisible(!covered);
        covered = covered || screen->coversOthers();
        windows = windows || screen->box();
    }
    session().signals.raise(WindowsChanged{windows});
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
    : Panel(layout.substr(0, layout.find(".layout"))), Form(static_cast<Node&>(*this)), popIn_(setup.popIn),
      layer_(setup.layer)
{
    setPlacement(std::make_shared<const Placement>(fillsParent()));
    Panel& backdrop = add(loadLayout(layout));
    if (find("Button_close"))
        onClick("Button_close", [this] { close(); });
    if (!popIn_.empty() && setup.backdropCloses)
        backdrop.onClick([this] { close(); });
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

bool Screen::coversOthers() const
{
    return box() && box()->look().starts_with("window");
}

void Screen::onEnter()
{
    start(preloadPictures(*this));
    if (parent() != &stage()->scene())
        return; // a page: its holder gives it its size
    fillStage();
    keep(stage()->resized.add([this](Size) { fillStage(); }));
}

void Screen::onExit()
{
    endAll();
    if (parent() == &stage()->scene())
        showUncovered(*parent(), this);
}

void Screen::fillStage()
{
    setSize(stage()->size());
}

void Screen::send(const Request& request, Sending sending)
{
    ask(request, {}, std::move(sending));
}

void Screen::ask(const Request& request, OnReply then, Sending sending)
{
    Node* const locks = sending.locks.empty() ? tappedWidget().get() : &the<Node>(sending.locks);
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
    place.add(std::move(page));
    place.arrange();
}

void Screen::showMessageDialog(std::string_view text, OnAnswer answer, const DialogLook& look)
{
    ownScreen(&::showMessageDialog(text, std::move(answer), look));
}

void Screen::confirm(std::string_view text, std::function<void()> then)
{
    showMessageDialog(text, [then = std::move(then)](Choice choice) {
        if (choice == Choice::Ok)
            then();
    });
}

void Screen::confirmDiamonds(std::optional<std::int64_t> price, std::function<void()> then, Spending kind)
{
    ownScreen(::confirmDiamonds(price, std::move(then), kind));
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
    showUncovered(scene);
    if (Node* const box = shown.box())
        showLayer(shown, *box);
    return shown;
}
