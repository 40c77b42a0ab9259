#pragma once
// StreetRide: tells the driver of the bus what to do: pick up passengers at the stop, and take them to the end of the
// road.

#include "engine/scene/Component.h"

namespace street {

class StreetRide : public engine::Component {
    COMPONENT(StreetRide, Component)

private:
    engine::Routine WhenStarted();
    // Shows the objective with the way that is left until the bus has stood there for a while.
    engine::Routine LeadTo(float halt, std::string messageId);
    // Stands with open doors for a while.
    engine::Routine Halt();
    float GetWayTo(float halt) const; // metres; below 0 behind it
    bool StandsAt(float halt) const;
};

} // namespace street
