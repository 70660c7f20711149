// What the screens that set builders to work have in common: the lines that tell what a level needs, and the
// ways to what is missing.
#pragma once

#include "data/config/buildings.hpp"
#include "kit/screen.hpp"

class BuildScreen : public Screen
{
protected:
    using Screen::Screen;

    struct Need
    {
        bool met;
        std::function<void(Node&)> show; // in a costLine
    };
    using Needs = std::vector<Need>;
    static void addCosts(Needs& needs, const BuildingRow& target);
    static void addBuildings(Needs& needs, const BuildingRow& target);
    void addBuilders(Needs& needs);
    void showNeeds(std::string_view list, const Needs& needs) const;

    // In diamonds, to have it at once.
    [[nodiscard]] static std::int64_t priceOf(const BuildingRow& target);
    // Whether resources and builders are at hand. If not, the player is led to what is missing.
    [[nodiscard]] bool checkReady(const BuildingRow& target, int queue = 0);

private:
    void freeBuilders();
};
