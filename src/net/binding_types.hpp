// What an account can be bound to, and why a code is sent to a phone, as the login server numbers them.
#pragma once

enum BindingType : int
{
    BINDING_TYPE_PHONE_NUMBER = 1,
    BINDING_TYPE_QQ = 2,
    BINDING_TYPE_WECHAT = 3,
    BINDING_TYPE_FACEBOOK = 4,
    BINDING_TYPE_GMAIL = 5
};

enum BindingViewType : int
{
    BINDING_VIEW_TYPE_BIND = 1,
    BINDING_VIEW_TYPE_UNBIND = 2,
    BINDING_VIEW_TYPE_RESET = 3,
    BINDING_VIEW_TYPE_CHANGE_PWD = 4
};

// What an identity card has shown.
enum Certification : int
{
    NOT_CERTIFIED = 0,
    CERTIFIED_ADULT = 1,
    CERTIFIED_MINOR = 2
};
