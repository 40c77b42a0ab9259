#include "game/traffic/graph/WaypointBlocker.h"

#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "game/traffic/graph/PathSystemService.h"
#include "game/world/roads/RoadBlocksController.h"
#include "game/world/tiles/TileTemplates.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <utility>

namespace traffic {

using engine::Ref;
using engine::SceneObject;
using engine::Vector3;

COMPONENT_CODE(WaypointBlocker)

namespace {

constexpr float leastReach = 6.0f; // metres, so that a barrier between two waypoints finds one
constexpr float laneHalfWidth = 2.5f;
constexpr float neighbourClear = 5.0f; // along the lane
constexpr float nodeSpacing = 8.0f;
constexpr float roadsWithin = 40.0f; // else its tile isn't there yet, or no more

bool LeadsTo(const RuntimePathMergeSystem& roads, int from, int to) {
    return std::ranges::any_of(*roads.TryGetEdges(from), [to](const auto& edge) { return edge.toGlobalId == to; });
}

// One for each lane that the barriers of an exit stand across.
void FitRoadBlock(SceneObject& block, const world::TilePlan& plan, const world::PlannedExit& exit) {
    const Vector3 barriers = block.GetChild(0).GetPosition();
    for (const std::vector<int>* lanes : {&exit.in, &exit.out}) {
        for (const int waypoint : *lanes) {
            const world::LaneWaypoint& edge = plan.lanes.At(waypoint);
            SceneObject& lane = block.AddChild("Lane");
            lane.SetPosition(edge.position + edge.forward * Dot(barriers - edge.position, edge.forward));
            lane.AddComponent<WaypointBlocker>();
        }
    }
}

void FitTile(SceneObject& root) {
    const Ref<world::PlannedTile> tile = root.GetComponent<world::PlannedTile>();
    if (!tile) {
        return;
    }
    for (const Ref<world::RoadBlock>& block : root.GetComponentsInChildren<world::RoadBlock>(true)) {
        const auto exit = std::ranges::find(tile->plan->exits, block->_direction, &world::PlannedExit::side);
        if (exit != tile->plan->exits.end()) {
            FitRoadBlock(block->GetObject(), *tile->plan, *exit);
        }
    }
}

} // namespace

void WaypointBlocker::FitRoadBlocks() {
    [[maybe_unused]] static const engine::Token once = engine::Resources::OnTemplateBuilt.Add(&FitTile);
}

void WaypointBlocker::WhenEnabled() {
    _system = RuntimePathMergeSystem::TryGetInstance();
    if (_system) {
        _system->RuntimePathRefreshCompleted.Add(this, &WaypointBlocker::Apply);
        Apply();
    }
}

void WaypointBlocker::WhenDisabled() {
    if (_system) {
        _system->RuntimePathRefreshCompleted.Remove(this, &WaypointBlocker::Apply);
        Replace({});
    }
}

void WaypointBlocker::Apply() {
    std::vector<int> wanted = CollectWanted();
    if (!std::ranges::is_permutation(wanted, _disabled)) {
        Replace(std::move(wanted));
    }
}

// The waypoint in its lane and, where it stands between two, the other one, too.
std::vector<int> WaypointBlocker::CollectWanted() {
    const Vector3 place = GetObject().GetPosition();
    const float reach = std::max(_radius, leastReach);
    const int nearest = _system->GetWaypointGrid().FindNearest(place, reach, [&](int id) {
        const RuntimeWaypoint& waypoint = *_system->TryGetWaypoint(id);
        const Vector3 right = Cross(Vector3::Up(), waypoint.GetForward());
        return Matches(WaypointType::Vehicle, waypoint.waypointType) &&
               std::abs(Dot(place - waypoint.worldPosition, right)) <= laneHalfWidth;
    });
    if (nearest == noWaypoint) {
        const bool hasRoads = _system->GetWaypointGrid().FindNearest(place, roadsWithin, [](int) { return true; }) >= 0;
        if (hasRoads && !std::exchange(_knowsLane, true)) {
            engine::Log::Warning(
                engine::Format("[WaypointBlocker] '{0}' found no waypoint in its lane within {1:0.#} m: AI "
                               "will drive into this gate.",
                               GetObject().GetPath(), reach));
        }
        return {};
    }
    _knowsLane = true; // when it is gone later, its tile is going
    const RuntimeWaypoint& found = *_system->TryGetWaypoint(nearest);
    const int other = FindNeighbour(nearest, Dot(place - found.worldPosition, found.GetForward()));
    const RuntimeWaypoint* neighbour = _system->TryGetWaypoint(other);
    std::vector<int> wanted{nearest};
    if (neighbour && std::abs(Dot(neighbour->worldPosition - place, found.GetForward())) < neighbourClear) {
        wanted.push_back(other);
    }
    FollowLane(wanted);
    return wanted;
}

// Adds what lies before and beyond the first one, through bends, too.
void WaypointBlocker::FollowLane(std::vector<int>& wanted) const {
    const auto add = [&](float reach, const std::function<int(int)>& findNext) {
        float length = 0.0f;
        int last = wanted.front();
        for (int id = findNext(last); id != noWaypoint; id = findNext(id)) {
            length +=
                Distance(_system->TryGetWaypoint(last)->worldPosition, _system->TryGetWaypoint(id)->worldPosition);
            if (length > reach) {
                return;
            }
            if (std::ranges::find(wanted, id) == wanted.end()) {
                wanted.push_back(id);
            }
            last = id;
        }
    };
    add(_before, [this](int id) { return FindPrevious(id); });
    add(_beyond, [this](int id) { return _system->GetPathQuery()->GetNextInLane(id); });
}

// On the far side of the barrier, which stands `along` metres beyond the nearest one.
int WaypointBlocker::FindNeighbour(int nearest, float along) const {
    return along <= 0 ? FindPrevious(nearest)
                      : _system->GetWaypointGrid().FindNearest(GetObject().GetPosition(), 2 * nodeSpacing,
                                                               [&](int id) { return LeadsTo(*_system, nearest, id); });
}

int WaypointBlocker::FindPrevious(int id) const {
    const RuntimeWaypoint& waypoint = *_system->TryGetWaypoint(id);
    const Vector3 before = waypoint.worldPosition - waypoint.GetForward() * nodeSpacing;
    return _system->GetWaypointGrid().FindNearest(before, nodeSpacing * 0.5f,
                                                  [&](int other) { return LeadsTo(*_system, other, id); });
}

void WaypointBlocker::Replace(std::vector<int> wanted) {
    const Ref<IPathQueryService> roads = _system->GetPathQuery();
    for (const int id : wanted) {
        if (++_holders[id] == 1) {
            roads->Disable(id);
        }
    }
    for (const int id : _disabled) {
        if (--_holders[id] == 0) {
            _holders.erase(id);
            roads->Enable(id);
        }
    }
    const bool isChange = !wanted.empty() || !_disabled.empty();
    _disabled = std::move(wanted);
    if (isChange) {
        _system->NotifyWaypointAttributesChanged();
    }
}

} // namespace traffic
