#include "game/people/animals/CowManager.h"

#include "engine/assets/Resources.h"
#include "engine/core/Console.h"
#include "engine/core/Format.h"
#include "engine/core/Random.h"
#include "engine/maths/Flat.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "engine/vehicle/VehicleController.h"
#include "game/people/street/PedSensorManager.h"
#include "game/world/tiles/TileTemplates.h"

#include <algorithm>
#include <optional>

namespace people {

using namespace engine;

COMPONENT_CODE(CowManager)

// --- Its cows ---

Routine CowManager::SpawnCows() {
    constexpr int tries = 11;
    co_await Seconds(2);
    for (int cow = 0; cow < cowCount; ++cow) {
        for (int attempt = 0; attempt < tries; ++attempt) {
            const Vector3 place = GetRandomPoint();
            if (!IsAnotherCowNear(place, nullptr)) {
                SpawnCowObject(place);
                break;
            }
        }
    }
}

void CowManager::SpawnCowObject(Vector3 place) {
    SceneObject& object = GetObject().AddChild("Cow");
    object.SetPose(place, Quaternion::Euler(0, Random::Shared().Range(0.0f, 360.0f), 0));
    auto& cow = object.AddComponent<CowAIController>();
    cow.parts = AddGrazer(object, kind, static_cast<std::uint32_t>(Random::Shared().Range(0, 12)));
    cow.room = std::min(cow.room, 0.5f * keepsApart); // it gets through between two
    cow.spawnPoint = place;
    cow.OnDestinationReached.Add(this, &CowManager::SetRandomDestination);
    _cowControllers.emplace_back(&cow);
    SetRandomDestination(cow);
}

Vector3 CowManager::GetRandomPoint() const {
    Random& random = Random::Shared();
    return GetObject().TransformPoint(
        {random.Range(-0.5f, 0.5f) * planeSize.x, 0, random.Range(-0.5f, 0.5f) * planeSize.y});
}

bool CowManager::IsAnotherCowNear(Vector3 place, const CowAIController* self) const {
    return std::ranges::any_of(_cowControllers, [&](const Ref<CowAIController>& other) {
        return other && other.Get() != self && Distance(other->destinationPoint, place) < keepsApart;
    });
}

// The last one drawn, when all are too near to others.
void CowManager::SetRandomDestination(CowAIController& cow) {
    Vector3 place = GetRandomPoint();
    for (int attempt = 0; attempt < 5 && IsAnotherCowNear(place, &cow); ++attempt) {
        place = GetRandomPoint();
    }
    cow.SetTarget(place);
}

void CowManager::EachFrame() {
    const Ref<PedSensorManager> senses = PedSensorManager::GetInstance();
    const Ref<SceneObject> player = senses ? senses->GetPlayerTransform() : nullptr;
    const Ref<VehicleController> bus = player ? player->GetComponentInParents<VehicleController>() : nullptr;
    const bool hooted = std::exchange(_hoots, bus && bus->input.values.horn);
    if (_hoots && !hooted) {
        for (const Ref<CowAIController>& cow : _cowControllers) {
            cow->HearHorn(player->GetPosition());
        }
    }
}

// --- Where they graze ---

namespace {

bool IsFree(const world::TilePlan& plan, Vector3 place) {
    constexpr float reach = 9.0f; // metres
    const Vector2 flat = FromAbove(place);
    const auto isNear = [&](Vector3 other, float distance) { return Flat(other - place).Length() < distance; };
    return plan.GetClearance(flat) > reach &&
           std::ranges::none_of(plan.slots, [&](const auto& slot) { return isNear(slot.position, 28); }) &&
           std::ranges::count_if(plan.plants, [&](const auto& plant) {
               return plant.kind != world::PlantKind::Grass && isNear(plant.position, reach);
           }) <= 1;
}

// Where fewest trees stand beside the road.
void AddDeer(SceneObject& root, const world::TilePlan& plan) {
    constexpr float fromRoad = 5.5f, step = 12.0f, end = 160.0f; // metres
    constexpr Vector2 clearing{22.0f, 3.0f};
    std::optional<Vector3> best;
    Quaternion turn;
    std::ptrdiff_t fewest = 1'000;
    for (float along = end; along < plan.GetRoad(0).curve.GetLength() - end; along += step) {
        for (const float side : {-1.0f, 1.0f}) {
            const Vector3 place = plan.Beside(0, along, side * (plan.GetEdge(0, along, side) + fromRoad));
            const auto trees = std::ranges::count_if(plan.plants, [&](const auto& plant) {
                return plant.kind != world::PlantKind::Grass && Distance(plant.position, place) < 0.5f * clearing.x;
            });
            if (trees < fewest && plan.GetSteepness(FromAbove(place)) < 0.3f) {
                fewest = trees;
                best = plan.OnGround(FromAbove(place));
                turn = plan.LookAlong(0, along, 1) * Quaternion::Euler(0, 90, 0);
            }
        }
    }
    if (!best) {
        return; // it is steep everywhere
    }
    SceneObject& pasture = root.AddChild("Clearing");
    pasture.SetLocalPose(*best, turn);
    auto& deer = pasture.AddComponent<CowManager>();
    deer.kind = Grazer::Deer;
    deer.cowCount = 5;
    deer.planeSize = clearing;
    deer.keepsApart = 3.0f;
}

// One beside the first road, where there is room.
void AddPasture(SceneObject& root) {
    constexpr float fromRoad = 10.5f, step = 40.0f; // metres
    const Ref<world::PlannedTile> tile = root.GetComponent<world::PlannedTile>();
    if (!tile || tile->plan->roads.empty()) {
        return;
    }
    const world::TilePlan& plan = *tile->plan;
    if (plan.description.woods > 0.5f) {
        return AddDeer(root, plan);
    }
    for (float along = step; along < plan.GetRoad(0).curve.GetLength() - step; along += step) {
        for (const float side : {-1.0f, 1.0f}) {
            const Vector3 place = plan.Beside(0, along, side * (plan.GetEdge(0, along, side) + fromRoad));
            if (!plan.IsInTown(0, along) && IsFree(plan, place)) {
                SceneObject& pasture = root.AddChild("Pasture");
                pasture.SetLocalPose(plan.OnGround(FromAbove(place)),
                                     plan.LookAlong(0, along, 1) * Quaternion::Euler(0, 90, 0));
                pasture.AddComponent<CowManager>();
                return;
            }
        }
    }
}

std::string WatchCows(const std::vector<std::string>& words) {
    const std::string kind = words.empty() ? "Cow" : words[0];
    const auto all = Scenes::FindAll<CowAIController>();
    const auto found = std::ranges::find(all, kind, [](const auto& each) { return each->parts.body->GetName(); });
    if (found == all.end()) {
        return "There are none.";
    }
    const CowAIController* cow = found->Get();
    SceneObject& eye = Camera::GetMain()->GetObject();
    eye.SetPosition(cow->GetObject().TransformPoint({3.5f, 1.8f, 4.5f}));
    eye.LookAt(cow->GetObject().GetPosition() + Vector3{0, 0.8f, 0});
    return Format("{0} at {1:F0} {2:F0}", kind, cow->GetObject().GetPosition().x, cow->GetObject().GetPosition().z);
}

} // namespace

void CowManager::Register() {
    Console::Add("cows.watch", "[Deer]: shows a cow beside the road, or a deer; they come two seconds after the start",
                 WatchCows);
    [[maybe_unused]] static const Token listener = Resources::OnTemplateBuilt.Add(&AddPasture);
}

} // namespace people
