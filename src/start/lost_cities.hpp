// Who takes the quick start never sees a password, and the device may lose it. The city still lies in the
// save of the realm inside the game, which lets its owner back in.
#pragma once

#include "kit/owner.hpp"

struct LostCity
{
    std::string account;
    std::string lord;
    std::int64_t level = 0;
};

class LostCities : private Owner
{
public:
    // Asks the realm for its cities. With any other login server there are none, and `then` follows at once.
    void load(std::function<void()> then);
    // The password that the device keeps for this account doesn't open it.
    void distrust(const std::string& account) { distrusted_ = account; }

    // Those for which the device has no password, the newest first.
    [[nodiscard]] std::vector<LostCity> all() const;
    [[nodiscard]] bool has(const std::string& account) const;
    // Says what has happened, and lets the player choose one.
    void offer(std::function<void(const std::string& account)> chosen) const;
    // That account has a password again.
    void found(const std::string& account);

private:
    std::vector<LostCity> inRealm_;
    std::string distrusted_;
};
