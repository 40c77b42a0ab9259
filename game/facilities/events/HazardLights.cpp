#include "game/facilities/events/HazardLights.h"

#include "engine/core/Time.h"

#include <cmath>

namespace facilities {

COMPONENT_CODE(HazardLights)

void HazardLights::EachFrame() {
    _time = std::fmod(_time + engine::Time::GetDelta(), _period);
    const bool on = _time < _period * 0.5f;
    if (on == std::exchange(_on, on)) {
        return;
    }
    for (const engine::Ref<engine::MeshRenderer>& lamp : _lamps) {
        if (lamp) {
            lamp->SetEnabled(on);
        }
    }
}

} // namespace facilities
