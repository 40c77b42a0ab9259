#include "game/sky/WeatherZone.h"

#include "game/sky/SkyWeatherSystem.h"

namespace sky {

using engine::Collider;

COMPONENT_CODE(WeatherZone)

void WeatherZone::WhenCreated() {
    if (const engine::Ref<Collider> place = GetComponent<Collider>()) {
        place->SetTrigger(true);
    }
}

bool WeatherZone::IsStillValid() const {
    const bool isOccupied = _hasActivator ? _lastActivator && _lastActivator->IsActiveAndEnabled() : _occupants > 0;
    return IsActiveAndEnabled() && isOccupied;
}

void WeatherZone::Enter() {
    if (++_occupants == 1 && SkyWeatherSystem::Active) {
        SkyWeatherSystem::Active->weather.EnterZone(*this);
    }
}

void WeatherZone::Exit() {
    if (_occupants > 0 && --_occupants == 0) {
        ForgetOccupants();
        if (SkyWeatherSystem::Active) {
            SkyWeatherSystem::Active->weather.ExitZone(*this);
        }
    }
}

void WeatherZone::ForceExit() {
    _occupants = _occupants > 0 ? 1 : 0;
    Exit();
}

void WeatherZone::ForgetOccupants() {
    _occupants = 0;
    _hasActivator = false;
    _lastActivator = nullptr;
}

bool WeatherZone::Accepts(const Collider& other) const {
    const engine::SceneObject& object = other.GetObject();
    return (activatorLayers >> object.GetLayer() & 1) != 0 && (activatorTag.empty() || object.GetTag() == activatorTag);
}

void WeatherZone::WhenTriggerEntered(Collider& other) {
    if (Accepts(other)) {
        _lastActivator = &other;
        _hasActivator = true;
        Enter();
    }
}

void WeatherZone::WhenTriggerLeft(Collider& other) {
    if (Accepts(other)) {
        Exit();
    }
}

} // namespace sky
