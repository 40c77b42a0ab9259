#include "game/gameflow/driver/WaySearch.h"

#include "engine/core/Time.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/driver/Hairpins.h"
#include "game/gameflow/ride/BusWay.h"
#include "game/gameflow/ride/CheckPointSystem.h"
#include "game/gameflow/ride/DestinationSystem.h"
#include "game/traffic/graph/IPathQueryService.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"

#include <algorithm>
#include <span>
#include <utility>
#include <vector>

using namespace engine;

namespace gameflow {

bool WaySearch::Look() {
    const Vector3 destination = _errand.value_or(GameManager::GetInstance()->destination->DestinationPosition);
    const bool needsWay = _isWayClosed || Distance(destination, _destination) > 1.0f;
    return needsWay && Time::GetNow() >= _nextSearch && LeadTo(destination);
}

void WaySearch::KeepLane() {
    _driver.ForgetWay();
    _lastWaypoint = -1;
    LeadTo(std::exchange(_destination, {}));
}

void WaySearch::Forget() {
    _driver.ForgetWay();
    _lastWaypoint = -1;
    _destination = {};
    _nextSearch = 0.0;
}

static bool IsClosed(Vector3 place) {
    return traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery()->IsDisabled(FindLane(place));
}

// A lane may be closed after the way was found.
void WaySearch::HandleRoadsChanged() {
    _isWayClosed |= traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery()->HasDisabledWaypoints() &&
                    std::ranges::any_of(_driver.GetWayAhead(), &IsClosed);
}

// Keeps searching: the next tile may bring the missing road. But from some places no road leads there at all, as from
// the other carriageway.
bool WaySearch::LeadTo(Vector3 destination) {
    constexpr double pause = 0.5;     // seconds
    constexpr float patience = 20.0f; // longer than any road takes to come
    const Found found = FindWay(destination);
    if (found != Found::Nothing) {
        _destination = destination;
        _isWayClosed = false;
        return found == Found::TurnsOff;
    }
    _nextSearch = Time::GetNow() + pause;
    if (_lastWaypoint < 0 && _bus.GetWaited() > patience) {
        GameManager::GetInstance()->checkPoints->RepositionToLastCheckpoint();
    }
    return false;
}

// The road graph jumps from lane to lane; a bus takes its time, but not where one of them is closed.
static void EaseLaneChanges(std::vector<Vector3>& places) {
    constexpr std::size_t steps = 6;    // from waypoint to waypoint
    constexpr float leastJump = 2.2f;   // metres to the side
    constexpr float leastAlike = 0.97f; // of the directions before and after it
    for (std::size_t i = 2; i + 1 < places.size(); ++i) {
        const Vector3 before = (places[i - 1] - places[i - 2]).Normalized();
        const Vector3 after = (places[i + 1] - places[i]).Normalized();
        const Vector3 jump = places[i] - places[i - 1];
        const Vector3 aside = jump - after * Dot(jump, after);
        if (aside.Length() < leastJump || Dot(before, after) < leastAlike) {
            continue;
        }
        std::size_t from = i - 1;
        while (from > 0 && i - from < steps && !IsClosed(places[from - 1] + aside)) {
            --from;
        }
        std::size_t to = i;
        while (to + 1 < places.size() && to - from < steps && !IsClosed(places[to] - aside)) {
            ++to;
        }
        for (std::size_t k = from; k < to; ++k) {
            const float share = SmoothStep(0.0f, 1.0f, static_cast<float>(k - from) / static_cast<float>(to - from));
            places[k] += aside * (k < i ? share : share - 1.0f);
        }
        i = to;
    }
}

// From where the way ends so far; or from the bus, for the first way; or from a little farther along the way, for
// places that lie before its end. Within a turn straight on would lead across the median.
WaySearch::Found WaySearch::FindWay(Vector3 destination) {
    constexpr float ahead = 20.0f;   // metres in which a bus can turn off
    constexpr float sameLane = 1.6f; // metres to the side: in hairpins it keeps to the left
    const int to = FindLane(destination);
    const BusWay straight = BusWay::Find(_lastWaypoint, to);
    const bool isFirst = _lastWaypoint < 0;
    const SceneObject& bus = _bus.GetObject();
    const LaneSpot there = _bus.GetSpotAhead(ahead);
    const BusWay anew = isFirst ? BusWay::FindAhead(bus.GetPosition(), bus.GetForward(), to)
                                : BusWay::FindAhead(there.place, there.way, to);
    const bool goesOn = !_isWayClosed && straight.length <= anew.length;
    std::vector<Vector3> places = goesOn ? straight.places : anew.places;
    if (places.size() < 2) {
        return Found::Nothing;
    }
    if (!goesOn) {
        const float fork = _bus.FindOnWay(places.front(), sameLane);
        _driver.TurnOff(fork < infinity ? fork : _bus.GetDistance());
    }
    KeepLeftInHairpins(places);
    EaseLaneChanges(places);
    _driver.AddWay(std::span(places).subspan(goesOn ? 1 : 0));
    _lastWaypoint = to;
    if (isFirst) {
        _driver.FindItself();
        _place.StartBesideLane();
    }
    return goesOn ? Found::GoesOn : Found::TurnsOff;
}

} // namespace gameflow
