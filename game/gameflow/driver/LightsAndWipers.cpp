#include "game/gameflow/driver/LightsAndWipers.h"

#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/BusWay.h"
#include "game/traffic/graph/IPathQueryService.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "game/traffic/graph/Yards.h"
#include "game/vehicle/hud/HUDController.h"
#include "game/vehicle/hud/WiperController.h"
#include "game/weather/EnvironmentDirector.h"

#include <cmath>
#include <utility>

using namespace engine;

namespace gameflow {

void LightsAndWipers::Switch() {
    _side = LetsGoFirst() ? 0 : FindSide();
    if (_side == 0) {
        StopIndicating();
    }
    _hasIndicated |= _side != 0;
    SwitchHeadlamps();
    SwitchWipers();
}

// Who stands where it wants to get perhaps waits for it, as where his lane ends: both would stand there. Others may
// still let it in.
bool LightsAndWipers::LetsGoFirst() const {
    constexpr float patience = 3.0f; // seconds
    return _bus.GetWaited() > patience && _beside.StandsSomebodyInItsWay();
}

bool LightsAndWipers::WantsToBlink(int side) const {
    return _side == side && !(side < 0 ? GetLights().BlinksLeft() : GetLights().BlinksRight());
}

void LightsAndWipers::StopIndicating() {
    const bool isHis = _bus.IsHandingOver() && GetLights().GetIndicators() != _indicatorsThen;
    if (std::exchange(_hasIndicated, false) && !isHis) {
        GetLights().StopBlinking();
    }
}

void LightsAndWipers::LeaveToPlayer() {
    _light = _wipers = {};
    StopIndicating();
}

// Off again only when it was off before. What the player switches meanwhile stays so.
void LightsAndWipers::Meet(Need& need, bool isThere, bool isMet, const std::function<void(bool)>& switchIt) {
    if (std::exchange(need.isThere, isThere) == isThere) {
        return;
    }
    if (!isThere && std::exchange(need.isMetHere, false)) {
        switchIt(false);
    } else if (isThere && !isMet) {
        switchIt(true);
        need.isMetHere = true;
    }
}

void LightsAndWipers::SwitchHeadlamps() {
    VehicleLights& lights = GetLights();
    Meet(_light, weather::EnvironmentDirector::NeedsHeadlamps(), lights.lowBeams.IsOn() || lights.highBeams.IsOn(),
         [&](bool isOn) { lights.lowBeams.SetOn(isOn); });
}

void LightsAndWipers::SwitchWipers() {
    auto& wipers = *GameManager::GetInstance()->hudController->GetComponent<vehicle::WiperController>();
    Meet(_wipers, weather::EnvironmentDirector::IsRaining(), wipers.GetIsWiperOn(),
         [&](bool isOn) { wipers.SetIsWiperOn(isOn); });
}

static int SideOf(float toTheRight, float least) { return toTheRight >= least ? 1 : toTheRight <= -least ? -1 : 0; }

// Where the bus is about to turn or to change lanes.
int LightsAndWipers::FindSide() const {
    constexpr float ahead = 35.0f;      // metres
    constexpr float leastTurn = 28.0f;  // degrees
    constexpr float leastAside = 1.2f;  // metres
    constexpr float leastWheels = 8.0f; // degrees
    const float farther = _bus.GetDistance() + ahead;
    const Vector3 here = _bus.GetObject().GetForward();
    const Vector3 there = _place.GetPlace(farther + 3.0f) - _place.GetPlace(farther);
    const float turn =
        std::atan2(here.z * there.x - here.x * there.z, here.x * there.x + here.z * there.z) * radiansToDegrees;
    if (const int side = SideOf(turn, leastTurn)) {
        return side;
    }
    if (const int side = FindSideOfRoad()) {
        return side;
    }
    if (_side != 0 && SideOf(_bus.GetVehicle().steering.GetAngle(), leastWheels) == _side) {
        return _side; // the lever comes back with the wheel
    }
    const float aside = _place.MustComeBack() ? 0.0f : _place.GetWanted();
    const float shift = _place.GetShift(ahead);
    // A bend that begins on the way there looks like a lane to its other side. So does the end of a change of lanes,
    // for which it goes on indicating.
    const bool isBend = shift * turn < 0.0f && SideOf(shift, 0.0f) != _side;
    return SideOf((isBend ? 0.0f : shift) + aside - _place.FindAhead(0.0f, 0.0f), leastAside);
}

// On a slip road: to which side the road lies that it leads to.
int LightsAndWipers::FindSideOfRoad() const {
    constexpr float sight = 45.0f, step = 5.0f; // metres
    constexpr float leastAside = 0.5f;
    const auto roads = traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery();
    const auto findLane = [this](float ahead) { return FindLane(_bus.GetSpotAhead(ahead).place); };
    const auto isInYard = [&](float ahead) { return traffic::IsInYard(*roads, findLane(ahead)); };
    if (!isInYard(0.0f)) {
        return 0;
    }
    float ahead = step;
    while (isInYard(ahead) && ahead < sight) {
        ahead += step;
    }
    const traffic::RuntimeWaypoint* road = roads->TryGetWaypoint(findLane(ahead));
    if (!road || ahead >= sight) {
        return 0;
    }
    const Vector3 away = road->worldPosition - _bus.GetObject().GetPosition();
    const float aside = Dot(away, Cross(Vector3::Up(), road->GetForward()));
    return aside > leastAside ? 1 : aside < -leastAside ? -1 : 0;
}

} // namespace gameflow
