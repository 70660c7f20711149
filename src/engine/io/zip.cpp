#include "engine/io/zip.hpp"

#include <stdexcept>

#define ZLIB_CONST
#include <zlib.h>

namespace {

constexpr std::string_view END_MARK = "PK\5\6", ENTRY_MARK = "PK\1\2";
constexpr std::size_t ENTRY_HEAD = 46, FILE_HEAD = 30;
constexpr std::size_t STORED = 0, DEFLATED = 8;

// The lowest byte comes first.
std::size_t numberAt(std::string_view bytes, std::size_t place, std::size_t length)
{
    std::size_t number = 0;
    while (length-- > 0)
        number = number << 8 | static_cast<unsigned char>(bytes.at(place + length));
    return number;
}

// Both throw std::out_of_range where the archive points beyond its end.
std::string_view packedAt(std::string_view archive, std::size_t place, std::size_t length)
{
    const std::string_view file = archive.substr(place);
    return file.substr(FILE_HEAD + numberAt(file, 26, 2) + numberAt(file, 28, 2), length);
}

std::optional<std::vector<ZipEntry>> readDirectory(std::string_view archive)
{
    const std::string_view end = archive.substr(archive.rfind(END_MARK));
    std::string_view next = archive.substr(numberAt(end, 16, 4));
    std::vector<ZipEntry> entries;
    for (std::size_t left = numberAt(end, 10, 2); left > 0; --left) {
        const std::size_t method = numberAt(next, 10, 2);
        if (!next.starts_with(ENTRY_MARK) || (method != STORED && method != DEFLATED))
            return std::nullopt;
        const std::string_view name = next.substr(ENTRY_HEAD, numberAt(next, 28, 2));
        if (!name.ends_with('/'))
            entries.push_back({.name = name,
                               .size = numberAt(next, 24, 4),
                               .packed = packedAt(archive, numberAt(next, 42, 4), numberAt(next, 20, 4)),
                               .deflated = method == DEFLATED});
        next = next.substr(ENTRY_HEAD + name.size() + numberAt(next, 30, 2) + numberAt(next, 32, 2));
    }
    return entries;
}

} // namespace

std::optional<std::string> ZipEntry::unpack() const
{
    if (!deflated)
        return packed.size() == size ? std::optional(std::string(packed)) : std::nullopt;
    std::string content(size, '\0');
    z_stream stream{};
    stream.next_in = reinterpret_cast<const Bytef*>(packed.data());
    stream.avail_in = uInt(packed.size());
    stream.next_out = reinterpret_cast<Bytef*>(content.data());
    stream.avail_out = uInt(size);
    if (inflateInit2(&stream, -MAX_WBITS) != Z_OK)
        return std::nullopt;
    const bool whole = inflate(&stream, Z_FINISH) == Z_STREAM_END && stream.total_out == size;
    inflateEnd(&stream);
    return whole ? std::optional(std::move(content)) : std::nullopt;
}

std::optional<std::vector<ZipEntry>> listZip(std::string_view archive)
{
    try {
        return readDirectory(archive);
    } catch (const std::out_of_range&) {
        return std::nullopt;
    }
}
