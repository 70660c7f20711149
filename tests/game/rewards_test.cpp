#include "game/rewards.hpp"
#include "game/scenes.hpp"
#include "tests/kit/kit_test.hpp"

namespace {

struct RewardShows : KitTest
{
    RewardShows() { enter(GameState::GAME_STATE_CITY); }
    void enter(GameState state)
    {
        showScene(state, std::make_unique<Node>());
        pass(20ms);
    }
    std::string shown() { return find("Node_rewardItem") ? text("Text_name") + text("Text_count") : ""; }
    [[nodiscard]] int flying()
    {
        return int(std::ranges::count(stage_.scene().children(), "flyingItem", &Node::name));
    }
};

} // namespace

TEST_F(RewardShows, ItemsTakeTurnsAndATapGoesOnAtOnce)
{
    int ended = 0;
    getItemAnim({{FOOD_GET, 1}, {ItemId(68), 1}, {WOOD_GET, 20}}, {.then = [&] { ++ended; }});
    getItemAnim({{STONE_GET, 30}}, {.needColorLayer = false});
    pass(2400ms);
    EXPECT_EQ(shown(), "Food1");
    pass(200ms);
    EXPECT_EQ(shown(), "Wood20");
    driver_.tap(Vec2{10, 10});
    driver_.tap(Vec2{10, 10});
    pass(300ms);
    EXPECT_EQ(shown(), "Stone30") << "only a tap on this one itself ends it";
    EXPECT_EQ(ended, 0);
    int bought = 0;
    auto& goods = stage_.scene().make<Panel>("goods");
    goods.setSize(stage_.size());
    goods.onClick([&] { ++bought; });
    const Vec2 place = find("rewardItem")->boundsOnStage().centre();
    tap("rewardItem");
    EXPECT_EQ(shown(), "");
    driver_.tap(place);
    EXPECT_EQ(bought, 0) << "one tap too many doesn't buy the same again";
    pass(1s);
    EXPECT_EQ(ended, 1);
}

TEST_F(RewardShows, WhatWaitsIsShownOnTheNextScene)
{
    getItemAnim({{FOOD_GET, 5}, {WOOD_GET, 6}});
    enter(GameState::GAME_STATE_LOADING);
    pass(5s);
    EXPECT_EQ(shown(), "");
    enter(GameState::GAME_STATE_WORLDMAP);
    pass(500ms);
    EXPECT_EQ(shown(), "Wood6");
}

TEST_F(RewardShows, ItemsFlyIntoTheBagOneAfterTheOther)
{
    stage_.scene().make<Node>("bagBtn").setPosition({1000, 50});
    playPackMoveToBackAni({{FOOD_GET, 5}, {WOOD_GET, 6}, {STONE_GET, 7}});
    EXPECT_EQ(text("flyingItem"), "x 5");
    pass(600ms);
    EXPECT_EQ(flying(), 2);
    pass(780ms);
    EXPECT_EQ(flying(), 3);
    EXPECT_NEAR(find("flyingItem")->position().x, 1000, 30);
    pass(1200ms);
    EXPECT_EQ(flying(), 0);

    enter(GameState::GAME_STATE_OCEAN);
    packageAni("icon/food", 1);
    EXPECT_EQ(flying(), 0);
}
