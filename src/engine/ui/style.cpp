#include "engine/ui/style.hpp"

#include "engine/base/log.hpp"
#include "engine/ui/style_sheet.hpp"

#include <unordered_set>

static void complainOnce(std::string_view kind, std::string_view name)
{
    static thread_local std::unordered_set<std::string> known;
    if (known.insert(concat(kind, name)).second)
        logError("there is no ", kind, " \"", name, "\"");
}

const Style* findStyle(std::string_view name)
{
    const Style* const style = styleSheet().style(name);
    if (!style)
        complainOnce("style", name);
    return style;
}

TextStyle textLook(std::string_view words)
{
    bool complete = true;
    const TextStyle style = styleSheet().text(words, complete);
    if (!complete)
        complainOnce("text style or colour in", words);
    return style;
}
