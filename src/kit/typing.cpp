#include "kit/typing.hpp"

void sendOnReturn(const Form& form, std::initializer_list<std::string_view> inputs, std::string_view button)
{
    TextInput* before = nullptr;
    for (const std::string_view name : inputs) {
        auto& input = form.the<TextInput>(name);
        if (before)
            before->onReturn([&input] { input.begin(); });
        before = &input;
    }
    if (before)
        before->onReturn([&send = form.widget(button)] { send.click(); });
}
