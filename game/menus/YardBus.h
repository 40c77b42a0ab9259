#pragma once
// YardBus: the bus that stands in the company's yard: the player's own, or while he has none, one that others lend him.

#include "game/garage/VehicleBuilder.h"

#include <string>

namespace menus {

class YardBus : public engine::Component {
    COMPONENT(YardBus, Component)

public:
    using RequiredComponents = engine::ComponentList<garage::VehicleBuilder>;

    // After another one was bought or chosen.
    void Show();

    static garage::VehicleBuildSaveData GetBuild();
    static std::string GetName(); // as the player calls it

private:
    void WhenStarted() { Show(); }
};

} // namespace menus
