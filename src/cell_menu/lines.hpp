// The lines of the menu's panels, added one below the other. Words are never read as markup: names come from
// other players.
#pragma once

#include "data/config/items.hpp"
#include "engine/ui/lists.hpp"
#include "kit/form.hpp"

namespace cell_menu {

class Lines
{
public:
    explicit Lines(Panel& column) : column_(column) {}

    // A copy of one of the column's templates.
    Form add(std::string_view kind);
    // An icon, what it is, and its figure in a colour of the styles.
    Form fact(std::string_view picture, std::string_view label, std::string_view value,
              std::string_view colour = "ink");
    // It goes when the time is over.
    void timeLeft(std::string_view picture, std::string_view label, const EndTime& end);
    void heading(std::string_view text);
    void note(std::string_view text, std::string_view colour = "soft");
    // A count of 0 isn't shown; an item without a row is a question mark.
    void items(const ItemAmounts& amounts);
    // Ranks; those beyond `inSight` scroll.
    void table(int count, int inSight, TableView::Fill fill);
    // Between groups: never first, never twice.
    void divide();
    [[nodiscard]] bool isEmpty() const { return isEmpty_; }

private:
    Node& addCopy(std::string_view kind);

    Panel& column_;
    bool isEmpty_ = true;
    bool divides_ = false;
};

} // namespace cell_menu
