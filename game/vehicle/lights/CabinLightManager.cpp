/*
 * Keeps one mode for the light inside the bus and turns it into two brightness levels. Toggle and
 * the evening check both go through SetMode, so the vehicle's own cabin lights and the listeners
 * of OnChanged follow each change. Every late frame moves the levels towards what the mode asks
 * for and writes them, with the box of the cabin, into the shared LitRoom.
 */
#include "game/vehicle/lights/CabinLightManager.h"

#include "engine/core/Time.h"
#include "engine/maths/Maths.h"
#include "engine/render/LitRoom.h"
#include "engine/vehicle/VehicleLights.h"
#include "game/sky/SkyWeatherSystem.h"
#include "game/vehicle/PlayerVehicleManager.h"

using namespace engine;

namespace vehicle {

COMPONENT_CODE(CabinLightManager)

void CabinLightManager::Add(const world::Bus& bus) {
    auto& lights = AddBusPart<CabinLightManager>(*bus.root, busHolder::lightManagers, "Cabin Light Manager");
    const world::BusMeasures& measures = bus.model->measures;
    const float ceiling = measures.height - 0.02f;
    const float low = world::BusMeasures::doorFoot; // the steps are lit, too
    lights.middle = {0, 0.5f * (ceiling + low), 0};
    lights.half = {0.5f * world::BusMeasures::width - 0.01f, 0.5f * (ceiling - low), 0.5f * measures.length - 0.1f};
}

void CabinLightManager::SetMode(CabinLightMode mode) {
    if (mode == _mode) {
        return;
    }
    _mode = mode;
    GetObject().GetComponentInParents<VehicleLights>(true)->cabinLights.SetOn(IsInteriorOn());
    OnChanged.Raise(IsOn());
}

void CabinLightManager::Toggle() {
    // Goes round by the count of modes: from CabinAndInterior (2) the next is 3 % 3, which is Off.
    SetMode(static_cast<CabinLightMode>((static_cast<int>(_mode) + 1) % memberCount<CabinLightMode>));
}

void CabinLightManager::EachFrame() {
    constexpr float evening = 18.0f, morning = 6.0f; // hours
    const Ref<sky::SkyWeatherSystem>& sky = sky::SkyWeatherSystem::Active;
    if (!_isWatching || !sky || (sky->time.hour >= morning && sky->time.hour < evening)) {
        return;
    }
    _isWatching = false;
    _wasEvening = true;
    SetMode(CabinLightMode::CabinAndInterior);
}

void CabinLightManager::EachLateFrame() {
    constexpr float seconds = 0.6f;                          // to come on
    constexpr float besideDriver = 0.20f, overDriver = 0.5f; // he has to see the road
    // A full change from 0 to 1 takes 0.6 seconds; the driver's 0.5 is reached after 0.3.
    const float step = Time::GetDelta() / seconds;
    _interiorLevel = MoveTowards(_interiorLevel, IsInteriorOn() ? 1.0f : 0.0f, step);
    _cabinLevel = MoveTowards(_cabinLevel, IsInteriorOn() ? besideDriver : IsOn() ? overDriver : 0.0f, step);
    LitRoom& room = LitRoom::Get();
    room.brightness = _interiorLevel;
    room.brightnessInFront = _cabinLevel;
    room.halfSize = half;
    // From the world into the bus's space first, then shifted so that the middle of the cabin is
    // the origin.
    room.fromWorld =
        Matrix4x4::Trs(-middle, Quaternion::Identity(), Vector3::One()) * GetObject().GetLocalToWorld().Inverse();
}

// LitRoom is shared and keeps what was last written, so it is reset here.
void CabinLightManager::WhenDisabled() { LitRoom::Get() = {}; }

} // namespace vehicle
