// The scene of the lord's own city: the land with all that lives on it, the head-up display, and the clouds
// that part over them. What stands on the land adds itself, see city_feature.hpp.
#pragma once

#include "city/city_feature.hpp"
#include "city/map_layer.hpp"
#include "game/clouds.hpp"

#include <stdexcept>

class Display;

// Raised when the clouds have parted and the player can begin.
struct CityOpened
{};

class CityView : public CloudedScene
{
public:
    explicit CityView(Size window);

    [[nodiscard]] MapLayer& maplayer() { return maplayer_; }
    [[nodiscard]] Display& display() { return display_; }
    // The feature of that class, for those that work together. It throws where that has failed.
    template<class Feature>
    [[nodiscard]] Feature& feature()
    {
        for (const auto& made : features_)
            if (auto* const found = dynamic_cast<Feature*>(made.get()))
                return *found;
        throw std::logic_error("the city lacks a feature");
    }

    // Glides to a place of the land while the player waits. Refused while the camera is under way already.
    void lookAt(Vec2 onLand, MapView::Report then = {});
    void cloudClose(std::function<void()> then) override; // over the town centre
    [[nodiscard]] bool built() const { return built_; } // the server has told what stands there
    [[nodiscard]] bool opened() const { return opened_; }

protected:
    void onExit() override;
    void onResize() override;

private:
    void initializeCity();
    void showLand();
    void begin();

    MapLayer& maplayer_;
    Display& display_;
    CityFeatures features_;
    Scoped growing_;
    bool built_ = false;
    bool opened_ = false;
};

// The city, while it is the running scene; else nullptr.
[[nodiscard]] CityView* mainCity();
