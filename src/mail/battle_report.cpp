// The report of a battle: our side at the left, theirs at the right. It also pops up on the world map.
#include "data/config/lord.hpp"
#include "data/number_text.hpp"
#include "data/resources.hpp"
#include "data/texts.hpp"
#include "game/coordinates.hpp"
#include "game/open/mail.hpp"
#include "game/row_names.hpp"
#include "kit/guide.hpp"
#include "kit/pieces.hpp"
#include "kit/property_text.hpp"
#include "kit/screen.hpp"
#include "kit/time_text.hpp"
#include "mail/reports.hpp"
#include "mail/troop_details.hpp"
#include "net/codes.hpp"
#include "world/world_view.hpp"

namespace mail {
namespace {

constexpr Seconds POPS_UP_AFTER = 1.5s;

using Figure = std::optional<std::int64_t>;

// The greater one fills its bar, and all but 0 can be seen.
void showFigures(const Form& line, Figure ours, Figure theirs)
{
    constexpr float LEAST = 13;
    const auto most = float(std::max(ours.value_or(0), theirs.value_or(0)));
    for (const auto& [side, figure] : {std::pair("ours", ours), std::pair("theirs", theirs)}) {
        line.setText(concat("Text_", side), figure ? numberText(*figure) : "");
        line.setShown(concat("Bar_", side), figure.has_value());
        line.the<Bar>(concat("Bar_", side))
            .setPercent(figure > 0 ? std::max(LEAST, 100 * float(*figure) / most) : 0);
    }
}

std::string valueText(const LordInfoRow& property, const PropertyList& values)
{
    const auto value = std::ranges::find(values, property.id, &PropertyList::value_type::first);
    return value == values.end() ? "" : propertyValueText(property, value->second);
}

class MailFightInfor : public Screen
{
public:
    // Without a mail it has come whole.
    MailFightInfor(BattleReport report, const MailData* mail)
        : Screen("mailFightInfor", {.popIn = "bg_frame"}), report_(std::move(report))
    {
        if (mail)
            uid_ = mail->uid;
        onClick("Button_m_f_Infor", [this] { openChild<MailFightarm>(report_, uid_); });
        onClick("Button_m_f_Share", [this] {
            openShareSelect(SharedReport{report_.attacker.name, report_.defender.name, *uid_});
        });
        setShown("Button_m_f_Share", mail != nullptr);
        setActive("Button_m_f_Share", !session().crossMapShown);
        setShown("mailfight_time", mail != nullptr);
        setText("mailfight_time", mail ? GetSecTime(mail->time) : "");
        setText("m_f_i_point", placeText());
        setShown("Text_outcome", report_.fightType != NoFight::Shielded);
        setText("Text_outcome", report_.won ? tr("BANNER_VICTORY") : tr("BANNER_DEFEAT"));
        the<Text>("Text_outcome").setColourName(report_.won ? "light-green" : "light-red");
        setShown("Text_NPC", mail && report_.rType == ReportRole::Defence && !report_.npc);
        showSide(Form(the("Panel_ours")), report_.own(), report_.attacked());
        showSide(Form(the("Panel_theirs")), report_.other(), !report_.attacked());
        showStage();
        showLosses();
        showAttributes();
        showSpoils();
        announce(GuideEvent::ReportOpened, this);
    }

private:
    void onExit() override
    {
        announce(GuideEvent::ReportClosed);
        Screen::onExit();
    }

    [[nodiscard]] std::string placeText() const
    {
        if (uid_ && report_.isHeroFight())
            return report_.fighType == FightKind::GodStruck ? tr("HERO_FIGHT_HINT_HERO")
                                                            : tr("HERO_FIGHT_HINT_USER");
        if (isAtSea(report_))
            return tr("MAIL_BATTLE_AT_SEA");
        return tr("MAILFIGHTINFOR_BATTLE_BREAK", concat(report_.place.x), concat(report_.place.y));
    }

    void showStage() const
    {
        const bool atSea = isAtSea(report_);
        setShown("Panel_armies", !atSea);
        setShown("Panel_fleet", atSea);
        the("Panel_fleet").setMirrored(!report_.attacked());
        if (atSea)
            Form(the("Panel_stage")).setPicture("Image_stage", "stage/sea");
    }

    void showSide(const Form& column, const ReportSide& side, bool attacker) const
    {
        column.setText("m_f_p_title", attacker ? tr("MAIL_FIGHT_ATTACKER") : tr("MAIL_FIGHT_DEFENDER"));
        column.setText("m_f_p_name", getNPCNameByType(side.name));
        column.setText("m_f_p_point", coordinatesText(side.place));
        column.setShown("m_f_p_point",
                        !isAtSea(report_) && (!uid_ || !side.name.starts_with("npc_hero_fight:")));
    }

    void showLosses() const
    {
        const bool shielded = report_.fightType == NoFight::Shielded;
        const bool unopposed = shielded || report_.fightType == NoFight::Undefended;
        const auto show = [&](std::string_view line, auto ReportSide::*figure) {
            const Figure attacker = report_.attacker.*figure;
            const Figure defender = unopposed ? Figure() : Figure(report_.defender.*figure);
            showFigures(Form(the(line)), report_.attacked() ? attacker : defender,
                        report_.attacked() ? defender : attacker);
            setShown(line, attacker || defender);
        };
        show("m_f_p_wipe_out", &ReportSide::kill);
        show("m_f_p_death", &ReportSide::lose);
        show("m_f_p_bruised", &ReportSide::disabled);
        show("m_f_p_surplus", &ReportSide::alive);
        show("m_f_p_trap", &ReportSide::loseAtkTrap);
        const Form state(the(report_.attacked() ? "Panel_theirState" : "Panel_ourState"));
        state.setShown("m_f_fight_type", unopposed);
        state.setText("m_f_fight_type", shielded ? tr("TID_WAR_FREE_STATE") : tr("TID_NO_TROOPS"));
    }

    // One row for each that either side has.
    void showAttributes() const
    {
        std::vector<const LordInfoRow*> known;
        for (const ReportSide* side : {&report_.own(), &report_.other()})
            for (const auto& [key, value] : side->property)
                if (const LordInfoRow* const row = session().config.all<LordInfoRow>().find(key);
                    row && std::ranges::find(known, row) == known.end())
                    known.push_back(row);
        setShown("Image_5", !known.empty());
        for (const LordInfoRow* const property : known) {
            const Form row(the("bg_under").add(loadLayout("mailFightBonus")));
            row.setText("m_f_n_type", property->name);
            row.setText("Text_ours", valueText(*property, report_.own().property));
            row.setText("Text_theirs", valueText(*property, report_.other().property));
        }
    }

    void showSpoils() const
    {
        bool plundered = false;
        for (const Resource& resource : RESOURCES) {
            const std::int64_t amount = report_.resources.*resource.amount;
            const Form gain(the(concat("m_f_c_", resource.key)));
            gain.setText("Text_amount", concat(report_.attacked() ? '+' : '-', numberText(amount)));
            gain.the<Text>("Text_amount")
                .setColourName(amount <= 0          ? "soft"
                               : report_.attacked() ? "good"
                                                    : "bad");
            plundered = plundered || amount > 0;
        }
        const bool items = !report_.itemList.empty();
        const bool recruits = report_.won && report_.acnm > 0;
        setText("m_f_c_", items ? tr("MAILFIGHTINFOR_BATTLE_RESOURCE") : tr("RESCOURCEVIEW_RESOURCE"));
        setShown("m_f_centre_bg", plundered);
        setShown("m_f_prop", items);
        showRewardStrip(the("m_f_prop"), report_.itemList);
        setShown("Text_addNew", recruits);
        setText("Text_addNew", tr("MAILFIGHTINFOR_RECRUIT", numberText(report_.acnm)));
        setShown("Panel_nothing", !plundered && !items && !recruits);
        setText("Text_nothing", report_.attacked() ? tr("MAIL_NO_SPOILS") : tr("MAIL_NOTHING_LOST"));
    }

    const BattleReport report_;
    std::optional<MailId> uid_;
};

// Pushed, shared or staged: it stands above others of its kind.
Screen& showWholeReport(const BattleReport& report)
{
    return showScreen(std::make_unique<MailFightInfor>(report, nullptr));
}

// One at a time, and only on a world map whose clouds have parted.
class BattlePopup : public Owner
{
public:
    BattlePopup()
    {
        on(MsgCode::BATTLE_INTERFACE, [this](const Content& c) { popUp(c); });
    }

private:
    void popUp(const Json& record)
    {
        WorldMapView* const map = pWorldMap();
        const std::optional<BattleReport> report = BattleReport::whole(record);
        if (!map || !map->opened() || map->profile().kind == MapKind::Story || taken_ || !report)
            return;
        taken_ = Weak<Node>(map);
        map->after(POPS_UP_AFTER, [this, whole = *report] { taken_ = Weak<Node>(&showWholeReport(whole)); });
    }

    Weak<Node> taken_; // by the report, and before it shows by the map on which it will
};
const InEverySession<BattlePopup> popup;

const Provides whole(openBattleReport, [](const Json& record) {
    if (const std::optional<BattleReport> report = BattleReport::whole(record))
        showWholeReport(*report);
});

} // namespace

void showBattleReport(const MailData& mail)
{
    open<MailFightInfor>(mail.report, &mail);
}

} // namespace mail
