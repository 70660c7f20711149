// What features put into a scene or onto its display. Each kind of part registers itself before main(), so no
// list names it; it is made with the scene and ends with it. One that fails is logged and missing there: the
// scene opens without it.
#pragma once

#include "engine/base/guard.hpp"

#include <memory>
#include <vector>

template<class Part, class Scene>
class SceneParts
{
public:
    template<class Made>
    struct Registered
    {
        explicit Registered(unsigned scenes = ~0U) // of DisplayScenes
        {
            kinds().push_back({scenes, [](Scene& scene) -> std::unique_ptr<Part> {
                                   return std::make_unique<Made>(scene);
                               }});
        }
    };

    void make(Scene& scene, unsigned where = ~0U)
    {
        for (const Kind& kind : kinds())
            if (kind.scenes & where)
                guarded("a part of a scene", [&] { parts_.push_back(kind.make(scene)); });
    }
    void clear() { parts_.clear(); }

    [[nodiscard]] auto begin() const { return parts_.begin(); }
    [[nodiscard]] auto end() const { return parts_.end(); }

private:
    struct Kind
    {
        unsigned scenes;
        std::unique_ptr<Part> (*make)(Scene&);
    };
    static std::vector<Kind>& kinds()
    {
        static std::vector<Kind> all;
        return all;
    }

    std::vector<std::unique_ptr<Part>> parts_;
};
