// One fort of the alliance: what it brings, and which member governs it.
#pragma once

#include "data/config/map.hpp"
#include "kit/screen.hpp"

namespace alliance {

class AllianceFortInfoslayer : public Screen
{
public:
    explicit AllianceFortInfoslayer(const FortRow& fort);

private:
    enum class Post
    {
        None = 0,
        Here = 1,
        Elsewhere = 2
    };
    struct Member
    {
        PlayerId uid;
        std::string name;
        HeroId face;
        int level = 0;
        std::int64_t power = 0;
        std::int64_t contribution = 0;
        Post appoint = Post::None;
    };

    void setleftData(const FortRow& fort);
    void setrightData(const Json& reply);
    void coolTime(const Json& reply);
    void initTabViewList();
    void initListData(const Form& row, const Member& member);
    void changePost(const Member& member);
    // Of an appointment or a dismissal.
    void takeAnswer(const Json& reply, Post post);

    const FortId fortId_;
    std::vector<Member> members_;
};

} // namespace alliance
