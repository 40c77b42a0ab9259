#include "game/people/street/PedPoiMarker.h"

#include "engine/core/Random.h"
#include "engine/navigation/OnFoot.h"
#include "game/foundation/grid/GridData.h"
#include "game/people/street/PedSensorManager.h"
#include "game/traffic/graph/PathSystemService.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "game/traffic/movers/MoverManager.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace people {

using engine::Quaternion;
using engine::Ref;
using engine::Vector3;
using foundation::GridCell;
using traffic::MoverManager;
using traffic::RuntimePathMergeSystem;

COMPONENT_CODE(PedPoiMarker)

void PedPoiMarker::WhenEnabled() {
    EntityBase::WhenEnabled();
    _guests.assign(places.size(), 0);
    if (const Ref<RuntimePathMergeSystem> graph = RuntimePathMergeSystem::GetInstance()) {
        graph->RuntimePathRefreshCompleted.Add(this, &PedPoiMarker::Bind);
    }
    Bind();
}

void PedPoiMarker::WhenDisabled() {
    EntityBase::WhenDisabled();
    if (const Ref<RuntimePathMergeSystem> graph = RuntimePathMergeSystem::TryGetInstance()) {
        graph->RuntimePathRefreshCompleted.Remove(this, &PedPoiMarker::Bind);
    }
    NearestWaypointId = -1; // its tile goes, and ids are given again
}

void PedPoiMarker::Bind() {
    const Ref<RuntimePathMergeSystem> graph = RuntimePathMergeSystem::TryGetInstance();
    int waypoint;
    if (NearestWaypointId < 0 && graph &&
        graph->GetPathQuery()->TryGetNearestWaypoint(GetWorldPosition(), _waypointSearchRadius, waypoint,
                                                     traffic::WaypointType::Pedestrian)) {
        NearestWaypointId = waypoint;
    }
}

Vector3 PedPoiMarker::GetWorldPosition() const {
    return places.empty() ? GetObject().GetPosition() : GetObject().TransformPoint(places.front().position);
}

bool PedPoiMarker::TryTakePlace(int moverId, Vector3& position, Quaternion& facing) {
    const int count = static_cast<int>(_guests.size());
    const int first = count > 0 ? engine::Random::Shared().Range(0, count) : 0;
    for (int i = 0; i < count; ++i) {
        const auto place = static_cast<std::size_t>((first + i) % count);
        position = GetObject().TransformPoint(places[place].position);
        const bool isFree = PoiType == PedPoiType::Bench ? engine::OnFoot::IsFree(position, 0.5f) // of passengers
                                                         : MoverManager::HasRoom(position);
        if (_guests[place] == 0 && isFree) {
            _guests[place] = moverId;
            facing = GetObject().GetRotation() * Quaternion::Euler(0, places[place].yaw, 0);
            return true;
        }
    }
    return false;
}

void PedPoiMarker::GiveBackPlace(int moverId) { std::ranges::replace(_guests, moverId, 0); }

// --- Finding them ---

namespace {

template <class Visit>
void VisitAround(Vector3 position, float radius, Visit&& visit) {
    const GridCell middle = foundation::GridData::WorldToGridPosition(position);
    const int reach = static_cast<int>(std::ceil(radius / foundation::GridTable::cellSize));
    for (int x = -reach; x <= reach; ++x) {
        for (int z = -reach; z <= reach; ++z) {
            for (const auto& entity :
                 foundation::GridData::TryGetGridEntitiesAtPosition({middle.x + x, middle.y + z})) {
                const bool isOffer = HasAnyOf(entity->GetEntityType(), foundation::GridEntityType::Interactable);
                if (const Ref<PedPoiMarker> marker = isOffer ? entity.As<PedPoiMarker>() : nullptr) {
                    visit(*marker);
                }
            }
        }
    }
}

} // namespace

Ref<PedPoiMarker> PedPoiMarker::FindAt(int waypoint, PedPoiType type) {
    const Ref<RuntimePathMergeSystem> graph = RuntimePathMergeSystem::TryGetInstance();
    const traffic::RuntimeWaypoint* place = graph ? graph->TryGetWaypoint(waypoint) : nullptr;
    Ref<PedPoiMarker> found;
    if (place) {
        VisitAround(place->worldPosition, 10.0f, [&](PedPoiMarker& marker) {
            if (marker.PoiType == type && marker.NearestWaypointId == waypoint &&
                std::ranges::find(marker._guests, 0) != marker._guests.end()) {
                found = &marker;
            }
        });
    }
    return found;
}

void PedPoiRegistry::QueryAll(Vector3 position, float radius, PedSensorResult& result) {
    std::array<float, 7> best;
    best.fill(radius * radius);
    int* const waypoints[] = {&result.NearbyBenchWaypointId, &result.NearbyWallWaypointId, &result.FoodSourceWaypointId,
                              &result.DrinkSourceWaypointId, &result.ShopWaypointId,       nullptr,
                              &result.HidingSpotWaypointId};
    VisitAround(position, radius, [&](const PedPoiMarker& marker) {
        const auto type = static_cast<std::size_t>(marker.PoiType);
        const float squared = (marker.GetWorldPosition() - position).SquareLength();
        if (marker.GetNearestWaypointId() < 0 || squared >= best[type]) {
            return;
        }
        best[type] = squared;
        if (waypoints[type]) {
            *waypoints[type] = marker.GetNearestWaypointId();
        } else {
            result.HasInterestObject = true;
            result.InterestObjectPosition = marker.GetWorldPosition();
        }
    });
}

} // namespace people
