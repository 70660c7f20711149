// Who works where: a row for each job with its workplaces, and those who are idle.
#include "city/city_view.hpp"
#include "data/number_text.hpp"
#include "data/player/buffs.hpp"
#include "data/texts.hpp"
#include "display/buttons.hpp"
#include "game/open/buildings.hpp"
#include "game/open/workers.hpp"
#include "kit/fraction.hpp"
#include "kit/icons.hpp"
#include "kit/screen.hpp"
#include "kit/tips.hpp"
#include "workers/workplace.hpp"

#include <algorithm>

namespace workers {
namespace {

// A workplace as its tile shows it.
struct Entry
{
    Workplace place;
    bool locked = false;
};

Workplace gatherersOf(const CityRandResource& point)
{
    const CityResourceRow& row = session().config[point.defid];
    return {.job = JOB_COLLECTER,
            .staff = {.count = point.work == CityRandResource::Work::Gathering ? row.worker : 0,
                      .most = row.worker},
            .plot = point.place,
            .picture = resSmallIcon(row)};
}

std::vector<Entry> entriesOf(Job job)
{
    const CityPart& city = session().user.city;
    std::vector<Entry> entries;
    for (const auto& [plot, building] : city.building)
        if (getJobByType(session().config[building.defid].type) == job)
            entries.push_back({workplaceAt(plot)});
    if (job == JOB_BUILDER)
        for (const auto& [number, queue] : city.buildingQueue)
            entries.push_back({workplaceOf(queue), !queue.hired(session().device.clock)});
    if (job == JOB_COLLECTER)
        for (const auto& [place, point] : city.cityRandResource)
            if (point.work != CityRandResource::Work::Exhausted)
                entries.push_back({gatherersOf(point)});
    return entries;
}

struct Mood
{
    std::string_view look;
    std::string_view ink;
};

// Whether it wants more workers, and how badly.
Mood moodOf(const Entry& entry)
{
    const Staff& staff = entry.place.staff;
    if (entry.locked || entry.place.job == JOB_COLLECTER || !staff.hasRoom())
        return {"tile-plain", "soft"};
    if (staff.tooFew())
        return {"tile-red", "bad"};
    return staff.count == staff.fewest ? Mood{"tile-orange", "warn"} : Mood{"tile-green", "good"};
}

bool hiresWorkers(std::int64_t buff)
{
    return (buff >= 14 && buff <= 22) || (buff >= 32 && buff <= 40);
}

// The buff that hires workers. Servers needn't tell all of them anew when one has changed.
std::optional<RunningBuff> workerBuff()
{
    const BuffsPart& buffs = session().user.get<BuffsPart>();
    for (const auto& [id, end] : buffs.Role_Buff)
        if (hiresWorkers(id.number()) && !end.over(session().device.clock))
            return RunningBuff{id, end};
    for (const OwnedBuff& buff : buffs.ownerBuffData)
        if (buff.type == BuffKind::Personal && hiresWorkers(buff.id))
            return RunningBuff{BuffId(buff.id), buff.cd};
    return {};
}

void jumpToHouse()
{
    const BuildingRow* const house =
        findBuilding(session().config, session().user.lord.countryId, BUILDING_TYPE_HOUSE, 1);
    closeScreens();
    if (house && getBuildingNum(*house).full())
        goToKind({.type = BUILDING_TYPE_HOUSE, .then = [](PlotId plot) { goToBuilding(plot); }});
    else
        openBuildShop(BUILDING_TYPE_HOUSE, 0);
}

class AllotLayer : public Screen
{
public:
    AllotLayer() : Screen("allotLayer", {.popIn = "bg"})
    {
        leadsTo("rechargeBtn", openAddFarmerLayer);
        onClick("Button_add", jumpToHouse);
        keepFresh([this] {
            showIdle();
            for (int job = JOB_FARMER; job <= JOB_BUILDER; ++job)
                showJob(Job(job));
            showBuff();
        });
    }

private:
    void showIdle()
    {
        const WealthPart& wealth = session().user.wealth;
        setText("farmer_num", fraction(wealth.idlefarmer(), wealth.maxfarmer));
        setText("free_num", wealth.idlefarmer());
        for (const std::string_view name : {"free_num", "farmer_free"})
            the<Text>(name).setColourName(wealth.idlefarmer() > 0 ? "light-green" : "light-red");
    }

    void showJob(Job job)
    {
        const Form row(the(numbered("allotItem_", job)));
        const std::vector<Entry> entries = entriesOf(job);
        int total = 0;
        for (const Entry& entry : entries)
            total += entry.locked ? 0 : entry.place.staff.count;
        row.setText("num", total);
        row.setShown("Text_none", entries.empty());
        row.the<ListView>("list").show(int(entries.size()), [&](Node& node, int i) {
            showWorkplace(static_cast<Panel&>(node), entries[std::size_t(i)]);
        });
    }

    void showWorkplace(Panel& node, const Entry& entry)
    {
        const Workplace& place = entry.place;
        const bool isBuilding = place.job != JOB_BUILDER && place.job != JOB_COLLECTER;
        const Form form(node);
        node.setName(concat("place_", place.queue ? place.queue : place.plot.number()));
        node.setLook(moodOf(entry).look);
        form.setShown("icon", isBuilding);
        form.setShown("Image_tool", !isBuilding);
        form.setPicture(isBuilding ? "icon" : "Image_tool", place.picture);
        form.the<Image>("Image_tool").setGrey(entry.locked);
        form.setShown("Image_lock", entry.locked);
        form.setShown("Panel_figures", !entry.locked);
        form.setText("a_num", concat(place.staff.count, '/', place.staff.most));
        form.setText("a_eff",
                     percentText(place.job == JOB_COLLECTER ? 100 : place.efficiency(place.staff.count)));
        form.the<Text>("a_eff").setColourName(moodOf(entry).ink);
        node.onClick([this, entry] { choose(entry); });
    }

    void choose(const Entry& entry)
    {
        if (entry.locked)
            return openHireBuilders();
        if (entry.place.job == JOB_COLLECTER)
            return showTips(tr("TID_ALLOT_CANNOT"));
        openAllotPopOver(entry.place, [self = Weak<AllotLayer>(this)](int change) {
            if (self)
                self->updateUI(change);
        });
    }

    // What the idle ones lose or gain rises over their number.
    void updateUI(int change)
    {
        constexpr Vec2 RISE{0, 28};
        auto& text = the<Text>("Text_change");
        const Node& number = the<Node>("free_num");
        text.stopActions();
        text.setText(concat(change > 0 ? '-' : '+', std::abs(change)));
        text.setColourName(change > 0 ? "light-red" : "light-green");
        text.setVisible(true);
        text.setAnchor({0.5f, 0});
        text.setPosition(number.convertTo(*text.parent(), {number.size().width / 2, number.size().height}));
        text.run(act::sequence(act::moveBy(0.6s, RISE), act::hide()));
    }

    void showBuff()
    {
        const Config& config = session().config;
        const std::optional<RunningBuff> buff = workerBuff();
        setShown("Bg_buffshow1", buff.has_value());
        if (!buff)
            return;
        const BuffRow& row = config[buff->id];
        const LordInfoRow* const property = config.all<LordInfoRow>().find(std::string(row.property()));
        setPicture("Image_BuffShow", concat("icon/", row.icon));
        setText("buffInfoShow_name", property ? property->name : "");
        setText("buffInfoShow_info", row.desc);
        countDown("buffInfoShow_time", buff->countDown);
    }
};

const Provides overview(openAllotLayer, [] { open<AllotLayer>(); });

const DisplayButtons button({{.name = "allotBtn", .scenes = IN_CITY, .open = [] { openAllotLayer(); }}});

// A tap on the square where the idle ones stand about.
class GatheringPoint : public CityFeature
{
public:
    explicit GatheringPoint(CityView& theCity) : CityFeature(theCity)
    {
        constexpr Size REACH{170, 100};
        auto& point = city().maplayer().floor().make<Panel>("soldierInfoBtn5");
        point.setSize(REACH);
        point.setAnchor({0.5f, 0.5f});
        point.setPosition(cityMap().point("soldierInfoBtn5"));
        point.onClick([] { openAllotLayer(); });
    }
};
const InCity<GatheringPoint> gatheringPoint;

} // namespace
} // namespace workers
