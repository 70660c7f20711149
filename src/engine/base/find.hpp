// What a map holds under a key:
//
//     if (const MailData* const mail = findIn(mailList, uid)) …
#pragma once

// nullptr where it holds nothing.
template<class Map>
[[nodiscard]] auto* findIn(Map& map, const auto& key)
{
    const auto found = map.find(key);
    return found == map.end() ? nullptr : &found->second;
}
