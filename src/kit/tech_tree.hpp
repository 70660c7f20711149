// A tree of research on a board that scrolls sideways: the city's, the ships', an alliance's.
//
//     TechTree tree_{the<ScrollView>("ScrollView_board"), [this](int id) { openTechnology(id); }};
//     keepFresh([this] { tree_.show(nodes()); });
#pragma once

#include "data/end_time.hpp"

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

class Form;
class Node;
class Panel;
class ScrollView;

struct TechNode
{
    enum class Look
    {
        Locked,
        Unlocked,  // may be begun
        Gathering, // what its first level needs is being collected
        Opened
    };

    int id = 0;
    int column = 1; // from 1
    int lane = 1;   // 1 bottom, 2 middle, 3 top
    std::vector<int> needs{};
    std::string name;
    std::string picture;
    int level = 0;
    int maxLevel = 0;
    Look look = Look::Locked;
    std::optional<EndTime> end{}; // while it is researched
    float percent = 0;            // of what its next level needs; 0 shows no ring
};

class TechTree
{
public:
    TechTree(ScrollView& board, std::function<void(int id)> tapped);

    // Nodes keep the places and links that they were first shown with. Each is named "Tech_" and its id.
    void show(const std::vector<TechNode>& nodes);
    // Brings it into view. nullptr for one that isn't on the board.
    Node* scrollTo(int id);

private:
    Panel& cellOf(const TechNode& node);
    void showLink(const TechNode& from, const TechNode& to);

    ScrollView& board_;
    const std::function<void(int)> tapped_;
    std::map<int, Panel*> cells_;
    std::map<std::pair<int, int>, Panel*> links_;
};

// The layout techSummary, and the title of its window.
struct TechSummary
{
    std::string name;
    std::string desc;
    std::string picture;
    int level = 0;
    int maxLevel = 0;
    std::string property; // its key
    std::string now;      // the effect in words
    std::string next{};   // empty at the highest level
};
void showTechSummary(const Form& window, const TechSummary& tech);
