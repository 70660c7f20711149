// While one lives, games that start run on it, and their realm believes its stores. It outlasts their
// restarts.
//
//     PlaysOnPhone phone(Platform::Android);
//     Game game("town");
#pragma once

#include "data/profile.hpp"
#include "engine/io/simulated_phone.hpp"

class PlaysOnPhone : public SimulatedPhone
{
public:
    explicit PlaysOnPhone(Platform kind);
    ~PlaysOnPhone() override;

    const Platform platform;
    std::function<void(BuildProfile&)> edition; // what else differs from a desktop's build
};
