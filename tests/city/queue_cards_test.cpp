#include "display/display.hpp"
#include "tests/kit/kit_test.hpp"

namespace {

constexpr PlotId CENTRE(40001001);
constexpr BuildingId CENTRE_2(10102);

class QueueCardsTest : public KitTest
{
protected:
    void SetUp() override
    {
        queue().queueType = BQ_BUILDING_QUEUE_SECOND;
        queue().defid = BuildingQueueId(BQ_BUILDING_QUEUE_SECOND);
        stage_.scene().make<Display>(stage_.size(), IN_CITY);
    }
    static BuildingQueue& queue() { return session().user.city.buildingQueue[BQ_BUILDING_QUEUE_SECOND]; }
    static void changed() { session().signals.raise(DataChanged{}); }
    void work(Millis time)
    {
        queue().buildId = CENTRE;
        BuildIngStructData& job = session().user.city.buildingDateLine[CENTRE];
        job.index = CENTRE;
        job.defid = CENTRE_2;
        job.end = EndTime(clock_, time);
        changed();
    }
    [[nodiscard]] std::string card(std::string_view part = "") const
    {
        return text(concat("Button_buildingQueueSecond", part));
    }
};

TEST_F(QueueCardsTest, AHireUnlocksTheCardUntilItRunsOut)
{
    EXPECT_EQ(text("Button_buildingQueueFirst"), "Locked") << "the server has told nothing of it";
    EXPECT_EQ(card(), "Locked");
    queue().hireEnd = EndTime(clock_, 5s);
    changed();
    EXPECT_EQ(card(), "Idle");
    tap("Button_buildingQueueSecond");
    EXPECT_EQ(card("/Text_leftTime"), "Ends in: 00:00:05");
    pass(5100ms);
    EXPECT_EQ(card(), "Locked");
}

TEST_F(QueueCardsTest, WorkOutlastsTheHireAndItsLastMinutesAreFree)
{
    queue().hireEnd = EndTime(clock_, 1s);
    work(303s);
    pass(2s);
    EXPECT_EQ(card(), "00:05:01");
    tap("Button_buildingQueueSecond");
    EXPECT_FALSE(find("Button_buy")) << "leads to the site, not to another hire";
    pass(1100ms);
    EXPECT_EQ(card(), "Free");
}

TEST_F(QueueCardsTest, OnlyAnIdleCrewSnores)
{
    constexpr std::string_view SNORE = "Button_buildingQueueSecond/scene_uild_sleep";
    queue().hireEnd = EndTime(clock_, 1h);
    changed();
    pass(4500ms);
    EXPECT_TRUE(find(SNORE));
    work(1h);
    EXPECT_FALSE(find(SNORE));
}

TEST_F(QueueCardsTest, ItsBackTellsTheBuilders)
{
    queue().curFamer = 12;
    work(1h);
    EXPECT_FALSE(driver_.shows("Button_buildingQueueSecond/Text_efficiency"));
    pass(6100ms);
    EXPECT_EQ(card("/Text_farmerNum"), "12/20");
    EXPECT_EQ(card("/Text_efficiency"), "240%");
    EXPECT_TRUE(find("Button_buildingQueueSecond/Panel_back")->visible());
    session().user.city.buildingDateLine.clear();
    changed();
    EXPECT_EQ(card(), "Locked");
}

} // namespace
