#pragma once
// GameObjectModifier: puts buildings into the holders of a tile: on each plot the one that stood there the last time,
// or else any that fits.

#include "game/older/roads/MapModifier.h"
#include "game/world/dressing/MapItemHolders.h"
#include "game/world/tiles/TilePlan.h"

namespace older {

class GameObjectModifier : public engine::Component {
    COMPONENT(GameObjectModifier, Component)

public:
    using RequiredComponents = engine::ComponentList<world::MapItemHolderReference>;

    // One for each plot and each yard, below `parent`.
    static void AddHolders(engine::SceneObject& parent, const world::TilePlan& plan);

    engine::Routine Initialize(MapModifierInput input);
};

} // namespace older
