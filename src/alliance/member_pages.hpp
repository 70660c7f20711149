// The pages of the screen of members. Each is made when its list has come, and follows later news of it.
#pragma once

#include "alliance/alliance_screen.hpp"
#include "alliance/sorted_table.hpp"

namespace alliance {

using LordTable = SortedTable<FamilyMemberData>;
// These two columns are built in one place so that the pages that list lords sort level and power
// under the same keys.
[[nodiscard]] LordTable::Column byLevel(std::string_view head);
[[nodiscard]] LordTable::Column byPower(std::string_view head);

// Rows come from the session's list of members. The page also keeps a timer while the leadership
// is being handed over.
class MembersPage : public Screen
{
public:
    explicit MembersPage(Sorting& sorting);

private:
    void rebuild();
    void showMember(const Form& row, const FamilyMemberData& member);
    void showHandOver(const Form& row, const FamilyMemberData& member);
    void showOwnRow();

    // Works with the Sorting that the page was given by reference, so that object must outlive the
    // page.
    LordTable table_;
    // The wait for the end of a handover. Each rebuild() drops the old one and starts another only
    // if a handover is still under way.
    Started handOverEnds_;
};

class InvitePage : public Screen
{
public:
    explicit InvitePage(Sorting& sorting);

private:
    void rebuild();
    void showCandidate(const Form& row, const FamilyMemberData& candidate);
    void inviteByName();

    LordTable table_;
};

class ApplicationsPage : public Screen
{
public:
    explicit ApplicationsPage(Sorting& sorting);

private:
    void rebuild();
    void showApplicant(const Form& row, const FamilyMemberData& applicant);

    void bindRecruitment();
    void showRecruitment();
    void showEditor(bool edits);
    void switchPack(bool needsPack);
    void sendLimits();

    LordTable table_;
    std::int64_t userLevel_ = 0;
    std::int64_t userFight_ = 0;
};

class CaptivesPage : public Screen
{
public:
    explicit CaptivesPage(Sorting& sorting);

private:
    void rebuild();

    // Captives are another type of record, so the columns made for LordTable do not fit this
    // table.
    SortedTable<CaptiveData> table_;
};

class ExitPage : public Screen
{
public:
    ExitPage();

private:
    void showDissolution();
    void allianceExit();
};

} // namespace alliance
