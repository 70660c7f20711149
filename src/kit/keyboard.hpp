// What the keyboard does while nobody types: Escape closes the topmost window, Return says yes to a question.
#pragma once

struct Key;

void tapWithKey(const Key& key);
