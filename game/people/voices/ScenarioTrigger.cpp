/*
 * Places invisible volumes on the road that announce a scenario when the player's bus drives into
 * one. Register hooks MarkTile to the building of templates, and MarkTile reads the tile's plan to
 * decide where volumes go. Each volume raises its id through BusEvents and then removes itself.
 * Templates built before Register get none.
 */
#include "game/people/voices/ScenarioTrigger.h"

#include "engine/assets/Resources.h"
#include "game/foundation/Layers.h"
#include "game/vehicle/BusEvents.h"
#include "game/world/tiles/TilePlan.h"
#include "game/world/tiles/TileTemplates.h"

using engine::SceneObject;
using engine::Vector3;

namespace people {

COMPONENT_CODE(ScenarioTrigger)

void ScenarioTrigger::WhenTriggerEntered(engine::Collider& other) {
    // Other traffic passes through without using it up. The event comes before Destroy because the
    // id belongs to this component.
    if (other.GetObject().GetLayer() == static_cast<int>(foundation::Layer::Player)) {
        vehicle::BusEvents::OnScenarioTriggered.Raise(scenarioID);
        Destroy();
    }
}

namespace {

constexpr float bothCarriageways = 34.0f; // metres across
constexpr float oneLane = 4.0f;

void AddTrigger(SceneObject& parent, Vector3 position, engine::Quaternion rotation, float width, const char* scenario) {
    const Vector3 size{width, 4, 4};
    SceneObject& place = parent.AddChild("Scenario");
    place.SetPose(position, rotation);
    auto& volume = place.AddComponent<engine::BoxCollider>();
    // The box is raised by half its height, 2 of 4 metres, so that it stands on the given position
    // instead of sinking halfway into the road.
    volume.SetBox({0, size.y * 0.5f, 0}, size);
    volume.SetTrigger(true);
    place.AddComponent<ScenarioTrigger>().scenarioID = scenario;
}

void MarkTile(SceneObject& root) {
    // Templates of other things are built too; without a planned tile there is nothing to mark.
    const engine::Ref<world::PlannedTile> tile = root.GetComponent<world::PlannedTile>();
    if (!tile) {
        return;
    }
    const world::TilePlan& plan = *tile->plan;
    for (const world::PlannedToll& toll : plan.tolls) {
        AddTrigger(root, toll.position, toll.rotation, bothCarriageways, "TollPlaza");
    }
    for (const world::PlannedForecourt& court : plan.forecourts) {
        if (court.kind == world::ForecourtKind::Weighbridge) {
            for (const std::size_t bay : {1u, 3u}) { // the front one of each lane has the scale
                // The bays are counted from 0, and at() throws if a weighbridge is planned with
                // fewer than four.
                AddTrigger(root, court.bays.at(bay).position, court.bays.at(bay).rotation, oneLane, "Weighbridge");
            }
        }
    }
    if (plan.description.type == world::TerrainType::CityInHill) {
        // Halfway along the first road of the plan, which therefore must have at least one.
        const float middle = plan.roads.front().curve.GetLength() * 0.5f;
        AddTrigger(root, plan.Beside(0, middle, 0), plan.LookAlong(0, middle, 1), bothCarriageways, "Hills");
    }
}

} // namespace

void ScenarioTrigger::Register() {
    // As a static local it is made on the first call only, so calling Register again adds no
    // second listener and no doubled volumes.
    [[maybe_unused]] static const engine::Token listener = engine::Resources::OnTemplateBuilt.Add(&MarkTile);
}

} // namespace people
