#include "game/facilities/care/RepairBayItem.h"

#include "engine/assets/Resources.h"
#include "engine/audio/Synthesis.h"
#include "engine/maths/Flat.h"
#include "game/facilities/stops/MapMark.h"
#include "game/facilities/stops/StopMarker.h"
#include "game/people/figures/Residents.h"
#include "game/world/tiles/TilePlan.h"
#include "game/world/tiles/YardKinds.h"
#include "game/world/vehicles/RoadVehicles.h"

using namespace engine;

namespace facilities {

COMPONENT_CODE(RepairBayItem)

namespace {

// In the lane nearer to the road, between its two bays.
void AddBay(SceneObject& workshop, const world::TilePlan& plan, const world::PlannedForecourt& yard) {
    const Vector3 between = (yard.bays.at(0).position + yard.bays.at(1).position) * 0.5f;
    SceneObject& bay = workshop.AddChild("Repair Bay");
    bay.SetPose(plan.Lift(FromAbove(between)), yard.bays.at(0).rotation);
    auto& item = bay.AddComponent<RepairBayItem>();
    item.stopMarker = &StopMarker::Add(bay);
}

// Between the lanes and before the hall, where a car is being mended.
void AddMechanics(SceneObject& workshop, const world::PlannedForecourt& yard) {
    namespace animations = people::animations;
    using people::Figure;
    SceneObject& platform = workshop.AddChild("Platform");
    platform.SetPose(yard.position + Vector3{0, world::footpathHeight, 0}, yard.rotation);
    people::AddResident(platform, {Figure::Conductor, 1, {0.3f, 0, -0.6f}, 90});
    people::AddResident(platform, {Figure::Youth, 4, {-0.6f, 0, -3.9f}, 10, {animations::talk, animations::readPhone}});

    constexpr float before = 6.6f; // metres from the middle of the hall
    SceneObject& hall = workshop.AddChild("Hall");
    hall.SetPose(yard.building.position + Vector3{0, world::footpathHeight, 0}, yard.building.rotation);
    world::ParkVehicle(hall, world::VehicleKind::Hatchback, {2.6f, 0, before}, Quaternion::Euler(0, 192, 0), 11);
    people::AddResident(hall, {Figure::Conductor, 3, {1.2f, 0, before - 1.9f}, 60, {animations::talk}});
    people::AddResident(
        hall, {Figure::Uncle, 1, {0.6f, 0, before - 0.6f}, 130, {animations::talk, animations::talkOnMobile}});
}

void AddWorkshop(SceneObject& root, const world::TilePlan& plan, const world::PlannedForecourt& yard) {
    SceneObject& workshop = root.AddChild("Workshop");
    SceneObject& mark = workshop.AddChild("Mark");
    mark.SetPosition(yard.position);
    MapMark::Add(mark, MapMarkKind::Repair);
    AddBay(workshop, plan, yard);
    AddMechanics(workshop, yard);
}

} // namespace

void RegisterWorkshops() {
    [[maybe_unused]] static const Token listener = world::FitYards(world::ForecourtKind::Workshop, &AddWorkshop);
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
