// Puts shelters beside the highways of tiles.

#include "engine/assets/Resources.h"
#include "engine/navigation/WalkArea.h"
#include "game/facilities/intermediate/IntermediatePoint.h"
#include "game/facilities/stops/StopPoint.h"
#include "game/people/passengers/PassengerTemplates.h"
#include "game/world/builders/Surfaces.h"
#include "game/world/tiles/TileTemplates.h"
#include "game/world/tiles/dressing/TileStock.h"

#include <algorithm>

using namespace engine;
using world::PlannedEventPlace;
using world::TilePlan;

namespace facilities {

namespace {

// Metres, seen from the middle of a vehicle on the shoulder. The front door of the bus opens onto the pavement.
constexpr float busAside = 0.35f;
constexpr Vector3 pavement{-3.95f, 0.0f, 3.0f};
constexpr Vector2 pavementSize{5.3f, 15.0f};
constexpr Vector3 shelter{-5.4f, 0.0f, 1.0f};

Vector3 GetPlace(const TilePlan& plan, const PlannedEventPlace& road, Vector3 offset) {
    const Vector3 place = road.position + road.rotation * offset;
    return {place.x, plan.Lift({road.position.x, road.position.z}).y, place.z};
}

// No tree, pole or board stands there.
bool IsFree(const TilePlan& plan, const PlannedEventPlace& road) {
    constexpr float room = 6.5f; // metres
    const Vector3 middle = GetPlace(plan, road, pavement);
    const auto isNear = [&](const auto& spot) {
        return std::hypot(spot.position.x - middle.x, spot.position.z - middle.z) < room;
    };
    const auto isPlantNear = [&](const world::PlantSpot& spot) {
        return spot.kind != world::PlantKind::Grass && isNear(spot);
    };
    return std::ranges::none_of(plan.plants, isPlantNear) && std::ranges::none_of(plan.poles, isNear) &&
           std::ranges::none_of(plan.boards, isNear) && std::ranges::none_of(plan.slots, isNear);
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
    ground.AddComponent<WalkArea>().AddRectangle({}, pavementSize - Vector2{0.5f, 0.5f});
}

void MowGrass(SceneObject& root, const SceneObject& ground) {
    constexpr float patch = 4.6f; // metres that each covers around it
    const Ref<SceneObject> things = root.FindChild("Things");
    if (!things) {
        return;
    }
    for (SceneObject* thing : things->GetChildren()) {
        const Vector3 place = ground.InverseTransformPoint(thing->GetPosition());
        if (thing->GetName() == "Grass" && std::abs(place.x) < pavementSize.x * 0.5f + patch &&
            std::abs(place.z) < pavementSize.y * 0.5f + patch) {
            thing->Destroy();
        }
    }
}

void AddShelter(SceneObject& root, const TilePlan& plan, const PlannedEventPlace& road) {
    SceneObject& place = root.AddChild("Roadside Shelter");
    auto& stop = place.AddComponent<IntermediatePoint>();
    SceneObject& bay = place.AddChild("Bay");
    bay.SetPose(GetPlace(plan, road, {busAside, 0, 0}), road.rotation);
    stop._stopPointTransform = {&bay};

    SceneObject& ground = place.AddChild("Ground");
    ground.SetPose(GetPlace(plan, road, pavement), road.rotation);
    AddPavement(ground);
    MowGrass(root, ground);
    const Vector3 lift{0, world::footpathHeight, 0};
    world::TileStock::Get().shelter.Place(place, GetPlace(plan, road, shelter) + lift,
                                          road.rotation * Quaternion::Euler(0, 90, 0));

    auto& spawner = place.AddComponent<people::PassengerSpawnSystem>();
    spawner._poolData = Resources::Load<people::NPCPoolData>(people::passengerPool);
    spawner._luggagePoolData = Resources::Load<people::LuggagePoolData>(people::luggagePool);
    spawner._spawnSpread = 1.5f;
    for (const float along : {-2.5f, 0.5f, 3.0f}) {
        SceneObject& point = ground.AddChild("Spawn Point");
        point.SetLocalPosition({-0.3f, world::footpathHeight, along});
        spawner._spawnpoints.emplace_back(&point);
    }

    SceneObject& box = place.AddChild("Stop Point");
    auto& item = place.AddComponent<IntermediatePassengerPoint>();
    item.intermediatePoint = &stop;
    item._stopPoint = &box.AddComponent<StopPoint>();
    box.AddComponent<StopPointHighlight>();
    box.SetActive(false); // until somebody waits
}

// One on each side of the road, as near to the middle of the way as there is room.
void AddShelters(SceneObject& root) {
    const Ref<world::PlannedTile> tile = root.GetComponent<world::PlannedTile>();
    if (!tile || tile->plan->description.type != world::TerrainType::Highway) {
        return;
    }
    const TilePlan& plan = *tile->plan;
    const auto half = static_cast<std::ptrdiff_t>(plan.eventPlaces.size() / 2); // the first ones are those of one way
    const auto addOne = [&](auto from, auto to) {
        const auto place =
            std::find_if(from + (to - from) / 3, to, [&](const auto& each) { return IsFree(plan, each); });
        if (place != to) {
            AddShelter(root, plan, *place);
        }
    };
    addOne(plan.eventPlaces.begin(), plan.eventPlaces.begin() + half);
    addOne(plan.eventPlaces.begin() + half, plan.eventPlaces.end());
}

} // namespace

void RegisterRoadsideShelters() {
    [[maybe_unused]] static const Token listener = Resources::OnTemplateBuilt.Add(&AddShelters);
}

} // namespace facilities
