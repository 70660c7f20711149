// Where the player finds the war: its throne in the city, and its page among the activities.
#include "city/city_map.hpp"
#include "city/city_view.hpp"
#include "cross/cross.hpp"
#include "engine/ui/layout.hpp"
#include "game/activity_page.hpp"
#include "game/reward_table.hpp"
#include "kit/activity_head.hpp"
#include "kit/countdown.hpp"
#include "kit/help.hpp"
#include "kit/time_text.hpp"
#include "model/cross_war.hpp"
#include "model/feature_buttons.hpp"
#include "net/codes.hpp"

namespace cross {
namespace {

constexpr int MOST_SERVERS = 8;
constexpr int THRONE_PHASE = 1;

class CrossThrone : public CityFeature
{
public:
    using CityFeature::CityFeature;
    void build() override
    {
        throne_ = &city().maplayer().skyLayer().add(loadLayout("crossThrone"));
        doLayout(*throne_, throne_->size());
        throne_->setAnchor({0.5f, 0.5f});
        throne_->setPosition(cityMap().point("Cross_throne"));
        Form(*throne_).onClick("Cross_throne", enterCross);
        keepFresh([this] { throne_->setVisible(isFeatureOpen(OpenButtonID_crossServerBtn)); });
        on(MsgCode::CROSS_SEVER_STATUS, [this](const Content&) { CrossOpen(); });
        CrossOpen();
    }

private:
    void CrossOpen()
    {
        const CrossWarPart& war = session().user.get<CrossWarPart>();
        const auto phase = war.OpenCrossThroneTime.find(THRONE_PHASE);
        const bool isKnown = war.OpenThrone && phase != war.OpenCrossThroneTime.end();
        const Form form(*throne_);
        form.setShown("Panel_time", isKnown);
        if (!isKnown)
            return;
        const auto words = [status = phase->second.status](Millis left) {
            const bool counts = left > 0ms && status != CrossPhase::Over;
            if (status == CrossPhase::ToCome)
                return counts ? tr("CROSS_THRONES_OPEN_IN", formartSecTime(left))
                              : tr("CROSS_SERVER_BUTTON_START");
            if (status == CrossPhase::Open && counts)
                return tr("LABEL_AND_VALUE", tr("CROSS_SERVER_BUTTON_START"), formartSecTime(left));
            return counts ? concat(tr("CROSS_SERVER_BUTTON_END"), ' ', formartSecTime(left))
                          : tr("CROSS_SERVER_BUTTON_END");
        };
        countDown(form.the<Node>("Text_time"), {.end = phase->second.Time, .format = words});
    }

    Node* throne_ = nullptr;
};
const InCity<CrossThrone> throne;

struct CrossEvent : ActivityDetail
{
    CrossEvent(const Json& c, const Clock& clock) : isOpen(c["status"].toInt() == 1)
    {
        if (const Millis time(c["time"].toInt()); time > 0ms)
            end = EndTime(clock, time);
    }

    bool isOpen;
};
const KeepsDetails details({ACTIVITY_ID_CROSSSERVER}, readDetail<CrossEvent>);

class crossServerEventLayer : public ActivityPage
{
public:
    explicit crossServerEventLayer(const PageSetup& setup) : ActivityPage("crossServerEventLayer", setup)
    {
        const CrossEvent& event = detail<CrossEvent>();
        const Json servers = event.content["server"];
        for (int i = 0; i < MOST_SERVERS; ++i) {
            setShown(concat("Panel_server", i + 1), std::size_t(i) < servers.size());
            Form(the(concat("Panel_server", i + 1)))
                .setText("Text_server", servers.at(std::size_t(i))["name"].toText());
        }
        const std::string prefix =
            event.isOpen ? tr("CROSS_SERVER_TEXT_EVENT_END") : tr("CROSS_SERVER_TEXT_EVENT_START");
        showHeadClock(head(), {.end = event.end.value_or(EndTime()),
                               .then = [this] { setActive("Button_goto", isOneStepAway()); },
                               .format = labelledTime(prefix)});
        setActive("Button_goto", event.isOpen || isOneStepAway());
        onClick("Button_goto", [this] {
            closeWindow();
            enterCross();
        });
        onClick("Button_reward", [] { showRewardTable(CROSSSERVEREVENT); });
        onClick("Button_rank", showRecords);
        onClick("Button_about", [] { showHelp(HELP_CROSS_SERVER); });
    }
};
const ActivityPages page({{.id = ACTIVITY_ID_CROSSSERVER, .make = makePage<crossServerEventLayer>}});

} // namespace
} // namespace cross
