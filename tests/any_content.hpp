// Contents that any message could have: they say what the client reads.
#pragma once

#include "engine/base/json.hpp"
#include "engine/base/text.hpp"
#include "engine/io/files.hpp"

#include <set>

// With one value, in JSON, for all members of a kind.
struct AnyContent
{
    std::string_view number, text, list, record;

    [[nodiscard]] std::string json() const
    {
        std::string members;
        const auto add = [&members](std::string_view names, std::string_view value) {
            for (const std::string_view name : split(names, ' '))
                members += concat(members.empty() ? "" : ",", '"', name, "\":", value);
        };
        add("alertType amount bid bindex build buildId buildIndex buyed costFood count countdown country "
            "curFamer data "
            "defId defid degree exp familyUid farmer fightPower food gem gold holeNum id index invitedNum "
            "itemtype "
            "lansize level limit locData locValue maxFood maxGold maxPower maxStone maxWood num offset "
            "outValue place "
            "power prestige process processValue progress protectedTime protectedType ptime quick remateTime "
            "roleCreateTime sellType stone t time times todayExp tranum totalNum updateName updatePowerTime "
            "uid v "
            "value vipExp vipLevel vipTime wood work workFarmer x y",
            number);
        add("alert name faceIcon familyName source sid type", text);
        add("award awards army price content buttonId pro", list);
        add("list lines line iteminfo", record);
        return concat('{', members, '}');
    }
};

// What a server could mean.
[[nodiscard]] inline std::string soundContent()
{
    AnyContent content{"5", "\"FOOD_NOT_ENOUGH\"", "[[9001,5]]", "5"};
    const std::string record = content.json();
    const std::string list = concat('[', record, ']');
    content.record = list;
    return content.json();
}

[[nodiscard]] inline std::vector<std::string> damagedContents()
{
    std::vector<std::string> contents;
    for (const char* const wrong :
         {"null", "-1", "9007199254740992", "-9007199254740992", "9223372036854775807", "1e300", "\"nan\"",
          "\"1e999\"", "true", "[]", "{}", "[[[]]]"}) {
        contents.push_back(AnyContent{wrong, wrong, wrong, wrong}.json());
        const std::string list = concat('[', contents.back(), ']');
        contents.push_back(AnyContent{"5", "\"x\"", wrong, list}.json());
    }
    return contents;
}

// All members that the client's source reads from a Json; those whose elements it goes through are lists.
struct MembersRead
{
    MembersRead()
    {
        for (const auto& file : std::filesystem::recursive_directory_iterator("src")) {
            if (file.path().extension() != ".cpp" && file.path().extension() != ".hpp")
                continue;
            const std::string source = readFile(file).value();
            for (const std::string_view line : split(source, '\n'))
                add(line);
        }
        std::erase_if(others, [this](const std::string& name) {
            return lists.contains(name) || name == "activityId"; // whom a message is for
        });
    }

    std::set<std::string> lists, others;

private:
    void add(std::string_view line)
    {
        constexpr std::string_view OPENS = "[\"", CLOSES = "\"]";
        const bool loops = line.find("for (") != line.npos;
        for (std::size_t at = line.find(OPENS); at != line.npos; at = line.find(OPENS, at + 1)) {
            const std::string_view rest = line.substr(at + OPENS.size());
            const std::size_t length = rest.find(CLOSES);
            if (length == rest.npos || rest.substr(0, length).find_first_of("\\ ") != rest.npos)
                continue;
            const bool isList = loops && rest.substr(length + CLOSES.size()).starts_with(')');
            (isList ? lists : others).emplace(rest.substr(0, length));
        }
    }
};

// Each says all of them, with values that make no sense: in the record itself, or only in its lists.
[[nodiscard]] inline std::vector<std::string> damagedMembers()
{
    const MembersRead read;
    const auto record = [&read](std::string_view inLists, std::string_view inOthers) {
        std::string members;
        for (const std::string& name : read.lists)
            members += concat('"', name, "\":", inLists, ',');
        for (const std::string& name : read.others)
            members += concat('"', name, "\":", inOthers, ',');
        members.pop_back();
        return concat('{', members, '}');
    };
    std::vector<std::string> contents;
    for (const char* const wrong : {"null", "-1", "0", "9007199254740992", "-9223372036854775808", "1e300",
                                    "\"nan\"", "\"7\"", "true", "[]", "{}", "[[[]]]", "[[9001,-5]]"}) {
        constexpr const char* SOUND[] = {"1", "\"x\"", "[[9001,5]]"};
        const char* const sound = SOUND[contents.size() / 2 % std::size(SOUND)];
        contents.push_back(record(wrong, wrong));
        contents.push_back(record(concat('[', record(wrong, wrong), ']'), sound));
    }
    return contents;
}
