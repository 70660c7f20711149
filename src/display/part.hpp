// What a feature shows on the head-up display besides buttons: queue cards, marches, the small map, a face in
// the lord's portrait. It is made with the display and ends with it. Its file registers it:
//
//     class Marches : public DisplayPart
//     {
//     public:
//         explicit Marches(Display& display) : DisplayPart(display)
//         {
//             addTo(Holder::Queues, "troopLines");
//             keepFresh([this] { the<TableView>("Panel_troopLine").show(…); });
//         }
//     };
//     const OnDisplay<Marches> marches(ON_MAPS);
//
// Its Form is the whole display.
#pragma once

#include "kit/form.hpp"
#include "kit/owner.hpp"
#include "kit/scene_parts.hpp"

class Display;

class DisplayPart : public Owner, protected Form
{
public:
    explicit DisplayPart(Display& display);
    virtual ~DisplayPart() = default;

protected:
    enum class Holder
    {
        Queues,  // the column at the left edge
        Corner,  // below the diamonds; the activities move aside
        Beneath, // the whole window, under everything else of the display
        Above    // and over it
    };
    Panel& addTo(Holder holder, std::string_view layout);
    [[nodiscard]] Display& display() const { return display_; }

private:
    Display& display_;
};

using DisplayParts = SceneParts<DisplayPart, Display>;
template<class Part>
using OnDisplay = DisplayParts::Registered<Part>;
