#include "kit/era_text.hpp"

#include "data/texts.hpp"

std::string eraText(int era)
{
    static constexpr std::string_view ERAS[] = {"TID_LORDTIME_1"_key, "TID_LORDTIME_2"_key,
                                                "TID_LORDTIME_3"_key, "TID_LORDTIME_4"_key};
    return tr(ERAS[era > 0 && era < std::ssize(ERAS) ? era : 0]);
}
