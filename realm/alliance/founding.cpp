// Founding an alliance, and what it goes by: its names, its notice and its flag.
#include "data/config/map.hpp"
#include "net/codes.hpp"
#include "realm/alliance/changes.hpp"
#include "realm/deeds.hpp"
#include "realm/goods.hpp"

namespace realm::alliance {
namespace {

constexpr int LONGEST_NOTICE = 1000; // every list of alliances holds them

bool isText(std::string_view text, int longest)
{
    // Length is counted in characters, not bytes, so an accented letter counts once. A line break
    // is allowed, but a tab or another control character isn't. Empty text passes, which is why
    // isName checks for it.
    const std::u32string characters = fromUtf8(text);
    return std::ssize(characters) <= longest &&
           std::ranges::none_of(characters, [](char32_t c) { return c < ' ' && c != '\n'; });
}

// Names stand in brackets, and in one line.
bool isName(std::string_view text, int longest)
{
    return !text.empty() && isText(text, longest) && text.find_first_of("[]\n") == text.npos;
}

bool isAllianceName(std::string_view text)
{
    return std::ssize(text) >= SHORTEST_ALLIANCE_NAME && isName(text, LONGEST_ALLIANCE_NAME);
}

bool isTaken(const World& world, std::string_view column, std::string_view name, std::int64_t own = 0)
{
    // The column becomes part of the statement itself, so it must be a fixed name from the code,
    // never a lord's input; the name is bound as a value. A renamed alliance passes its own id to
    // be left out of the search.
    return world.db().has(concat("SELECT 1 FROM alliance WHERE ", column, " = ? AND id != ?"), name, own);
}

// The first letters of its name; where those are taken, a number takes their place from the end.
std::string shortNameFor(const World& world, std::string_view name)
{
    std::u32string letters = fromUtf8(name);
    std::erase(letters, U' ');
    // Only the letters a to z are raised; others stay as they are.
    for (char32_t& letter : letters)
        if (letter >= 'a' && letter <= 'z')
            letter -= 'a' - 'A';
    for (int attempt = 1;; ++attempt) {
        const std::string number = attempt == 1 ? "" : concat(attempt);
        // If four characters were the most, "Red Wolves" would give REDW, then RED2 to RED9, then
        // RE10. A shorter name is kept whole, so AB becomes AB2. The lower bound of 0 keeps a long
        // number from turning into a huge unsigned length.
        const auto kept = std::size_t(std::max<std::ptrdiff_t>(0, LONGEST_SHORT_NAME - std::ssize(number)));
        const std::string shortName = toUtf8(letters.substr(0, kept)) + number;
        if (!isTaken(world, "short_name", shortName))
            return shortName;
    }
}

int flagIn(const Player& player, const Json& content)
{
    const FlagRow* const flag =
        player.config().all<FlagRow>().find(Id<FlagRow>(content["familyFlag"].toInt()));
    if (!flag)
        throw Refusal{"FAMILY_NO_SUCH_FLAG"};
    return int(flag->id.number());
}

void create(Player& player, const Json& content)
{
    const Alliance alliance{.name = std::string(trim(content["name"].toText())),
                            .notice = content["notice"].toText(),
                            .flag = flagIn(player, content)};
    // All checks come before the price is taken, so a refused name or notice costs nothing. The
    // flag was checked even earlier, while the alliance was being filled in.
    requireFreeToJoin(player, alliance);
    if (!isAllianceName(alliance.name))
        throw Refusal{"FAMILY_NAME_NOT_MATCH"};
    if (!isText(alliance.notice, LONGEST_ALLIANCE_BRIEF))
        throw Refusal{"FAMILY_NOTICE_NOT_MATCH"};
    if (isTaken(player.world(), "name", alliance.name))
        throw Refusal{"FAMILY_EXITS"};
    take(player, foundingPrice(player.config()), Process::Spent);
    establish(player, alliance);
    // The alliance is read again, because establish worked on a copy: the one here has neither the
    // id nor the short name.
    player.send(MsgCode::FAMILY_CREATE, describe(player.world(), require(player)));
}

// False where the name can't be used.
bool rename(const Player& player, AllianceText which, std::string_view name)
{
    Alliance alliance = require(player, AllianceRight::Rename);
    const bool isShort = which == ALLIANCE_TEXT_SHORT_NAME;
    if (!(isShort ? isName(name, LONGEST_SHORT_NAME) : isAllianceName(name)))
        return false;
    // A reference into the local copy, so assigning to it below alters the alliance that
    // changeLooks then stores.
    std::string& present = isShort ? alliance.shortName : alliance.name;
    // His own present name needs its own check, since isTaken leaves this alliance out. A name in
    // use is refused with an exception; false is only for one that is malformed.
    if (present == name || isTaken(player.world(), isShort ? "short_name" : "name", name, alliance.id))
        throw Refusal{"FAMILY_EXITS"};
    payDiamonds(player, renamingPrice(player.config(), which).value());
    present = name;
    changeLooks(player.world(), alliance);
    log(player.world(), alliance.id, AllianceLog::Renamed);
    return true;
}

// Every member may.
void writeNotice(const Player& player, std::string_view notice)
{
    Alliance alliance = require(player);
    if (!isText(notice, LONGEST_NOTICE))
        throw Refusal{"FAMILY_NOTICE_NOT_MATCH"};
    // The exchange puts the new notice in and returns the old one for comparison. An unchanged
    // notice is neither stored nor logged, but edit still answers with success.
    if (std::exchange(alliance.notice, notice) == notice)
        return;
    keepAndTell(player.world(), alliance);
    log(player.world(), alliance.id, AllianceLog::NoticeChanged);
}

void edit(Player& player, const Json& content)
{
    const std::int64_t type = content["type"].toInt();
    const std::string text = content["content"].toText();
    // One request serves three texts. Names are trimmed, while a notice keeps its spaces. A
    // malformed name gets an alert in place of the usual reply.
    if (type == ALLIANCE_TEXT_NOTICE)
        writeNotice(player, text);
    else if (type != ALLIANCE_TEXT_NAME && type != ALLIANCE_TEXT_SHORT_NAME)
        throw Refusal{"FAMILY_NOTICE_NOT_MATCH"};
    else if (!rename(player, AllianceText(type), trim(text)))
        return player.send(MsgCode::FAMILY_NOT_INFOR_HINT,
                           JsonWriter().member("alertId", int(ALERT_BAD_NAME)));
    player.send(MsgCode::FAMILY_NOTICE_EDIT, JsonWriter().member("notice", true));
}

void changeFlag(Player& player, const Json& content)
{
    Alliance alliance = require(player, AllianceRight::ChangeFlag);
    const int flag = flagIn(player, content);
    if (std::exchange(alliance.flag, flag) == flag)
        throw Refusal{"FAMILY_FLAG_SAME"};
    // The price is asked with the count of free changes before this one is used up. With one left,
    // flagPrice sees 1 and 0 is stored; lowering it first would price the last free change as if
    // none were left. At 0 the count stays 0.
    payDiamonds(player, flagPrice(player.config(), alliance.freeFlags));
    alliance.freeFlags = std::max(0, alliance.freeFlags - 1);
    changeLooks(player.world(), alliance);
    log(player.world(), alliance.id, AllianceLog::FlagChanged);
    player.send(MsgCode::FAMILY_CHANGE_FLAG, JsonWriter().member("familyFlag", flag));
}

const Feature feature({
    .name = "alliance founding",
    .requests = {{MsgCode::FAMILY_CREATE, create},
                 {MsgCode::FAMILY_NOTICE_EDIT, edit},
                 {MsgCode::FAMILY_CHANGE_FLAG, changeFlag}},
});

} // namespace

void establish(const Player& founder, Alliance alliance)
{
    // A short name that the caller has set is kept, and only a missing one is made up.
    if (alliance.shortName.empty())
        alliance.shortName = shortNameFor(founder.world(), alliance.name);
    // Must come before join, which needs the id that keep assigns to a new alliance. Joining as
    // leader is also what logs the founding.
    keep(founder.world(), alliance);
    join(founder, alliance.id, DEGREE_LEADER);
    did(founder, "foundAlliance");
}

} // namespace realm::alliance
