// The loading screen: it works through steps, shows how far they are, and then hands over to the next scene.
//
// An essential step that fails leads back to the login screen, with a word to the player; any other is
// logged.
#pragma once

#include "data/texts.hpp"
#include "engine/scene/job.hpp"

struct LoadingStep
{
    std::string name; // for the log
    std::function<Job()> work;
    bool essential = true;
    bool slide = false;                                 // the next picture comes up with it
    std::string_view text = "LOADINGLAYER_TIPS_P1"_key; // what is told beside the percentage once it is done
};

enum class LoadingLook
{
    Slides, // after signing in: pictures, with a story for a new player, and the progress
    Clouds  // between scenes: a closed sky
};

struct Loading
{
    LoadingLook look = LoadingLook::Slides;
    std::vector<LoadingStep> steps;
    // Called under closed clouds; puts the next scene in place of the loading screen.
    std::function<void()> done;
};

void startLoading(Loading loading);
