// What has happened in the alliance: the newest day first, and within it the newest event.
#pragma once

#include "data/config/alliance.hpp"
#include "kit/screen.hpp"

namespace alliance {

class AllianceLogView : public Screen
{
public:
    explicit AllianceLogView(const Json& list);

private:
    struct Line
    {
        Millis time{0};
        std::optional<AllianceLog> event{}; // none for the heading of a day
        std::vector<std::string> values{};
        std::optional<Tile> place{}; // where a tap leads
    };

    [[nodiscard]] static Line read(const Json& record);
    static void show(const Form& row, const Line& line);

    std::vector<Line> lines_;
};

} // namespace alliance
