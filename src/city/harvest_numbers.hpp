// What a harvest has brought rises as a number over the place it came from, once the server has confirmed it.
#pragma once

#include "city/city_feature.hpp"
#include "data/stock.hpp"
#include "engine/scene/node.hpp"

#include <deque>

class HarvestNumbers : public CityFeature
{
public:
    explicit HarvestNumbers(CityView& city);
    void build() override { known_ = session().user.wealth.stock; }

    // Before a harvest is asked for: the gain that this message tells will rise over this node.
    void setActionNum(const Node& source, MsgCode toldBy);

private:
    struct Pending
    {
        Weak<const Node> source;
        MsgCode toldBy;
        Millis asked;
    };
    void upActionFood(const Content& update, std::int64_t gain, std::string_view resource);
    void updataCoachNums(const Content& yield);
    // Where the harvest was asked for that this message tells of; nullptr if none waits for it.
    [[nodiscard]] const Node* takeSource(MsgCode toldBy);
    void rise(const Node& source, int line, std::string_view text);

    Stock known_; // before the next message
    std::deque<Pending> pending_;
};
