#include "city/harvest_numbers.hpp"

#include "city/city_view.hpp"
#include "data/config/items.hpp"
#include "data/texts.hpp"
#include "engine/ui/image.hpp"

namespace {

const InCity<HarvestNumbers> harvestNumbers;

// Why a resource has changed: these two are harvests, of a building and of a grove or mine.
constexpr int PROCESS_BUILDING_HARVEST = 33;
constexpr int PROCESS_GROVE_HARVEST = 34;

constexpr Millis PATIENCE(10'000); // a harvest that is refused gets no answer of its own
constexpr float LINE_HEIGHT = 50;
constexpr Seconds RISE_TIME(2);
constexpr float RISE = 60;
constexpr float GROWTH = 3;

struct Resource
{
    MsgCode update;
    std::int64_t Stock::*amount;
    std::string_view name;
};
constexpr std::initializer_list<Resource> RESOURCES{{MsgCode::ROLE_FOOD_UPDATE, &Stock::food, "FOOD"_key},
                                                    {MsgCode::ROLE_WOOD_UPDATE, &Stock::wood, "WOOD"_key},
                                                    {MsgCode::ROLE_STONE_UPDATE, &Stock::stone, "STONE"_key},
                                                    {MsgCode::ROLE_GOLD_UPDATE, &Stock::gold, "GOLD"_key}};

} // namespace

HarvestNumbers::HarvestNumbers(CityView& city) : CityFeature(city)
{
    for (const Resource& resource : RESOURCES)
        on(resource.update, [this, resource](const Content& update) {
            const Stock& now = session().user.wealth.stock;
            const std::int64_t gain = now.*resource.amount - known_.*resource.amount;
            known_ = now;
            upActionFood(update, gain, resource.name);
        });
    on(MsgCode::ROLE_RESOURCE_UPDATE, [this](const Content&) { known_ = session().user.wealth.stock; });
    for (const MsgCode yield : {MsgCode::GET_NEWCOACHRES, MsgCode::MSG_GET_TRADING_RES})
        on(yield, [this](const Content& c) { updataCoachNums(c); });
    // The answer follows what the harvest has brought, and comes also when that was nothing.
    for (const MsgCode answer : {MsgCode::CITY_GET_RESOURCE, MsgCode::CITY_RAND_RESOURCE_GET,
                                 MsgCode::GET_NEWCOACHRES, MsgCode::MSG_GET_TRADING_RES})
        on(answer, [this](const Content&) { answered(); });
}

void HarvestNumbers::setActionNum(const Node& source)
{
    pending_.push_back({Weak<const Node>(&source), session().device.clock.elapsed()});
}

const Node* HarvestNumbers::source()
{
    const Millis now = session().device.clock.elapsed();
    while (!pending_.empty() && now - pending_.front().asked > PATIENCE)
        pending_.pop_front();
    return pending_.empty() ? nullptr : pending_.front().source.get();
}

void HarvestNumbers::answered()
{
    if (!pending_.empty())
        pending_.pop_front();
}

void HarvestNumbers::upActionFood(const Content& update, std::int64_t gain, std::string_view resource)
{
    const std::int64_t process = update["process"].toInt();
    if (gain <= 0 || (process != PROCESS_BUILDING_HARVEST && process != PROCESS_GROVE_HARVEST))
        return;
    if (const Node* const place = source())
        rise(*place, 0, concat(tr(resource), " +", gain));
}

void HarvestNumbers::updataCoachNums(const Content& yield)
{
    const Node* const place = source();
    int line = 0;
    for (const Json item : yield["list"])
        if (const std::int64_t count = item["num"].toInt(); place && count != 0)
            rise(*place, line++, concat(session().config[ItemId(item["itemId"].toInt())].name, " +", count));
}

void HarvestNumbers::rise(const Node& source, int line, std::string_view text)
{
    Node& sky = city().maplayer().skyLayer();
    auto number = std::make_unique<Text>(text, "count");
    number->setAnchor({0.5f, 0.5f});
    number->setPosition(source.convertTo(sky, source.bounds().centre()) - Vec2{0, LINE_HEIGHT * float(line)});
    number->run(act::sequence(act::parallel(act::fadeOut(RISE_TIME), act::moveBy(RISE_TIME, {0, RISE}),
                                            act::scaleTo(RISE_TIME, GROWTH)),
                              act::removeSelf()));
    sky.add(std::move(number));
}
