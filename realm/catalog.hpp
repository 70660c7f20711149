// Which feature serves a request, a page or a timer.
#pragma once

#include "realm/feature.hpp"

namespace realm {

struct Catalog
{
    Catalog(); // of all features

    [[nodiscard]] const Page* findPage(std::string_view path) const;

    std::map<MsgCode, ServedRequest> requests;
    std::map<std::string_view, Timer> timers;
    std::map<std::string_view, RealmTimer> realmTimers;
    std::vector<Page> pages;
    std::string problem; // what is declared wrongly; empty if nothing is
};

} // namespace realm
