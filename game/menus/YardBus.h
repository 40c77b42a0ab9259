#pragma once
// YardBus: the bus that stands in the company's yard.

#include "game/garage/VehicleBuilder.h"

namespace menus {

class YardBus : public engine::Component {
    COMPONENT(YardBus, Component)

public:
    using RequiredComponents = engine::ComponentList<garage::VehicleBuilder>;

    // The model of the company's own bus. As long as it has none, of one that others lend it.
    static engine::Ref<garage::VehicleSO> GetModel();

private:
    void WhenStarted();
};

} // namespace menus
