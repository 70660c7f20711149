#include "kit/pieces.hpp"

#include "data/texts.hpp"
#include "kit/form.hpp"
#include "kit/icons.hpp"
#include "kit/number_text.hpp"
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

static void showAbout(const Node& cell, const ItemRow& item)
{
    std::vector<RichRun> text{rich::text(item.name, "num")};
    if (!item.describe.empty()) {
        text.push_back(rich::lineBreak());
        text.push_back(rich::text(item.describe, "small"));
    }
    showTooltip(cell, std::move(text));
}

void showItem(Node& cell, ItemId id, std::int64_t count)
{
    const ItemRow& item = session().config[id];
    if (auto* const panel = dynamic_cast<Panel*>(&cell))
        panel->setLook(getQuality(item.quality));
    const Form form(cell);
    form.setPicture("Image_icon", getItemIcon(id));
    form.setText("Text_count", shortNumber(count));
    form.setShown("Text_count", count != 1);
    Widget& widget = dynamic_cast<Widget&>(cell);
    widget.onClick([&cell, id] { showAbout(cell, session().config[id]); });
    widget.setSwallowing(false); // a list beneath goes on scrolling and choosing
}

void showRewards(Node& holder, const ItemAmounts& items)
{
    holder.removeChildren();
    for (const auto& [item, count] : items)
        showItem(holder.add(loadLayout("itemCell")), item, count);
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

void showCost(Node& line, const Cost& cost)
{
    const bool enough = cost.have >= cost.need;
    showNeed(line, cost.picture, cost.name,
             enough ? numberText(cost.need) : concat(numberText(cost.have), " / ", numberText(cost.need)),
             enough, "plus", cost.getMore);
}

void showCondition(Node& line, std::string_view picture, std::string_view name, std::string_view need,
                   bool met, std::function<void()> go)
{
    showNeed(line, picture, name, need, met, "go", go);
}

void showResource(Node& plate, std::string_view picture, std::int64_t amount)
{
    Form(plate).setPicture("Image_icon", picture);
    Form(plate).setText("Text_amount", shortNumber(amount));
}

void setPrice(Node& button, std::int64_t diamonds)
{
    Form(button).setText("Text_detail",
                         diamonds > 0 ? numberText(diamonds) : tr("CITYVIEW_IMAGE_TIMEBOARD_TEXT_TIME"));
}
void setTime(Node& button, Millis time)
{
    Form(button).setText("Text_detail", formartSecTime(time));
}

// --- Choosing a number ---

void showCountPicker(Node& picker, const CountRange& range, std::function<void(int)> changed)
{
    const Form form(picker);
    auto& slider = form.the<Slider>("Slider_Num");
    slider.setHighest(range.highest);
    slider.setLowest(range.lowest);
    const auto choose = [form, &slider, changed = std::move(changed)](int number) {
        slider.setValue(number);
        form.setText("Text_Num", concat(slider.value(), " / ", slider.highest()));
        form.setActive("Button_Reduce", slider.value() > slider.lowest());
        form.setActive("Button_Add", slider.value() < slider.highest());
        if (changed)
            changed(slider.value());
    };
    slider.onChange(choose);
    // Without the rest after a tap: many steps are taken quickly.
    form.widget("Button_Reduce").onClick([&slider, choose] { choose(slider.value() - 1); });
    form.widget("Button_Add").onClick([&slider, choose] { choose(slider.value() + 1); });
    choose(range.value);
}

int pickedCount(const Node& picker)
{
    const auto* const slider = picker.find<Slider>("Slider_Num");
    return slider ? slider->value() : 0;
}

std::string alliancedegree(int rank)
{
    static constexpr std::array TITLES{"ALLIANCE_LEADER"_key, "ALLIANCE_DEPUTY_LEADER"_key,
                                       "ALLIANCE_OFFICAL"_key, "ALLIANCE_MEMBER"_key};
    return rank >= 1 && rank <= int(TITLES.size()) ? std::string(texts().find(TITLES[std::size_t(rank - 1)]))
                                                   : "";
}
