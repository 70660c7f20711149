#include "alliance/tech_panels.hpp"

#include "alliance/alliance_screen.hpp"
#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "game/actors/effects.hpp"
#include "kit/pieces.hpp"
#include "kit/tech_tree.hpp"
#include "kit/time_text.hpp"
#include "kit/tips.hpp"
#include "net/msg/alliance.hpp"

namespace alliance {
namespace {

constexpr std::array<std::string_view, 3> SLOTS{"Slot_1", "Slot_2", "Slot_3"};
constexpr Seconds UNTIL_NEW_SLOTS = 0.5s, LUCK_SHINES = 1.5s;

void showSummary(const Form& window, const AllianceTech& tech)
{
    const AllianceTechRow& row = tech.shown();
    showTechSummary(window, {.name = row.name,
                             .desc = row.desc,
                             .picture = concat("icon/", row.icon),
                             .level = tech.level,
                             .maxLevel = getMaxFamilyTechLevelByTechId(session().config, row.techid),
                             .property = row.exttype,
                             .now = tech.next ? row.beforetxt : row.successtxt,
                             .next = tech.next ? row.successtxt : ""});
}

Millis cooldown()
{
    return ownAlliance().donationCooldown.left(session().device.clock);
}

} // namespace

// --- Donations ---

TechDetailViewAlliance::TechDetailViewAlliance(const AllianceTechRow& first, const Json& slots)
    : Screen("techUpgradeView_Alliance", {.popIn = "bg"}), first_(first)
{
    for (std::size_t i = 0; i < SLOTS.size(); ++i)
        Form(the(SLOTS[i])).onClick("Button_given", [this, i] { donate(i); });
    onClick("Button_study", [this] { study(false); });
    onClick("Button_now", [this] {
        confirmDiamonds(studyPrice(session().config, allianceTechOf(first_).shown().time),
                        [this] { study(true); });
    });
    onClick("Panel_anim", [this] { setShown("Panel_anim", false); });
    on(MsgCode::FAMILY_TECH_GIVEN_BET, [this](const Content& c) { getAllianceTechBet(c); });
    on(MsgCode::UPDATE_FAMILY_TECH, [this](const Content& c) {
        const AllianceTechRow* const row = session().config.find(AllianceTechId(c["id"].toInt()));
        if (row && row->techid == first_.techid && c.has("list"))
            after(UNTIL_NEW_SLOTS, [this, list = c["list"]] { initLockState(list); });
    });
    initLockState(slots);
    keepFresh([this] { initData(); });
}

void TechDetailViewAlliance::initLockState(const Json& slots)
{
    slots_.clear();
    for (const Json slot : slots)
        slots_.push_back(
            {.nm = int(slot["nm"].toInt()), .isOpen = slot["st"].toInt() == 1, .gem = slot["gem"].toInt()});
    initData();
}

void TechDetailViewAlliance::initData()
{
    const AllianceTech tech = allianceTechOf(first_);
    if (tech.isStudied())
        return close(); // another member has begun it
    const AllianceTechRow& row = tech.shown();
    const bool isLocked = tech.lockStatus == AllianceTech::TECH_UNUSED;
    const bool isOpen = tech.next && !isLocked, isAchieved = tech.point >= row.point;
    showSummary(Form(the<Node>("bg")), tech);
    setShown("Panel_complete", !tech.next);
    setShown("Node_NoOpen", isLocked);
    setShown("Panel_points", isOpen);
    setShown("Node_process", isOpen && !isAchieved);
    setShown("Node_Achieve", isOpen && isAchieved);
    setText("Text_totalProcess", fraction(std::min(tech.point, row.point), row.point));
    the<Bar>("LoadingBar_time").setPercent(isAchieved ? 100 : percentOf(tech.point, row.point));
    showNeeds(row);
    showStudy(row);
    showCooldown();
    setShown("Image_cooldown", cooldown() > 0ms && !isAchieved);
    resource_ = &resourceToDonate(session().serverClock.now());
    for (std::size_t i = 0; i < SLOTS.size(); ++i)
        showSlot(i, row);
}

void TechDetailViewAlliance::showNeeds(const AllianceTechRow& row)
{
    the<TableView>("Table_needs").show(int(row.needtekId.size()), [&row](Node& line, int i) {
        const auto [techid, level] = row.needtekId[std::size_t(i)];
        if (const AllianceTechRow* const needed = findAllianceTech(session().config, techid, level))
            showCondition(line, concat("icon/", needed->icon), needed->name, tr("USE_LEVEL", level),
                          getUseStatusByTypeAndLv_Alliance(techid, level));
    });
}

void TechDetailViewAlliance::showCooldown()
{
    the<Text>("Text_cooldowntime").setColourName(cooldown() < DONATION_WINDOW ? "ink" : "bad");
    countDown("Text_cooldowntime", ownAlliance().donationCooldown,
              [this] { setShown("Image_cooldown", false); });
}

void TechDetailViewAlliance::showSlot(std::size_t index, const AllianceTechRow& row)
{
    const Form card(the(SLOTS[index]));
    const DonationSlot slot = index < slots_.size() ? slots_[index] : DonationSlot();
    const auto gain = [&slot](std::int64_t amount) { return slot.isOpen ? '+' + numberText(amount) : "--"; };
    if (index < slots_.size())
        card.setPicture("Image_resouce", slot.gem > 0 ? "icon/diamond" : resource_->picture);
    card.setText("Text_resouce_num", slot.gem > 0  ? numberText(slot.gem)
                                     : slot.isOpen ? numberText(row.cost.*resource_->amount)
                                                   : "???");
    card.setText("Text_resouce_1", gain(row.getpoint));
    card.setText("Text_resouce_2", gain(row.getgongxian * slot.nm));
    card.setText("Text_111", gain(row.reward.second * slot.nm));
    card.setActive("Button_given", slot.isOpen);
}

void TechDetailViewAlliance::showStudy(const AllianceTechRow& row)
{
    setTime(the<Node>("Button_study"), row.time);
    setPrice(the<Node>("Button_now"), studyPrice(session().config, row.time));
    for (const std::string_view button : {"Button_study", "Button_now"})
        setActive(button, hasRight(AllianceRight::Study));
}

// The slots close until the server offers new ones, which may come before the answer. A refusal may mean that
// another resource is asked for by now.
void TechDetailViewAlliance::donate(std::size_t index)
{
    if (cooldown() >= DONATION_WINDOW) {
        removeAllianceTechCoolDownDialog(
            tr("SECIENCE_DONATE"), [] { session().send(msg::clearCoolDownTime()); },
            [] { return hasAlliance() && cooldown() > 0ms; });
        return;
    }
    const AllianceTechRow& row = allianceTechOf(first_).shown();
    const DonationSlot slot = slots_.at(index);
    const ItemId item = slot.gem > 0 ? DIAMOND_GET : resource_->item;
    send(msg::giveTech_Alliance(row.id, {.resourceId = int(item.number()),
                                         .amount = slot.gem > 0 ? slot.gem : row.cost.*resource_->amount,
                                         .multiple = slot.nm}),
         {.locks = "Node_process", .ended = [this, offered = slots_](Outcome outcome) {
              if (outcome != Outcome::Answered && slots_.empty())
                  slots_ = offered;
              initData();
          }});
    slots_.clear();
    initData();
}

void TechDetailViewAlliance::getAllianceTechBet(const Content& c)
{
    const std::int64_t bet = c["bet"].toInt(), point = c["point"].toInt();
    if (bet <= 1)
        return showTips(concat(tr("USE_SCHEDULE"), " + ", point, ' '));
    showTips(concat(tr("USE_SCHEDULE"), " + ", (point + bet - 1) / bet, "  x ", bet), Tip::Orange);
    setShown("Panel_anim", true);
    playEffect(*find<Armature>("Armature_luck"), openBox);
    luck_ = after(LUCK_SHINES, [this] { setShown("Panel_anim", false); });
}

void TechDetailViewAlliance::study(bool quick)
{
    session().send(msg::upgradeAllianceTech(AllianceTechId(first_.techid), quick));
    close();
}

// --- The study ---

TechingViewAlliance::TechingViewAlliance(const AllianceTech& tech)
    : Screen("techingView_Alliance", {.popIn = "bg"}), first_(*tech.first)
{
    showSummary(Form(the<Node>("bg")), tech);
    onClick("Button_immediately", [this] {
        confirmDiamonds(studyPrice(session().config, left()), [this] {
            session().send(msg::speedUpAllianceTech(AllianceTechId(first_.techid)));
            close();
        });
    });
    keepFresh([this] { setActive("Button_immediately", hasRight(AllianceRight::Study)); });
    showProgress();
    every(0s, [this] { left() > 0ms ? showProgress() : close(); });
}

Millis TechingViewAlliance::left() const
{
    const AllianceTech tech = allianceTechOf(first_);
    return tech.isStudied() ? tech.end.left(session().device.clock) : 0ms;
}

void TechingViewAlliance::showProgress()
{
    setText("Text_Time", formartSecTime(left()));
    the<Bar>("Image_Loading").setPercent(100 * allianceTechOf(first_).end.share(session().device.clock));
    setPrice(the<Node>("Button_immediately"), studyPrice(session().config, left()));
}

} // namespace alliance
