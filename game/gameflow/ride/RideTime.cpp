#include "game/gameflow/ride/RideTime.h"

#include "engine/core/Time.h"

namespace gameflow {

COMPONENT_CODE(RideTime)

void RideTime::Hold(TimeHold reason) {
    _holds.insert(reason);
    Apply();
}

void RideTime::Release(TimeHold reason) {
    if (_holds.erase(reason) > 0) {
        Apply();
    }
}

void RideTime::Apply() const { engine::Time::SetScale(_holds.empty() ? 1.0f : 0.0f); }

// Whatever comes after a ride runs at the usual pace.
void RideTime::Unbind() {
    _holds.clear();
    Apply();
}

} // namespace gameflow
