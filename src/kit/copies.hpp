// A row or column of a few equal things, which is filled again and again.
#pragma once

#include <functional>
#include <string_view>

class Node;

// Those that stay keep their nodes, so a finger may stay on one.
void showCopies(Node& holder, std::string_view layout, std::size_t count,
                const std::function<void(Node& copy, std::size_t index)>& fill);
