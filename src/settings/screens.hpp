// How the screens of settings and help lead to each other.
#pragma once

#include "engine/base/json.hpp"
#include "net/binding_types.hpp"

namespace settings {

void openLogoutView();
void openGameSettingView();
void openNotificationSelectView();
void openLanguageView();
void openInviteCodeView(const Json& record);
void openCertificationView();
void openPhoneBindingView(BindingViewType mode);
void openFAQView();

// CEKEY_ACCOUNT_BOUND_UPDATE: a phone number has been bound or released.
struct AccountBoundUpdate
{};

} // namespace settings
