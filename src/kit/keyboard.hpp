// What the keyboard does while nobody types: Escape closes the topmost window, Return presses its main
// button.
#pragma once

struct Key;

void tapWithKey(const Key& key);
