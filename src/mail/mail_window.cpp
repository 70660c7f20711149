// The mailbox: letters, system mails, reports and event notices on four tabs. Lists are fetched when a tab
// has none yet, or when the server has announced something new.
#include "city/city_view.hpp"
#include "data/item_amounts.hpp"
#include "data/settings_keys.hpp"
#include "data/texts.hpp"
#include "display/buttons.hpp"
#include "game/coordinates.hpp"
#include "game/lord_card.hpp"
#include "game/open/mail.hpp"
#include "game/row_names.hpp"
#include "game/sound.hpp"
#include "kit/guide.hpp"
#include "kit/motion.hpp"
#include "kit/pieces.hpp"
#include "kit/tabbed_screen.hpp"
#include "kit/time_text.hpp"
#include "kit/tips.hpp"
#include "mail/letters.hpp"
#include "mail/notices.hpp"
#include "mail/reports.hpp"
#include "model/map.hpp"
#include "model/story_mail.hpp"
#include "net/msg/mail.hpp"
#include "net/msg/session.hpp"
#include "world/world_view.hpp"

namespace mail {
namespace {

constexpr MailId ALL_REPORTS{-1};
constexpr int SUMMARY = 1; // the part of a report
constexpr Seconds FLIGHTS_APART = 0.5s;

struct MailTab
{
    MailType type;
    std::string_view button;
    std::string_view hint;
    std::string_view empty; // a text's key
};
constexpr MailTab TABS[] = {
    {MAILPERSONAL, "Button_personal", "mail_personal_hint", "MAIL_NONE"_key},
    {MAILSYSTEM, "Button_system", "mail_system_hint", "MAIL_NONE"_key},
    {MAILFIGHT, "Button_fight", "mail_fight_hint", "MAIL_NO_REPORTS"_key},
    {MAILINFORTION, "Button_mail_information", "mail_infor_hint", "MAIL_NO_NOTICES"_key}};

const MailTab& tabFor(std::int64_t type)
{
    const auto* const tab = std::ranges::find(TABS, type, &MailTab::type);
    return tab == std::end(TABS) ? tabFor(MAILFIGHT) : *tab;
}

// The tutorial's story has mails of its own, of which no server knows.
bool isStory()
{
    return gameMapKind() == MapKind::Story;
}

// The mail button has no dot while its window shows.
struct MailButton
{
    bool windowShown = false;
};

void noteWindow(bool shown)
{
    session().part<MailButton>().windowShown = shown;
    session().changed();
}

void markRead(MailData& mail)
{
    if (!mail.isUnread())
        return;
    mail.status = MailStatus::Read;
    if (!isStory())
        session().send(msg::readMail(mail.uid));
}

class MailView : public TabbedScreen
{
public:
    MailView()
        : TabbedScreen("mailview", {.popIn = "bg_frame"}),
          tab_(isStory() ? MAILFIGHT : tabFor(session().device.settings.get(keys::userMailType)).type)
    {
        onClick("Button_fight_read", [this] { readAll(); });
        onClick("Button_system_read", [this] { collect(msg::systemReadall()); });
        onClick("Button_wirte_mail", [this] { write(); });
        onClick("Button_goods", [this] { answerOrCollect(); });
        onClick("Button_pople_info", [this] { showSender(); });
        onClick("Text_mailContent", [this] { followText(); });
        letters().onTap([this](int index) { choose(index); });
        reports().onTap([this](int index) { askForReport(index); });

        on(MsgCode::ROLE_MAIL_INFO, [this](const Content&) { setMailData(); });
        on<MailWritten>([this](const MailWritten&) { setMailData(); });
        on<EventNotice>([this](const EventNotice&) { setMailData(); });
        on(MsgCode::ROLE_MAIL_NEW, [this](const Content& c) { hearOfNew(c["list"]); });
        on(MsgCode::ROLE_MAIL_GET_ITEM, [this](const Content& c) { showCollected({c["uid"]}); });
        on(MsgCode::SYSTEM_READALL, [this](const Content& c) {
            std::vector<Json> uids;
            for (const Json uid : c["uisd"])
                uids.push_back(uid);
            showCollected(uids);
        });

        setInitMail();
        std::vector<Tab> tabs;
        for (const MailTab& tab : TABS)
            tabs.push_back(
                {.button = std::string(tab.button), .chosen = [this, type = tab.type] { turnTo(type); }});
        setTabs(std::move(tabs), tabFor(tab_).button);
        keepFresh([this] { showMarks(); });
        noteWindow(true);
    }

private:
    void onExit() override
    {
        if (!isStory())
            session().device.settings.set(keys::userMailType, tab_);
        announce(GuideEvent::MailClosed);
        TabbedScreen::onExit();
        noteWindow(false);
    }

    [[nodiscard]] TableView& letters() const { return the<TableView>("Image_1"); }
    [[nodiscard]] TableView& reports() const { return the<TableView>("Table_reports"); }

    // Nothing is lost by an id that has gone: its row shows a blank mail.
    [[nodiscard]] MailData& mailWith(MailId uid)
    {
        const auto own = std::ranges::find(sent_, uid, &MailData::uid);
        MailData* const mail = own != sent_.end() ? &*own : mailbox().find(uid);
        return mail ? *mail : blank_;
    }
    [[nodiscard]] MailData& mailAt(int index) { return mailWith(list_[std::size_t(index)]); }

    // --- Fetching ---

    void fetch(bool onlyNew)
    {
        mailbox().newMail.erase(tab_);
        if (isStory())
            return;
        isAwaited_ = true;
        const auto ended = [this](Outcome) {
            isAwaited_ = false;
            setMailData();
        };
        answer_ = keep(session().send(msg::mailList(tab_, onlyNew), {.ended = ended}));
    }

    void setInitMail()
    {
        if (tab_ == MAILINFORTION ? mailbox().mailList.empty() : !mailbox().has(tab_))
            fetch(false);
        else if (!mailbox().newMail.empty())
            fetch(true);
    }

    void getServerData()
    {
        if (tab_ != MAILINFORTION && (!mailbox().has(tab_) || mailbox().newMail.contains(tab_)))
            fetch(mailbox().has(tab_));
    }

    void hearOfNew(const Json& counts)
    {
        chosen_ = shown_; // a reply is for the letter that he reads, and not for the new one
        for (const Json pair : counts)
            if (pair.at(0).toInt() == tab_ && pair.at(1).toInt() > std::ssize(list_))
                return fetch(false);
        if (mailbox().newMail.contains(tab_))
            fetch(mailbox().has(tab_));
    }

    // --- The lists ---

    void turnTo(MailType tab)
    {
        if (std::exchange(tab_, tab) != tab)
            getServerData();
        flyOut_.stop();
        chosen_.reset();
        setMailData();
        letters().scrollToStart();
    }

    void listMails()
    {
        sent_ = tab_ == MAILPERSONAL ? getWroteMail(session()) : std::vector<MailData>();
        std::vector<std::pair<Millis, MailId>> order;
        for (const auto& [uid, mail] : mailbox().mailList)
            if (tabOf(mail.type) == tab_ && tab_ != MAILINFORTION)
                order.emplace_back(tab_ == MAILFIGHT ? 0ms : mail.time, uid);
        for (const MailData& mail : sent_)
            order.emplace_back(mail.time, mail.uid);
        std::ranges::sort(order, std::greater());
        list_.clear();
        for (const auto& [time, uid] : order)
            list_.push_back(uid);
    }

    void setMailData()
    {
        listMails();
        const int rows = int(list_.size());
        const bool ofLetters = tab_ == MAILPERSONAL || tab_ == MAILSYSTEM;
        // A letter that the player has chosen stays open when others come in.
        const bool stays = chosen_ && std::ranges::count(list_, *chosen_) > 0;
        if (ofLetters && rows > 0)
            showLetter(stays ? *chosen_ : list_.front());
        else
            shown_ = {};
        letters().show(ofLetters ? rows : 0, [this](Node& row, int index) {
            showLetterRow(row, mailAt(index), mailAt(index).uid == shown_);
        });
        reports().show(tab_ == MAILFIGHT ? rows : 0,
                       [this](Node& row, int index) { showReportRow(row, mailAt(index)); });
        auto& notices = the<ListView>("Table_notices");
        if (tab_ == MAILINFORTION)
            showNotices(notices);
        notices.setVisible(tab_ == MAILINFORTION);
        reports().setVisible(tab_ == MAILFIGHT);

        const bool empty = tab_ == MAILINFORTION ? notices.count() == 0 : rows == 0;
        setShown("bg_under_In", ofLetters && !empty);
        setShown("bg_under_fight", !ofLetters && !empty);
        setShown("In_bg", empty);
        setShown("Panel_empty", !isAwaited_);
        setText("Text_empty", tr(tabFor(tab_).empty));
        showMarks();
        if (tab_ == MAILFIGHT && !empty)
            announce(GuideEvent::ReportsListed, reports().cellAt(0));
    }

    void showMarks() const
    {
        const Mailbox& box = mailbox();
        for (const MailTab& tab : TABS)
            setShown(tab.hint,
                     (tab.type != tab_ && (box.newMail.contains(tab.type) || box.hasUnread(tab.type))) ||
                         (tab.type == MAILSYSTEM && box.getMailSystemHintRed()));
        setShown("Button_wirte_mail", tab_ == MAILPERSONAL);
        setShown("Button_system_read", tab_ == MAILSYSTEM && box.getMailSystemHintRed());
        setShown("Button_fight_read", tab_ == MAILFIGHT && box.getMailHintRed());
        setText("Text_limitTips",
                tab_ == MAILINFORTION ? tr("MAIL_NOTICES_LAST") : tr("MAILVIEW_TEXT_LIMITTIPS"));
    }

    // --- One letter ---

    void choose(int index)
    {
        chosen_ = list_[std::size_t(index)];
        if (shown_ == *chosen_)
            return;
        showLetter(*chosen_);
        letters().refresh();
    }

    void showLetter(MailId uid)
    {
        setInfortion(mailWith(uid));
        if (std::exchange(shown_, uid) != uid)
            the<ScrollView>("ListView_1").scrollToStart();
    }

    void setInfortion(MailData& mail)
    {
        markRead(mail);
        const MailTemplateRow& words = session().config[mail.words];
        const auto write = [this](std::string_view name, const std::string& text, std::string_view colour,
                                  const std::string& style) {
            setText(name, text);
            the<Text>(name).setColourName(colour);
            if (!style.empty())
                the<Text>(name).setColour(parseMaillExtParam(style));
        };
        write("In_Title_label", titleOf(mail), "cream", words.titleStyle);
        write("Text_mailContent", textOf(mail), mail.type == MAILPERSONALSHARE ? "teal" : "ink",
              words.contentStyle);
        setText("Text_1", tr("LABEL", mail.sent ? tr("MAIL_RECIPIENTS") : tr("MAIL_ADDRESSER")));
        setText("In_people_label", senderOf(mail));
        setText("In_Time_label", GetSecRankTime(mail.time));
        setShown("Image_senderInfo", mail.roleuid != PlayerId());

        const bool answerable = tab_ == MAILPERSONAL && !mail.sent;
        setShown("Panel_foot", answerable || !mail.itemList.empty());
        setShown("Sprite_5", !mail.itemList.empty());
        showRewardStrip(the("Node_Goods"), mail.itemList);
        setShown("Button_goods", answerable || mail.holdsItems());
        setText("Button_goods", answerable ? tr("MAIL_REPLY") : tr("MAIL_DRAW"));
        setShown("goods_draw", mail.status == MailStatus::Collected);
    }

    void write()
    {
        const MailData& mail = mailWith(shown_);
        if (mail.roleuid != PlayerId())
            openLetterTo(mail.roleuid, mail.source);
        else
            popupMailView(mail.sent ? "" : mail.source);
    }

    void answerOrCollect()
    {
        if (tab_ == MAILPERSONAL)
            write();
        else if (mailWith(shown_).holdsItems())
            collect(msg::getMailItem(shown_));
    }

    void showSender()
    {
        if (const PlayerId sender = mailWith(shown_).roleuid; sender != PlayerId())
            ask(msg::roleInfor(sender), [this](const Content& c) { openChild<LordCard>(readLordFacts(c)); },
                {.waits = true});
    }

    void followText()
    {
        const MailData& mail = mailWith(shown_);
        if (const std::optional<Tile> place = placeOf(mail))
            jumpToPlace({*place, gameMapKind()});
        const std::optional<Share> share =
            mail.type == MAILPERSONALSHARE ? parseShare(mail.text) : std::nullopt;
        if (share)
            confirm(tr("LAYER_SHARESELECT_TIPS_P6"), [this, shared = *share] {
                if (!std::holds_alternative<SharedReport>(shared))
                    close(); // first: what the jump tells doesn't go with the window
                shareJump(shared);
            });
    }

    // --- Collecting ---

    void collect(const Request& request) { send(request, {.locks = "Panel_contents"}); }

    void showCollected(const std::vector<Json>& uids)
    {
        flying_.clear();
        for (const Json& uid : uids)
            addTo(flying_, mailWith(MailId(uid.toInt())).itemList);
        setMailData();
        flyOut_ = every(FLIGHTS_APART, [this] { flyNext(); });
        flyNext();
    }

    void flyNext()
    {
        if (flying_.empty())
            return flyOut_.stop();
        GoodsSpecific(*this, flying_.back().first, flying_.back().second);
        flying_.pop_back();
    }

    // --- Reports ---

    void readAll()
    {
        session().send(msg::readMail(ALL_REPORTS));
        for (const MailId uid : list_)
            mailWith(uid).status = MailStatus::Read;
        reports().refresh();
        showMarks();
    }

    void askForReport(int index)
    {
        MailData& mail = mailAt(index);
        markRead(mail);
        reports().refresh(index);
        showMarks();
        announce(GuideEvent::ReportChosen);
        if (isStory())
            return;
        asked_ = mail.uid;
        ask(mail.type == MAILFIGHT ? msg::getMailBattleReport(asked_, SUMMARY)
            : mail.type == MAILSPY ? msg::loadMailSpyReport(asked_)
                                   : msg::loadMailCaravanReport(asked_),
            [this](const Content& c) {
                // Only the one that was tapped last opens, and only once.
                if (MailId(c["uid"].toInt()) == asked_)
                    showReport(mailWith(std::exchange(asked_, {})));
            });
    }

    static void showReport(const MailData& mail)
    {
        if (mail.type == MAILFIGHT)
            showBattleReport(mail);
        else if (mail.type == MAILSPY && !mail.report.attacked())
            showTips(tr("MAIL_YOU_BYINVESTIG", getNPCNameByType(mail.report.attacker.name)));
        else
            showFindings(mail);
    }

    MailType tab_;
    std::vector<MailId> list_; // of that tab, the newest first
    std::vector<MailData> sent_;
    MailData blank_;
    MailId shown_;
    std::optional<MailId> chosen_;
    MailId asked_;
    ItemAmounts flying_;
    Started flyOut_;
    Started answer_;
    bool isAwaited_ = false; // nobody knows yet whether the tab is empty
};

bool somethingWaits()
{
    const Mailbox& box = mailbox();
    return !box.newMail.empty() || box.getMailHintRed() || box.getMailSystemHintRed() ||
           box.hasUnread(MAILPERSONAL) || box.hasUnread(MAILSYSTEM);
}

// The servers also say it before the clouds open over a scene, of what still waits.
bool isOnItsWay()
{
    const CityView* const city = mainCity();
    const WorldMapView* const map = pWorldMap();
    return (city && !city->opened()) || (map && !map->opened());
}

class MailBell : public Owner
{
public:
    MailBell()
    {
        on(MsgCode::ROLE_MAIL_NEW, [](const Content& c) {
            if (c["list"].size() > 0 && (c.from() == Server::Cross) == session().crossMapShown &&
                !isOnItsWay())
                playUnlessFresh(MUSIC_EFFECT_CITY_NEWMAIL);
        });
    }
};
const InEverySession<MailBell> bell;

const Provides window(openMailView, [] { openOnce<MailView>(); });
const Provides onReports(openMailReports, [] {
    session().device.settings.set(keys::userMailType, MAILFIGHT);
    openOnce<MailView>();
});

const DisplayButtons button({{.name = "mailBtn",
                              .place = DisplayPlace::Menu,
                              .order = 40,
                              .icon = "mail",
                              .caption = "IMG_CITY_MAIL"_key,
                              .open = [] { openMailView(); }}});
const DisplayHints dot({{"mailBtn", [] {
                             return Hint::dot(somethingWaits() && !session().part<MailButton>().windowShown);
                         }}});

} // namespace

Mailbox& mailbox()
{
    if (isStory())
        return session().part<StoryMailbox>().dummyMailList;
    return mailboxOf(session(), session().crossMapShown ? Server::Cross : Server::Game);
}

} // namespace mail
