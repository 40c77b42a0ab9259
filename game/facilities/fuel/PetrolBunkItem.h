#pragma once
// PetrolBunkItem: one side of a fuel pump, with the box in which a bus halts for it.

#include "engine/scene/Component.h"

namespace facilities {

class FuelHose;
class StopMarker;

class PetrolBunkItem : public engine::Component {
    COMPONENT(PetrolBunkItem, Component)

public:
    engine::Ref<StopMarker> stopMarker;
    engine::Ref<FuelHose> hose;
    FIELDS(stopMarker, hose)

    // Leads the hose to the tank of a bus that stands in the box, or takes it back.
    void Connect(const engine::SceneObject& bus);
    void Disconnect();
};

// All fuel stations of tiles get theirs from now on.
void RegisterFuelStations();

} // namespace facilities
