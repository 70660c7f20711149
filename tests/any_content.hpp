// Contents that any message could have: they say everything that the client reads anywhere.
#pragma once

#include "engine/base/text.hpp"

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
