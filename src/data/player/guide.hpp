// How far the tutorial has come, for screens that behave differently meanwhile. Only the tutorial writes it.
#pragma once

struct GuidePart
{
    bool isCurrentInGuideState = false; // a step runs
    bool isAllGuideFinished = true;
};
