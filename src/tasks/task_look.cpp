#include "tasks/task_look.hpp"

#include "data/config/buildings.hpp"
#include "data/goal.hpp"
#include "data/texts.hpp"
#include "engine/ui/controls.hpp"
#include "kit/fraction.hpp"
#include "kit/icons.hpp"
#include "model/session.hpp"

#include <algorithm>

namespace tasks {

std::string pictureOf(const TaskRow& row)
{
    if (!row.picture.empty())
        return row.picture;
    const Goal goal(row.comConType);
    const int level = goal.kind.starts_with("upBuild") ? int(goal.number(1, 1)) : 1;
    const BuildingRow* const building =
        findBuilding(session().config, session().user.lord.countryId, goal.word(0), level);
    return building ? buildIcon(*building) : "icon/quest";
}

void showProgress(const Form& form, const TaskData& task)
{
    std::string words;
    float share = 0;
    for (const auto& [item, current, required] : task.item) {
        if (task.item.size() > 1)
            words += concat(words.empty() ? "" : "  ", tr("LABEL", session().config[item].name), ' ');
        words += fraction(current, required);
        share += (current >= required ? 1 : float(current) / float(required)) / float(task.item.size());
    }
    form.setShown("LoadingBar_goal", !task.item.empty());
    form.the<Bar>("LoadingBar_goal").setPercent(100 * share);
    form.setText("Text_progress", words);
}

} // namespace tasks
