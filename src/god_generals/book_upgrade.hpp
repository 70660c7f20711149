// Raises a god-general of the book by one level, in single attempts or in a series that goes on by itself.
#pragma once

#include "god_generals/hall.hpp"

namespace god_generals {

class FortIdentifyUpgradeView : public Screen
{
public:
    explicit FortIdentifyUpgradeView(const HeroBookRow& level);

private:
    void setProgressInfo();
    void setResInfo();
    void showButtons();
    void attempt();
    void answered(const Json& reply);
    void goOn(bool automatic);
    void stopAutoUpgrade();
    void openTipAnim();
    void openMaterials();

    const HeroBookRow& level_;
    const HeroBookRow& next_;
    bool series_ = false;
    bool busy_ = false; // an attempt is under way, or the pause after it
};

} // namespace god_generals
