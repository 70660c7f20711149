#include "ocean/ranks.hpp"

#include "data/item_amounts.hpp"
#include "data/map/cells.hpp"
#include "data/tagged_name.hpp"
#include "engine/base/find.hpp"
#include "game/lord_card.hpp"
#include "kit/pieces.hpp"
#include "kit/rank_table.hpp"
#include "kit/screen.hpp"
#include "model/ocean.hpp"
#include "net/msg/ocean.hpp"

namespace ocean {
namespace {

// The greatest first.
std::vector<Json> rankedBy(std::string_view figure, const Json& list)
{
    std::vector<Json> rows;
    for (const Json row : list)
        rows.push_back(row);
    std::ranges::stable_sort(rows, std::greater(), [figure](const Json& row) { return row[figure].toInt(); });
    return rows;
}

std::string ownForceName()
{
    const OceanManger& war = oceanManger();
    const auto* const own = findIn(war.forceData, war.groupId);
    return own ? own->groupName : "";
}

class OceanRank : public Screen
{
public:
    explicit OceanRank(const Json& reply) : Screen("oceanRank", {.popIn = "bg"})
    {
        const std::vector<Json> forces = rankedBy("score", reply["list"]);
        const auto nameOf = [](const Json& force) { return force["groupName"].toText(); };
        showRanks(the("Panel_ranks"),
                  {.count = int(forces.size()),
                   .fill = [forces](const Form& row, int index) { fill(row, forces[std::size_t(index)]); },
                   .own = findOwn(forces, nameOf, ownForceName()),
                   .hasOwnRow = false});
    }

private:
    static void fill(const Form& row, const Json& force)
    {
        row.setText("cell_name", force["groupName"].toText());
        row.setText("cell_leader", force["num"].toInt());
        row.setText("cell_hurt", force["score"].toInt());
        showRewardStrip(row.the("cell_reward"), readItemAmounts(force["rewards"]));
    }
};

class OceanMyForceRank : public Screen
{
public:
    explicit OceanMyForceRank(const Json& reply) : Screen("oceanMyForceRank", {.popIn = "bg"})
    {
        const std::vector<Json> members = rankedBy("contribution", reply["list"]);
        const auto idOf = [](const Json& member) { return PlayerId(member["id"].toInt()); };
        own_ = findOwn(members, idOf, session().user.lord.uid);
        setText("Text_forceName", ownForceName());
        showRanks(the("Panel_ranks"),
                  {.count = int(members.size()),
                   .fill = [members](const Form& row, int index) { fill(row, members[std::size_t(index)]); },
                   .own = own_});
    }

protected:
    void onShown() override
    {
        Screen::onShown();
        if (own_)
            pointAtRank(the("Panel_ranks"), *own_);
    }

private:
    static void fill(const Form& row, const Json& member)
    {
        const std::string alliance = member["fname"].toText(), name = member["name"].toText();
        row.setText("cell_name", taggedName(alliance, name));
        row.setText("cell_lv", member["centerLv"].toInt());
        row.setText("cell_hurt", member["fightpower"].toInt());
        row.setText("cell_contribute", member["contribution"].toInt());
        showFlag(row, "cell_icon", FlagId(member["ftu"].toInt()));
    }

    std::optional<int> own_;
};

} // namespace

void openForceRank()
{
    if (!oceanManger().forceData.empty())
        askThenOpen<OceanRank>(msg::oceanWarForceRank());
}

void openMemberRank()
{
    if (oceanManger().forceData.empty())
        return;
    askInScene(msg::oceanWarForceMemberRank(), [](const Content& reply) {
        if (reply["list"].size() > 0)
            open<OceanMyForceRank>(reply);
    });
}

} // namespace ocean
