// What clients report of how the game is used. This realm keeps none of it.
#include "net/codes.hpp"
#include "realm/feature.hpp"

namespace realm {
namespace {

void ignore(Player&, const Json&) {}

const Feature statistics({
    .name = "statistics",
    .requests = {{MsgCode::ANALYSIS_CHANNEL_PAY_RESULT, ignore},
                 {MsgCode::ANALYSIS_FOREGROUND_BACKGROUND, ignore},
                 {MsgCode::ANALYSIS_HELP_INFO_PAY, ignore},
                 {MsgCode::ANALYSIS_HELP_LANGUAGE, ignore},
                 {MsgCode::ANALYSIS_HELP_PACKAGE_SHOP_CLICK, ignore},
                 {MsgCode::ANALYSIS_HELP_PACKAGE_SHOP_TIME, ignore},
                 {MsgCode::ANALYSIS_HELP_PAY_RESULT, ignore},
                 {MsgCode::ANALYSIS_HELP_PUSH_PACKAGE_CLICK, ignore},
                 {MsgCode::ANALYSIS_INITIATED_CHECKOUT, ignore},
                 {MsgCode::MSG_ADDSTATISTICS, ignore}},
});

} // namespace
} // namespace realm
