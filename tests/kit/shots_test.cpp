#include "engine/draw/window.hpp"
#include "kit/banners.hpp"
#include "kit/pieces.hpp"
#include "kit/tips.hpp"
#include "kit/tooltip.hpp"
#include "kit/wait.hpp"
#include "kit_test.hpp"

struct Shots : KitTest
{
    std::unique_ptr<Window> window = Window::open({.title = "x", .headless = true});
    void shot(std::string name)
    {
        std::string problem;
        EXPECT_TRUE(window->saveShot(stage_, "/tmp/kit-" + name + ".png", &problem)) << problem;
    }
    void backdrop()
    {
        auto b = loadLayout("galleryBackdrop");
        stage_.scene().add(std::move(b)).setSize(stage_.size());
    }
};

TEST_F(Shots, Dialogs)
{
    backdrop();
    showMessageDialog("Leave the alliance? Its help, its shop and its research end for you at once. You can join another one tomorrow.", nullptr);
    pass(300ms);
    shot("dialog");
    tap("btn_ok"); pass(300ms);
    showTipsMessageDialog("Your soldiers are home again.");
    pass(300ms);
    shot("tipsdialog");
    tap("btn_ok"); pass(300ms);
    removeStrongHoldDialog("Give up Oakwatch?", nullptr);
    pass(300ms);
    shot("stronghold");
    tap("btn_ok"); pass(300ms);
    removeAllianceTechCoolDownDialog(tr("SECIENCE_DONATE"), nullptr);
    pass(300ms);
    shot("techcool");
    tap("btn_ok"); pass(300ms);
    showMessageDialogSelectNum(24, nullptr);
    pass(300ms);
    shot("selectnum");
    tap("btn_ok"); pass(300ms);
    auto held = showWait(Wait::Http);
    pass(300ms);
    shot("wait");
}
TEST_F(Shots, Tips)
{
    backdrop();
    showTips("A short one");
    showTips("Your scouts have found a gold mine to the north of Oakwatch.");
    showErrorMsg("Not enough stone");
    showIncomeTips(Stock{500, 1200, 0, 80000});
    showIncomeTips(initIncomeTipsData({{"OutType2", 0.1}, {"MapOutTypeFood", 100}}));
    pass(700ms);
    shot("tips");
    showBanner({.text = parseRichText("<txt0018,ffd34b>Lord Ada&<txt0014,ffffff> of the North has conquered the throne of &<txt0118,3ed137>(12,34)&")});
    showTrumpet({.text = {plainRun("S12 Bjorn: who comes along to the <txt0018,ffd34b>hunt&?")}, .picture = "icon/horn"});
    pass(9s);
    shot("banner");
}
TEST_F(Shots, Pieces)
{
    backdrop();
    Node& card = stage_.scene().make<Panel>();
    dynamic_cast<Panel&>(card).setLook("card");
    card.setSize({900, 560});
    card.setPosition({190, 60});
    auto put = [&](std::string_view l, float x, float y) -> Node& { auto n = loadLayout(l); n->setAnchor({0, 0}); n->setPosition({x, y}); return card.add(std::move(n)); };
    Node& cell = put("itemCell", 20, 450);
    showItem(cell, ItemId(1104), 12);
    showItem(put("itemCell", 120, 450), ItemId(9001), 50000);
    Node& a = put("costLine", 20, 360); a.setSize({400, 62});
    showCost(a, {"icon/food", "Food", 84000, 100000});
    Node& b = put("costLine", 20, 290); b.setSize({400, 62});
    showCost(b, {"icon/stone", "Stone", 18500, 9120, [] {}});
    showResource(put("resourcePlate", 20, 220), "icon/wood", 862123);
    showCountPicker(put("countPicker", 460, 290), {.highest = 20, .value = 8});
    auto& price = card.make<Button>("price"); price.setSize({212, 76}); price.setPosition({460, 100});
    auto r = loadLayout("kitGalleryTest"); 
    pass(100ms);
    showTooltip(cell, {rich::text("Speed-up: 1 hour", "num"), rich::lineBreak(), rich::text("Finishes any work sooner. It is a long text that has to wrap somewhere, for it is too wide for a tooltip.", "small")});
    pass(100ms);
    shot("pieces");
}
