#include "game/gameflow/ride/RideWay.h"

#include "engine/core/Time.h"
#include "engine/scene/Scene.h"
#include "game/cameras/SimCameraLegacyBridge.h"
#include "game/facilities/stops/BoxPaint.h"
#include "game/foundation/settings/SettingsSaveData.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/score/SpeedLimitController.h"
#include "game/traffic/gps/RouteGuide.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "game/traffic/graph/WaypointSystemDefinition.h"
#include "game/vehicle/BusEvents.h"
#include "game/vehicle/hud/BusHUDController.h"
#include "game/vehicle/hud/HUDController.h"
#include "game/vehicle/hud/RoundMap.h"

namespace gameflow {

using engine::Ref;
using engine::SceneObject;

COMPONENT_CODE(RideWay)

RideWay& RideWay::Add(engine::Scene& scene, Ref<world::ITerrainLoader> loader, Ref<vehicle::HUDController> hud) {
    SceneObject& object = scene.AddObject("GPS");
    const traffic::Gps gps = traffic::AddGps(object);
    auto& guide = object.AddComponent<traffic::RouteGuide>();
    guide.loader = loader;
    guide.gps = gps.controller;

    const Ref<vehicle::RoundMap> map = hud->GetComponentInChildren<vehicle::RoundMap>(true);
    map->SetPicture(gps.picture);
    gps.throttle->_viewers = {map->picture};

    object.AddComponent<SpeedLimitController>();
    auto& way = object.AddComponent<RideWay>();
    way._gps = gps.controller;
    way._guide = &guide;
    way._arrows = gps.arrows;
    way._hud = hud;
    return way;
}

void RideWay::Begin(Ref<SceneObject> bus) {
    _gps->_runtimePlayerData->SetPlayer(bus);
    _gps->Initialize(traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery());
    _wholeWay = _guide->GetWholeLength();
    _hud->GetComponent<vehicle::BusHUDController>()->journey.SetRoad(_wholeWay, _guide->FindHalts());
}

void RideWay::EachFrame() {
    const bool isDriving = _hud->GetHUDStatus() == vehicle::HUDStatus::ShowHUD;
    _arrows->SetActive(foundation::SettingsSaveData::Instance()->showGuideArrows && isDriving);
    const Ref<GameManager> ride = GameManager::GetInstance(); // none where a bus only drives a route
    const bool isInside =
        ride && ride->rideCamera && cameras::IsInside(ride->rideCamera->GetDirector()->GetCurrentView());
    facilities::LetBoxesShowThrough(isDriving && !isInside); // from there he sees the road
    if (_wholeWay <= 0 || !_gps->_runtimePlayerData->HasPlayer()) {
        return;
    }
    const engine::Vector3 place = _gps->_runtimePlayerData->GetPlayer()->GetPosition();
    const float moved = Distance(std::exchange(_place, place), place); // far, when the bus was put there or towed
    if (_countsProgress && (_gps->HasPath() || _gps->HasArrived())) {
        CountMetres(moved);
    }
    ShowSpeedLimit(moved);
}

// While a new way is searched for, the old one is measured, and that may end near the bus: what is left shrinks no
// faster than the bus drives, but for some catching up, and stands still with it. Where it was towed to, it counts
// anew.
void RideWay::CountMetres(float moved) {
    constexpr float towed = 30.0f;    // metres at once
    constexpr float setOut = 20.0f;   // metres; by then its way from there is known
    constexpr float catchesUp = 3.0f; // metres for each that it drives
    _driven = moved > towed ? 0.0f : _driven + moved;
    const float share = 1.0f - _guide->GetDistance() / _wholeWay;
    _progress = _driven < setOut ? share : std::min(share, _progress + catchesUp * moved / _wholeWay);
    vehicle::BusEvents::OnTripProgressUpdated.Raise(_progress);
}

// Of the road that the bus is on. Turns and side streets beside it have limits of their own, and where a slip road
// joins, now this lane is the nearest, now that one: a limit counts once the bus has gone on with it for a while.
void RideWay::ShowSpeedLimit(float moved) {
    constexpr float reach = 20.0f;   // metres
    constexpr float joining = 12.0f; // metres
    const std::array<std::string, 2> others{"Turn", "Narrow"};
    const int otherTags = traffic::WaypointSystemRegistry::Get("Vehicle")->TagMask(others);
    const Ref<traffic::IPathQueryService> roads = traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery();
    int lane = 0, limit = 0;
    const bool isOnRoad =
        roads->TryGetNearestWaypoint(_place, reach, lane, traffic::WaypointType::Vehicle, otherTags) &&
        roads->TryGetWaypointSpeedLimit(lane, limit);
    const int found = isOnRoad ? limit : 0;
    _metresInLimit = std::exchange(_nearestLimit, found) == found ? _metresInLimit + moved : moved;
    if (_metresInLimit >= joining) {
        GetComponent<SpeedLimitController>()->SetRoadLimit(found);
    }
}

} // namespace gameflow
