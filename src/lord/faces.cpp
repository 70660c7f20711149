#include "data/config/heroes.hpp"
#include "data/player/heroes.hpp"
#include "game/lord_card.hpp"
#include "lord/screens.hpp"
#include "model/lord.hpp"
#include "net/msg/account.hpp"
#include "rules/hero_growth.hpp"

namespace lord {
namespace {

// The plain portrait, then the heroes by quality and power.
std::vector<HeroId> faces()
{
    const Config& config = session().config;
    const auto& heroes = session().user.get<HeroesPart>().servant;
    std::vector<HeroId> ids;
    for (const auto& [id, hero] : heroes)
        ids.push_back(id);
    std::ranges::stable_sort(ids, std::greater(), [&](HeroId id) {
        return std::pair(config[id].quality, getPower(config, heroes.at(id)));
    });
    ids.insert(ids.begin(), HeroId());
    return ids;
}

} // namespace

SelectLeaderIconsView::SelectLeaderIconsView()
    : Screen("SelectLeaderIconsView", {.popIn = "bg"}), selection_(lordsFace())
{
    const std::vector<HeroId> entries = faces();
    auto& table = the<TableView>("ScrollView_1");
    showEach(table, entries, [this](const Form& entry, HeroId hero) { showEntry(entry, hero); });
    table.mark(int(std::ranges::find(entries, selection_) - entries.begin()));
    table.onTap([this, &table, entries](int index) {
        selection_ = entries[std::size_t(index)];
        hasChosen_ = true;
        table.mark(index);
        table.refresh();
    });
    setShown("Text_hint", entries.size() == 1);
}

void SelectLeaderIconsView::showEntry(const Form& entry, HeroId hero) const
{
    showFace(entry, hero);
    entry.setShown("Image_gou", hero == selection_);
}

void SelectLeaderIconsView::onExit()
{
    if (hasChosen_) // or it would take back a choice whose answer is still to come
        session().send(msg::msgLordChargeIcon(AvatarId(selection_.number())));
    Screen::onExit();
}

} // namespace lord
