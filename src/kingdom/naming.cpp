// Naming a lord, by typing or from the list of the alliance's members.
#include "engine/ui/lists.hpp"
#include "engine/ui/text_input.hpp"
#include "kingdom/pages.hpp"
#include "net/msg/alliance.hpp"

namespace kingdom {
namespace {

class MemberPicker : public Screen
{
public:
    MemberPicker(std::string_view title, const std::vector<std::string>& names,
                 const std::function<void(const std::string&)>& picked)
        : Screen("kingdomMemberPicker", {.popIn = "Panel_list"})
    {
        setText("Text_title", title);
        TableView& table = the<TableView>("Table_members");
        showEach(table, names,
                 [](const Form& row, const std::string& name) { row.setText("Text_member", name); });
        table.onTap([this, names, picked](int index) {
            picked(names[std::size_t(index)]);
            close();
        });
    }
};

} // namespace

NamingDialog::NamingDialog(std::string_view layout, std::string_view listTitle, bool listsHimself)
    : Screen(layout, {.popIn = "fixLayout"})
{
    the<TextInput>("Input_name").onChange([this](const std::string&) { onNamed(); });
    onClick("Button_alliance", [this, title = std::string(listTitle), listsHimself] {
        ask(msg::getListMember(),
            [this, title, listsHimself](const Content& c) { pickMember(c, title, listsHimself); });
    });
}

std::string NamingDialog::typedName() const
{
    return the<TextInput>("Input_name").text();
}

void NamingDialog::pickMember(const Content& members, const std::string& title, bool listsHimself)
{
    std::vector<std::string> names;
    for (const Json member : members["list"])
        if (listsHimself || PlayerId(member["uid"].toInt()) != session().user.lord.uid)
            names.push_back(member["name"].toText());
    openChild<MemberPicker>(title, names, [this](const std::string& name) {
        setText("Input_name", name);
        onNamed();
    });
}

} // namespace kingdom
