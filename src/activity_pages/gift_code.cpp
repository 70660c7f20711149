// Where a gift code is typed. The server answers with the gift, or with a refusal.
#include "data/texts.hpp"
#include "engine/ui/text_input.hpp"
#include "game/activity_page.hpp"
#include "kit/tips.hpp"
#include "kit/typing.hpp"
#include "net/msg/activities.hpp"

namespace activity_pages {
namespace {

class giftExchangeSubcell : public ActivityPage
{
public:
    explicit giftExchangeSubcell(const PageSetup& setup) : ActivityPage("giftExchangeCell", setup)
    {
        onClick("Button_exchange", [this] { sendExchangeCode(); });
        sendOnReturn(*this, {"msgEb"}, "Button_exchange");
    }

private:
    [[nodiscard]] TextInput& codeBox() const { return the<TextInput>("msgEb"); }

    void sendExchangeCode() const
    {
        if (codeBox().text().empty())
            return showTips(tr("CN2_19"));
        const bool leaves = session().game.state() == Connection::State::Connected;
        session().send(msg::activityredeem(codeBox().text()));
        codeBox().end();
        if (leaves)
            codeBox().setText("");
    }
};

const ActivityPages pages({{.id = ACTIVITY_ID_GIFT_EXCHANGE, .make = makePage<giftExchangeSubcell>},
                           {.id = ACTIVITY_ID_NEWREDEEM, .make = makePage<giftExchangeSubcell>}});

} // namespace
} // namespace activity_pages
