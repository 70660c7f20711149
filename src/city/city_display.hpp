// The head-up display of the city. Every indicator is a function of the data, shown anew whenever that has
// changed; the buttons come from the table in game/display_buttons.hpp.
#pragma once

#include "data/player/tasks.hpp"
#include "game/display_buttons.hpp"
#include "kit/form.hpp"
#include "kit/owner.hpp"

#include <vector>

// The task that the display reminds of: what can be claimed first, then the main line, then the others.
[[nodiscard]] const TaskData* curTaskData(const Player& user, const Config& config);

class CityDisplay : public Node, public Owner, private Form
{
public:
    explicit CityDisplay(Size window);

    // The icon of a resource, where rewards fly to; it grows for a moment.
    void ResUIAction(std::string_view resource);
    // Makes room for the options of a building.
    void showBottom(bool shown);

protected:
    void onResize() override { doLayout(layout_, size()); }
    void onExit() override { endAll(); }

private:
    struct Shown
    {
        DisplayButton button;
        Node* node;
    };
    void addButtons(DisplayPlace place, std::string_view holder, std::string_view pattern);
    void bindLayout();

    void refresh();
    void showLord();
    void showWealth();
    void showQueue(std::string_view name, int number);
    void showTask();
    void showButtons();
    void addChatLine(std::string_view channel, const Content& message);
    void tapTask();

    Panel& layout_;
    std::vector<Shown> buttons_;
    bool rewardWaits_ = false; // for the main task
};
