// The layout files, each read once by each thread. A layout goes by its name alone, whichever feature's
// folder it lies in.
#pragma once

#include "engine/ui/layout.hpp"
#include "engine/ui/markup.hpp"

// Of "NewTaxView": where it lies.
[[nodiscard]] std::string layoutFile(std::string_view name);
// std::nullopt for a file that can't be read, whose fault joins `problems` the first time.
[[nodiscard]] const std::optional<Element>& readLayout(std::string_view name,
                                                       std::vector<LayoutProblem>& problems);
