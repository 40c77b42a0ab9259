#pragma once
// BusDials: what the driver reads on his dashboard. All of it follows the bus as it is, never the switches.

#include "engine/render/Material.h"
#include "engine/scene/Component.h"
#include "game/world/builders/BusAssembly.h"

namespace vehicle {

class BusDials : public engine::Component {
    COMPONENT(BusDials, Component)

public:
    static void Add(const world::Bus& bus);

    std::shared_ptr<engine::Material> instruments;
    FIELDS(instruments)

private:
    void EachFrame();
    void UpdateAir();
    int GetLamps() const;

    float _air = 0.9f; // share of 10 bar, for the brakes
    bool _wasBraking = false;
    float _direction = 1.0f; // -1 in reverse
};

} // namespace vehicle
