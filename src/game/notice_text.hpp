// The words of what servers tell everybody: an id and values, which are never markup. The colours are for
// dark grounds. Broadcasts and trumpets run across the screen by themselves.
#pragma once

#include "data/config/notices.hpp"
#include "engine/base/json.hpp"
#include "kit/rich_markup.hpp"

// Nothing, and a line in the log, for an id without a row.
[[nodiscard]] std::vector<MarkupRun> getNoticeWithCfg(NoticeId id, const std::vector<std::string>& values);

// --- The throne's chronicle ---
struct ThroneRecord
{
    std::vector<MarkupRun> str;
    Millis time{0};
};
// From a list of texts "id,seconds,value,…" with rows of noticeInfo; one without a row is left out.
[[nodiscard]] std::vector<ThroneRecord> ThroneInit(const Json& list);
