// The editor of a preset: soldiers and up to four heroes, for marches to take with one tap. The device keeps
// presets; the server knows nothing of them.
#include "data/settings_records.hpp"
#include "data/texts.hpp"
#include "engine/base/find.hpp"
#include "game/hero_card.hpp"
#include "game/march_pieces.hpp"
#include "game/open/troops.hpp"
#include "kit/fraction.hpp"
#include "kit/pieces.hpp"
#include "kit/screen.hpp"
#include "kit/soldier_cell.hpp"
#include "kit/tips.hpp"
#include "model/heroes.hpp"
#include "troops/pieces.hpp"

#include <algorithm>
#include <array>

namespace troops {
namespace {

constexpr int SLOTS = 4;

class QuickTroops : public Screen
{
public:
    explicit QuickTroops(int number)
        : Screen("quickTroopsView", {.popIn = "bg"}), number_(number), heroes_(ownHeroes())
    {
        initData();
        initHeros();
        for (int slot = 1; slot <= SLOTS; ++slot)
            onClick(numbered("Panel_Icon", slot), [this] { showHeroList(); });
        for (const std::string_view way : {"Panel_HeroList", "Button_heroesDone"})
            onClick(way, [this] { setShown("Panel_HeroList", false); });
        onClick("Button_Battle", [this] { save(); });
        setShown("Text_nobody", rows_.empty());
        the<TableView>("Panel_list").show(int(rows_.size()), [this](Node& row, int index) {
            showRow(Form(row), index);
        });
        updateInfoWithServant();
    }

private:
    // What the lord no longer has drops out.
    void initData()
    {
        const auto* const saved = findIn(army().quickTroops, number_);
        for (const auto& [kind, owned] : army().soldierData) {
            if (session().config[kind].isTrap())
                continue;
            rows_.push_back(kind);
            const bool named = saved && saved->contains(kind);
            chosen_[kind] = named ? std::clamp<std::int64_t>(saved->at(kind), 0, owned) : 0;
        }
        std::ranges::stable_sort(rows_, std::greater(),
                                 [](SoldierId id) { return session().config[id].level; });
    }

    void initHeros()
    {
        if (const auto* const saved = findIn(army().quickHeros, number_))
            for (const auto& [slot, hero] : *saved)
                if (ownHero(hero) && !isSlotted(hero))
                    join(hero);
    }

    // --- Soldiers ---

    void showRow(const Form& row, int index)
    {
        const SoldierId kind = rows_[std::size_t(index)];
        const int owned = int(army().countOf(kind));
        showSoldier(row.the("Panel_soldier"), kind);
        row.setText("Text_speed", session().config[kind].speed);
        showAmountSlider(row.the("Panel_amount"),
                         {.lowest = 0, .highest = owned, .value = int(chosen_[kind])},
                         [this, row, kind](int count) {
                             row.setText("Text_count", count);
                             if (std::exchange(chosen_[kind], count) != count) // not only shown
                                 updateMaxTroops();
                         });
        row.onClick("Button_icon", [this, kind, owned, index] {
            chosen_[kind] = chosen_[kind] > 0 ? 0 : owned;
            the<TableView>("Panel_list").refresh(index);
            updateMaxTroops();
        });
    }

    [[nodiscard]] static const Properties& lords() { return session().user.lord.propertyValue; }
    [[nodiscard]] std::int64_t limit() const
    {
        return army().maxTroopsNum + moreSoldiersBy(skillsOf(slots_));
    }

    void updateMaxTroops()
    {
        const Config& config = session().config;
        const std::int64_t total = sumOf(chosen_);
        setText("Text_TroopsNum", fraction(total, limit()));
        the<Bar>("Bar_troops").setLook(total > limit() ? "bar-red" : "bar-teal");
        the<Bar>("Bar_troops").setPercent(percentOf(total, limit()));
        setText("Text_Weight", loadOf(config, chosen_, carryFactor(lords(), skillsOf(slots_))));
        setText("Text_SpeedNum", slowestSpeed(config, chosen_));
        setText("Text_AttackNum", attackFigure(chosen_, slots_));
        showParade(the("Panel_troops"), chosen_);
    }

    // --- Heroes ---

    [[nodiscard]] bool isSlotted(HeroId hero) const { return std::ranges::count(slots_, hero) > 0; }

    bool join(HeroId hero)
    {
        const auto empty = std::ranges::find(slots_, HeroId());
        if (empty != slots_.end())
            *empty = hero;
        return empty != slots_.end();
    }

    void showHeroList()
    {
        setShown("Panel_HeroList", true);
        setShown("Text_noHeroes", heroes_.empty());
        auto& table = the<TableView>("Table_heroes");
        table.show(int(heroes_.size()), [this](Node& card, int index) {
            const HeroId hero = heroes_[std::size_t(index)];
            showHeroCard(card, heroAsShown(hero), {.state = false, .selected = isSlotted(hero)});
        });
        table.onTap([this](int index) { toggle(heroes_[std::size_t(index)]); });
    }

    void toggle(HeroId hero)
    {
        if (isSlotted(hero))
            std::ranges::replace(slots_, hero, HeroId());
        else if (!join(hero))
            return showTips(tr("CN2_10311"), Tip::Red);
        the<TableView>("Table_heroes").refresh();
        updateInfoWithServant();
    }

    void updateInfoWithServant()
    {
        const bool more = SLOTS - std::ranges::count(slots_, HeroId()) < std::ssize(heroes_);
        for (int slot = 1; slot <= SLOTS; ++slot)
            showHeroSlot(the(numbered("Panel_Icon", slot)), slots_[std::size_t(slot - 1)], more);
        setText("Text_ATKNum", getHerosAttack(slots_));
        updateMaxTroops();
    }

    void save()
    {
        if (sumOf(chosen_) > limit())
            return showTips(tr("TID_THAN_MAX_SOLDIER"), Tip::Red);
        army().quickTroops[number_] = chosen_;
        auto& leaders = army().quickHeros[number_] = {};
        for (int slot = 1; slot <= SLOTS; ++slot)
            if (const HeroId hero = slots_[std::size_t(slot - 1)])
                leaders[slot] = hero;
        saveTroopPresets(session().device.settings, army());
        session().changed();
        showTips(tr("QUICKTROOPS_SAVE_SUCCESS"));
        close();
    }

    const int number_;
    const std::vector<HeroId> heroes_; // busy ones too: a preset is for later
    std::array<HeroId, SLOTS> slots_{};
    std::vector<SoldierId> rows_;
    SoldierCounts chosen_;
};

const Provides editor(openQuickTroops, [](int number) { open<QuickTroops>(number); });

} // namespace
} // namespace troops
