// What a material is, and the way to where it is found or made.
#pragma once

#include "kit/screen.hpp"

class MaterialInfo : public Screen
{
public:
    // The atlas says how it turns to an entry; without that, all screens close and it opens there.
    explicit MaterialInfo(ItemId item, std::function<void(ItemId)> turnTo = {});

private:
    [[nodiscard]] std::string wayToGet() const;
    void locate();

    const ItemId item_;
    const std::function<void(ItemId)> turnTo_;
};
