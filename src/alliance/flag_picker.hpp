// One out of all flags. Whoever opens it decides what the choice does.
#pragma once

#include "kit/screen.hpp"

namespace alliance {

class AllianceFlagSelectView : public Screen
{
public:
    // It stays open after `chosen`, until that closes it or the server has changed the flag.
    AllianceFlagSelectView(int present, std::optional<std::int64_t> price,
                           std::function<void(Screen& picker, int flag)> chosen);

private:
    void showFlags(int present);
    void setPrice(std::optional<std::int64_t> price);

    std::vector<int> flags_;
};

} // namespace alliance
