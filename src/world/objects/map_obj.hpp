// Draws one cell's look, in three layers of the land. Another look changes only what differs, so that figures
// and effects go on; most cells need few of the nodes, and only those are made.
#pragma once

#include "world/objects/cell_look.hpp"

class Form;
class Panel;

class MapObj
{
public:
    // `timeIsUp` is called when something that it counts down is over.
    MapObj(WorldLand& land, Tile tile, Vec2 place, std::function<void()> timeIsUp);
    ~MapObj();
    MapObj(const MapObj&) = delete;
    MapObj& operator=(const MapObj&) = delete;

    void show(CellLook look);
    void fadeIn();
    void showTwinkleAni(bool on);
    [[nodiscard]] Node& node() const { return body_; }

private:
    void showOverlay(const CellLook& look);
    void showIcon(const CellLook& look);
    void showFlag(const CellLook& look);
    void showMark(const CellLook& look);
    void showPins(const CellLook& look);
    void showPlates(const CellLook& look);
    void showTime(const Form& plates, std::string_view plate, std::string_view text,
                  const std::optional<EndTime>& end, std::string label = "") const;
    [[nodiscard]] float top() const;

    WorldLand& land_;
    const Tile tile_;
    const std::function<void()> timeIsUp_;
    CellLook shown_;
    Node& body_;
    Node& signs_;
    Sprite* overlay_ = nullptr;
    Sprite* icon_ = nullptr;
    Node* company_ = nullptr; // halo, figure and shield
    Node* flag_ = nullptr;
    Node* mark_ = nullptr;
    Node* pins_ = nullptr;
    Panel* plates_ = nullptr;
    bool twinkles_ = false;
};
