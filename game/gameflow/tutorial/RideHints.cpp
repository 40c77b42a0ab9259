#include "game/gameflow/tutorial/RideHints.h"

#include "engine/core/StoredSettings.h"
#include "engine/core/Time.h"
#include "engine/vehicle/VehicleController.h"
#include "engine/vehicle/VehicleLights.h"
#include "game/cameras/SimCameraDirector.h"
#include "game/cameras/SimCameraLegacyBridge.h"
#include "game/facilities/driver/PlayerParameter.h"
#include "game/gameflow/GameData.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/Attention.h"
#include "game/gameflow/ride/CabinSystem.h"
#include "game/gameflow/ride/CheckPointSystem.h"
#include "game/gameflow/ride/DestinationSystem.h"
#include "game/gameflow/ride/DetourSystem.h"
#include "game/gameflow/ride/DriverSystem.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/gameflow/ride/PlayerPositionSerializer.h"
#include "game/gameflow/ride/RestStopSystem.h"
#include "game/gameflow/ride/RideDriver.h"
#include "game/gameflow/ride/RideScreen.h"
#include "game/people/cabin/ACSystem.h"
#include "game/people/cabin/AmenitiesSystem.h"
#include "game/people/cabin/HeatSimulationSystem.h"
#include "game/ui/guide/SimpleGuide.h"
#include "game/ui/ride/KeyCap.h"
#include "game/vehicle/BusController.h"
#include "game/vehicle/hud/BusHUDController.h"
#include "game/vehicle/hud/HUDController.h"
#include "game/vehicle/hud/MirrorController.h"

#include <algorithm>

using engine::StoredSettings;
using engine::Time;
using facilities::PlayerParameterType;

namespace gameflow {

COMPONENT_CODE(RideHints)

struct RideHint {
    const char* setting; // 1 once it has been said
    const char* sentence;
    bool (*matters)(const GameManager& ride);
    const char* withKeys = sentence; // in its place for who holds these, or a gamepad
};

// --- When each matters ---

static vehicle::BusHUDController& GetHud(const GameManager& ride) {
    return *ride.hudController->GetComponent<vehicle::BusHUDController>();
}

// Before the box of a stand comes into sight, and not in it.
static bool ComesToStand(const GameManager& ride) {
    constexpr float near = 20.0f, far = 160.0f; // metres
    const DestinationSystem& places = *ride.destination;
    const bool isStand = !places.IsUnderWay() || places.DestinationStatus == world::DestinationStatus::RealDestination;
    const float away = Distance(ride.bus->TruckTransform->GetPosition(), places.DestinationPosition);
    return isStand && away > near && away < far;
}

// From the start of the engine on.
static bool RunsOutOfTime(const GameManager& ride) { return GetHud(ride).GetTimeLeft() > 0.0f; }

// Before he is warned, and asked whether he wants to be led somewhere. Not near a rest stop: he has just left it, or
// passes it before he has read this.
template <PlayerParameterType type>
static bool IsGettingLow(const GameManager& ride) {
    constexpr float soonLow = facilities::PlayerParameter::low + 0.2f;
    constexpr float near = 800.0f; // metres
    return ride.driver->needs->GetObject().IsActive() && ride.driver->needs->GetAmount(type) < soonLow &&
           !ride.rest->IsAnyWithin(near);
}

// Before his passengers are cold: it goes on for as long as it is switched on.
static bool IsCooledEnough(const GameManager& ride) {
    constexpr float fresh = 23.0f; // °C
    return ride.cabin->climate && ride.cabin->airConditioning->IsACOn() &&
           ride.cabin->climate->GetInsideTemperature() < fresh;
}

// His passengers, in a bus of his own, for which he may buy some air.
static bool SweatWithoutCooling(const GameManager& ride) {
    using vehicle::AmenityType;
    const CabinSystem& cabin = *ride.cabin;
    return !ride._gameData->vehicleSpawnData.uniqueID.empty() && cabin.climate &&
           cabin.climate->GetCurrentStatus() >= vehicle::CabinTemperatureStatus::Hot &&
           cabin.amenities->HasAmenity(AmenityType::AC) && !cabin.amenities->IsAmenityBought(AmenityType::AC) &&
           ride.bus->TruckTransform->GetComponent<vehicle::BusController>()->IsThereAnyPassenger();
}

// Who is on his way to one needn't be led there.
static bool GetsHungryBeforeRestStop(const GameManager& ride) {
    return IsGettingLow<PlayerParameterType::Hungry>(ride) && ride.detours->CanPlanBreak();
}

// Or into the next lane; not while the bus drives itself. Who indicates to the left comes to a stop, or turns off.
static bool PullsOut(const GameManager& ride) {
    constexpr float slow = 3.0f; // m/s
    const engine::VehicleController& bus = *ride.bus->GetVehicleController();
    const engine::VehicleLights& lights = *bus.GetComponent<engine::VehicleLights>();
    const engine::Ref<RideDriver> driver = bus.GetComponent<RideDriver>();
    return !(driver && driver->HasWheel()) && lights.BlinksRight() && bus.GetSpeed() < slow &&
           !ride.hudController->GetComponent<vehicle::MirrorController>()->GetMirrorTurnedOn();
}

// On a road that leaves him the time, as long as he has no other view.
static bool SeesBusFromBehind(const GameManager& ride) {
    return ride.checkPoints->GetSerializer()->IsOnHighway() &&
           ride.rideCamera->GetDirector()->GetCurrentView() == cameras::SimViewId::Chase;
}

static constexpr RideHint hints[] = {
    {"RideHintParking", "Stop in the yellow box. The straighter you stand, the happier they are!", &ComesToStand},
    {"RideHintTime", "See the clock up there? Arrive before it runs out, and nobody grumbles.", &RunsOutOfTime},
    {"RideHintHunger", "Getting hungry? Tap the bars on the left, and I'll find you a rest stop.",
     &GetsHungryBeforeRestStop, "Getting hungry? Press {WayToRest}, and I'll find you a rest stop."},
    {"RideHintSleep", "You look sleepy. At a rest stop you can lie down for a while.",
     &IsGettingLow<PlayerParameterType::Sleep>},
    {"RideHintCool", "It's nice and cool now. Tap the thermometer to switch the air conditioning off.", &IsCooledEnough,
     "It's nice and cool now. Press {Cooling} to switch the air conditioning off."},
    {"RideHintHeat", "They are melting! Back in the yard, My buses sells air conditioning.", &SweatWithoutCooling},
    {"RideHintMirrors", "Who comes up beside you? Your switches have mirrors for that.", &PullsOut,
     "Who comes up beside you? Press {Mirrors} for the mirrors."},
    {"RideHintSeat", "Tap the camera twice, and you sit behind the wheel.", &SeesBusFromBehind,
     "Press {View} twice, and you sit behind the wheel."},
};

// --- When she may speak ---

void RideHints::Bind() {
    GetRide().screen->Add(
        RidePanel::Hint, [this] { return _said != nullptr; }, [this](bool isHidden) { _isHidden = isHidden; });
}

void RideHints::Tick() {
    if (GetRide()._gameData->IsTutorial() || !GetRide().IsReady()) {
        _quietSince = Time::GetNow();
        return;
    }
    if (_said) {
        Listen();
        return;
    }
    constexpr double pause = 1.0; // seconds without anything else
    if (_isHidden || !GetRide().attention->IsDriving()) {
        _quietSince = Time::GetNow();
    } else if (Time::GetNow() - _quietSince > pause) {
        _quietSince = Time::GetNow(); // to look once a second is enough
        const auto* const next = std::ranges::find_if(hints, [this](const RideHint& hint) {
            return StoredSettings::GetInt(hint.setting) == 0 && hint.matters(GetRide());
        });
        if (next != std::end(hints)) {
            _said = next;
            guide->Say({ui::ForHands(next->sentence, next->withKeys)});
        }
    }
}

// What was interrupted before he could read it wasn't said.
void RideHints::Listen() {
    const bool isInterrupted = _isHidden || !GetRide().attention->IsDriving();
    if (guide->IsSpeaking() && !isInterrupted) {
        return;
    }
    if (guide->WasRead()) {
        StoredSettings::SetInt(_said->setting, 1);
        StoredSettings::Save();
    }
    guide->Leave();
    _said = nullptr;
    _quietSince = Time::GetNow();
}

} // namespace gameflow
