#include "mail/notices.hpp"

#include "data/config/lord.hpp"
#include "data/config/map.hpp"
#include "data/income_kinds.hpp"
#include "data/item_amounts.hpp"
#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "engine/scene/action.hpp"
#include "engine/scene/stage.hpp"
#include "game/building_options.hpp"
#include "game/coordinates.hpp"
#include "game/open/mail.hpp"
#include "game/row_names.hpp"
#include "kit/income_tips.hpp"
#include "kit/screen.hpp"
#include "kit/time_text.hpp"
#include "kit/tips.hpp"

#include <cmath>

namespace mail {
namespace {

constexpr EventNoticeId LAND_TAKEN{2}, LAND_LOST{3}, ATTACKED{32}, LAND_CONQUERED{37};
constexpr std::array BRING_ITEMS{12, 13, 14, 15, 102};
constexpr Seconds TIP_AFTER = 0.6s;

using Values = std::vector<std::string>;

// Only where the value is a list of items, as "3@[[601,2]]".
std::optional<ItemAmounts> itemsIn(std::string_view value)
{
    if (!value.starts_with("3@["))
        return std::nullopt;
    return readItemAmounts(Json::parse(value.substr(2)).value_or(Json()));
}

std::string itemsText(const ItemAmounts& items)
{
    return joined(items, tr("LIST_SEPARATOR"), [](const auto& item) {
        return concat(session().config[item.first].name, "\u00A0x\u00A0", numberText(item.second));
    });
}

// "18@2212" and "npc_point:2212" are rows, "3@[[601,2]]" are items and "163:14" is a place. All else stays as
// it is.
std::string getEtc(const std::string& value)
{
    if (const std::optional<ItemAmounts> items = itemsIn(value))
        return itemsText(*items);
    if (const auto row = split(value, '@'); row.size() == 2)
        return rowName(CfgType(parseInt(row[0]).value_or(0)), row[1]).value_or(value);
    if (const auto place = split(value, ':'); place.size() >= 2 && parseInt(place[0]) && parseInt(place[1]))
        return concat(place[0], ',', place[1]);
    return getNPCNameByType(value);
}

std::string getLandDec(const LandRow& land)
{
    return joined(initIncomeTipsData(land.ext), tr("LIST_SEPARATOR"),
                  [](const IncomeEntry& entry) { return concat(entry.name, " + ", entry.rate()); });
}

const LandRow& landOf(const EventNotice& notice)
{
    return session().config[LandId(notice.text.size() > 3 ? parseInt(notice.text[3]).value_or(0) : 0)];
}

Values valuesOf(const EventNotice& notice)
{
    Values values = notice.text;
    if (notice.id == LAND_TAKEN || notice.id == LAND_LOST) {
        values.resize(3);
        const LandRow& land = landOf(notice);
        return {land.name, concat(land.landlv), getEtc(values[2]), getLandDec(land)};
    }
    // An alliance and its lord stand in the middle; the server leaves out the first where there is none.
    const std::size_t alliance = notice.id == ATTACKED ? 0 : 2;
    const std::size_t whole = notice.id == ATTACKED ? 2 : notice.id == LAND_CONQUERED ? 5 : 0;
    if (values.size() + 1 == whole)
        values.insert(values.begin() + std::ptrdiff_t(alliance), tr("USE_ROAM"));
    for (std::size_t i = 0; i < values.size(); ++i) {
        const bool isName = whole > 0 && values.size() == whole && (i == alliance || i == alliance + 1);
        values[i] = isName ? asName(values[i]) : getEtc(values[i]);
    }
    return values;
}

void showNotice(const Form& row, const EventNotice& notice)
{
    const NoticeInfoRow& words = session().config[notice.id];
    row.setPicture("Image_icon", "icon/" + (words.icon.empty() ? "news" : words.icon));
    row.setText("table_cell_title", notice.map == MapKind::Cross
                                        ? tr("WITH_NOTE", words.title, tr("CROSS_SERVER_TEXT_EVENT_TITLE"))
                                        : words.title);
    row.setText("table_cell_time", GetSecTime(notice.time));
    row.the<RichText>("Text_body")
        .show(richRuns(lineOf(notice), [map = notice.map](std::optional<Tile> place) {
            if (place)
                jumpToPlace({*place, map});
        }));
}

class EventInforView : public Screen
{
public:
    EventInforView() : Screen("eventInfor", {.popIn = "bg_frame"})
    {
        showNotices(the<ListView>("Node_Table"));
        setShown("Panel_empty", the<ListView>("Node_Table").count() == 0);
    }
};

class EventTips : public Owner
{
public:
    EventTips()
    {
        on<EventNotice>([this](const EventNotice& notice) {
            if (notice.id == LAND_TAKEN)
                showLater([income = landOf(notice).ext] {
                    if (!session().crossMapShown)
                        showIncomeTips(initIncomeTipsData(income));
                });
            else if (std::ranges::count(BRING_ITEMS, notice.id.number()) > 0 && notice.text.size() > 3)
                addGains(itemsIn(notice.text[3]).value_or(ItemAmounts()));
        });
    }

private:
    // On this scene only.
    static void showLater(std::function<void()> show)
    {
        session().device.stage.scene().run(act::sequence(act::delay(TIP_AFTER), act::call(std::move(show))));
    }

    // What comes together is one tip: who was away hears of many gains at once.
    void addGains(const ItemAmounts& items)
    {
        if (items.empty())
            return;
        std::shared_ptr<ItemAmounts> sum = gains_.lock();
        if (!sum) {
            gains_ = sum = std::make_shared<ItemAmounts>();
            showLater([sum] { showTips(concat(tr("USE_OBTAIN"), ' ', itemsText(*sum))); });
        }
        addTo(*sum, items);
    }

    std::weak_ptr<ItemAmounts> gains_; // until their tip is shown
};
const InEverySession<EventTips> tips;

const Provides window(openEventNotices, [] { open<EventInforView>(); });
const BuildingOptions watchtower({{.id = BTN_LOG,
                                   .icon = "icon/option-log",
                                   .caption = "IMG_BUILDMENU_MAILS"_key,
                                   .open = [](PlotId) { openEventNotices(); }}});

} // namespace

std::vector<MarkupRun> lineOf(const EventNotice& notice)
{
    const std::vector<std::string_view> pieces = split(session().config[notice.id].data, '|');
    return parsePosition(fillRichText(Values(pieces.begin(), pieces.end()), valuesOf(notice)),
                         textLook("text teal").colour);
}

void showNotices(ListView& list)
{
    std::vector<EventNotice> notices = getNoticeInfo(session());
    std::erase_if(notices, [](const EventNotice& notice) { return !session().config.find(notice.id); });
    showEach(list, notices, showNotice);
}

} // namespace mail
