// How the settings keep lists: sent mails, bookmarks, notices. An entry is its fields joined by '|' or ',',
// and ';' stands between entries. Players write some of these fields, so they may hold any of the three.
#pragma once

#include <string>
#include <string_view>
#include <vector>

// A field without separators is written as it is. The entry holds no ';'.
[[nodiscard]] std::string joinFields(const std::vector<std::string>& fields, char separator);
[[nodiscard]] std::vector<std::string> splitFields(std::string_view entry, char separator);
