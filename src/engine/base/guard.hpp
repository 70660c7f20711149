// Where the engine calls what a screen, a timer or an answer brought along: one that fails is logged, and
// ends neither the program nor the others' turns.
#pragma once

#include "engine/base/log.hpp"

#include <exception>

template<class Call>
void guarded(std::string_view what, const Call& call)
{
    try {
        call();
    } catch (const std::exception& error) {
        logError(what, " failed: ", error.what());
    } catch (...) {
        logError(what, " failed");
    }
}
