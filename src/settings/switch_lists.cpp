// Two lists of switches: what the device shows, and which notifications the lord wants.
#include "data/profile.hpp"
#include "data/settings_keys.hpp"
#include "data/texts.hpp"
#include "game/open/start.hpp"
#include "kit/screen.hpp"
#include "net/msg/account.hpp"
#include "settings/notifications.hpp"
#include "settings/screens.hpp"

namespace settings {
namespace {

struct Switch
{
    std::string_view icon;
    std::string title;
    std::string content;
    bool on = false;
    std::function<void(bool)> flipped;
};

class SwitchList : public Screen
{
protected:
    explicit SwitchList(std::string_view title) : Screen("notificationSelectView", {.popIn = "bg"})
    {
        setText("Text_title", title);
    }

    void show(const std::vector<Switch>& switches)
    {
        ListView& list = the<ListView>("ListView_cells");
        list.show(int(switches.size()), [&switches](Node& node, int index) {
            const Switch& entry = switches[std::size_t(index)];
            const Form row(node);
            node.setName(numbered("Panel_selectCell", index + 1));
            row.setPicture("Image_icon", entry.icon);
            row.setText("Text_cellTitle", entry.title);
            row.setText("Text_cellContent", entry.content);
            row.the<CheckBox>("Button_effect").setChecked(entry.on);
            row.the<CheckBox>("Button_effect").onChange(entry.flipped);
        });
        fitTo(list);
    }

private:
    // The window is no higher than its rows need.
    void fitTo(const ListView& list)
    {
        const Node* const last = list.row(list.count() - 1);
        const float spare = last ? last->convertTo(list, {0, last->bounds().y}).y : 0;
        if (Panel& window = the("bg"); spare > 0)
            window.setSize({window.size().width, window.size().height - spare});
    }
};

class GameSettingView : public SwitchList
{
public:
    GameSettingView() : SwitchList(tr("SETTINGVIEW_TEXT_GAMESETTING"))
    {
        Settings& kept = session().device.settings;
        show({{"icon/picture", tr("GAMESETTINGVIEW_TITLE_P1"), tr("GAMESETTINGVIEW_CONTENT_P1"),
               kept.get(keys::userHighQuality), [this](bool high) { chooseQuality(high); }},
              {"icon/world", tr("GAMESETTINGVIEW_TITLE_P2"), tr("GAMESETTINGVIEW_CONTENT_P2"),
               kept.get(keys::userMapScrollEffect),
               [&kept](bool glides) { kept.set(keys::userMapScrollEffect, glides); }}});
    }

private:
    void chooseQuality(bool high)
    {
        session().device.settings.set(keys::userHighQuality, high);
        session().device.settings.flush(); // a phone may end the game without another frame
        confirm(tr("GAMESETTINGVIEW_TIPS_P1"), [] {
            if (session().device.profile.platform == Platform::Android)
                endGame();
            else
                backToLogin();
        });
    }
};

std::string_view iconOf(const PushSwitchRow& row)
{
    switch (row.type) {
    case TRAINNING_COMPLETED:
        return "icon/army";
    case BUILDING_COMPLETED:
        return "icon/build";
    case RESEARCH_COMPLETED:
        return "icon/book";
    default:
        return "icon/bell";
    }
}

// Only the close button sends the choice; a tap beside the window drops it.
class NotificationSelectView : public SwitchList
{
public:
    NotificationSelectView() : SwitchList(tr("NOTIFICATION_TITLE"))
    {
        for (const PushSwitchRow& row : session().config.all<PushSwitchRow>())
            choices_.push_back({row, isOpened(row.type)});
        std::ranges::stable_sort(choices_, {}, [](const Choice& choice) { return choice.row.order; });
        std::vector<Switch> switches;
        for (Choice& choice : choices_)
            switches.push_back({iconOf(choice.row), choice.row.title, choice.row.content, choice.wanted,
                                [&choice](bool wanted) { choice.wanted = wanted; }});
        show(switches);
        onClick("Button_close", [this] { sendAndClose(); });
    }

private:
    struct Choice
    {
        PushSwitchRow row;
        bool wanted;
    };

    void sendAndClose()
    {
        std::string off;
        for (const Choice& choice : choices_)
            if (!choice.wanted)
                off += concat(choice.row.id, ',');
        // A list that opened before the answer would show the former choice, and send that back.
        send(msg::notificationStates(off), {.waits = true, .closes = true});
    }

    std::vector<Choice> choices_;
};

} // namespace

void openGameSettingView()
{
    open<GameSettingView>();
}

void openNotificationSelectView()
{
    open<NotificationSelectView>();
}

} // namespace settings
