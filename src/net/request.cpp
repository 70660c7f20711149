#include "net/request.hpp"

#include <algorithm>

bool Request::isAnsweredBy(MsgCode code, const Json& content) const
{
    return std::ranges::count(infoOf(code_).answeredWith(), code) > 0 &&
           (!isAnswer_ || isAnswer_(content) || content.has("alertId"));
}

std::vector<JsonWriter> msg::listOf(const std::vector<Soldiers>& army)
{
    std::vector<JsonWriter> list;
    for (const Soldiers& soldiers : army)
        list.push_back(JsonWriter().member("id", soldiers.id).member("num", soldiers.num));
    return list;
}
