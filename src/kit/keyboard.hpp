// What the keyboard does while nobody types: Escape closes the topmost window, Return says yes to a question.
#pragma once

struct Key;

// Return was pressed, and no message waits for an answer.
struct ReturnPressed
{};

void tapWithKey(const Key& key);
