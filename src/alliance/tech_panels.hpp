// The two windows of one technology of the alliance.
#pragma once

#include "kit/screen.hpp"
#include "model/alliance_research.hpp"

namespace alliance {

// What it brings, and by its state: what it builds on, the donations, or the buttons that begin its study.
class TechDetailViewAlliance : public Screen
{
public:
    TechDetailViewAlliance(const AllianceTechRow& first, const Json& slots);

private:
    void initLockState(const Json& slots);
    void initData();
    void showNeeds(const AllianceTechRow& row);
    void showCooldown();
    void showSlot(std::size_t index, const AllianceTechRow& row);
    void showStudy(const AllianceTechRow& row);

    void donate(std::size_t index);
    void getAllianceTechBet(const Content& c);
    void study(bool quick);

    const AllianceTechRow& first_;
    std::vector<DonationSlot> slots_;    // empty until the server offers new ones
    const Resource* resource_ = nullptr; // that is asked for, as it is shown
    Started luck_;
};

// While it is studied.
class TechingViewAlliance : public Screen
{
public:
    explicit TechingViewAlliance(const AllianceTech& tech);

private:
    [[nodiscard]] Millis left() const;
    void showProgress();

    const AllianceTechRow& first_;
};

} // namespace alliance
