// How the game's tables treat a new lord who takes every reward and builds whatever can be paid.
#include "data/config/buildings.hpp"
#include "net/codes.hpp"
#include "realm_fixture.hpp"

#include <map>

namespace {

class NewLord : public RealmFixture
{
protected:
    void SetUp() override
    {
        RealmFixture::SetUp();
        lord = player();
        lord.enter();
    }

    // One thing at a time, as with a finger; false when there is nothing to do but wait.
    bool act()
    {
        lord.ask(MsgCode::ROLE_INFO, JsonWriter().member("opt", 1).member("ver", ""));
        const Json tasks = lord.last(MsgCode::TASK_LIST)["list"];
        const Json jobs = lord.last(MsgCode::CITY_BUILDING_DATE_LINE)["list"];
        const Json city = lord.last(MsgCode::CITY_BUILDING_INIT)["list"];
        harvest(city);
        return takeReward(tasks) || finish(jobs) || build(city);
    }

private:
    bool granted(MsgCode code, const JsonWriter& content) { return lord.refusal(code, content).empty(); }

    // Another pair of hands for each, where somebody is idle, and all that has grown. That isn't much of a
    // deed.
    void harvest(const Json& city)
    {
        for (const Json building : city) {
            const BuildingRow& row = config()[BuildingId(building["defId"].toInt())];
            if (row.out2 == 0)
                continue;
            const JsonWriter another = JsonWriter()
                                           .member("bid", building["index"].toInt())
                                           .member("num", building["farmer"].toInt() + 1);
            lord.ask(MsgCode::CITY_BUILDING_FARMERCHANGE, JsonWriter().member("blist", std::vector{another}));
            lord.ask(MsgCode::CITY_GET_RESOURCE, JsonWriter().member("index", building["index"].toInt()));
        }
    }

    bool takeReward(const Json& tasks)
    {
        for (const Json task : tasks)
            if (granted(MsgCode::TASK_COMPLETE, JsonWriter().member("taskDefId", task["defId"].toInt())))
                return true;
        return false;
    }

    bool finish(const Json& jobs)
    {
        for (const Json job : jobs)
            if (granted(MsgCode::CITY_QUICK_FREE, JsonWriter().member("bid", job["index"].toInt())))
                return true;
        return false;
    }

    // The cheapest first.
    bool build(const Json& city)
    {
        std::multimap<std::int64_t, std::pair<MsgCode, JsonWriter>> wishes;
        const auto wish = [&wishes](const BuildingRow& row, MsgCode code, JsonWriter content) {
            wishes.emplace(row.cost.food + row.cost.wood + row.cost.stone,
                           std::pair(code, content.member("farmer", 0).member("quick", 0)));
        };
        std::map<int, int> built; // by their ground
        for (const Json building : city) {
            const BuildingRow& row = config()[BuildingId(building["defId"].toInt())];
            ++built[row.iconWeight];
            wish(config()[row.nextlvid], MsgCode::CITY_BUILDING_UPLEVEL,
                 JsonWriter().member("index", building["index"].toInt()));
        }
        for (const BuildingShopRow& offer : config().all<BuildingShopRow>()) {
            const BuildingRow& row = config()[offer.buildingId];
            if (offer.countryId == CountryId(1))
                wish(row, MsgCode::CITY_BUILDING_STRUCT,
                     JsonWriter()
                         .member("shopId", offer.id.number())
                         .member("index", row.iconWeight * std::int64_t(1000) + built[row.iconWeight] + 1)
                         .member("isFirst", 1));
        }
        return std::any_of(wishes.begin(), wishes.end(), [this](const auto& entry) {
            return granted(entry.second.first, entry.second.second);
        });
    }

    TestPlayer lord;
};

} // namespace

TEST_F(NewLord, AlwaysFindsSomethingToDo)
{
    constexpr int QUARTER = 15, PATIENCE = 4; // minutes
    int idle = 0;
    for (int minute = 0; minute < 60; ++minute) {
        ++idle;
        for (int i = 0; i < 6; ++i) {
            if (act())
                idle = 0;
            pass(10s);
        }
        EXPECT_LE(idle, minute < QUARTER ? 0 : PATIENCE) << "in minute " << minute;
    }
}
