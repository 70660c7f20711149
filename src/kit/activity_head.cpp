#include "kit/activity_head.hpp"

#include "data/texts.hpp"
#include "kit/form.hpp"
#include "kit/rich_markup.hpp"
#include "kit/time_text.hpp"

namespace {

struct Lettering
{
    float size, lineGap;
};
constexpr Lettering FROM_LARGE_TO_SMALL[]{{18, 4}, {16, 4}, {15, 2}};

// Words that need more lines than there is room for get smaller ones; only what is longer still scrolls.
void showRules(RichText& text, float room, std::string_view rules)
{
    if (rules.starts_with('<'))
        return text.show(richRuns(parseRichText(rules)));
    for (const Lettering& lettering : FROM_LARGE_TO_SMALL) {
        TextStyle style = textLook("small cream");
        style.size = lettering.size;
        text.setLineGap(lettering.lineGap);
        text.show({rich::text(rules, style)});
        if (text.size().height <= room)
            return;
    }
}

Node& shownClock(Node& head)
{
    Form(head).setShown("Panel_clock", true);
    return Form(head).the<Node>("Text_time");
}

} // namespace

void showActivityHead(Node& head, std::string_view banner, std::string_view name, std::string_view rules)
{
    const Form form(head);
    if (!banner.empty())
        form.setPicture("Image_banner", concat("offer-banner/", banner));
    form.setText("Text_heading", name);
    showRules(form.the<RichText>("Text_infos"), form.the<Node>("Panel_rules").size().height, rules);
    form.setShown("Panel_rules", !rules.empty());
}

void showTimeToEnd(Node& head, const EndTime& end)
{
    showHeadClock(head, {.end = end, .format = [](Millis left) {
                             return left > Millis(0) ? tr("ACTIVITY_COUNT_DOWN", formartSecTime(left))
                                                     : tr("ACTIVITY_TIME_END");
                         }});
}

void showTimeToStart(Node& head, const EndTime& start)
{
    showHeadClock(head, {.end = start, .format = [](Millis left) {
                             return left > Millis(0) ? tr("CN2_24", formartSecTime(left))
                                                     : tr("ACTIVITY_TIME_OPEN");
                         }});
}

void showTimeOfRun(Node& head, ActivityOpenState state, const EndTime& end)
{
    if (state == ACTIVITY_OPEN_STATE_OPENING)
        showTimeToEnd(head, end);
    else if (state == ACTIVITY_OPEN_STATE_WILL_OPEN)
        showTimeToStart(head, end);
    else
        showHeadState(head, tr("ACTIVITY_TIME_END"));
}

void showHeadClock(Node& head, Countdown countdown)
{
    countDown(shownClock(head), std::move(countdown));
}

void showHeadState(Node& head, std::string_view words)
{
    stopCountDown(shownClock(head));
    Form(head).setText("Text_time", words);
}

void showHeadFigure(Node& head, std::string_view words)
{
    Form(head).setShown("Panel_figure", true);
    Form(head).setText("Text_figure", words);
}
