#pragma once
// BundleBus: the bus of a bundle. It is built where its object comes to stand.

#include "game/devtools/bundles/BundleRecords.h"
#include "game/garage/VehicleBuilder.h"

namespace devtools {

class BundleBus : public engine::Component {
    COMPONENT(BundleBus, Component)

public:
    using RequiredComponents = engine::ComponentList<garage::VehicleBuilder>;

    BundledBus bus;
    FIELDS(bus)

    // Where a roof load belongs.
    engine::SceneObject& GetRoofMount() const;

private:
    void WhenCreated() { GetComponent<garage::VehicleBuilder>()->Build(bus.design, bus.livery); }
};

} // namespace devtools
