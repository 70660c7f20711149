// Forms that are filled in at a keyboard. Tab goes from input to input by itself.
#pragma once

#include "kit/form.hpp"

// Enter goes on to the next of these inputs, and from the last one taps the button.
void sendOnReturn(const Form& form, std::initializer_list<std::string_view> inputs, std::string_view button);

// While the player writes in `input`, `node` stands that much higher: clear of a phone's keyboard.
void liftWhileTyping(TextInput& input, Node& node, float way);

// How many characters fit into `longest`, if they are like those of the text, which measures `length`: of
// Chinese ones a third of the letters, where bytes count.
[[nodiscard]] int mostLike(std::string_view text, std::size_t length, std::size_t longest);
