#include "game/facilities/fuel/PetrolBunkItem.h"

#include "engine/audio/Synthesis.h"
#include "engine/maths/Flat.h"
#include "game/facilities/buses/AIBusFacility.h"
#include "game/facilities/buses/YardBerth.h"
#include "game/facilities/fuel/FuelHose.h"
#include "game/facilities/stops/MapMark.h"
#include "game/facilities/stops/StopMarker.h"
#include "game/people/figures/Residents.h"
#include "game/world/tiles/TilePlan.h"
#include "game/world/tiles/YardKinds.h"

#include <algorithm>

using namespace engine;
using world::PlannedForecourt;

namespace facilities {

COMPONENT_CODE(PetrolBunkItem)

// The filler is where the pump is, on the side that it sees.
void PetrolBunkItem::Connect(const SceneObject& vehicle, Vector3 size) {
    const float height = std::min(size.y * 0.5f, 1.0f), reach = size.z * 0.25f; // metres from the vehicle's middle
    const Vector3 pump = vehicle.InverseTransformPoint(hose->GetObject().GetPosition());
    const float side = pump.x < 0.0f ? -0.5f : 0.5f;
    hose->Reach(vehicle.TransformPoint({side * size.x, height, std::clamp(pump.z, -reach, reach)}));
}

void PetrolBunkItem::Disconnect() { hose->HangUp(); }

namespace {

// The pump in the middle of the platform serves the lanes on both of its sides.
PetrolBunkItem& AddPump(SceneObject& station, const world::TilePlan& plan, const PlannedForecourt& court,
                        std::size_t firstBay) {
    const Vector3 between = (court.bays.at(firstBay).position + court.bays.at(firstBay + 1).position) * 0.5f;
    const Vector3 middle = plan.Lift(FromAbove(between));
    SceneObject& pump = station.AddChild("Pump");
    pump.SetPose(middle, court.bays.at(firstBay).rotation);
    auto& item = pump.AddComponent<PetrolBunkItem>();
    item.stopMarker = &StopMarker::Add(pump);

    SceneObject& hose = pump.AddChild("Hose");
    const Vector3 foot = court.position + Vector3{0.0f, world::footpathHeight, 0.0f};
    const Vector3 aside = (middle - court.position).Normalized();
    hose.SetPose(foot, Quaternion::LookRotation(aside));
    item.hose = &hose.AddComponent<FuelHose>();
    return item;
}

// The staff waits beside the pumps and at the wash; guests are at the shop, and their places are measured from it.
void AddPeople(SceneObject& station, const PlannedForecourt& court) {
    namespace animations = people::animations;
    using people::Figure;
    SceneObject& platform = station.AddChild("Platform");
    platform.SetPose(court.position + Vector3{0, world::footpathHeight, 0}, court.rotation);
    people::AddResident(platform, {Figure::Conductor, 2, {0.5f, 0, 1.3f}, 160});
    people::AddResident(platform, {Figure::Conductor, 5, {-0.5f, 0, -8.4f}, 215, {animations::readPhone}});
    people::AddResident(platform, {Figure::Conductor, 1, {-0.5f, 0, world::yard::wash + 6.5f}, 235});

    constexpr float counter = 4.3f; // metres from the middle of the shop
    SceneObject& shop = station.AddChild("Shop");
    shop.SetPose(court.building.position + Vector3{0, world::footpathHeight, 0}, court.building.rotation);
    people::AddResident(shop, {Figure::Youth, 3, {-2.4f, 0, counter}, 200, {animations::eating, animations::talk}});
    people::AddResident(shop,
                        {Figure::Uncle, 6, {-1.5f, 0, counter + 0.2f}, 235, {animations::talk, animations::eating}});
}

void AddFuelStation(SceneObject& root, const world::TilePlan& plan, const PlannedForecourt& court) {
    SceneObject& station = root.AddChild("Fuel Station");
    SceneObject& mark = station.AddChild("Mark");
    mark.SetPosition(court.position);
    MapMark::Add(mark, MapMarkKind::Fuel);
    AddPump(station, plan, court, 0);
    PetrolBunkItem& outer = AddPump(station, plan, court, 2);
    AddPeople(station, court);
    auto& others = station.AddComponent<AIPetrolBunk>();
    others._stop = {AddYardBerth(station, plan, court, -3.0f, 20.0f)};
    others.pump = &outer;
}

} // namespace

void RegisterFuelStations() {
    [[maybe_unused]] static const Token listener = world::FitYards(world::ForecourtKind::FuelStation, &AddFuelStation);
    // A motor hums, the fuel gushes, and the counter ticks.
    AudioClip::Register("Sounds/Fuel/Pump", [] {
        constexpr float length = 2.0f, overlap = 0.2f, gush = 0.25f, tick = 0.2f; // seconds
        Sound pump(length + overlap);
        pump.AddTone(100, 0.28f, Wave::Saw).AddTone(150, 0.12f, Wave::Triangle).AddTone(300, 0.1f).LowPass(1100);
        pump.Add(Sound(length + overlap).AddNoise(0.5f, 7).HighPass(350).LowPass(1800), 0.0f, 0.55f);
        pump.MakeSeamless(overlap);
        for (int i = 0; i < 8; ++i) {
            const float tone = 420.0f + 45.0f * static_cast<float>(i * 5 % 8);
            Sound bubble(gush);
            bubble.AddSweep(tone, tone * 1.5f, 0.35f)
                .Add(Sound(gush).AddNoise(0.5f, 20 + i).HighPass(500).LowPass(2200));
            pump.AddRound(bubble.Fade(0.06f, 0.16f), gush * static_cast<float>(i), 0.4f);
        }
        for (int i = 0; i < 10; ++i) {
            pump.AddRound(Sound(0.03f).AddTone(2300, 0.5f).AddNoise(0.2f, 9).Decay(0.012f),
                          tick * static_cast<float>(i), 0.35f);
        }
        return pump.Normalize(0.45f).ToClip("Pump");
    });
    // The nozzle shuts as the tank is full.
    AudioClip::Register("Sounds/Fuel/Nozzle", [] {
        Sound click(0.3f);
        click.AddTone(900, 0.4f, Wave::Square).AddTone(2100, 0.3f).Decay(0.09f).AddNoise(0.1f, 3).Fade(0.001f, 0.25f);
        return click.Normalize(0.6f).ToClip("Nozzle");
    });
}

} // namespace facilities
