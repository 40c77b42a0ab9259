#pragma once
// StreetRide: tells the driver of the bus what to do: pick up passengers at the stop, and take them to the end of the
// road.

#include "engine/scene/Component.h"

namespace vehicle {
class HUDController;
}

namespace street {

class StreetRide : public engine::Component {
    COMPONENT(StreetRide, Component)

public:
    engine::Ref<vehicle::HUDController> hud;
    FIELDS(hud)

private:
    engine::Routine WhenStarted();
    // Shows the objective with the way that is left until the bus has stood there for a while.
    engine::Routine LeadTo(float halt, std::string place, std::string messageId);
    void BeginRide();
    // Stands with open doors for a while.
    engine::Routine Halt();
    float GetWayTo(float halt) const; // metres; below 0 behind it
    bool StandsAt(float halt) const;
};

} // namespace street
