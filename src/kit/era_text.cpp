#include "kit/era_text.hpp"

#include "data/texts.hpp"
#include "engine/base/text.hpp"

#include <algorithm>

std::string eraText(int era)
{
    static constexpr std::string_view ERAS[] = {"TID_LORDTIME_1"_key, "TID_LORDTIME_2"_key,
                                                "TID_LORDTIME_3"_key, "TID_LORDTIME_4"_key};
    return tr(ERAS[era > 0 && era < std::ssize(ERAS) ? era : 0]);
}

std::string eraIcon(int era)
{
    return numbered("lingzhu_icon_", std::clamp(era, 0, 3) + 1);
}
