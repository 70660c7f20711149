// The policies of one kind: those in force, and all that can be published.
#include "data/texts.hpp"
#include "engine/ui/lists.hpp"
#include "engine/ui/text_input.hpp"
#include "kingdom/pages.hpp"
#include "kit/time_text.hpp"
#include "kit/tips.hpp"
#include "kit/typing.hpp"
#include "net/msg/kingdom.hpp"

namespace kingdom {
namespace {

std::string officesOf(const PolicyRow& policy)
{
    return joined(policy.office, tr("LIST_SEPARATOR"),
                  [](PostId post) { return session().config[post].name; });
}

std::string reservedText(const PolicyRow& policy)
{
    return tr("LAYER_KINGDOMFOUNDATION_ITEM_TIPS_P1", officesOf(policy));
}

class PolicyDetail : public Screen
{
public:
    explicit PolicyDetail(const PolicyRow& policy)
        : Screen("kingdomView_policy_detail", {.popIn = "fixLayout"})
    {
        setText("Text_title", policy.name);
        setPicture("Image_icon", "icon/" + policy.icon);
        setText("Text_desc", policy.desc);
        setText("Text_cost", policy.coinExpend);
        setText("Text_coldtime", formartSecTime(policy.coldtime));
        setText("Text_lasttime", policy.lasttime > 0s ? formartSecTime(policy.lasttime)
                                                      : tr("LAYER_KINGDOMFOUNDATION_ITEM_TEXT_DESC_UD"));
        setText("Text_offices", officesOf(policy));
    }
};

class PolicyName : public Screen
{
public:
    explicit PolicyName(const PolicyRow& policy)
        : Screen("kingdomView_policy_sendname", {.popIn = "fixLayout"})
    {
        setText("Text_title", policy.name);
        onClick("Button_ok", [this, id = policy.id] {
            if (const std::string lord = the<TextInput>("Input_name").text(); !lord.empty())
                send(msg::kingdom_policy_publish(id, lord), {.closes = true});
        });
        sendOnReturn(*this, {"Input_name"}, "Button_ok");
    }
};

} // namespace

Policies::Policies(PolicyRow::Kind kind) : Screen("kingdomView_policy"), kind_(kind)
{
    for (const MsgCode news : {MsgCode::KINGDOM_TYPE_DETAIL, MsgCode::KINGDOM_NATIONAL_POLICY_PUBLISH})
        on(news, [this](const Content&) { showAll(); });
    showAll();
}

std::vector<PolicyData> Policies::entries() const
{
    return kingdomData().policies(kind_).list.value_or(std::vector<PolicyData>());
}

void Policies::showAll()
{
    setText("Text_crystal", kingdomData().policies(kind_).crystal);
    showActive();
    std::vector<const PolicyRow*> rows;
    for (const PolicyRow& policy : session().config.all<PolicyRow>())
        if (policy.type == kind_)
            rows.insert(rows.begin(), &policy);
    TableView& table = the<TableView>("Table_policies");
    table.show(int(rows.size()),
               [this, rows](Node& node, int index) { showRow(node, *rows[std::size_t(index)]); });
    table.onTap([this, rows](int index) { openChild<PolicyDetail>(*rows[std::size_t(index)]); });
}

void Policies::showActive()
{
    std::vector<PolicyData> active = entries();
    std::erase_if(active, [](const PolicyData& entry) {
        return entry.dTime.over(session().device.clock) || !session().config.find(entry.defId);
    });
    setShown("Text_nonePolicy", active.empty());
    showEach(the<TableView>("Table_active"), active, [this](const Form& cell, const PolicyData& entry) {
        const PolicyRow& policy = session().config[entry.defId];
        cell.setPicture("Image_icon", "icon/" + policy.icon);
        cell.setText("Text_active", policy.name);
        cell.countDown("Text_time", entry.dTime, [this] { after(0s, [this] { showActive(); }); });
    });
}

void Policies::showRow(Node& node, const PolicyRow& policy)
{
    const Form row(node);
    node.setName(concat("policy_", policy.id.number()));
    row.setPicture("Image_icon", "icon/" + policy.icon);
    row.setText("Text_name", policy.name);
    row.setText("Text_offices", reservedText(policy));
    row.setText("Text_desc", policy.desc);
    row.setText("Text_cost", policy.coinExpend);
    row.onClick("Button_publish", [this, &policy] { publish(policy); });

    EndTime cooling;
    for (const PolicyData& entry : entries())
        if (entry.defId == policy.id)
            cooling = entry.countdown;
    const auto showCooling = [row](bool cools) {
        row.setShown("Panel_cooling", cools);
        row.setShown("Panel_cost", !cools);
        row.setActive("Button_publish", !cools);
        row.the<Image>("Image_icon").setGrey(cools);
    };
    showCooling(!cooling.over(session().device.clock));
    row.countDown("Text_cooling", cooling, [showCooling] { showCooling(false); });
}

void Policies::publish(const PolicyRow& policy)
{
    if (std::ranges::count(policy.office, myDegree()) == 0)
        return showTips(reservedText(policy));
    confirm(tr("LAYER_KINGDOMFOUNDATION_ITEM_TIPS_P2", policy.name), [this, &policy] {
        if (policy.id == POLICY_WITH_NAME)
            openChild<PolicyName>(policy);
        else
            send(msg::kingdom_policy_publish(policy.id));
    });
}

} // namespace kingdom
