// Who a lord is, as a chat line or the answer to msg::roleInfor tells it; with a way to write to him.
//
//     ask(msg::roleInfor(uid), [this](const Content& c) { openChild<LordCard>(readLordFacts(c)); });
#pragma once

#include "data/map/cells.hpp"
#include "kit/screen.hpp"

// What isn't known is left out.
struct LordFacts
{
    PlayerId uid;
    std::string name;
    std::optional<std::int64_t> fightPower{};
    std::string familyName{};
    std::optional<int> degree{};
    HeroId face{};
};
[[nodiscard]] LordFacts readLordFacts(const Json& reply);

// A head in its frame, in the layout lordFace: that of a hero, or for none the plain one.
void showFace(const Form& lordFace, HeroId hero);
// That of an alliance; hidden where there is no such flag.
void showFlag(const Form& form, std::string_view image, FlagId flag);

class LordCard : public Screen
{
public:
    explicit LordCard(const LordFacts& lord);

    // For facts from an older line: asks what he is called and how mighty he is by now.
    void bringUpToDate();
    // Each adds a button.
    void offerShare(std::function<void()> share);
    void offerFriendship(std::function<void()> befriend);

private:
    void show(const LordFacts& lord);

    const PlayerId uid_;
    const HeroId face_;
};
