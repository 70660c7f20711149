// Where the player writes a line that runs across everybody's screen, for an item or diamonds.
#pragma once

#include "kit/screen.hpp"

namespace chat {

class TrumpetBar : public Screen
{
public:
    TrumpetBar();

    // Chooses a kind that the lord owns, if he owns any.
    void flushPackageTrumpet();

private:
    void choose(std::size_t kind);
    void popupChat_CrossView();
    void setPending(std::string text);
    void askToBlow();
    void blow();

    std::size_t kind_ = 0; // in TRUMPETS
    std::string pending_;
};

} // namespace chat
