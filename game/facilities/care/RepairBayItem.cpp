#include "game/facilities/care/RepairBayItem.h"

#include "engine/assets/Resources.h"
#include "engine/audio/Synthesis.h"
#include "game/facilities/stops/MapMark.h"
#include "game/facilities/stops/StopMarker.h"
#include "game/people/figures/FigureDriver.h"
#include "game/people/figures/Figures.h"
#include "game/world/tiles/TilePlan.h"
#include "game/world/tiles/TileTemplates.h"

using namespace engine;

namespace facilities {

COMPONENT_CODE(RepairBayItem)

namespace {

constexpr Vector2 boxSize{3.4f, 13.0f}; // metres, across and along

// In the lane nearer to the road, between its two bays.
void AddBay(SceneObject& workshop, const world::TilePlan& plan, const world::PlannedForecourt& yard) {
    const Vector3 between = (yard.bays.at(0).position + yard.bays.at(1).position) * 0.5f;
    SceneObject& bay = workshop.AddChild("Repair Bay");
    bay.SetPose(plan.Lift({between.x, between.z}), yard.bays.at(0).rotation);
    auto& item = bay.AddComponent<RepairBayItem>();
    item.stopMarker = &StopMarker::Add(bay, boxSize);
}

void AddMechanic(SceneObject& workshop, const world::PlannedForecourt& yard) {
    SceneObject& mechanic = workshop.AddChild("Mechanic");
    mechanic.SetPose(yard.position + yard.rotation * Vector3{0.3f, world::footpathHeight, -0.6f},
                     yard.rotation * Quaternion::Euler(0, 90, 0));
    people::Figures::Add(mechanic, people::Figure::Conductor, 1);
    mechanic.AddComponent<people::FigureDriver>();
}

void AddWorkshops(SceneObject& root) {
    const Ref<world::PlannedTile> tile = root.GetComponent<world::PlannedTile>();
    if (!tile) {
        return;
    }
    for (const world::PlannedForecourt& yard : tile->plan->forecourts) {
        if (yard.kind == world::ForecourtKind::Workshop) {
            SceneObject& workshop = root.AddChild("Workshop");
            SceneObject& mark = workshop.AddChild("Mark");
            mark.SetPosition(yard.position);
            MapMark::Add(mark, MapMarkKind::Repair);
            AddBay(workshop, *tile->plan, yard);
            AddMechanic(workshop, yard);
        }
    }
}

} // namespace

void RegisterWorkshops() {
    [[maybe_unused]] static const Token listener = Resources::OnTemplateBuilt.Add(&AddWorkshops);
    // A nut runner, twice, and the hammer.
    Resources::Register("Sounds/Care/Repair", [] {
        Sound work(2.0f);
        for (const float start : {0.0f, 0.5f}) {
            Sound runner(0.4f);
            runner.AddTone(140, 0.5f, Wave::Square).AddNoise(0.3f, 5).HighPass(200).LowPass(3200).Fade(0.02f, 0.08f);
            work.Add(runner, start, 0.5f);
        }
        for (const float start : {1.05f, 1.35f, 1.65f}) {
            Sound blow(0.3f);
            blow.AddTone(620, 0.5f).AddTone(1730, 0.35f).AddTone(2890, 0.2f).Decay(0.07f).AddNoise(0.05f, 3);
            work.Add(blow, start, 0.8f);
        }
        return work.Normalize(0.4f).ToClip("Repair");
    });
}

} // namespace facilities
