// Trees of widgets from `res/layout/FEATURE/NAME.layout`. What a file may say stands in README.md beside
// them.
#pragma once

#include "engine/ui/panel.hpp"

struct LayoutProblem
{
    std::string file;
    int line = 0;
    std::string message; // what was expected

    [[nodiscard]] std::string text() const;
};

// By its name, such as "NewTaxView". A file is read once. Faults in it are logged, and the rest of it is
// shown; a file that isn't there gives an empty panel. Who wants to see the faults himself hands in
// `problems`.
[[nodiscard]] std::unique_ptr<Panel> loadLayout(std::string_view name,
                                                std::vector<LayoutProblem>* problems = nullptr);
// Reads files and styles anew at their next use.
void forgetLayouts();
[[nodiscard]] std::vector<std::string> layoutNames();
