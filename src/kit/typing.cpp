#include "kit/typing.hpp"

#include "engine/base/text.hpp"
#include "engine/scene/action.hpp"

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

void liftWhileTyping(TextInput& input, Node& node, float way)
{
    static constexpr Seconds RISES = 0.225s, SINKS = 0.175s;
    input.onEvent([&node, way](TextInput::Event event) {
        if (event == TextInput::Event::Began)
            node.run(act::moveBy(RISES, {0, way}));
        else if (event == TextInput::Event::Ended)
            node.run(act::moveBy(SINKS, {0, -way}));
    });
}

int mostLike(std::string_view text, std::size_t length, std::size_t longest)
{
    const std::size_t characters = countCharacters(text);
    return int(characters * longest / std::max(length, characters)); // an accented letter alone measures 0
}
