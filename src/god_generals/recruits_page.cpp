// The miracle soldiers that forts train, and the window that orders them or watches their training.
#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "game/open/backpack.hpp"
#include "game/train_pieces.hpp"
#include "god_generals/hall.hpp"
#include "kit/costs.hpp"
#include "kit/icons.hpp"
#include "kit/pieces.hpp"
#include "kit/tips.hpp"
#include "kit/work_price.hpp"
#include "model/city.hpp"
#include "net/msg/forts.hpp"
#include "rules/troops.hpp"

namespace god_generals {
namespace {

class FortRecruitLayer : public Screen
{
public:
    explicit FortRecruitLayer(int type)
        : Screen("fortTrainLayer", {.popIn = "bg"}), type_(type), lData_(recruitsOf(session().config, type))
    {
        setPicture("Image_sky", concat("god-sky/", type));
        onClick("btn_train", [this] { order(false); });
        onClick("btn_imme",
                [this] { confirmPrice([this] { return instantPrice(); }, [this] { order(true); }); });
        onClick("Button_speedup", [this] { finishNow(); });
        onClick("Button_useSpeed", [] { openRecruitSpeedUp(); });
        levels().show(int(lData_.size()), [this](Node& cell, int index) { showLevel(Form(cell), index); });
        levels().onTap([this](int index) {
            if (index != selectIdx_ && isOpen(index))
                select(index);
        });
        int best = levels().count() - 1;
        while (best > 0 && !isOpen(best))
            --best;
        select(best);
        keepFresh([this] {
            levels().refresh();
            updateRes();
        });
        every(0s, [this] { showProgress(); });
    }

private:
    [[nodiscard]] TableView& levels() const { return the<TableView>("border"); }
    [[nodiscard]] bool isOpen(int index) const
    {
        return lData_[std::size_t(index)]->level <= townCentreLevel();
    }
    [[nodiscard]] const SoldierRow& soldierAt(int index) const
    {
        return session().config[lData_[std::size_t(index)]->soldier()];
    }
    [[nodiscard]] const SoldierRow& soldier() const { return soldierAt(selectIdx_); }

    void showLevel(const Form& cell, int index)
    {
        const SoldierRow& kind = soldierAt(index);
        showTrainItem(cell, kind, isOpen(index), index == selectIdx_);
        if (kind.specialId)
            cell.setText("Text_num", concat(session().config[kind.specialId].name, " × ", kind.specialCount));
        cell.setText("Text_lock", tr("TID_REQUIRE_LEVEL", lData_[std::size_t(index)]->level,
                                     townCentre() ? townCentre()->name : std::string()));
    }

    void select(int index)
    {
        selectIdx_ = index;
        levels().refresh();
        const int proposed = int(affordable(soldier(), MOST_MIRACLE_RECRUITS));
        showAmountSlider(the("Panel_amount"), {.highest = MOST_MIRACLE_RECRUITS, .value = proposed},
                         [this](int count) {
                             count_ = count;
                             updateRes();
                         });
    }

    [[nodiscard]] std::int64_t instantPrice() const
    {
        const Config& config = session().config;
        return getGemCost(
            config,
            trainingAtOnce(config, soldier(), count_, soldier().traintime, ownedOf(soldier().specialId)),
            session().user.wealth.stock);
    }

    [[nodiscard]] static std::int64_t finishingPrice()
    {
        const MiracleTraining& training = book().trainData;
        return getGemCost(session().config,
                          {.kind = WorkKind::Training, .time = training.time * training.num}, {});
    }

    void updateRes()
    {
        const bool trains = book().trainData.runsFor(type_);
        if (!trains && the<Node>("Node_training").visible()) // a second tap to end it would order more
            widget("Node_normal").lock(1s);
        setShown("Node_normal", !trains);
        setShown("Node_training", trains);
        trains ? showTraining() : showOrder();
    }

    void showOrder()
    {
        const Stock price = soldier().cost * count_;
        const std::int64_t special = std::int64_t(soldier().specialCount) * count_;
        setPicture("Image_selected", soldierIcon(soldier()));
        setText("Text_trainNum", count_);
        showNeeds(the("Panel_costs"), price, "ink");
        showSpecialItem(the("Panel_spItem"), soldier().specialId, special);
        setTime(the<Node>("btn_train"), soldier().traintime * count_);
        setPrice(the<Node>("btn_imme"), instantPrice());
        setActive("btn_train",
                  isOpen(selectIdx_) && isEnough(price) && special <= ownedOf(soldier().specialId));
        setActive("btn_imme", isOpen(selectIdx_));
    }

    void showTraining()
    {
        const MiracleTraining& training = book().trainData;
        const SoldierRow& kind = session().config[training.defId];
        setPicture("Image_job", soldierIcon(kind));
        setText("Text_soilderName", concat(kind.name, " x ", numberText(training.num)));
        setPrice(the<Node>("Button_speedup"), finishingPrice());
    }

    void showProgress()
    {
        const MiracleTraining& training = book().trainData;
        const int percent = int(100 * training.present.share(session().device.clock));
        the<Bar>("LoadingBar_time").setPercent(float(percent));
        setText("Text_singleTime", concat(tr("USE_PRODUCTION_IN"), ' ', percentText(percent)));
        setText("Text_totalTime", timeLeftText(training.end.left(session().device.clock)));
    }

    void order(bool atOnce)
    {
        send(msg::miracleRecruit(soldier().id, count_, atOnce), {.locks = "Node_normal", .closes = true});
    }

    void finishNow()
    {
        close();
        ::confirmDiamonds(
            finishingPrice(), [] { session().send(msg::fortRecruitDiamondSpeed()); },
            [type = type_] { return book().trainData.runsFor(type); });
    }

    const int type_;
    const std::vector<const MiracleRecruitRow*> lData_;
    int selectIdx_ = 0;
    int count_ = 1;
};

class FortMiracleRecruit : public Screen
{
public:
    FortMiracleRecruit() : Screen("fortMiracleRecruit")
    {
        the<Tabs>("Panel_Army_types").onChoose([this](int tab) { showKind(SoldierKind(tab + 1)); });
        list().onTap([this](int index) { choose(heads_[std::size_t(index)]->type); });
        showKind(SoldierKind::Infantry);
        keepFresh([this] { list().refresh(); });
    }

private:
    [[nodiscard]] TableView& list() const { return the<TableView>("Table_Node"); }
    [[nodiscard]] static bool isUnlocked(int type)
    {
        return std::ranges::count(book().recruitTypes, type) > 0;
    }

    void showKind(SoldierKind kind)
    {
        heads_.clear();
        for (const MiracleRecruitRow& row : session().config.all<MiracleRecruitRow>())
            if (row.id.number() % 10 == 1 && session().config[row.soldier()].bigType == kind)
                heads_.push_back(&row);
        std::ranges::stable_partition(heads_,
                                      [](const MiracleRecruitRow* head) { return isUnlocked(head->type); });
        showEach(list(), heads_,
                 [this](const Form& cell, const MiracleRecruitRow* head) { showType(cell, *head); });
        list().scrollToStart();
    }

    void showType(const Form& cell, const MiracleRecruitRow& head)
    {
        const SoldierRow& soldier = session().config[head.soldier()];
        const bool unlocked = isUnlocked(head.type), trains = book().trainData.runsFor(head.type);
        cell.setPicture("Image_head", heroSmallHeadIcon(head.type));
        cell.setPicture("Image_soldier", soldierIcon(soldier));
        for (const std::string_view picture : {"Image_head", "Image_soldier"})
            cell.the<Image>(picture).setGrey(!unlocked);
        cell.setText("hero_name",
                     unlocked ? soldier.name : tr("WITH_NOTE", soldier.name, tr("ARCHDEBRIS_TEXT_LOCKED")));
        cell.the<Text>("hero_name").setColourName(unlocked ? "good" : "bad");
        cell.setText("hero_Recruit_soldier", head.desc);
        cell.setShown("Button_Recurit", unlocked);
        cell.setText("Button_Recurit",
                     trains ? tr("FORTMIRACLERECRUIT_TRAINING") : tr("IMG_BUILDMENU_TRAIN"));
        cell.onClick("Button_Recurit", [this, type = head.type] { choose(type); });
        cell.setShown("need_level", trains);
        cell.countDown("need_level", book().trainData.end);
    }

    void choose(int type)
    {
        if (isUnlocked(type))
            openChild<FortRecruitLayer>(type);
        else
            showTips(tr("FORTMIRACLERECRUIT_NO_TRAIN_TIPS"));
    }

    std::vector<const MiracleRecruitRow*> heads_; // the first level of each type in the list
};

} // namespace

std::unique_ptr<Screen> makeRecruitsPage()
{
    return std::make_unique<FortMiracleRecruit>();
}

} // namespace god_generals
