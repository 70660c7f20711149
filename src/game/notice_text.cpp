#include "game/notice_text.hpp"

#include "data/config/mail.hpp"
#include "data/texts.hpp"
#include "engine/base/log.hpp"
#include "game/actors/effects.hpp"
#include "game/rewards.hpp"
#include "game/row_names.hpp"
#include "kit/banners.hpp"
#include "kit/owner.hpp"
#include "model/chat.hpp"
#include "net/codes.hpp"

#include <algorithm>

namespace {

using Values = std::vector<std::string>;

// --- What stands behind each piece of a template ---

// The server's values, counted from 1. What it has left out is empty.
class Arguments
{
public:
    explicit Arguments(const Values& values) : values_(values) {}

    [[nodiscard]] std::size_t size() const { return values_.size(); }
    [[nodiscard]] std::string operator[](std::size_t n) const { return n <= size() ? values_[n - 1] : ""; }
    [[nodiscard]] Values first(std::size_t count) const
    {
        return {values_.begin(), values_.begin() + std::ptrdiff_t(std::min(count, size()))};
    }
    // An unknown row shows as its number.
    [[nodiscard]] std::string name(CfgType table, std::size_t n) const
    {
        return rowName(table, (*this)[n]).value_or((*this)[n]);
    }
    [[nodiscard]] std::string fort(std::size_t n) const
    {
        return name(session().crossMapShown ? CfgType::NETBATTLE_FORTDATA : CfgType::FORTDATA, n);
    }
    [[nodiscard]] std::string alliance(std::size_t n) const
    {
        return (*this)[n].empty() ? tr("USE_ROAM") : (*this)[n];
    }
    // In the battle of god-generals that `n` names: the side of the first value, or the one against it.
    [[nodiscard]] std::string side(std::size_t n, bool own = true) const
    {
        const std::string letter = (*this)[1];
        if (letter != "A" && letter != "B")
            return "";
        return rowName(CfgType::GODGENERAL_FIGHT, (*this)[n], (letter == "A") == own ? "A" : "B")
            .value_or("");
    }

private:
    const Values& values_;
};

constexpr int LAST_WITH_ONE_VALUE = 516;

Values slotsOf(NoticeId id, const Arguments& a)
{
    using enum CfgType;
    switch (id.number()) {
    // clang-format off
    case 801:                     return a.first(1);
    case 502: case 518: case 534: case 535: case 536: case 537: case 539: return a.first(2);
    case 507:                     return a.first(3);
    case 520:                     return a.first(6);
    case 501: case 508:           return {a[1], a[2], a.fort(3)};
    case 509:                     return {a.fort(1)};
    case 510: case 517:           return {a[1], a.name(ETC, 2), a[3]};
    case 519:                     return a.size() == 3 ? Values{tr("USE_ROAM"), a[1], a[2], a[3]} : a.first(4);
    case 521:                     return {a[1], a[2], a.name(BOSS_DATA, 3), a[4]};
    case 522:                     return {a[1], a[2], a.alliance(3), a[4]};
    case 523:                     return {a[1], a[2], a.fort(3), a.name(HERO, 4)};
    case 524:                     return {a[1], a[2], a.fort(3), a.name(HERO, 4), a[5], a[6]};
    case 525: case 526:           return {a[1], a[2], a.name(HERO_BOOK_TYPE, 3)};
    case 527:                     return {a[1], a[2], a.name(HERO_SKILL, 3), a.alliance(4), a[5]};
    case 528: case 530: case 531: return {a[1], a[2], a.name(HERO_SKILL, 3), a[4]};
    case 529:                     return {a[1], a[2], a.name(HERO_SKILL, 3), a[4], a[5]};
    case 532: case 533:           return {a[1], a[2], a.name(HERO_SKILL, 3), a[4], a[5], a[6]};
    case 538:                     return {rowName(THRONE_DEF, "1").value_or(""), a[2]};
    case 600:                     return {a.alliance(1), a[2], a.name(ETC, 3)};
    case 601: case 702: case 705: return {a.alliance(1), a[2]};
    case 701: case 704:           return {a[1], a.name(ETC, 2)};
    case 703:                     return {a.alliance(1), a[2], a[3]};
    case 806:                     return {a.side(3), a.side(3, false), a[3]};
    case 807:                     return {a.side(3), a.name(CFG_SOLDIER, 2)};
    case 808:                     return {a.side(2)};
    case 810: case 811:           return {a.side(2), a.side(2, false)};
    case 1002: case 1003:         return {asName(a.alliance(1)), asName(getNPCNameByType(a[2])), a[3]};
    case 2005:                    return {a[2], a.name(BOSS_DATA, 1)};
    case 2006: case 2007:         return {a[1], a.name(SERVANT_BOOK, 2)};
    default:                      return a.first(id.number() <= LAST_WITH_ONE_VALUE ? 1 : 0);
        // clang-format on
    }
}

// A template ends at its first empty piece, and its last one has a slot too.
std::vector<MarkupRun> fill(Values pieces, const Values& slots)
{
    pieces.erase(std::ranges::find(pieces, ""), pieces.end());
    pieces.emplace_back();
    return fillRichText(pieces, slots);
}

// --- Banners ---

constexpr int OCCUPIED = 97, FREE_BANNER = 10000;
constexpr int FIRST_BROADCAST = 500, NO_BROADCAST = 534; // that one and all below concern one lord
constexpr int FIRST_TRUMPET = 540;

void showNoticeWithCfg(NoticeId id, const Values& values)
{
    if (std::vector<MarkupRun> text = getNoticeWithCfg(id, values); !text.empty())
        showBanner({.text = std::move(text), .priority = session().config[id].pri});
}

void showFreeBanner(std::string text)
{
    text.resize(std::min(text.size(), LONGEST_MARKUP));
    text = replaced(replaced(std::move(text), "#38 ", ""), "#n", " "); // its strip has room for one line
    if (!text.empty())
        showBanner({.text = parseRichText(text)});
}

void noticeInfo(const Content& notice)
{
    const std::int64_t id = notice["id"].toInt();
    Values values;
    for (const Json value : notice["txt"])
        values.push_back(value.toText());
    if (id == FREE_BANNER)
        showFreeBanner(Arguments(values)[1]);
    else if (id == OCCUPIED)
        showCommonAnimation(ALL_COMMON_SKIP_FORT);
    else if (id >= FIRST_BROADCAST && id < FREE_BANNER && id != NO_BROADCAST)
        showNoticeWithCfg(NoticeId(id), values);
}

void showTrumpetWithCfg(const MsgData& line)
{
    if (const SysNoticeRow* const row = session().config.find(NoticeId(FIRST_TRUMPET + line.trumpet)))
        showTrumpet({.text = fillRichText(row->data, Values{line.camp, line.name, line.rebuildChatString()}),
                     .picture = "icon/" + row->icon});
}

struct Broadcasts : Owner
{
    Broadcasts()
    {
        on(MsgCode::ROLE_NOTICE, noticeInfo);
        on<ChatLineCame>([](const ChatLineCame& came) {
            if (came.channel == ChatChannel::Trumpet)
                showTrumpetWithCfg(came.line);
        });
    }
};
const InEverySession<Broadcasts> broadcasts;

// --- The throne's chronicle ---

// These records name a strategy in that value.
constexpr std::pair<int, std::size_t> STRATEGIES[] = {{1504, 3}, {1506, 1}};

std::vector<MarkupRun> chronicleLine(const NoticeInfoRow& row, Values values)
{
    const Arguments told(values);
    for (std::size_t n = 1; n <= values.size(); ++n)
        values[n - 1] =
            std::ranges::count(STRATEGIES, std::pair(int(row.id.number()), n)) > 0 && !told[n].empty()
                ? told.name(CfgType::THRONE_STRATEGY, n)
                : told.alliance(n);
    const std::vector<std::string_view> all = split(row.data, '|');
    Values pieces(all.begin(), all.end());
    if (pieces.size() > values.size() + 1) { // it ends where a value is missing
        pieces.resize(values.size() + 1);
        if (row.data.starts_with('<'))
            pieces.back() += '&';
    }
    return fillRichText(pieces, values);
}

} // namespace

std::vector<MarkupRun> getNoticeWithCfg(NoticeId id, const std::vector<std::string>& values)
{
    const SysNoticeRow* const row = session().config.find(id);
    if (!row) {
        logError("showNoticeWithCfg : id = ", id.number(), " is nil !");
        return {};
    }
    return fill(row->data, slotsOf(id, Arguments(values)));
}

std::vector<ThroneRecord> ThroneInit(const Json& list)
{
    std::vector<ThroneRecord> records;
    for (const Json entry : list) {
        const std::vector<std::string_view> fields = split(entry.textView(), ',');
        if (fields.size() < 2)
            continue;
        if (const NoticeInfoRow* const row =
                session().config.find(EventNoticeId(parseInt(fields[0]).value_or(0))))
            records.push_back({chronicleLine(*row, {fields.begin() + 2, fields.end()}),
                               std::chrono::seconds(parseInt(fields[1]).value_or(0))});
    }
    return records;
}
