#include "chat/trumpets.hpp"

#include "data/player/items.hpp"
#include "data/texts.hpp"
#include "kit/tips.hpp"
#include "kit/typing.hpp"
#include "net/msg/chat.hpp"
#include "rules/chat.hpp"

namespace chat {
namespace {

constexpr int MOST_CHARACTERS = 60;

struct TrumpetLook
{
    std::string_view button;
    std::string_view name;
};
// In the order of TRUMPETS.
constexpr TrumpetLook LOOKS[] = {{"Button_blue", "WECHAT_BLUE_TRUMPET"_key},
                                 {"Button_yellow", "WECHAT_YELLOW_TRUMPET"_key},
                                 {"Button_purple", "WECHAT_PURPLE_TRUMPET"_key}};

std::int64_t ownedOf(std::size_t kind)
{
    return session().user.get<ItemsPart>().countOf(TRUMPETS[kind].item);
}

class TrumpetText : public Screen
{
public:
    TrumpetText(std::size_t kind, std::string_view text, const std::function<void(std::string)>& written)
        : Screen("chatTrumpetText", {.popIn = "Panel_trumpetView", .backdropCloses = false})
    {
        const std::string name = tr(LOOKS[kind].name);
        setText("Text_trumpetType", name);
        setText("Text_leftTrumpet",
                tr("LABEL_AND_VALUE", concat(tr("MAILFIGHTINFOR_REST"), " · ", name), ownedOf(kind)));
        auto& input = the<TextInput>("Image_71");
        input.setLimit(MOST_CHARACTERS);
        input.setPlaceholder(tr("CHATVIEW_LIMIT", MOST_CHARACTERS));
        input.setText(text);
        onClick("Button_trumpet", [this, &input, written] {
            const std::string& words = input.text();
            if (words.size() > LONGEST_TRUMPET)
                return showTips(tr("CHATVIEW_LIMIT", mostLike(words, words.size(), LONGEST_TRUMPET)));
            written(words);
            close();
        });
    }
};

} // namespace

TrumpetBar::TrumpetBar() : Screen("chatTrumpets")
{
    for (std::size_t kind = 0; kind < TRUMPETS.size(); ++kind)
        onClick(LOOKS[kind].button, [this, kind] {
            choose(kind);
            popupChat_CrossView();
        });
    onClick("Panel_pending", [this] { popupChat_CrossView(); });
    onClick("Button_sendTur", [this] { askToBlow(); });
    keepFresh([this] {
        for (std::size_t kind = 0; kind < TRUMPETS.size(); ++kind)
            Form(the(LOOKS[kind].button)).setText("Text_truNum", concat('x', ownedOf(kind)));
    });
    setPending("");
}

void TrumpetBar::flushPackageTrumpet()
{
    std::size_t kind = 0;
    while (kind < TRUMPETS.size() && ownedOf(kind) == 0)
        ++kind;
    choose(kind % TRUMPETS.size());
}

void TrumpetBar::choose(std::size_t kind)
{
    kind_ = kind;
    for (const TrumpetLook& look : LOOKS)
        Form(the(look.button)).setShown("Image_chosen", &look == &LOOKS[kind]);
}

void TrumpetBar::popupChat_CrossView()
{
    openChild<TrumpetText>(kind_, pending_, [this](std::string text) { setPending(std::move(text)); });
}

void TrumpetBar::setPending(std::string text)
{
    pending_ = std::move(text);
    setText("TextField_msg1", pending_.empty() ? tr("MAIL_CONENT_SEND", MOST_CHARACTERS) : pending_);
    the<Text>("TextField_msg1").setColourName(pending_.empty() ? "faint" : "ink");
}

void TrumpetBar::askToBlow()
{
    if (trim(pending_).empty())
        return showTips(tr("MAIL_CONENT_NOT_SEND"));
    if (ownedOf(kind_) > 0)
        return blow();
    const std::int64_t price = TRUMPETS[kind_].price;
    confirm(tr("CROSS_SERVER_TEXT_TRUMPET_HINT", tr(LOOKS[kind_].name), price), [this, price, kind = kind_] {
        if (session().user.wealth.diamond < price)
            return showTips(tr("CHANGENAME_DIAMOND"));
        choose(kind); // whatever has come meanwhile
        blow();
    });
}

void TrumpetBar::blow()
{
    ask(msg::Cross_Chat_Trumpet(TRUMPETS[kind_].type(), pending_).answerNames("uid", session().user.lord.uid),
        [this](const Content&) { setPending(""); }, {.locks = "Button_sendTur", .waits = true});
}

} // namespace chat
