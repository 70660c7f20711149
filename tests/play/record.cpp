#include "tests/play/record.hpp"

#include "data/map/marches.hpp"
#include "data/player/army.hpp"
#include "data/player/heroes.hpp"
#include "data/player/items.hpp"
#include "data/player/tasks.hpp"
#include "engine/base/text.hpp"
#include "engine/ui/widget.hpp"
#include "model/city.hpp"
#include "model/mail.hpp"
#include "model/map.hpp"
#include "model/research.hpp"
#include "net/msg/mail.hpp"

#include <cmath>

namespace {

class Notes
{
public:
    explicit Notes(Game& game) : clock_(game.stage().clock())
    {
        const Player& user = game.user();
        noteLord(user);
        noteCity(user.city);
        noteArmy(user.get<ArmyPart>(), user.lord);
        noteItems(user.get<ItemsPart>());
        noteMarches(mapOf(game.session(), MapKind::Home), user.lord.uid);
        const auto& mails = mailboxOf(game.session(), Server::Game).mailList;
        record_.newestMail = mails.empty() ? MailId() : mails.rbegin()->first;
        for (const auto& [uid, mail] : mails)
            note("mail", uid.number(), int(mail.type), int(mail.status), mail.title, mail.words.number(),
                 mail.itemList.size());
        for (const auto& [hero, servant] : user.get<HeroesPart>().servant)
            note("hero", hero.number(), servant.lv, servant.exp, servant.step, int(servant.state));
        for (const auto& [id, task] : user.get<TasksPart>().taskList)
            note("task", id, task.defid.number(), int(task.progress), task.value);
        for (const auto& [tree, tech] : user.get<ResearchPart>().researched)
            note("research", tree, tech.number());
        for (const auto& [plot, tech] : user.get<ResearchPart>().teching)
            noteEnd(tech.end, "research at", plot.number(), tech.defid.number());
        noteMeal(game.lord());
    }

    [[nodiscard]] Record taken() && { return std::move(record_); }

private:
    template<class... Numbers>
    void note(std::string_view what, const Numbers&... numbers)
    {
        record_.facts.insert(concat(what, concat(' ', numbers)...));
    }
    template<class... Numbers>
    void noteEnd(const EndTime& end, std::string_view what, const Numbers&... numbers)
    {
        if (end.over(clock_)) // may still be there, or already be gone
            return;
        note(what, numbers...);
        record_.soonest = std::min(record_.soonest, end.left(clock_));
    }

    // The soldiers' next one: no client knows when it is.
    void noteMeal(const realm::Player& lord)
    {
        for (const DbRow& meal : lord.db().query("SELECT due FROM upkeep WHERE player = ? AND due > ?",
                                                 lord.id(), lord.now().count()))
            record_.soonest = std::min(record_.soonest, Millis(meal.integer(0)) - lord.now());
    }

    void noteLord(const Player& user)
    {
        note("lord", user.lord.name, user.lord.uid.number(), user.lord.lv, user.lord.exp);
        note("prestige", user.lord.prestige);
        note("VIP", user.vip.vip, user.vip.vipExp);
        const WealthPart& wealth = user.wealth;
        note("stock", wealth.stock.food, wealth.stock.wood, wealth.stock.stone, wealth.stock.gold);
        note("room", wealth.max.food, wealth.max.wood, wealth.max.stone, wealth.max.gold);
        note("diamonds", wealth.diamond);
        note("workers", wealth.maxfarmer, wealth.curfarmer, wealth.workfarmer);
        note("energy", wealth.currentPower, wealth.maxPower);
        note("home", user.home.x, user.home.y, user.home.lansize);
        note("alliance", user.home.familyUid.number(), user.home.familyName, user.home.degree.value_or(-1));
        for (const auto& [property, value] : user.lord.propertyValue)
            if (value != 0)
                note("property", property, std::llround(value * 1000));
    }
    void noteCity(const CityPart& city)
    {
        for (const auto& [plot, building] : city.building)
            note("building", plot.number(), building.defid.number(), building.worker);
        for (const auto& [plot, site] : city.buildingDateLine)
            noteEnd(site.end, "site", plot.number(), site.defid.number(), int(site.state));
        for (const auto& [type, queue] : city.buildingQueue)
            note("builders", type, queue.curFamer, queue.buildId.number());
    }
    void noteItems(const ItemsPart& items)
    {
        for (const auto& [uid, stack] : items.pkg)
            note("stack", uid.number(), stack.defid.number(), stack.count, stack.locValue);
        for (const auto& [uid, find] : items.bookEquipData)
            note("find", uid.number(), find.defid.number(), find.count, find.locValue, find.locData,
                 find.holeNum, find.pro.size(), find.tmpPro.size());
        note("heroes wear", items.heroEquips.dump());
    }
    void noteMarches(const MapState& map, PlayerId lord)
    {
        for (const TroopLineData* const march : linesOf(map, lord))
            noteMarch(*march, int(march->status));
        if (const HeroTroopLineData* const troop = playerHeroTroopData(map, lord))
            noteMarch(*troop, int(troop->status));
    }
    void noteMarch(const MarchLine& march, int status)
    {
        note("march", march.id.number(), status, march.ori.x, march.ori.y, march.tag.x, march.tag.y);
        noteEnd(march.end, "its way", march.id.number());
    }
    // Of an order that runs, a soldier may arrive at any moment.
    void noteArmy(const ArmyPart& army, const LordPart& lord)
    {
        std::set<SoldierId> arriving;
        for (const auto& [plot, order] : army.produceSoldierData) {
            noteEnd(order.end, "training", plot.number(), order.sid.number());
            if (!order.end.over(clock_))
                arriving.insert(order.sid);
        }
        for (const auto& [kind, count] : army.soldierData)
            if (count > 0 && !arriving.contains(kind))
                note("soldiers", kind.number(), count);
        if (arriving.empty())
            note("power", lord.grade);
        for (const auto& [plot, healing] : army.revertingSoldiers)
            noteEnd(healing.end, "healing", plot.number());
        note("soldiers of a march", army.maxTroopsNum);
    }

    const Clock& clock_;
    Record record_;
};

} // namespace

std::string Record::differencesFrom(const Record& other) const
{
    std::string found;
    for (const std::string& fact : facts)
        if (!other.facts.contains(fact))
            found += concat("  only here: ", fact, '\n');
    for (const std::string& fact : other.facts)
        if (!facts.contains(fact))
            found += concat("  only there: ", fact, '\n');
    return found;
}

Record recordOf(Game& game)
{
    return Notes(game).taken();
}

void awaitQuietMinute(Game& game)
{
    for (int minutes = 0; minutes < 60 && recordOf(game).soonest < 1min; ++minutes)
        game.pass(1min);
}

void fetchMail(Game& game)
{
    for (const MailType tab : {MAILPERSONAL, MAILSYSTEM, MAILFIGHT})
        game.session().game.send(msg::mailList(tab));
    game.pass(1s);
}

std::string whatWaits(const Node& group)
{
    if (!group.visible())
        return "";
    if (group.name() == "netLoadingLayer")
        return "the wait layer";
    if (const auto* const widget = group.asWidget(); widget && widget->locked())
        return concat("locked: ", group.name());
    for (const NodePtr& child : group.children())
        if (std::string found = whatWaits(*child); !found.empty())
            return found;
    return "";
}
