// What the cross server adds to the lord's properties while he is there; empty at home.
#pragma once

#include <map>
#include <string>

struct CrossBonusPart
{
    std::map<std::string, double, std::less<>> propertyValue_Server;
};
