/*
 * Fits a bus yard with what a ride needs at its start: bays for the player, a platform with
 * passengers, berths for AI buses, and bystanders. RegisterStands hands FitStand to the yard
 * builder as its listener for bus stands. AddStand makes the bays and the passenger spawner first,
 * as AddPlatform then fills that spawner with points. Places on the platform are local to its
 * middle, z along it and x across.
 */
#include "game/facilities/stops/StandBuilder.h"

#include "engine/assets/Resources.h"
#include "engine/navigation/WalkArea.h"
#include "game/facilities/buses/AIBusFacility.h"
#include "game/facilities/buses/YardBerth.h"
#include "game/facilities/stops/BusStandMapItem.h"
#include "game/people/figures/Motions.h"
#include "game/people/passengers/PassengerTemplates.h"
#include "game/people/places/Obstacle.h"
#include "game/people/places/SitPoint.h"
#include "game/world/roads/RoadSetData.h"
#include "game/world/tiles/YardKinds.h"
#include "game/world/tiles/dressing/PlaceBuilder.h"
#include "game/world/tiles/markers/TileMarkers.h"

using namespace engine;
using world::PlannedForecourt;

namespace facilities {

namespace {

constexpr float platformWidth = world::yard::platform[1] - world::yard::platform[0];
constexpr float edge = 0.25f; // metres that people keep from both of its sides
constexpr float end = 1.5f;   // the same from its round ends

// People walk before the benches, from where one sits down, and behind them.
void AddGround(SceneObject& platform, float length) {
    constexpr float alongBench = 1.0f, behindBench = 0.42f; // metres from its middle
    constexpr float side = platformWidth * 0.5f - edge, bench = -world::yard::benchAside;
    constexpr float rowBegins = world::yard::benches.front() - alongBench;
    constexpr float rowEnds = world::yard::benches.back() + alongBench;
    // A platform of 40 m can be walked from -18.5 to 18.5. The bench row has to lie within that,
    // or the first and last rectangle below would get their corners in reverse order.
    const float last = length * 0.5f - end;
    auto& ground = platform.AddComponent<WalkArea>();
    // Four rectangles leave a hole for the benches: the full width at both ends, and between them
    // a strip on each side of the row. They meet exactly at rowBegins and rowEnds, so whoever
    // moves one bound must move its neighbour's too.
    ground.AddBetween({-side, -last}, {side, rowBegins});
    ground.AddBetween({bench + people::seatDepth, rowBegins}, {side, rowEnds});
    ground.AddBetween({-side, rowBegins}, {bench - behindBench, rowEnds});
    ground.AddBetween({-side, rowEnds}, {side, last});
}

void AddPlatform(SceneObject& stand, const world::TilePlan& plan, const PlannedForecourt& court,
                 people::PassengerSpawnSystem& spawner) {
    SceneObject& platform = stand.AddChild("Platform");
    platform.SetPose(court.position + Vector3{0.0f, world::footpathHeight, 0.0f}, LieAlongPlatform(plan, court));
    AddGround(platform, court.platform);
    people::AddPosts(platform, world::roofPosts);
    people::AddPosts(platform, world::yard::bins);
    for (const float along : {-6.0f, -1.0f, 4.0f, 9.0f, 14.0f}) {
        SceneObject& point = platform.AddChild("Spawn Point");
        point.SetLocalPosition({0.0f, 0.0f, along});
        spawner._spawnpoints.emplace_back(&point);
    }
    for (const Vector3 stroll : {Vector3{0.8f, 0, -3.0f}, {-0.7f, 0, 0.2f}, {0.9f, 0, 6.5f}, {-0.8f, 0, 11.0f}}) {
        people::AddWanderPoint(platform, stroll);
    }
    for (const float along : world::yard::benches) {
        // Two seats to a bench, 0.66 m apart, turned to face across the platform towards the strip
        // walked before the bench.
        for (const float place : {-0.33f, 0.33f}) {
            SceneObject& seat = platform.AddChild("Seat");
            seat.SetLocalPose({-world::yard::benchAside, 0.0f, along + place}, Quaternion::Euler(0, 90, 0));
            seat.AddComponent<people::SitPoint>();
        }
    }
}

// At the rear half of the platform, away from the door of the player's bus.
void AddLife(SceneObject& root, const world::TilePlan& plan, const PlannedForecourt& court) {
    constexpr Vector3 strolls[] = {
        {0.9f, 0, -14.5f}, {-0.9f, 0, -12.5f}, {0.8f, 0, -8.0f}, {-0.9f, 0, -6.5f}, {0.9f, 0, -4.0f}};
    SceneObject& life = root.AddChild("Stand Life");
    life.SetPose(court.position + Vector3{0.0f, world::footpathHeight, 0.0f}, LieAlongPlatform(plan, court));
    people::AddBystanders(life, people::standPool, 4, strolls);
}

// For buses of other companies, in the lane beyond the platform. Their passengers wait on the footpath behind the yard.
void AddTerminal(SceneObject& stand, const world::TilePlan& plan, const PlannedForecourt& court) {
    auto& terminal = stand.AddComponent<AIBusTerminal>();
    for (const float along : {world::yard::bay, -world::yard::bay}) {
        terminal._stop.push_back(AddYardBerth(stand, plan, court, along, 30.0f));
    }
    // Needs the loop above to have run, as it takes the first berth. The last value, 2 * bay,
    // equals the distance between the two berths.
    terminal._passengerSpawnSystem =
        &AddYardPassengers(terminal._stop.front(), world::footpathHeight, 2 * world::yard::bay);
}

// In the lane nearer to the road, where no other bus halts. The front door is between two posts of the roof.
std::vector<PlayerStopPointData> AddBays(SceneObject& start, const PlannedForecourt& court) {
    constexpr float backOff = 2.1f, postSpacing = world::roofPosts[1] - world::roofPosts[0]; // metres
    const world::PlannedBay& front = court.bays.at(1);
    std::vector<PlayerStopPointData> bays;
    // Both places lie behind the planned bay, along its own heading. The second is farther back by
    // two whole post spacings, so with evenly spaced posts its front door comes between two of
    // them as well. With posts 4 m apart, the offsets would be 2.1 and 10.1 m.
    for (const float behind : {backOff, backOff + 2 * postSpacing}) {
        SceneObject& place = start.AddChild("Bay");
        place.SetPose(front.position - front.rotation * Vector3::Forward() * behind, front.rotation);
        bays.push_back({&place});
    }
    return bays;
}

void AddStand(SceneObject& start, const world::TilePlan& plan, const PlannedForecourt& court) {
    auto& departure = start.AddChild("Departure").AddComponent<DeparturePoint>();
    departure._stopPointTransform = AddBays(start, court);
    auto& spawner = people::AddPassengers(departure.GetObject());
    spawner._spawnSpread = 2.0f;
    AddPlatform(start, plan, court, spawner);

    auto& terminus = start.AddChild("Terminus").AddComponent<TerminusPoint>();
    // Both kinds of stop use the same bays; calling AddBays again would lay a second set of
    // objects over the first.
    terminus._stopPointTransform = departure._stopPointTransform;

    auto& stand = start.AddComponent<BusStandMapItem>();
    stand._departurePoint = &departure;
    stand._terminusPoint = &terminus;
}

// Rides begin in the bay behind that of the stand.
void FitStand(SceneObject& root, const world::TilePlan& plan, const PlannedForecourt& court) {
    SceneObject& stand = world::GetStart(root, plan, court).GetObject();
    AddStand(stand, plan, court);
    AddTerminal(stand, plan, court);
    AddLife(root, plan, court);
}

} // namespace

void RegisterStands() {
    // A static local is initialised once, so another call adds no second listener, and the token
    // stays until the program ends.
    [[maybe_unused]] static const Token listener = world::FitYards(world::ForecourtKind::BusStand, &FitStand);
}

} // namespace facilities
