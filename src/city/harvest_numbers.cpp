#include "city/harvest_numbers.hpp"

#include "city/city_view.hpp"
#include "data/config/items.hpp"
#include "data/number_text.hpp"
#include "data/resources.hpp"
#include "data/texts.hpp"
#include "engine/ui/image.hpp"
#include "net/codes.hpp"
#include "net/process.hpp"

namespace {

const InCity<HarvestNumbers> harvestNumbers;

constexpr Millis PATIENCE(10'000); // a harvest that brings nothing gets no answer
constexpr float LINE_HEIGHT = 50;
constexpr Seconds RISE_TIME(2);
constexpr float RISE = 60;
constexpr float GROWTH = 3;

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
}

void HarvestNumbers::setActionNum(const Node& source, MsgCode toldBy)
{
    pending_.push_back({Weak<const Node>(&source), toldBy, session().device.clock.elapsed()});
}

const Node* HarvestNumbers::takeSource(MsgCode toldBy)
{
    const Millis now = session().device.clock.elapsed();
    std::erase_if(pending_, [now](const Pending& harvest) { return now - harvest.asked > PATIENCE; });
    const auto told = std::ranges::find(pending_, toldBy, &Pending::toldBy);
    if (told == pending_.end())
        return nullptr;
    const Node* const source = told->source.get();
    pending_.erase(pending_.begin(),
                   told + 1); // a server answers in order: those before have brought nothing
    return source;
}

void HarvestNumbers::upActionFood(const Content& update, std::int64_t gain, std::string_view resource)
{
    if (causeOf(update) != Process::Harvested && causeOf(update) != Process::GatheredInCity)
        return;
    if (const Node* const place = takeSource(update.code()); place && gain > 0)
        rise(*place, 0, concat(tr(resource), " +", numberText(gain)));
}

void HarvestNumbers::updataCoachNums(const Content& yield)
{
    const Node* const place = takeSource(yield.code());
    int line = 0;
    for (const Json item : yield["list"])
        if (const std::int64_t count = item["num"].toInt(); place && count != 0)
            rise(*place, line++,
                 concat(session().config[ItemId(item["itemId"].toInt())].name, " +", numberText(count)));
}

void HarvestNumbers::rise(const Node& source, int line, std::string_view text)
{
    Node& sky = city().maplayer().skyLayer();
    auto number = std::make_unique<Text>(text, "count");
    number->setAnchor({0.5f, 0.5f});
    // From the roof, where the tap was: the rest may lie behind the display.
    const Vec2 roof{source.size().width / 2, source.size().height};
    number->setPosition(source.convertTo(sky, roof) - Vec2{0, LINE_HEIGHT * float(line)});
    number->run(act::sequence(act::parallel(act::fadeTo(RISE_TIME, 0, ease::quadIn), // it can be read for long
                                            act::moveBy(RISE_TIME, {0, RISE}),
                                            act::scaleTo(RISE_TIME, GROWTH)),
                              act::removeSelf()));
    sky.add(std::move(number));
}
