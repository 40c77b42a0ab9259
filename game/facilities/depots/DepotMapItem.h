#pragma once
// DepotMapItem: a depot of a tile, beside its SpawnNodeItem: where a bus begins its day. DepotController is the ride's,
// and knows the one from which its bus comes.

#include "engine/core/Event.h"
#include "engine/scene/Component.h"
#include "game/world/ids/MapItemTypes.h"

namespace facilities {

class DepotMapItem : public engine::Component {
    COMPONENT(DepotMapItem, Component)

public:
    world::MapItemBuildingType GetMapItemBuildingType() const { return world::MapItemBuildingType::Depot; }

    engine::Event<DepotMapItem&> OnDestroyed; // its tile has gone

    // All yards for depots get theirs from now on: a hall's place to begin, and a gate at each end.
    static void FitYards();

private:
    void WhenDisabled() { OnDestroyed.Raise(*this); }
};

class DepotController : public engine::Component {
    COMPONENT(DepotController, Component)

public:
    // The first one stays until its tile goes; others are ignored.
    void AddDepot(engine::Ref<DepotMapItem> depot);
    void RemoveDepot(DepotMapItem& depot);
    engine::Ref<DepotMapItem> GetDepot() const { return _depot; }

private:
    engine::Ref<DepotMapItem> _depot;
};

} // namespace facilities
