#include "city/buildings/decorations.hpp"

#include "data/config/buildings.hpp"
#include "engine/anim/armature.hpp"
#include "engine/base/text.hpp"
#include "kit/chance.hpp"

namespace {

class Decorations : public Node
{
public:
    explicit Decorations(const BuildingRow& its) : row(&its)
    {
        for (const BuildingDecoration& decoration : its.ani) {
            Armature& armature = make<Armature>(concat("building_", decoration.id));
            armature.setPosition({float(decoration.x), float(decoration.y)});
            armature.setSpeed(0.8f + 0.05f * float(getRandom(8))); // a street's chimneys don't smoke in step
            armature.play("idle");
        }
    }
    const BuildingRow* const row;
};

} // namespace

void decorate(Node& picture, const BuildingRow* row)
{
    for (const NodePtr& child : picture.children())
        if (auto* const standing = dynamic_cast<Decorations*>(child.get())) {
            if (standing->row == row)
                return;
            standing->remove();
            break;
        }
    if (row && !row->ani.empty())
        picture.make<Decorations>(*row);
}
