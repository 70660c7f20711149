// The book of the god-generals: who is in it, at which level, and what he brings.
#include "data/texts.hpp"
#include "game/actors/effects.hpp"
#include "game/rewards.hpp"
#include "god_generals/book_upgrade.hpp"
#include "kit/icons.hpp"
#include "kit/selection_grid.hpp"
#include "net/msg/forts.hpp"

#include <numeric>

namespace god_generals {
namespace {

int starsOf(const HeroBookRow& level)
{
    const GodGeneralRow* const god = godGeneralOf(session().config, level.herobookid);
    return god ? god->bookstar : 0;
}

int trialLevelFor(const HeroBookRow& level)
{
    for (const HeroBookPageRow& page : session().config.all<HeroBookPageRow>())
        if (page.needherotypeid == level.herobookid)
            return page.needherolevel;
    return 1;
}

class HeroAllProperty : public Screen
{
public:
    HeroAllProperty() : Screen("Layer_HeroAllProperty", {.popIn = "bg"})
    {
        for (const BookBonus& bonus : BOOK_BONUSES) {
            double sum = 0;
            for (const FortIdentifyData& entry : book().heroList)
                sum += entry.herobookStatus == Hero_Using ? entry.row->*bonus.plus : 0;
            showBonus(*this, bonus, sum);
        }
    }
};

class FortIdentifyView : public Screen
{
public:
    FortIdentifyView() : Screen("fortIdentifyView")
    {
        the("ArmatureNode_open").add(createAnimation("shenjiang_texiao_shilian", FortExper));
        onClick("Image_Ask", [this] { openChild<HeroAllProperty>(); });
        onClick("Button_activity",
                [this] { send(msg::worldHeroActivition(chosen().id, chosen().herobookid)); });
        onClick("Button_upgrade", [this] {
            ask(msg::worldHeroDetail(chosen().id), [this](const Content& c) {
                if (const FortIdentifyData* const entry = book().entryAt(HeroBookId(c["heroBookId"].toInt())))
                    openChild<FortIdentifyUpgradeView>(*entry->row);
            });
        });
        for (const MsgCode news :
             {MsgCode::WORLD_FORT_HERO_IDENTIFY_LIST, MsgCode::WORLD_FORT_HERO_ACTIVITION})
            on(news, [this](const Content&) { setGenenalTable(); });
        on(MsgCode::WORLD_FORT_HERO_UPGRADE_FINISH, [this](const Content&) {
            showCommonAnimation(ALL_COMMON_HEROLEVELUP);
            setGenenalTable();
        });
        setGenenalTable();
    }

private:
    [[nodiscard]] const HeroBookRow& chosen() const
    {
        return *book().heroList[heads_.selection().value_or(0)].row;
    }

    void setGenenalTable()
    {
        std::vector<std::size_t> places(book().heroList.size());
        std::iota(places.begin(), places.end(), 0);
        heads_.show(places);
    }

    static void showHead(Node& node, std::size_t place)
    {
        const Form cell(node);
        const FortIdentifyData& entry = book().heroList[place];
        const bool isUsed = entry.herobookStatus == Hero_Using;
        cell.setPicture("Image_head", heroSmallHeadIcon(entry.row->herobookicon));
        cell.the<Image>("Image_head").setGrey(!isUsed);
        cell.setText("Text_headName", entry.row->herobookname);
        cell.setShown("Image_activiting", entry.herobookStatus == Hero_Activating);
        cell.setShown("Panel_level", isUsed && entry.row->herobooklv > 1);
        cell.setText("Text_level", concat('+', entry.row->herobooklv - 1));
        showStars(cell.the("Panel_headStars"), starsOf(*entry.row), !isUsed);
    }

    void setBottomInfos(const FortIdentifyData& entry)
    {
        const HeroBookRow& level = *entry.row;
        const HeroBookRow* const next = session().config.find(level.nextbookid);
        const HeroBookStatus status = entry.herobookStatus;
        showGodGeneral(*this, level.herobookicon, status != Hero_Using);
        setText("Text_name", level.herobookname);
        showStars(the("Panel_stars"), starsOf(level));
        showSkills(the("Panel_skills"), level, next ? next->openskill : GodSkillId());
        for (const BookBonus& bonus : BOOK_BONUSES)
            showBonus(*this, bonus, level.*bonus.plus);
        setShown("Panel_bonuses", status == Hero_Using);
        setShown("Image_tips", status == Hero_NoEnough);
        setText("Text_tips_up", tr("FORTIDENTIFYVIEW_TEXT_TIPS_UP", trialLevelFor(level)));
        setShown("ArmatureNode_open", status == Hero_Activating);
        setShown("Button_activity", status == Hero_Activating);
        setShown("Button_upgrade", status == Hero_Using && next);
    }

    SelectionGrid<std::size_t> heads_{
        the<TableView>("Table_heroes"),
        {.fill = showHead, .selected = [this](std::optional<std::size_t> place) {
             if (place)
                 setBottomInfos(book().heroList[*place]);
         }}};
};

} // namespace

std::unique_ptr<Screen> makeBookPage()
{
    return std::make_unique<FortIdentifyView>();
}

} // namespace god_generals
