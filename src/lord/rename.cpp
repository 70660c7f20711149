// Another name for the lord: free the first time, then for a letter of name or for diamonds.
#include "data/config/constants.hpp"
#include "data/config_row.hpp"
#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "game/open/lord.hpp"
#include "kit/chance.hpp"
#include "kit/icons.hpp"
#include "kit/screen.hpp"
#include "kit/tips.hpp"
#include "kit/typing.hpp"
#include "model/items.hpp"
#include "net/msg/account.hpp"
#include "rules/typed_text.hpp"

namespace lord {
namespace {

struct RandomNameRow
{
    static const Table<RandomNameRow> TABLE;
    enum Type
    {
        RANDOM_NAME_LIBRARY_TITLE = 1,
        RANDOM_NAME_LIBRARY_NAME = 2
    };

    int id = 0;
    Type type{};
    std::string name;

    void read(ConfigRow& in) { in("id", id)("type", type).text("name", name); }
};
const Table<RandomNameRow> RandomNameRow::TABLE("randomName");

std::string randomPart(RandomNameRow::Type type)
{
    std::vector<std::string> parts;
    for (const RandomNameRow& row : session().config.all<RandomNameRow>())
        if (row.type == type)
            parts.push_back(row.name);
    return parts.empty() ? "" : oneOf(parts);
}

std::string getRandomName()
{
    const std::string title = randomPart(RandomNameRow::RANDOM_NAME_LIBRARY_TITLE);
    return title + randomPart(RandomNameRow::RANDOM_NAME_LIBRARY_NAME);
}

bool isFree()
{
    return session().user.lord.updateName == 1;
}

std::int64_t priceInDiamonds()
{
    return isFree() || stackFor(ITEM_USE_TYPE_RENAME)
               ? 0
               : std::int64_t(constant(session().config, ConstKey::CK_PLAYER_CHANGE_NAME_COST));
}

class LordChangeName : public Screen
{
public:
    LordChangeName(NameChange type, std::function<void()> then)
        : Screen("lordChangeName", {.popIn = "bg", .backdropCloses = type == NameChange::TYPE_NORMAL})
    {
        const bool forced = type == NameChange::TYPE_FORCE_CHANGE;
        setShown("close", !forced);
        setShown("Button_randomName", forced);
        if (forced)
            proposeName();
        onClick("Button_randomName", [this] { proposeName(); });
        onClick("doBtn", [this] { rename(std::string(trim(the<TextInput>("Panel_input").text()))); });
        sendOnReturn(*this, {"Panel_input"}, "doBtn");
        on(MsgCode::LORD_RENAME, [this, then = std::move(then)](const Content&) {
            const std::function<void()> afterwards = then;
            close();
            if (afterwards)
                afterwards();
        });
        keepFresh([this] { showCost(); });
    }

private:
    void proposeName() { the<TextInput>("Panel_input").propose(getRandomName()); }

    void showCost()
    {
        const EtcItemData* const letters = stackFor(ITEM_USE_TYPE_RENAME);
        setShown("free", isFree());
        setShown("cost", !isFree());
        setShown("price", !isFree());
        setPicture("cost", letters ? getItemIcon(letters->defid) : "icon/diamond");
        setText("price", letters ? concat(" x ", letters->count) : numberText(priceInDiamonds()));
        setShown("Node_firstChangeName", isFree());
        setText("Text_reward", concat('x', std::int64_t(constant(session().config,
                                                                 ConstKey::CK_FIRST_CHANGE_NAME_REWARDS))));
    }

    void rename(const std::string& name)
    {
        const int length = getStringLength(name);
        if (name.empty())
            return showTips(tr("USE_INPUT_AMEND_NAME"), Tip::Red);
        const bool isShort = isTooShort(name, SHORTEST_LORD_NAME);
        if (isShort || length > LONGEST_LORD_NAME)
            return showMessageDialog(
                tr(isShort ? "USE_FEUDAL_LORD_NAME_LESS"_key : "USE_FEUDAL_LORD_NAME_GREATER"_key,
                   mostLike(name, length, SHORTEST_LORD_NAME - 1) + 1, // the first that isn't too short
                   mostLike(name, length, LONGEST_LORD_NAME)),
                {}, {.warns = true});
        if (session().user.wealth.diamond < priceInDiamonds())
            return showMessageDialog(tr("DIAMOND_SHORTAGE"), {}, {.warns = true});
        // Nothing else can be done meanwhile: after the free change, another would pay without a question.
        confirmDiamonds(priceInDiamonds(),
                        [this, name] { send(msg::lordRename(name), {.locks = "doBtn", .waits = true}); });
    }
};

const Provides renaming(openLordChangeName, [](NameChange type, const std::function<void()>& then) {
    openOnce<LordChangeName>(type, then);
});

} // namespace
} // namespace lord
