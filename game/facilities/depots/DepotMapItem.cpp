#include "game/facilities/depots/DepotMapItem.h"

#include "engine/scene/SceneObject.h"
#include "game/facilities/depots/FactoryGateController.h"
#include "game/facilities/depots/OpenCloseGate.h"
#include "game/people/figures/Residents.h"
#include "game/world/roads/FactorySpawnPointData.h"
#include "game/world/roads/SpawnNodeItem.h"
#include "game/world/tiles/YardKinds.h"
#include "game/world/tiles/dressing/TileStock.h"
#include "game/world/tiles/markers/TileMarkers.h"

using namespace engine;

namespace facilities {

COMPONENT_CODE(DepotMapItem)
COMPONENT_CODE(DepotController)

void DepotController::AddDepot(Ref<DepotMapItem> depot) {
    if (depot && !_depot) {
        _depot = depot;
        depot->OnDestroyed.Add(this, &DepotController::RemoveDepot);
    }
}

void DepotController::RemoveDepot(DepotMapItem& depot) {
    if (_depot == &depot) {
        depot.OnDestroyed.Remove(this, &DepotController::RemoveDepot);
        _depot = {};
    }
}

// --- The yard ---

namespace {

struct Leaf {
    Ref<SceneObject> object;
    Vector3 closed, opened; // degrees
};

// Two leaves that meet in the middle and swing out of the yard at its end, and into it at its beginning. Nobody can run
// into them.
std::vector<Leaf> AddLeaves(SceneObject& gate, const world::TilePlan& plan, const world::PlannedForecourt& court,
                            float along) {
    constexpr float opened = 100.0f; // degrees
    const world::TileStock& stock = world::TileStock::Get();
    gate.SetPose(plan.InYard(court, along, (world::yard::gatePosts[0] + world::yard::gatePosts[1]) * 0.5f),
                 plan.LookThrough(court, along));
    std::vector<Leaf> leaves;
    for (const float across : world::yard::gatePosts) {
        const bool isAtRoad = across == world::yard::gatePosts[0]; // on the right of whoever drives out
        SceneObject& post = gate.AddChild("Post");
        post.SetPose(plan.InYard(court, along, across) + Vector3{0, world::footpathHeight, 0}, gate.GetRotation());
        stock.gatePost.Place(post, {}, Quaternion::Identity());
        SceneObject& leaf = post.AddChild("Leaf");
        stock.gateLeaf.PlaceWithoutColliders(leaf, {}, Quaternion::Identity());
        const float closed = isAtRoad ? 180.0f : 0.0f;
        leaf.SetLocalRotation(Quaternion::Euler(0, closed, 0));
        leaves.push_back({&leaf, {0, closed, 0}, {0, closed + (isAtRoad ? opened : -opened), 0}});
    }
    return leaves;
}

// Opens before the bus that leaves.
void AddExit(SceneObject& start, const world::TilePlan& plan, const world::PlannedForecourt& court) {
    SceneObject& gate = start.AddChild("Exit Gate");
    const std::vector<Leaf> leaves = AddLeaves(gate, plan, court, court.platform * 0.5f + world::yard::gate);
    auto& animation = gate.AddComponent<OpenCloseGateAnim>();
    animation._checkPoint = &gate;
    animation._factoryGateType = FactoryGateType::Poll;
    animation.speed = 3.0f;
    for (const Leaf& leaf : leaves) {
        animation.factoryGateDatas.push_back({leaf.object, {}, {}, leaf.opened, leaf.closed});
    }
}

// Lets the player's bus in, too.
void AddEntrance(SceneObject& start, const world::TilePlan& plan, const world::PlannedForecourt& court) {
    SceneObject& gate = start.AddChild("Entrance Gate");
    const std::vector<Leaf> leaves = AddLeaves(gate, plan, court, -court.platform * 0.5f - world::yard::gate);
    auto& checker = gate.AddComponent<TriggerChecker>();
    checker._radius = 30.0f;
    auto& controller = gate.AddComponent<FactoryGateController>();
    controller.gateAnimationCoroutine = 2.5f;
    controller.gateAnimationDelay = 0.2f;
    FactoryGateDataItem group{.gateItems = {}, .entranceType = EntranceType::Entrance, .triggerChecker = &checker};
    for (const Leaf& leaf : leaves) {
        group.gateItems.push_back({leaf.object, leaf.closed, leaf.opened});
    }
    controller.factoryGates.push_back(std::move(group));
}

// In the front bay of each lane, right behind the gate.
void AddPlaces(SceneObject& start, const world::PlannedForecourt& court) {
    auto& places = start.AddComponent<world::FactorySpawnPointData>();
    for (const std::size_t front : {1U, 3U}) {
        SceneObject& place = start.AddChild("Place");
        place.SetPose(court.bays.at(front).position, court.bays.at(front).rotation);
        places.factorySpawnPointDataItems.push_back({&place, false});
    }
}

void AddPeople(SceneObject& start, const world::PlannedForecourt& court) {
    namespace animations = people::animations;
    using people::Figure;
    SceneObject& platform = start.AddChild("Platform");
    platform.SetPose(court.position + Vector3{0, world::footpathHeight, 0}, court.rotation);
    people::AddResident(platform, {Figure::Conductor, 2, {0.5f, 0, 6.2f}, 200, {animations::talk}});
    people::AddResident(platform,
                        {Figure::Conductor, 4, {-0.1f, 0, 5.1f}, 30, {animations::talk, animations::readPhone}});
}

void AddDepot(SceneObject& root, const world::TilePlan& plan, const world::PlannedForecourt& court) {
    SceneObject& start = world::GetStart(root, plan, court).GetObject();
    start.AddComponent<DepotMapItem>();
    AddPlaces(start, court);
    AddPeople(start, court);
    AddExit(start, plan, court);
    AddEntrance(start, plan, court);
    root.GetOrAddComponent<OpenCloseGateController>()._container = &root;
}

} // namespace

void DepotMapItem::FitYards() {
    [[maybe_unused]] static const Token listener = world::FitYards(world::ForecourtKind::Depot, &AddDepot);
}

} // namespace facilities
