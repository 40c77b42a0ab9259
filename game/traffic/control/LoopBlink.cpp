/*
 * Switches lamps on and off by a clock that runs through one period of _onSeconds plus _offSeconds
 * and starts again; they are lit in its first part. The update hub drives it while it is enabled.
 */
#include "game/traffic/control/LoopBlink.h"

#include "engine/core/Random.h"
#include "game/foundation/updates/ManagedUpdateHub.h"

#include <algorithm>
#include <cmath>

namespace traffic {

COMPONENT_CODE(LoopBlink)

void LoopBlink::WhenCreated() {
    constexpr float shortest = 0.05f; // seconds
    // Keeps the period above zero, as fmod by zero gives no number.
    _onSeconds = std::max(_onSeconds, shortest);
    _offSeconds = std::max(_offSeconds, shortest);
    if (_lamps.empty()) {
        _lamps = GetObject().GetComponentsInChildren<engine::MeshRenderer>(true);
    }
}

void LoopBlink::WhenEnabled() {
    _time = _randomPhase ? engine::Random::Shared().Range(0.0f, _onSeconds + _offSeconds) : _phase;
    // Applied without a comparison, as the lamps may not match _on yet.
    Apply(_time < _onSeconds);
    foundation::ManagedUpdateHub::Register(this);
}

void LoopBlink::WhenDisabled() { foundation::ManagedUpdateHub::Unregister(this); }

void LoopBlink::ManagedUpdate(float deltaTime) {
    // The rest is kept: with a period of 1 s, 0.9 plus 0.2 gives 0.1.
    _time = std::fmod(_time + deltaTime, _onSeconds + _offSeconds);
    if ((_time < _onSeconds) != _on) {
        Apply(!_on);
    }
}

void LoopBlink::Apply(bool on) {
    _on = on;
    for (const engine::Ref<engine::MeshRenderer>& lamp : _lamps) {
        if (lamp) {
            lamp->SetEnabled(on);
        }
    }
}

} // namespace traffic
