#pragma once
// PetrolBunkItem: one side of a fuel pump, with the box in which a bus halts for it.

#include "engine/maths/Vector.h"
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

    static constexpr engine::Vector3 busSize{2.55f, 3.15f, 12.0f}; // metres

    // Leads the hose to the tank of a vehicle that stands in the box, or takes it back.
    void Connect(const engine::SceneObject& vehicle, engine::Vector3 size = busSize);
    void Disconnect();
};

// All fuel stations of tiles get theirs from now on.
void RegisterFuelStations();

} // namespace facilities
