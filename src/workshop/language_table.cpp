#include "workshop/language_table.hpp"

#include "engine/base/log.hpp"

namespace workshop {

mLanguage::mLanguage(std::string_view file) : ltxt_(Json::parse(file).value_or(Json())) {}

std::optional<std::string> mLanguage::text(std::string_view id) const
{
    const Json found = ltxt_[id][language_];
    if (found.exists())
        return found.toText();
    logInfo("error,can't find tid = %s,lan =%s text ", id, ' ', language_);
    return std::nullopt;
}

} // namespace workshop
