// Texts by number in one JSON file for all languages, as the first versions kept them: {"7": {"cn": "…",
// "en": "…"}}. The game's own texts are in data/texts.hpp.
#pragma once

#include "engine/base/json.hpp"

namespace workshop {

inline constexpr std::string_view LAN_CN = "cn";
inline constexpr std::string_view LAN_EN = "en";

class mLanguage
{
public:
    explicit mLanguage(std::string_view file); // its contents

    void setLanguage(std::string_view language) { language_ = language; }
    [[nodiscard]] const std::string& getLanguage() const { return language_; }
    // Nothing, and a line in the log, where the language lacks it.
    [[nodiscard]] std::optional<std::string> text(std::string_view id) const;

private:
    Json ltxt_;
    std::string language_{LAN_CN};
};

} // namespace workshop
