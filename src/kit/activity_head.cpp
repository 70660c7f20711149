#include "kit/activity_head.hpp"

#include "data/texts.hpp"
#include "kit/form.hpp"
#include "kit/rich_markup.hpp"
#include "kit/time_text.hpp"

namespace {

std::vector<RichRun> runsOf(std::string_view rules)
{
    if (rules.starts_with('<'))
        return richRuns(parseRichText(rules));
    return {rich::text(rules, "small cream")};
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
    form.the<RichText>("Text_infos").show(runsOf(rules));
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
