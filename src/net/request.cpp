#include "net/request.hpp"

std::vector<JsonWriter> msg::listOf(const std::vector<Soldiers>& army)
{
    std::vector<JsonWriter> list;
    for (const Soldiers& soldiers : army)
        list.push_back(JsonWriter().member("id", soldiers.id).member("num", soldiers.num));
    return list;
}
