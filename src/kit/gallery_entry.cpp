#include "kit/gallery_entry.hpp"

#include "engine/base/log.hpp"
#include "engine/base/text.hpp"

namespace {

std::map<std::string_view, GalleryEntry::Open>& entries()
{
    static std::map<std::string_view, GalleryEntry::Open> all;
    return all;
}

} // namespace

GalleryEntry::GalleryEntry(std::string_view title, Open open)
{
    if (!entries().emplace(title, open).second)
        declaredTwice(concat("the gallery's entry ", title));
}

const std::map<std::string_view, GalleryEntry::Open>& GalleryEntry::all()
{
    return entries();
}
