#include "game/gameflow/ride/RideClock.h"

#include "engine/core/Time.h"
#include "engine/vehicle/VehicleController.h"
#include "game/facilities/stops/BusStandController.h"
#include "game/facilities/stops/MapMark.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/Attention.h"
#include "game/gameflow/ride/BusWay.h"
#include "game/gameflow/ride/CheckPointSaveData.h"
#include "game/gameflow/ride/DestinationSystem.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/gameflow/ride/RideRoute.h"
#include "game/gameflow/ride/StopFlow.h"
#include "game/sky/SkyWeatherSystem.h"
#include "game/sky/WeatherBridge.h"
#include "game/traffic/graph/PathSystemService.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "game/traffic/graph/Yards.h"
#include "game/vehicle/BusController.h"
#include "game/vehicle/hud/TimerController.h"

#include <algorithm>
#include <array>

using namespace engine;
using facilities::MapMark;
using facilities::MapMarkKind;
using sky::WeatherBridge;

namespace gameflow {

COMPONENT_CODE(RideClock)

void RideClock::Bind() {
    GetRide().destination->_busStandController->OnBusParkedOrExitStop.Add(this, &RideClock::HandleParked);
}

void RideClock::Unbind() {
    GetRide().destination->_busStandController->OnBusParkedOrExitStop.Remove(this, &RideClock::HandleParked);
}

void RideClock::HandleParked(bool isParked) {
    isParked ? BeginClockHold(ClockHold::Stop, longestStand) : EndClockHold(ClockHold::Stop);
}

void RideClock::Begin() {
    if (const Ref<sky::SkyWeatherSystem> sky = sky::SkyWeatherSystem::Active) {
        sky->time.progress = false;
        sky->time.SetStopAtHour(-1.0f);
    }
    BeginClockHold(ClockHold::Engine, longestStand);
    _hasBegun = true;
}

void RideClock::BeginClockHold(ClockHold reason, float hours) {
    _clockHolds.try_emplace(reason, _hoursPassed + std::max(hours, 0.0f));
}

bool RideClock::CostsNothing() const {
    const Ref<VehicleController> vehicle = GetRide().bus->GetVehicleController();
    return IsHeld() || (vehicle && vehicle->GetComponent<vehicle::BusController>()->CanOpenDoor());
}

float RideClock::GetHour() const {
    float hour = 0.0f;
    WeatherBridge::TryGetTimeOfDayHours(hour);
    return hour;
}

float RideClock::GetHoursPerMetre() const {
    return GetRide().route->GetKilometresPerMetre() / std::max(_jobKmPerGameHour, 1.0f);
}

void RideClock::Keep(CheckPointSaveDataItem& left) const { left.soFar.hour = GetHour(); }

void RideClock::Resume(const CheckPointSaveDataItem& left) {
    if (left.soFar.hour >= 0.0f) {
        WeatherBridge::SetTimeOfDay(left.soFar.hour);
    }
}

// Those who take the driver's eyes off the road for a while.
void RideClock::FollowHolders() {
    constexpr std::pair<Distraction, ClockHold> holders[] = {{Distraction::Pump, ClockHold::Pump},
                                                             {Distraction::Wash, ClockHold::Wash},
                                                             {Distraction::Repair, ClockHold::Repair}};
    for (const auto& [distraction, hold] : holders) {
        GetRide().attention->IsTakenBy(distraction) ? BeginClockHold(hold, 0.0f) : EndClockHold(hold);
    }
    if (const auto timer = GetRide().stops->GetTimer()) {
        timer->SetHeld(CostsNothing());
    }
}

static bool IsRideClockState(GameState state) {
    switch (state) {
    case GameState::EngineStartWait:
    case GameState::Playing:
    case GameState::NavigateToFuelStation:
    case GameState::NavigateToRestStop:
    case GameState::WaitingForPassengersBoarding:
        return true;
    default:
        return false;
    }
}

void RideClock::Advance(const VehicleController& bus) {
    FollowHolders();
    if (bus.engine.IsRunning()) {
        EndClockHold(ClockHold::Engine);
    }
    const float speed = std::max(bus.GetSpeed(), _idleClockSpeedKmh / 3.6f);
    double hours = speed * Time::GetDelta() * GetHoursPerMetre();
    for (const auto& [reason, end] : _clockHolds) {
        hours = std::min(hours, std::max(end - _hoursPassed, 0.0));
    }
    _hoursPassed += hours;
    WeatherBridge::AdvanceHours(static_cast<float>(hours));
}

static bool IsBayOfStationAhead() {
    constexpr float throughYard = 120.0f; // metres
    return std::ranges::any_of(std::array{MapMarkKind::Repair, MapMarkKind::Fuel, MapMarkKind::Wash}, [](auto kind) {
        const Ref<MapMark> next = MapMark::FindNext(kind);
        return next && next->GetWay() < throughYard;
    });
}

// No time passes while he waits for his turn behind others, whether he was led there or has turned off by himself.
void RideClock::FollowQueue() {
    constexpr float standstill = 0.3f; // m/s
    const Ref<VehicleController> bus = GetRide().bus->GetVehicleController();
    const bool isWaiting = bus && bus->GetSpeed() < standstill && IsBayOfStationAhead() &&
                           IsInYard(*traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery(),
                                    FindLane(bus->GetObject().GetPosition()));
    isWaiting ? BeginClockHold(ClockHold::Queue, 0.0f) : EndClockHold(ClockHold::Queue);
}

void RideClock::Tick() {
    const Ref<VehicleController> bus = GetRide().bus->GetVehicleController();
    if (_hasBegun && bus && IsRideClockState(GetRide().GetState())) {
        Advance(*bus);
    }
    FollowQueue();
}

} // namespace gameflow
