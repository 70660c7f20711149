// The page of an activity, against a server that says what the test tells it.
#pragma once

#include "game/open/activities.hpp"
#include "net/codes.hpp"
#include "tests/kit/kit_test.hpp"

class ScriptedActivities : public KitTest
{
protected:
    void SetUp() override { connect(); }

    void tell(MsgCode code, std::string_view content)
    {
        JsonWriter writer;
        const Json parsed = Json::parse(content).value();
        for (const auto& [key, value] : parsed.members())
            writer.member(key, value);
        say(code, writer);
    }
    // `members` are those of its detail, beside its id.
    void openPage(int id, std::string_view members)
    {
        closeScreens();
        showPromotionView(ActivityId(id));
        pass(500ms);
        tell(MsgCode::ACTIVITY_LIST, concat(R"({"list":[{"gp":1,"id":)", id, "}]}"));
        tell(MsgCode::ACTIVITY_INIT_VIEW, concat(R"({"activityId":)", id, ',', members, '}'));
    }
    [[nodiscard]] bool says(std::string_view words) const
    {
        return text("").find(words) != std::string::npos;
    }
};
