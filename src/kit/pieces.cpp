#include "kit/pieces.hpp"

#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "kit/form.hpp"
#include "kit/icons.hpp"
#include "kit/item_popups.hpp"
#include "kit/reward_grid.hpp"
#include "kit/time_text.hpp"
#include "kit/tooltip.hpp"
#include "model/session.hpp"

#include <array>

void setTextOf(Node& node, std::string_view text)
{
    if (auto* const label = dynamic_cast<Label*>(&node))
        label->setText(text);
    else if (auto* const button = dynamic_cast<Button*>(&node))
        button->setCaption(text);
    else if (auto* const input = dynamic_cast<TextInput*>(&node))
        input->setText(text);
    else if (auto* const mixed = dynamic_cast<RichText*>(&node))
        mixed->show({rich::text(text)});
    else
        logError(node.name(), " can't show a text");
}

// --- Items ---

static Panel& showCell(Node& cell, int quality, bool filled)
{
    auto& panel = dynamic_cast<Panel&>(cell);
    panel.setLook(getQuality(quality));
    panel.setOpacity(filled ? 1 : 0.4f);
    panel.onClick(nullptr);
    for (const std::string_view part : {"Image_icon", "Text_worth", "Text_count"})
        Form(cell).setShown(part, filled);
    Form(cell).setShown("Image_face", false);
    if (Node* const shine = cell.find("huodong_donghua"))
        shine->setVisible(false);
    return panel;
}

void showItem(Node& cell, ItemId id, std::optional<std::int64_t> count, ItemTap tap)
{
    const ItemRow& item = session().config[id];
    Panel& panel = showCell(cell, item.quality, true);
    const Form form(cell);
    const bool isFace = item.useType == ITEM_USE_TYPE_HEROFRAGMENT;
    form.setShown("Image_icon", !isFace);
    form.setShown("Image_face", isFace);
    form.setPicture(isFace ? "Image_face" : "Image_icon", getGoodsPicture(id));
    form.setText("Text_worth", item.showtxt);
    form.setText("Text_count", cellNumber(count.value_or(1)));
    form.setShown("Text_count", count.value_or(1) != 1);
    if (isFace && cell.find("huodong_donghua"))
        form.setShown("huodong_donghua", true);
    if (!session().config.find(id))
        return; // there is nothing to tell of it
    if (tap == ItemTap::Promotion)
        panel.onClick([id, count] { showPromotion(id, count); });
    else if (tap == ItemTap::Name)
        panel.onClick([&cell, name = item.name] { showTooltip(cell, name); });
}

void showNoItem(Node& cell)
{
    showCell(cell, 1, false);
}

void showRewards(Node& holder, const ItemAmounts& items)
{
    holder.removeChildren();
    for (const auto& [item, count] : items)
        showItem(holder.add(loadLayout("itemCell")), item, count);
}

void showRewardStrip(Node& strip, const ItemAmounts& items)
{
    showRewardGrid(Form(strip).the<TableView>("Table_strip"), items);
}

// --- What something needs ---

static void showNeed(Node& line, std::string_view picture, std::string_view name, std::string_view need,
                     bool met, std::string_view help, const std::function<void()>& helps)
{
    const Form form(line);
    form.setPicture("Image_icon", picture);
    form.setText("Text_name", name);
    form.setText("Text_amount", need);
    form.the<Text>("Text_amount").setLook(met ? "num good" : "num bad");
    form.setShown("Image_tick", met);
    form.setShown("Button_more", !met && helps);
    form.the<Button>("Button_more").setLook(help);
    form.onClick("Button_more", helps);
}

// Two numbers of millions leave no room for the name. They are short, unless that hides what is lacking.
static std::string shortageText(const Cost& cost)
{
    constexpr std::int64_t LONG = 1'000'000;
    const std::string have = shortNumber(cost.have), need = shortNumber(cost.need);
    return cost.need >= LONG && have != need ? concat(have, " / ", need)
                                             : concat(numberText(cost.have), " / ", numberText(cost.need));
}

void showCost(Node& line, const Cost& cost)
{
    const bool enough = cost.have >= cost.need;
    showNeed(line, cost.picture, cost.name, enough ? numberText(cost.need) : shortageText(cost), enough,
             "plus", cost.getMore);
}

void showCondition(Node& line, std::string_view picture, std::string_view name, std::string_view need,
                   bool met, std::function<void()> go)
{
    showNeed(line, picture, name, need, met, "go", go);
}

void setPrice(Node& button, std::optional<std::int64_t> diamonds)
{
    const Form price(button);
    const bool isFree = diamonds && *diamonds <= 0;
    price.setShown("Image_price", !isFree);
    price.setText("Text_detail",
                  isFree ? tr("CITYVIEW_IMAGE_TIMEBOARD_TEXT_TIME") : numberText(diamonds.value_or(0)));
    price.the<Text>("Text_detail").setColourName(diamonds > session().user.wealth.diamond ? "bad" : "ink");
}
void setTime(Node& button, Millis time)
{
    Form(button).setText("Text_detail", formartSecTime(time));
}

// --- Choosing a number ---

void showSteps(const Slider& slider, Button& less, Button& more)
{
    less.setActive(slider.value() > slider.lowest());
    more.setActive(slider.value() < slider.highest());
}

static void chooseWith(Slider& slider, Button& less, Button& more, const CountRange& range,
                       std::function<void(int)> changed)
{
    slider.setHighest(range.highest);
    slider.setLowest(range.lowest);
    const auto choose = [&slider, &less, &more, changed = std::move(changed)](std::int64_t number) {
        slider.setValue(int(std::clamp<std::int64_t>(number, slider.lowest(), slider.highest())));
        showSteps(slider, less, more);
        changed(slider.value());
    };
    slider.onChange(choose);
    // Without the rest after a tap: many steps are taken quickly.
    const std::int64_t step = range.step;
    less.onClick([&slider, choose, step] { choose(slider.value() - step); });
    more.onClick([&slider, choose, step] { choose(slider.value() + step); });
    choose(range.value);
}

void showCountPicker(Node& picker, const CountRange& range, std::function<void(int)> changed)
{
    const Form form(picker);
    auto& slider = form.the<Slider>("Slider_Num");
    chooseWith(slider, form.the<Button>("Button_Reduce"), form.the<Button>("Button_Add"), range,
               [form, &slider, changed = std::move(changed)](int number) {
                   form.setText("Text_Num", concat(numberText(number), " / ", numberText(slider.highest())));
                   if (changed)
                       changed(number);
               });
}

void showAmountSlider(Node& slider, const CountRange& range, std::function<void(int)> changed)
{
    const Form form(slider);
    chooseWith(form.the<Slider>("Slider_worker"), form.the<Button>("btn_reduce"), form.the<Button>("btn_add"),
               range, std::move(changed));
}

std::string alliancedegree(int rank)
{
    static constexpr std::array TITLES{"ALLIANCE_LEADER"_key, "ALLIANCE_DEPUTY_LEADER"_key,
                                       "ALLIANCE_OFFICAL"_key, "ALLIANCE_MEMBER"_key};
    return rank >= 1 && rank <= int(TITLES.size()) ? std::string(texts().find(TITLES[std::size_t(rank - 1)]))
                                                   : "";
}
