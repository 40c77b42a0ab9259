#include "game/gameflow/ride/GroundSystem.h"

#include "engine/core/Time.h"
#include "engine/vehicle/VehicleController.h"
#include "game/foundation/Layers.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/Attention.h"
#include "game/gameflow/ride/BusCareSystem.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/vehicle/BusEvents.h"
#include "game/world/tiles/markers/TerrainGroundPresetContainer.h"

#include <algorithm>

namespace gameflow {

using engine::Ref;
using engine::Time;

COMPONENT_CODE(GroundSystem)

namespace {

constexpr float noticedAfter = 0.8f; // seconds
constexpr float complainsEach = 12.0f;
constexpr float offersAfter = 9.0f;
constexpr float isBackAfter = 1.5f;
constexpr float slowest = 1.0f; // m/s at which it shakes anybody
constexpr float leastThrottle = 0.1f;

} // namespace

// Not on a kerb, a median or a field.
static bool IsOnCarriageway(const engine::VehicleController& bus) {
    return std::ranges::all_of(bus.GetWheels(), [](const Ref<engine::VehicleWheel>& wheel) {
        const Ref<engine::Component> ground = wheel->GetGround();
        return !ground || ground->GetObject().GetTag() == foundation::carriagewayTag;
    });
}

void GroundSystem::Tick() {
    const Ref<engine::VehicleController> bus = GetRide().bus->GetVehicleController();
    if (!bus || !GetRide().attention->IsFree()) {
        return;
    }
    if (!IsOnCarriageway(*bus)) {
        vehicle::BusEvents::OnStray.Raise();
    }
    if (StandsOnLand(*bus)) {
        _secondsBeside += Time::GetDelta();
        _secondsBack = 0.0f;
        Complain(*bus);
        return;
    }
    _secondsBack += Time::GetDelta();
    if (_secondsBack > isBackAfter) {
        _secondsBeside = 0.0f;
        _nextComplaint = noticedAfter;
        _secondsLost = 0.0f;
        _hasOffered = false;
    }
}

bool GroundSystem::StandsOnLand(engine::VehicleController& bus) {
    int onLand = 0, onGround = 0;
    Ref<engine::Component> ground;
    for (const Ref<engine::VehicleWheel>& wheel : bus.GetWheels()) {
        if (const Ref<engine::Component> below = wheel->GetGround()) {
            ground = below;
            ++onGround;
            onLand += below->GetObject().GetLayer() == static_cast<int>(foundation::Layer::Terrain);
        }
    }
    if (ground && !(_tile && ground->GetObject().IsChildOf(_tile->GetObject()))) {
        const auto tile = ground->GetComponentInParents<world::TerrainGroundPresetContainer>(true);
        if (tile && tile->groundDetectionPreset) { // else it goes on as on the tile before
            _tile = tile;
            bus.grounds = tile->groundDetectionPreset->GetSurfaces();
        }
    }
    return onGround > 0 && 2 * onLand >= onGround;
}

void GroundSystem::Complain(const engine::VehicleController& bus) {
    const bool isMoving = bus.GetSpeed() > slowest;
    if (_secondsBeside >= _nextComplaint && isMoving) {
        _nextComplaint = _secondsBeside + complainsEach;
        vehicle::BusEvents::OnOffRoad.Raise();
    }
    const bool isTrying = isMoving || bus.input.GetThrottle() > leastThrottle;
    _secondsLost += isTrying ? Time::GetDelta() : 0.0f;
    if (_secondsLost >= offersAfter && !_hasOffered) {
        _hasOffered =
            GetRide().care->TryOfferWayBack("Your bus has left the road. We put it back, and it costs nothing.");
    }
}

} // namespace gameflow
