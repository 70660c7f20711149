// The scene of the world map, with a server that says what the test tells it to.
#pragma once

#include "tests/game/server_test.hpp"
#include "world/world_view.hpp"

class MapTest : public ServerTest
{
protected:
    static constexpr Tile HOME{853, 404};

    MapTest()
    {
        session_->user.lord.uid = PlayerId(1);
        session_->user.home.x = HOME.x;
        session_->user.home.y = HOME.y;
        enterWorldMap({});
        for (int i = 0; i < 100'000 && !pWorldMap(); ++i)
            pass(20ms);
        pass(2s);
    }
    // A scene ends before its session.
    ~MapTest() override
    {
        stage_.play(std::make_unique<Node>());
        stage_.advance();
    }
    static WorldMapView& map() { return *pWorldMap(); }
};
