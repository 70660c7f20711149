// Whatever lives in the city's scene: buildings, walkers, badges on the land. It is made with the scene and
// ends with it. Its file registers it, and no list names it:
//
//     class Farms : public CityFeature
//     {
//     public:
//         using CityFeature::CityFeature;
//         void build() override { … for (const auto& [index, record] : session().user.city.building) … }
//     };
//     const InCity<Farms> farms;
#pragma once

#include "kit/owner.hpp"
#include "kit/scene_parts.hpp"

class CityView;

class CityFeature : public Owner
{
public:
    explicit CityFeature(CityView& city) : city_(city) {}
    virtual ~CityFeature() = default;

    // The player's data are there: makes what they say. What takes long runs as a job.
    virtual void build() {}

protected:
    [[nodiscard]] CityView& city() { return city_; }

private:
    CityView& city_;
};

using CityFeatures = SceneParts<CityFeature, CityView>;
template<class Feature>
using InCity = CityFeatures::Registered<Feature>;
