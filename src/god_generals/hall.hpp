// The hall of the god-generals: its pages, and the pieces that they share.
#pragma once

#include "data/config/god_gifts.hpp"
#include "kit/screen.hpp"
#include "model/fort_heroes.hpp"
#include "model/god_book.hpp"

namespace god_generals {

// Each shows what the record holds.
[[nodiscard]] std::unique_ptr<Screen> makeTrialPage(FortId fort);
[[nodiscard]] std::unique_ptr<Screen> makeBookPage();
[[nodiscard]] std::unique_ptr<Screen> makeOrdersPage();
[[nodiscard]] std::unique_ptr<Screen> makeRecruitsPage();
void closeHall();

[[nodiscard]] GodBookPart& book();
[[nodiscard]] const FortHeroesPart& heroes();
[[nodiscard]] std::int64_t ownedOf(ItemId item); // in the bag

// Fills a trainCost, and hides it where no such item is needed.
void showSpecialItem(Node& cost, ItemId item, std::int64_t need);
// Fills Image_sky and Image_hero.
void showGodGeneral(const Form& page, int icon, bool grey = false);
void showStars(Node& row, int halves, bool grey = false);
// Fills a row with those of a level of the book. `next` is marked as the one that the next level opens.
void showSkills(Node& row, const HeroBookRow& level, GodSkillId next = {});

// The three bonuses of the book, in percent.
struct BookBonus
{
    std::string_view widget;
    std::string_view name; // a text's key
    double HeroBookRow::*plus;
};
extern const std::array<BookBonus, 3> BOOK_BONUSES;
// Fills a godBonus.
void showBonus(const Form& screen, const BookBonus& bonus, double now, std::optional<double> next = {});

} // namespace god_generals
