// Puts shelters beside the highways of tiles.

#include "engine/assets/Resources.h"
#include "engine/navigation/WalkArea.h"
#include "game/facilities/buses/AIBusFacility.h"
#include "game/facilities/buses/YardBerth.h"
#include "game/facilities/intermediate/IntermediatePoint.h"
#include "game/facilities/stops/StopPoint.h"
#include "game/people/passengers/PassengerTemplates.h"
#include "game/world/builders/Surfaces.h"
#include "game/world/builders/waysides/Waysides.h"
#include "game/world/tiles/TileTemplates.h"

using namespace engine;
using world::PlannedShelter;

namespace facilities {

namespace {

constexpr Vector2 pavementSize = PlannedShelter::pavementSize;

// All of the pavement but the bench and the sides of the shelter.
void AddWaitingGround(WalkArea& ground) {
    constexpr float edge = 0.25f, front = 1.15f, beforeBench = 0.1f; // metres; the last ones from the shelter's middle
    constexpr float inside = 2.7f, outside = 3.4f;                   // the same to both sides of its walls
    constexpr Vector2 shelter = world::shelterOnPavement;
    constexpr float across = pavementSize.x * 0.5f - edge, along = pavementSize.y * 0.5f - edge;
    constexpr float opening = shelter.x + front;
    ground.AddBetween({opening, -along}, {across, along});
    ground.AddBetween({shelter.x + beforeBench, shelter.y - inside}, {opening, shelter.y + inside});
    ground.AddBetween({-across, -along}, {opening, shelter.y - outside});
    ground.AddBetween({-across, shelter.y + outside}, {opening, along});
}

void AddPavement(SceneObject& stop) {
    constexpr float footing = 1.2f; // what slopes don't uncover
    const Color paving = world::Coat(world::Surface::Paving);
    const Color kerb = world::Coat(world::Surface::Concrete);
    MeshData mesh;
    const float top = world::footpathHeight;
    mesh.AddBox({0, (top - footing) * 0.5f, 0}, {pavementSize.x, top + footing, pavementSize.y}, paving, 0,
                BoxSides::standing);
    mesh.AddBox({pavementSize.x * 0.5f, (top - footing) * 0.5f, 0}, {0.2f, top + footing + 0.02f, pavementSize.y}, kerb,
                0, BoxSides::standing);
    world::LaySurfaces(mesh);
    SceneObject& slab = stop.AddChild("Pavement");
    slab.AddComponent<MeshRenderer>().SetMesh(Mesh::Create(std::move(mesh), "Pavement"), world::GetTownMaterial());
    SceneObject& ground = slab.AddChild("Ground");
    ground.SetLocalPosition({0, top, 0});
    AddWaitingGround(ground.AddComponent<WalkArea>());
}

void AddShelter(SceneObject& root, const PlannedShelter& planned) {
    SceneObject& place = root.AddChild("Roadside Shelter");
    auto& stop = place.AddComponent<IntermediatePoint>();
    SceneObject& bay = place.AddChild("Bay");
    bay.SetPose(planned.position, planned.rotation);
    stop._stopPointTransform = {{&bay}};
    SceneObject& berth = place.AddChild("Berth");
    berth.SetPose(planned.position + planned.rotation * Vector3{0, 0, berthAhead}, planned.rotation);
    SceneObject& onward = place.AddChild("Onward");
    onward.SetPosition(planned.position + planned.rotation * Vector3{0, 0, 40});
    auto& others = place.AddComponent<AIBusIntermediateStop>();
    others._stop = {{.stopPoint = &berth, .resumePoint = &onward, .boardSeconds = 8.0f}};
    others._minBoarders = 1;
    others._maxBoarders = 3;

    SceneObject& ground = place.AddChild("Ground");
    ground.SetPose(planned.pavement, planned.rotation);
    AddPavement(ground);

    std::vector<Ref<SceneObject>> points;
    for (const float along : {-2.5f, 0.5f, 3.0f}) {
        points.emplace_back(&ground.AddChild("Spawn Point"));
        points.back()->SetLocalPosition({-0.3f, world::footpathHeight, along});
    }
    for (const Vector2 stroll : {Vector2{1.2f, -5.5f}, {0.8f, 0.5f}, {-0.6f, 5.5f}}) {
        people::AddWanderPoint(ground, {stroll.x, world::footpathHeight, stroll.y});
    }
    // One crowd waits for the player's bus, the other one for another bus.
    for (SceneObject* crowd : {&place, &ground}) {
        auto& spawner = people::AddPassengers(*crowd);
        spawner._spawnSpread = 1.5f;
        spawner._spawnpoints = points;
    }
    others._passengerSpawnSystem = ground.GetComponent<people::PassengerSpawnSystem>();

    SceneObject& box = place.AddChild("Stop Point");
    auto& item = place.AddComponent<IntermediatePassengerPoint>();
    item.intermediatePoint = &stop;
    item._stopPoint = &box.AddComponent<StopPoint>();
    box.AddComponent<StopPointHighlight>();
    box.SetActive(false); // until somebody waits
}

void AddShelters(SceneObject& root) {
    if (const Ref<world::PlannedTile> tile = root.GetComponent<world::PlannedTile>()) {
        for (const PlannedShelter& shelter : tile->plan->shelters) {
            AddShelter(root, shelter);
        }
    }
}

} // namespace

void RegisterRoadsideShelters() {
    [[maybe_unused]] static const Token listener = Resources::OnTemplateBuilt.Add(&AddShelters);
}

} // namespace facilities
