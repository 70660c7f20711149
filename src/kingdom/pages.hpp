// The pages of the kingdom's window, and what their dialogs share.
#pragma once

#include "kit/screen.hpp"
#include "model/kingdom.hpp"

namespace kingdom {

[[nodiscard]] inline KingdomPart& kingdomData()
{
    return session().user.get<KingdomPart>();
}
[[nodiscard]] inline PostId myDegree()
{
    return kingdomData().kingdom_OfficerData.postOf(session().user.lord.uid);
}

class Officers : public Screen
{
public:
    Officers();

private:
    void setOfficerData();
    void showPost(Node& node, const OfficerRow& post) const;
    void setManifesto(bool edits);
    void sendMotto();
};

class Foundation : public Screen
{
public:
    Foundation();

private:
    void setFoundationData();
    void showDonations(const Content& reply);
};

class Policies : public Screen
{
public:
    explicit Policies(PolicyRow::Kind kind);

private:
    void showAll();
    void showActive();
    void showRow(Node& node, const PolicyRow& policy);
    void publish(const PolicyRow& policy);
    [[nodiscard]] std::vector<PolicyData> entries() const;

    const PolicyRow::Kind kind_;
};

// A dialog with the input Input_name, which its Button_alliance fills from the alliance's members.
class NamingDialog : public Screen
{
protected:
    NamingDialog(std::string_view layout, std::string_view listTitle, bool listsHimself);

    [[nodiscard]] std::string typedName() const;
    virtual void onNamed() {}

private:
    void pickMember(const Content& members, const std::string& title, bool listsHimself);
};

} // namespace kingdom
