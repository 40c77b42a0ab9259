#include "game/gameflow/ride/RideDriver.h"

#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "engine/maths/Flat.h"
#include "engine/vehicle/VehicleModules.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/CheckPointSystem.h"
#include "game/gameflow/ride/GpsSystem.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/gameflow/ride/RideWay.h"
#include "game/gameflow/score/SpeedLimitController.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "game/vehicle/hud/GearKnob.h"
#include "game/vehicle/hud/HUDController.h"

#include <algorithm>
#include <array>
#include <stdexcept>

using namespace engine;

namespace gameflow {

COMPONENT_CODE(RideDriver)

// --- Who drives ---

SceneObject& RideDriver::GetBus() {
    const Ref<GameManager> ride = GameManager::GetInstance();
    if (!ride || !ride->bus->TruckTransform) {
        throw std::runtime_error("There is no ride, or its bus isn't there yet.");
    }
    return *ride->bus->TruckTransform;
}

RideDriver& RideDriver::TakeWheel() {
    const Ref<GameManager> ride = GameManager::GetInstance();
    const bool isNew = !GetBus().GetComponent<RideDriver>();
    RideDriver& driver = GetBus().GetOrAddComponent<RideDriver>();
    if (isNew || !driver.HasWheel()) { // the player has driven
        driver.BeginAnew();
        driver._bus.SetHandingOver(false);
        driver._tookWheelAt = Time::GetNow();
        driver._lights.TakeOver();
        driver.SetEnabled(true);
        driver.TakeGears(true);
        driver.GetComponent<CruiseControl>()->SetOn(false);
    }
    ride->checkPoints->OnPlayerRepositioned.Remove(&driver, &RideDriver::BeginAnew);
    ride->checkPoints->OnPlayerRepositioned.Add(&driver, &RideDriver::BeginAnew);
    const auto roads = traffic::RuntimePathMergeSystem::GetInstance();
    roads->RuntimePathRefreshCompleted.Remove(&driver, &RideDriver::HandleRoadsChanged);
    roads->RuntimePathRefreshCompleted.Add(&driver, &RideDriver::HandleRoadsChanged);
    return driver;
}

void RideDriver::BeginAnew() {
    if (_bus.IsHandingOver()) {
        LetGo();
    }
    _way.Forget();
    _gettingOut.Stop();
    _place.StartInLane();
    _bus.ForgetWaiting();
    _overtaking.Forget();
    _halt.Forget();
}

void RideDriver::GiveBack() {
    _handingOver.Begin();
    _lights.BeginHandingOver();
    _gettingOut.Stop();
    _place.StayIfItOnlyIndicates();
    _halt.DriveOnUnlessItPullsOver();
    if (_handingOver.HasPlayerTakenOver()) {
        LetGo();
    }
}

void RideDriver::LetGo() {
    SetEnabled(false);
    _handingOver.End();
    TakeGears(false);
    _lights.LeaveToPlayer();
}

// Nobody else shifts meanwhile.
void RideDriver::TakeGears(bool isTaken) const {
    if (const Ref<vehicle::HUDController> hud = GameManager::GetInstance()->hudController) {
        hud->GetComponent<vehicle::GearKnob>()->SetDrivenByItself(isTaken);
    }
}

// --- What it does in each frame ---

void RideDriver::EachFrame() {
    if (_bus.IsHandingOver() && _handingOver.HasPlayerTakenOver()) {
        LetGo();
        return;
    }
    _lines.PayToll();
    _lines.Look();
    _gettingOut.IsUnderWay() ? _ahead.LookAway() : _ahead.Look();
    _halt.PullOver();
    _bus.CountWaiting();
    GetPastOthers();
    _gettingOut.GetOut();
    _beside.Look(_gettingOut.IsUnderWay());
    _clear = FindClearWay();
    KeepToSpeedLimit();
    _lights.Switch();
    if (_way.Look()) {
        _gettingOut.Forget();
    }
}

void RideDriver::GetPastOthers() {
    if (!_gettingRound.PassLead()) {
        _gettingOut.LookForWayPast(_ahead.GetLead().who);
    }
    const bool isSteeringRound = _place.IsSteeringRound();
    if (!_gettingOut.IsUnderWay()) {
        _gettingRound.PassWhoStandsBeside();
    }
    _place.Move(_beside.IsFree(), isSteeringRound);
    _overtaking.WatchLead();
    if (!_gettingOut.IsUnderWay()) {
        _overtaking.ChooseLane();
    }
}

// Up to the next red light or boom, or to whoever is on the way.
RideDriver::ClearWay RideDriver::FindClearWay() const {
    const float here = GetDistance();
    const float nose = _bus.GetNose();
    const float room = _beside.GetRoom();
    if (_gettingOut.IsUnderWay()) {
        return {here + std::min(_gettingOut.FindRoom(), room), "the end of its way out"};
    }
    if (_gettingOut.IsAtWall()) {
        return {here, "what it stands before"};
    }
    const WhoIsAhead::Lead& lead = _ahead.GetLead();
    const std::array ends{
        ClearWay(),
        ClearWay{_lines.GetStopLine() - nose, "a red light"},
        ClearWay{_lines.FindBoom() - nose, "a boom"},
        ClearWay{here + room, "somebody beside it"},
        ClearWay{_turns.FindMerge(), "somebody whose lane ends"},
        ClearWay{_turns.FindMeeting(), "somebody in a hairpin"},
        ClearWay{_halt.GetDistance(), "its halt"},
        ClearWay{_place.GetLaneEnd(), "the end of the lane beside its own"},
        ClearWay{here + lead.distance - nose + WhoIsAhead::GetRoomBehind(lead.speed), "somebody ahead"}};
    return *std::ranges::min_element(ends, {}, &ClearWay::until);
}

// Slower ones are reached gently.
void RideDriver::KeepToSpeedLimit() {
    constexpr float fastest = 60.0f / 3.6f; // m/s
    constexpr float margin = 0.5f;
    constexpr float braking = 1.0f; // m/s²
    if (_gettingOut.IsUnderWay()) {
        topSpeed = _gettingOut.GetTopSpeed();
        return;
    }
    const int limit = GameManager::GetInstance()->gps->way->GetComponent<SpeedLimitController>()->GetLimit();
    const float allowed = std::min({fastest, static_cast<float>(limit) / 3.6f - margin, _handingOver.GetTopSpeed()});
    topSpeed = std::min(std::max(allowed, topSpeed - braking * Time::GetDelta()), _overtaking.GetTopSpeed());
}

std::string RideDriver::DescribeWay() const {
    const WhoIsAhead::Lead& lead = _ahead.GetLead();
    return Format(
        "{7:F0} m on its way, {0:F1} m clear until {8}, a stop line in {1:F1} m, {2} in {3:F1} m at {4:F1} m/s, {5:F1} "
        "m beside its lane, "
        "which leads {6:F1} m to the right in 15 m",
        _clear.until - GetDistance(), _lines.GetStopLine() - GetDistance(), lead.who ? lead.who->GetName() : "nobody",
        lead.distance, lead.speed, GetDistanceOffCourse(), _place.GetShift(15.0f), GetDistance(), _clear.end);
}

// --- Its hands and feet ---

// A player who takes over steers as soon as he wants to, and still doesn't leave the road when he lets go at once.
void RideDriver::HoldWheel() {
    VehicleInputValues& wanted = GetComponent<VehicleController>()->input.values;
    _handingOver.HoldPedals(wanted);
    if (HasWheel() || !_handingOver.TurnsWheel(wanted.steering)) {
        RouteDriver::HoldWheel();
    }
}

float RideDriver::GetThrottle() {
    return _bus.IsHeld() ? 0.0f : std::min(RouteDriver::GetThrottle(), _handingOver.GetMostThrottle());
}

// Nobody shall lose his hold unless somebody cuts in too closely, or it is about to leave the road.
float RideDriver::GetBrake() {
    constexpr float gentle = 0.35f;
    constexpr float strength = 6.2f;   // m/s² that the whole pedal brings at least
    constexpr float firmly = 3.6f;     // m/s² for whoever comes along beside it: he may still let it in
    constexpr float least = 2.0f;      // metres that are left in the end
    constexpr float backToLane = 0.6f; // more, and its wheels would turn it less
    if (_bus.IsHeld() || _handingOver.DrivesOn()) {
        return 0.0f;
    }
    const auto getNeeded = [](float closing, float room) {
        return closing > 0.0f ? closing * closing / (2.0f * std::max(room, 0.1f)) : 0.0f;
    };
    const WhoIsAhead::Lead& lead = _ahead.GetLead();
    const float speed = _bus.GetForwardSpeed();
    const float needed = std::max({getNeeded(speed - lead.speed, lead.distance - _bus.GetNose() - least),
                                   getNeeded(speed, _lines.GetStopLine() - GetDistance() - _bus.GetNose()),
                                   std::min(getNeeded(speed, _beside.GetRoom()), firmly)});
    const float most = speed > 1.0f ? std::max(gentle, needed / strength) : 1.0f;
    return std::max(std::min(RouteDriver::GetBrake(), most), IsAstray() ? backToLane : 0.0f);
}

// Askew on the road, as a player has just left it who steered too hard: it would be beside it before it has turned
// back.
bool RideDriver::IsAstray() const {
    constexpr double atFirst = 4.0;    // seconds
    constexpr float leastTurn = 15.0f; // degrees
    constexpr float slowest = 5.5f;    // m/s
    return Time::GetNow() < _tookWheelAt + atFirst && !GetWayAhead().empty() && _bus.GetForwardSpeed() > slowest &&
           Angle(Flat(GetObject().GetForward()), Flat(_bus.GetSpotAhead(0.0f).way)) > leastTurn;
}

} // namespace gameflow
