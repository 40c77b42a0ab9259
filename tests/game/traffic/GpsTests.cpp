// The GPS leads a bus over real tiles, which come while it drives.

#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "game/traffic/gps/GPSArrowManager.h"
#include "game/traffic/gps/GPSCamera.h"
#include "game/traffic/gps/GPSMarker.h"
#include "game/traffic/graph/WaypointBlocker.h"
#include "game/traffic/graph/WaypointSystemDefinition.h"
#include "game/traffic/graph/Yards.h"
#include "game/ui/Theme.h"
#include "game/world/tiles/TileCatalogue.h"
#include "tests/game/traffic/GpsTest.h"

#include <gmock/gmock.h>

#include <algorithm>

namespace traffic {
namespace {

using engine::Vector2;

constexpr Vector3 nextTile{0, 0, world::tileSize};
constexpr Vector3 kerbLane{-7.25f, 0, -500};

Vector3 GetPlace(int waypoint) {
    return RuntimePathMergeSystem::GetInstance()->TryGetWaypoint(waypoint)->worldPosition;
}

bool IsInFastLane(int waypoint) {
    const auto* lanes = RuntimePathMergeSystem::GetInstance()->GetPathQuery()->TryGetLaneLinks(waypoint);
    return lanes && std::ranges::count(*lanes, LaneSide::Left, &RuntimeLaneLink::side) > 0;
}

TEST_F(GpsTest, LeadsToTheNearestPlaceOfItsKind) {
    Lay("highway", {});
    Begin(kerbLane);
    gps->SetDestination(GPSMarkerType::PetrolBunk);
    EXPECT_FALSE(gps->HasPath());
    for (const float along : {400.0f, 100.0f}) { // they come with their tile
        SceneObject& pump = SceneObject::Create("Pump");
        pump.SetPosition({-9, 0, along});
        pump.AddComponent<GPSMarker>().markerType = GPSMarkerType::PetrolBunk;
    }
    Wait(2.5f);
    EXPECT_NEAR(gps->GetDistance(), 600, 60);
    gps->SetDestination(GPSMarkerType::Reststop);
    Wait(0.1f);
    EXPECT_EQ(receiver.told.back().currentDestination, GPSMarkerType::PetrolBunk) << "as long as there is no rest stop";
    SceneObject& rest = SceneObject::Create("Rest Stop");
    rest.SetPosition({-9, 0, -300});
    rest.AddComponent<GPSMarker>().markerType = GPSMarkerType::Reststop;
    Wait(2.1f);
    EXPECT_NEAR(gps->GetDistance(), 200, 60);
}

TEST_F(GpsTest, ARouteThatWasChosenPointByPointStays) {
    Begin(kerbLane);
    EXPECT_FALSE(gps->SetCustomRoute(std::vector<int>{}));
    EXPECT_EQ(reasons, std::vector{GPSNoPathReason::CustomRouteNotRoutable});
    EXPECT_FALSE(gps->SetCustomRoute(std::vector<Vector3>{{-7.25f, 0, -200}, {-3.75f, 0, 0}, {-7.25f, 0, 300}}));
    Lay("highway", {});
    Wait(2.1f);
    EXPECT_TRUE(gps->IsRouteLocked());
    engine::World::Step();
    int end = 0;
    ASSERT_TRUE(gps->TryGetRouteEnd(end));
    EXPECT_FALSE(gps->ExtendRoute(end)) << "nobody else moves its end";
    const auto chosen = receiver.told.back().route;
    bus->SetPosition({-160, 0, -480}); // lost in a field
    Wait(1);
    EXPECT_EQ(receiver.told.back().route, chosen);
    EXPECT_TRUE(receiver.told.back().farFromGpsPoint);
    bus->SetPosition(kerbLane);
    Drive(900);
    EXPECT_TRUE(gps->HasArrived());
    EXPECT_FALSE(gps->IsRouteLocked());
}

TEST_F(GpsTest, WhoWalksIsLedOverFootpathsAndPlatforms) {
    Lay("city", {});
    Lay("city", {}, &TilePaths::FillFootpaths);
    Begin({-7.25f, 0, -200});
    gps->_gpsAllowedTags = WaypointSystemRegistry::Get("Vehicle")->TagBit("Gps");
    const auto& walks = world::TileTemplates::GetPlan("city")->walks.waypoints;
    const Vector3 platform = std::ranges::find_if(walks, &world::LaneWaypoint::isServiceLane)->position;
    gps->SetDestination(platform);
    const auto getEnd = [this] {
        int end = noWaypoint;
        EXPECT_TRUE(gps->TryGetRouteEnd(end));
        return *RuntimePathMergeSystem::GetInstance()->TryGetWaypoint(end);
    };
    EXPECT_EQ(getEnd().waypointType, WaypointType::Vehicle);
    gps->SetRoutingType(WaypointType::Pedestrian);
    EXPECT_EQ(getEnd().waypointType, WaypointType::Pedestrian);
    EXPECT_EQ(getEnd().worldPosition, platform);
}

TEST_F(GpsTest, TheWayGoesOnAsTilesComeAndEndsAtTheStand) {
    Lay("highway", {});
    Begin(kerbLane);
    gps->SetDestination(Vector3{-7.25f, 0, 500});
    engine::World::Step();
    ASSERT_TRUE(gps->HasPath());
    EXPECT_NEAR(gps->GetDistance(), 1000, 40);

    Drive(300);
    Lay("toll-road", nextTile);
    Lay("small-town", nextTile * 2.0f);
    const auto plan = world::TileTemplates::GetPlan("small-town");
    const Vector3 bay = plan->forecourts[0].bays[0].position + nextTile * 2.0f;
    int stand = 0, end = 0;
    ASSERT_TRUE(RuntimePathMergeSystem::GetInstance()->GetPathQuery()->TryGetNearestWaypoint(bay, 1, stand));
    const Vector3 ahead = receiver.told.back().route->gpsPoints[3];
    EXPECT_TRUE(gps->ExtendRoute(stand));
    engine::World::Step();
    EXPECT_EQ(receiver.told.back().route->gpsPoints[3], ahead) << "what the driver sees stays";
    EXPECT_TRUE(gps->TryGetRouteEnd(end) && end == stand);

    float last = gps->GetDistance();
    EXPECT_GT(last, 2000);
    while (gps->HasPath()) {
        Drive(100);
        EXPECT_LT(gps->GetDistance(), last);
        last = gps->GetDistance();
    }
    EXPECT_LT(Distance(bus->GetPosition(), bay), 21);
    EXPECT_EQ(receiver.told.back().distanceToDestination, 0);
    EXPECT_TRUE(reasons.empty());
}

// At the crossing the way leads left. A driver who goes straight on is led back, over the other side of the road.
TEST_F(GpsTest, ALostWayIsFoundAgain) {
    Lay("city", {});
    Begin({-7.25f, 0, -200});
    gps->_gpsAllowedTags = WaypointSystemRegistry::Get("Vehicle")->TagBit("Gps");
    const Vector3 destination{-400, 0, -7.25f}; // beyond the crossing, on the road to the left
    gps->SetDestination(destination);
    engine::World::Step();
    ASSERT_TRUE(gps->HasPath());
    Drive(120);
    const std::shared_ptr<const GPSRoute> lost = receiver.told.back().route;
    for (float z = -80; z < 250; z += 2) {
        bus->SetPose({-7.25f, 0, z}, Quaternion::Identity());
        engine::World::Step();
    }
    const std::vector<Vector3>& found = receiver.told.back().route->gpsPoints;
    ASSERT_NE(receiver.told.back().route, lost);
    EXPECT_GT(found[0].x, 0) << "the other carriageway";
    EXPECT_LT(found[1].z, found[0].z) << "leads back";

    bus->SetPose(found[0], Quaternion::Euler(0, 180, 0));
    Drive(2000);
    EXPECT_LT(Distance(bus->GetPosition(), destination), 25);
    EXPECT_TRUE(reasons.empty());

    // Nor is it over for whoever was there and drove on.
    engine::World::Step();
    EXPECT_TRUE(gps->HasArrived());
    bus->SetPose({-7.25f, 0, -200}, Quaternion::Identity());
    engine::World::Step();
    EXPECT_TRUE(gps->HasPath());

    bus->SetPose({-3.75f, 0, -200}, Quaternion::Identity()); // somebody put it there
    gps->BeginFromHere();
    engine::World::Step();
    EXPECT_NEAR(receiver.told.back().route->gpsPoints.front().x, -3.75f, 0.5f);
}

// Not even where the lane beside it is closed, or from where the slip road begins.
TEST_F(GpsTest, TheWayLeadsThroughAFuelStationOnlyWhenItEndsThere) {
    const int yard = WaypointSystemRegistry::Get("Vehicle")->TagBit("ServiceLane");
    const auto hasPumps = [](const world::TileDescription& tile) {
        return std::ranges::count(tile.forecourts, world::ForecourtKind::FuelStation, &world::TileForecourt::kind) > 0;
    };
    const std::string name = std::ranges::find_if(world::GetTileCatalogue(), hasPumps)->name;
    const auto plan = world::TileTemplates::GetPlan(name);
    const world::PlannedForecourt& station =
        *std::ranges::find(plan->forecourts, world::ForecourtKind::FuelStation, &world::PlannedForecourt::kind);
    const world::LaneWaypoint& entry = plan->lanes.At(station.entry);
    const Vector3 beyond = plan->lanes.At(station.exit).position + plan->lanes.At(station.exit).forward * 40;
    Lay(name, {});
    const auto leadsIn = [&](Vector3 to) {
        gps->SetDestination(to);
        engine::World::Step();
        const std::vector<int>& way = receiver.told.back().route->waypointIds;
        return std::ranges::any_of(
            way, [&](int id) { return (RuntimePathMergeSystem::GetInstance()->TryGetWaypoint(id)->tags & yard) != 0; });
    };
    for (const bool isClosed : {false, true}) {
        for (float along = 24; along >= -8; along -= 2) {
            Begin(entry.position + entry.forward * along, Quaternion::LookRotation(entry.forward).ToEuler().y);
            EXPECT_FALSE(leadsIn(beyond)) << along << " m behind the entry, closed: " << isClosed;
            EXPECT_TRUE(gps->HasPath());
        }
        EXPECT_TRUE(leadsIn(station.bays[0].position));
        for (float before = isClosed ? -99 : 30; before >= -20; before -= 5) { // in the inner lane, up to beside it
            Begin(entry.position - entry.forward * before + Cross(Vector3::Up(), entry.forward) * 3.5f,
                  Quaternion::LookRotation(entry.forward).ToEuler().y);
            EXPECT_TRUE(leadsIn(station.bays[0].position));
            EXPECT_LT(gps->GetDistance(), 150) << before << " m before the entry it leads round";
        }
        SceneObject& barrier = SceneObject::Create("Barrier");
        barrier.SetPosition((entry.position + plan->lanes.At(station.exit).position) * 0.5f);
        barrier.AddComponent<WaypointBlocker>();
        Wait(0.2f);
    }
}

TEST_F(GpsTest, TheWayToALaterStationLeadsPastTheOneBesideHim) {
    const auto plan = world::TileTemplates::GetPlan("highway");
    const world::PlannedForecourt& station =
        *std::ranges::find(plan->forecourts, world::ForecourtKind::FuelStation, &world::PlannedForecourt::kind);
    const world::LaneWaypoint& entry = plan->lanes.At(station.entry);
    Lay("highway", {});
    Lay("highway", nextTile);
    const auto roads = RuntimePathMergeSystem::GetInstance()->GetPathQuery();
    for (float along = 24; along >= -8; along -= 2) {
        Begin(entry.position + entry.forward * along, Quaternion::LookRotation(entry.forward).ToEuler().y);
        gps->SetDestination(station.bays[0].position + nextTile);
        engine::World::Step();
        ASSERT_TRUE(gps->HasPath());
        EXPECT_FALSE(std::ranges::any_of(receiver.told.back().route->waypointIds, [&](int id) {
            return IsInYard(*roads, id) && roads->TryGetWaypoint(id)->worldPosition.z < 500;
        })) << along;
    }
}

TEST_F(GpsTest, TheWayLeadsRoundALaneThatIsClosedLater) {
    Lay("highway", {});
    Begin(kerbLane);
    gps->SetDestination(Vector3{-7.25f, 0, 500});
    engine::World::Step();
    const std::vector<Vector3> before = receiver.told.back().route->gpsPoints;
    const std::size_t middle = before.size() / 2;
    for (std::size_t i = middle - 3; i <= middle + 3; ++i) {
        SceneObject& barrier = SceneObject::Create("Barrier");
        barrier.SetPosition(before[i]);
        barrier.AddComponent<WaypointBlocker>();
    }
    Wait(0.2f);
    const std::vector<Vector3>& after = receiver.told.back().route->gpsPoints;
    const auto getWay = [&](Vector3 point) { return Distance(point, before[middle]); };
    EXPECT_NEAR(getWay(std::ranges::min(after, {}, getWay)), 3.5f, 0.5f) << "leads past it in the other lane";
    for (const int id : receiver.told.back().route->waypointIds) {
        const float left = before[middle - 3].z - GetPlace(id).z;
        const bool isInOtherLane = IsInFastLane(id);
        EXPECT_TRUE(left < 0 || left > 110 || isInOtherLane) << "no time to get over " << left << " m before it";
        EXPECT_TRUE(left < 200 || !isInOtherLane) << "over there already " << left << " m before it";
    }
    EXPECT_EQ(after.back(), before.back());
    EXPECT_NEAR(gps->GetDistance(), 1000, 40);
}

// People wait on that side of the road, and rest stops lie there.
TEST_F(GpsTest, WhoIsInTheFastLaneIsSoonLedBackToTheKerb) {
    Lay("highway", {});
    Begin(kerbLane + Vector3{3.5f, 0, 0});
    gps->SetDestination(kerbLane + Vector3{3.5f, 0, 1000});
    engine::World::Step();
    for (const int id : receiver.told.back().route->waypointIds) {
        const float driven = GetPlace(id).z - kerbLane.z;
        EXPECT_TRUE(!IsInFastLane(id) || driven < 60 || driven > 840) << driven;
    }
}

// Behind the shelter its lane is closed.
TEST_F(GpsTest, WhoIsToHaltAtAShelterIsLedThereInTheLaneBesideIt) {
    const std::vector<world::PlannedShelter>& shelters = world::TileTemplates::GetPlan("highway")->shelters;
    const world::PlannedShelter& shelter = *std::ranges::find_if(
        shelters, [](const world::PlannedShelter& each) { return (each.rotation * Vector3::Forward()).z > 0.9f; });
    Lay("highway", {});
    const auto roads = RuntimePathMergeSystem::GetInstance()->GetPathQuery();
    int closed = noWaypoint;
    ASSERT_TRUE(roads->TryGetNearestWaypoint(shelter.position, 12, closed, WaypointType::Vehicle));
    while (Distance(GetPlace(closed), shelter.position) < 60) {
        closed = roads->GetNextInLane(closed);
    }
    roads->Disable(closed);
    Begin(kerbLane);
    gps->SetDestination(kerbLane + Vector3{0, 0, 1000});
    engine::World::Step();
    const auto isInFastLane = [&] {
        const auto away = [&](int id) { return Distance(GetPlace(id), shelter.position); };
        return IsInFastLane(std::ranges::min(receiver.told.back().route->waypointIds, {}, away));
    };
    EXPECT_TRUE(isInFastLane()) << "it gets over in time";

    gps->KeepBeside(shelter.position + Vector3{60, 0, 0});
    engine::World::Step();
    EXPECT_TRUE(isInFastLane()) << "that isn't on his way";
    gps->KeepBeside(shelter.position);
    engine::World::Step();
    EXPECT_FALSE(isInFastLane());
    EXPECT_NEAR(gps->GetDistance(), 1000, 40);
}

TEST_F(GpsTest, TheWayGetsOverInTimeBeforeARightTurn) {
    Lay("city", {});
    Begin({-7.25f, 0, -400});
    gps->SetDestination(Vector3{400, 0, 7.25f});
    engine::World::Step();
    ASSERT_TRUE(gps->HasPath());
    int inFastLane = 0;
    for (const Vector3 point : receiver.told.back().route->gpsPoints) {
        const bool isFast = std::abs(point.x + 3.75f) < 0.5f;
        inFastLane += isFast ? 1 : 0;
        EXPECT_TRUE(isFast || point.z < -110 || point.z > -25) << point.z;
        EXPECT_TRUE(!isFast || point.z > -220) << point.z;
    }
    EXPECT_GT(inFastLane, 5);
}

// The lane that is nearest to the place leads the other way, and nothing leads there.
TEST_F(GpsTest, APlaceBesideTheRoadIsReachedOnTheRightSide) {
    Lay("highway", {});
    Begin(kerbLane);
    gps->SetDestination(Vector3{14, 0, 450});
    engine::World::Step();
    ASSERT_TRUE(gps->HasPath());
    Drive(2000);
    EXPECT_LT(bus->GetPosition().x, 0);
    EXPECT_NEAR(bus->GetPosition().z, 450, 25);
}

TEST_F(GpsTest, WhoHasToTurnRoundIsLedThereFromAYardToo) {
    Lay("small-town", {});
    gps->_gpsAllowedTags = WaypointSystemRegistry::Get("Vehicle")->TagBit("Gps");
    const auto plan = world::TileTemplates::GetPlan("small-town");
    const world::PlannedBay& bay = plan->forecourts[0].bays[0];
    Begin(bay.position, bay.rotation.ToEuler().y);
    gps->SetDestination(Vector3{7.25f, 0, -300});
    engine::World::Step();
    ASSERT_TRUE(gps->HasPath());
    EXPECT_GT(receiver.told.back().route->gpsPoints[0].x, 0) << "the other carriageway";
}

TEST_F(GpsTest, ARequestWaitsForPlayerAndTile) {
    gps->SetDestination(nextTile);
    Wait(2.1f);
    player.SetPlayer(bus);
    gps->Initialize(RuntimePathMergeSystem::GetInstance()->GetPathQuery());
    Wait(4.1f);
    Lay("highway", {});
    Wait(2.1f);
    Lay("highway", nextTile);
    Wait(2.1f);
    reasons.erase(std::ranges::unique(reasons).begin(), reasons.end());
    EXPECT_THAT(reasons, testing::ElementsAre(GPSNoPathReason::NotInitialized, GPSNoPathReason::DestinationNotFound));
    EXPECT_TRUE(gps->HasPath());
    gps->ClearPath();
    EXPECT_FALSE(receiver.told.back().HasPath());
}

TEST_F(GpsTest, ArrowsStayWhereTheyAreOnTheRoad) {
    Lay("bend", {});
    auto& arrows = SceneObject::Create("Arrows").AddComponent<GPSArrowManager>();
    gps->RegisterGPSUpdateReciver(&arrows);
    Begin(kerbLane);
    gps->SetDestination(Vector3{500, 0, 7.25f});
    engine::World::Step();

    const auto getPlaces = [&] {
        std::vector<Vector3> places;
        for (const auto& arrow : arrows.GetObject().GetComponentsInChildren<engine::MeshRenderer>()) {
            if (!arrow->isForcedOff) {
                places.push_back(arrow->GetObject().GetPosition());
            }
        }
        return places;
    };
    std::vector<Vector3> before = getPlaces();
    EXPECT_EQ(before.size(), 30u);
    for (int i = 0; i < 60; ++i) {
        Drive(9);
        const std::vector<Vector3> now = getPlaces();
        ASSERT_GT(now.size(), 3u);
        for (std::size_t arrow = 1; arrow < now.size(); ++arrow) {
            EXPECT_NEAR(Distance(now[arrow - 1], now[arrow]), 8, 0.1f);
        }
        // All but the last few were there before.
        for (std::size_t arrow = 0; arrow + 4 < now.size(); ++arrow) {
            float nearest = engine::infinity;
            for (const Vector3 place : before) {
                nearest = std::min(nearest, Distance(place, now[arrow]));
            }
            EXPECT_LT(nearest, 0.02f) << "arrow " << arrow << " after " << i * 9 << " m";
        }
        before = now;
    }
}

TEST_F(GpsTest, ArrowsThroughAJunctionShowItsLight) {
    Lay("city", {});
    auto& arrows = SceneObject::Create("Arrows").AddComponent<GPSArrowManager>();
    gps->RegisterGPSUpdateReciver(&arrows);
    Begin({-7.25f, 0, -150});
    gps->SetDestination(Vector3{-7.25f, 0, 500});
    engine::World::Step();
    TrafficSignal& signal = AddSignal();
    const Vector3 place = signal.GetObject().GetPosition();
    Drive(4);

    for (const auto& [phase, color] : std::map<SignalPhase, engine::Color>{{SignalPhase::Red, ui::colors::berry},
                                                                           {SignalPhase::Green, ui::colors::leaf}}) {
        signal.SetPhase(phase);
        engine::World::Step();
        int shown = 0;
        for (const auto& arrow : arrows.GetObject().GetComponentsInChildren<engine::MeshRenderer>()) {
            const float beyond = arrow->GetObject().GetPosition().z - place.z;
            const bool isLit = arrow->tint.WithAlpha(1) == color;
            shown += isLit ? 1 : 0;
            EXPECT_TRUE(!isLit || (beyond > -1 && beyond < 60)) << beyond;
        }
        EXPECT_GT(shown, 1);
    }
}

// A picture that is hidden costs nothing, and is there at once when it is shown again.
TEST_F(GpsTest, TheMapIsDrawnOnlyWhileItIsSeen) {
    SceneObject& canvas = SceneObject::Create("Canvas");
    canvas.AddComponent<engine::Canvas>();
    auto& picture = canvas.AddChild("Map").AddComponent<engine::Image>();
    auto& throttle = SceneObject::Create("Map Camera").AddComponent<GPSCameraRenderThrottle>();
    throttle._viewers = {&picture};
    const Ref<engine::Camera> camera = throttle.GetComponent<engine::Camera>();
    for (const bool isSeen : {true, false, true}) {
        picture.GetObject().SetActive(isSeen);
        Wait(0.1f);
        EXPECT_EQ(camera->IsEnabled(), isSeen);
    }
    picture.SetColor(picture.GetColor().WithAlpha(0));
    Wait(0.1f);
    EXPECT_FALSE(camera->IsEnabled());
}

// As the bus drives north-east, with its way up on the map.
TEST_F(GpsTest, MarksBeyondTheMapWaitOnItsRimOnTheirSide) {
    SceneObject& object = SceneObject::Create("Map Camera");
    auto& camera = object.AddComponent<engine::Camera>();
    camera.SetAspect(1);
    const auto& map = object.AddComponent<GPSCamera>();
    object.SetPose({500, 230, 500}, Quaternion::Euler(80, 45, 0));
    const auto see = [&](float right, float ahead) {
        const Vector3 place = Vector3{500, 0, 500} + Quaternion::Euler(0, 45, 0) * Vector3{right, 0, ahead};
        const Vector3 seen = camera.WorldToViewport(map.PullToRim(place));
        return Vector2{seen.x - 0.5f, seen.y - 0.5f};
    };
    EXPECT_LT(see(30, 30).Length(), 0.3f) << "on the map it stays where it is";
    for (const Vector2 side : {Vector2{1, 0}, Vector2{-1, 0}, Vector2{0, 1}, Vector2{0, -1}}) {
        for (const float away : {300.0f, 1400.0f, 5000.0f}) { // the last one is behind the camera, on one side
            const Vector2 seen = see(side.x * away, side.y * away);
            EXPECT_NEAR(seen.Length(), 0.39f, 0.01f) << side.x << ", " << side.y << " at " << away;
            EXPECT_GT(Dot(seen, side), 0.35f) << side.x << ", " << side.y << " at " << away;
        }
    }
    object.Destroy(); // it has no bus to follow
}

} // namespace
} // namespace traffic
