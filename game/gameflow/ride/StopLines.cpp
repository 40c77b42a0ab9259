#include "game/gameflow/ride/StopLines.h"

#include "game/gameflow/ride/RouteDriver.h"
#include "game/traffic/control/TrafficRuleSystem.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"

#include <algorithm>
#include <utility>

using namespace engine;
using ai_vehicles::YellowChoice;

namespace gameflow {

void StopLines::Look(const RouteDriver& driver, float nose, float speed) {
    constexpr float sight = 110.0f; // metres
    constexpr float passed = 0.2f;  // with more of its nose over a line the bus is past it
    constexpr float halting = 2.0f; // the same where it halts, as it may have rolled over the line
    constexpr float spare = 0.8f;   // before the line: a heavy bus rolls a little farther than it wants to
    constexpr float braking = 3.2f; // m/s² that everybody on board stands
    _wait = infinity;
    _seesSignal = false;
    std::map<int, YellowChoice> before = std::exchange(_choices, {});
    const auto rules = traffic::TrafficRuleSystem::TryGetInstance();
    if (!rules) {
        return;
    }
    const auto roads = traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery();
    const Vector3 here = driver.GetObject().GetPosition();
    for (const Ref<traffic::ITrafficControl>& control : rules->GetControls()) {
        for (const int id : control->GetBoundWaypointIds()) {
            const traffic::RuntimeWaypoint* waypoint = roads->TryGetWaypoint(id);
            if (!waypoint || waypoint->waypointType != traffic::WaypointType::Vehicle ||
                Distance(waypoint->worldPosition, here) > sight) {
                continue;
            }
            const float line = driver.FindOnWay(waypoint->worldPosition);
            const float room = line - driver.GetDistance() - nose;
            const auto known = before.find(control->GetControlId());
            const bool isHalting = known != before.end() && !known->second.GoesOn(false);
            if (room < -(isHalting ? halting : passed) || room > sight) {
                continue;
            }
            _seesSignal |= control->GetControlType() == traffic::TrafficControlType::Signal;
            if (control->GetPhase(traffic::TrafficAgentKind::Vehicle) == traffic::SignalPhase::Green) {
                continue;
            }
            YellowChoice& choice = _choices[control->GetControlId()] = before[control->GetControlId()];
            const bool goesOn = choice.GoesOn(YellowChoice::CanHaltIn(std::max(room, 0.0f), speed, braking));
            _wait = goesOn ? _wait : std::min(_wait, line - spare);
        }
    }
}

} // namespace gameflow
