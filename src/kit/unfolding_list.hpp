// Rows that tell more when they are tapped, one at a time: the armies of a rally, each with its soldiers.
//
//     <list name="List_armies" gap="4">
//       <panel template="yes" style="row" height="72"> … <use layout="foldArrow" right="16"/> </panel>
//       <grid name="Panel_details" template="yes" columns="3" gap="8" pad="12"/>
//     </list>
//
//     showUnfolding(the<ListView>("List_armies"),
//                   {.count = int(armies.size()),
//                    .fill = [this](const Form& row, int i) { row.setText("Text_name", armies[i].name); },
//                    .fillDetails = [this](Node& details, int i) { showSoldiers(details, armies[i].army);
//                    }});
#pragma once

#include "kit/form.hpp"

#include <optional>

struct UnfoldingRows
{
    int count = 0;
    std::function<void(const Form& row, int index)> fill;
    // A copy of the list's Panel_details. A grid or a column gets as high as what is put into it.
    std::function<void(Node& details, int index)> fillDetails;
    std::function<bool(int index)> unfolds{}; // without it all do
    std::optional<int> unfolded{};            // where that row stands now, if the order has changed
};

// Called again, it leaves the unfolded row as it is, and the list where it was scrolled to.
void showUnfolding(ListView& list, UnfoldingRows rows);
