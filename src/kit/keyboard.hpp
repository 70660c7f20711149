// What the keyboard does while nobody types: Escape closes the topmost window, Return says yes to a question.
#pragma once

struct Key;

// Return was pressed, and no message waits for an answer.
struct ReturnPressed
{};
// Escape was pressed, and no window is open that it could close.
struct EscapePressed
{};

void tapWithKey(const Key& key);
