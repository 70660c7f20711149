// What has happened to the lord's city, land and armies in the last hours.
#pragma once

#include "kit/rich_markup.hpp"
#include "model/mail.hpp"

class TableView;

namespace mail {

[[nodiscard]] std::vector<MarkupRun> lineOf(const EventNotice& notice);
// Those that there are now, in a table of Node_table_enent_cell_bg.
void showNotices(TableView& table);

} // namespace mail
