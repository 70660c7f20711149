// What has happened to the lord's city, land and armies in the last hours.
#pragma once

#include "kit/rich_markup.hpp"
#include "model/mail.hpp"

class ListView;

namespace mail {

[[nodiscard]] std::vector<MarkupRun> lineOf(const EventNotice& notice);
// Those that there are now, in rows of the style event-notice.
void showNotices(ListView& list);

} // namespace mail
