#pragma once
// PropsModifier: puts benches, bins and the like into the holders of a tile. A holder says which kind of thing it
// takes; what the area doesn't have leaves it empty.

#include "game/older/roads/MapModifier.h"
#include "game/world/dressing/MapItemHolders.h"
#include "game/world/dressing/TilePlacer.h"
#include "game/world/tiles/TilePlan.h"

#include <map>

namespace older {

class PropsModifier : public engine::Component {
    COMPONENT(PropsModifier, Component)

public:
    using RequiredComponents = engine::ComponentList<world::MapItemHolderReference>;

    // One for each spot on a footpath, below `parent`.
    static void AddHolders(engine::SceneObject& parent, const world::TilePlan& plan);

    engine::Routine Initialize(MapModifierInput input);

    // With what the area has since Initialize; ten in each frame.
    engine::Routine LoadProps(std::vector<engine::Ref<world::PropsHolder>> holders);

private:
    std::map<int, world::PropsSO> _propsDict; // by the kinds that holders take
    std::unique_ptr<world::TilePlacer> _placer;
};

} // namespace older
