#include "game/facilities/care/RepairBayItem.h"

#include "engine/audio/Synthesis.h"
#include "engine/maths/Flat.h"
#include "game/facilities/stops/MapMark.h"
#include "game/facilities/stops/StopMarker.h"
#include "game/people/figures/Residents.h"
#include "game/world/tiles/TilePlan.h"
#include "game/world/tiles/YardKinds.h"

using namespace engine;

namespace facilities {

COMPONENT_CODE(RepairBayItem)

namespace {

// On the map it lies where one drives in, as the mark of the pumps would cover it.
void AddMark(SceneObject& workshop, const world::TilePlan& plan, const world::PlannedForecourt& yard) {
    SceneObject& mark = workshop.AddChild("Mark");
    mark.SetPosition(plan.InYard(yard, 2 * world::yard::repair, world::yard::middle));
    MapMark::Add(mark, MapMarkKind::Repair);
}

void AddBay(SceneObject& workshop, const world::TilePlan& plan, const world::PlannedBay& planned) {
    SceneObject& bay = workshop.AddChild("Repair Bay");
    bay.SetPose(plan.Lift(FromAbove(planned.position)), planned.rotation);
    auto& item = bay.AddComponent<RepairBayItem>();
    item.stopMarker = &StopMarker::Add(bay);
}

// Between the lanes.
void AddMechanics(SceneObject& workshop, const world::TilePlan& plan, const world::PlannedForecourt& yard) {
    namespace animations = people::animations;
    using people::Figure;
    using world::yard::repair;
    SceneObject& platform = workshop.AddChild("Platform");
    platform.SetPose(plan.InYard(yard, repair, world::yard::middle) + Vector3{0, world::footpathHeight, 0},
                     plan.LookThrough(yard, repair));
    people::AddResident(platform, {Figure::Conductor, 1, {0.4f, 0, -0.7f}, 80});
    people::AddResident(platform, {Figure::Youth, 4, {-0.5f, 0, 1.0f}, 200, {animations::talk, animations::readPhone}});
}

void AddWorkshop(SceneObject& root, const world::TilePlan& plan, const world::PlannedForecourt& station) {
    SceneObject& workshop = root.AddChild("Workshop");
    AddMark(workshop, plan, station);
    AddBay(workshop, plan, station.repairBay);
    AddMechanics(workshop, plan, station);
}

} // namespace

void RegisterWorkshops() {
    [[maybe_unused]] static const Token listener = world::FitYards(world::ForecourtKind::FuelStation, &AddWorkshop);
    // A nut runner, twice, and the hammer.
    AudioClip::Register("Sounds/Care/Repair", [] {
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
