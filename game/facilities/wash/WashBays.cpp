// Puts a WashRigAnimator into each fuel station: its gantry on the rails behind the outer pumps.

#include "engine/assets/Resources.h"
#include "engine/audio/Synthesis.h"
#include "game/facilities/stops/MapMark.h"
#include "game/facilities/stops/StopMarker.h"
#include "game/facilities/wash/WashRigAnimator.h"
#include "game/world/dressing/Roof.h"
#include "game/world/tiles/TilePlan.h"
#include "game/world/tiles/YardKinds.h"
#include "game/world/tiles/dressing/TileStock.h"
#include "game/world/tiles/dressing/WashBay.h"

using namespace engine;
namespace washBay = world::washBay;

namespace facilities {

namespace {

// Adds an empty object as a marker. The animator reads its local position, so its parent must be
// that of the object which moves to it.
SceneObject& AddPoint(SceneObject& parent, const char* name, Vector3 place) {
    SceneObject& point = parent.AddChild(name);
    point.SetLocalPosition(place);
    return point;
}

void AddGantry(SceneObject& bay, WashRigAnimator& rig) {
    const world::TileStock& stock = world::TileStock::Get();
    // Stands at the front end, where Play begins and ends its passes; elsewhere it would jump when
    // a wash starts.
    SceneObject& gantry = stock.washGantry.Place(bay, {0, 0, washBay::reach}, Quaternion::Identity());
    world::Roof& roof = gantry.AddComponent<world::Roof>();
    roof.bounds = stock.washGantry.bounds;
    roof.isOpen = true;
    rig.gantry = &gantry;
    // WashRigAnimator switches these off during a wash and on again after it.
    rig.rigColliders = gantry.GetComponents<Collider>();
    // Both ends hang on the bay, not on the gantry, or they would travel along with it.
    rig.frontPoint = &AddPoint(bay, "Front", {0, 0, washBay::reach});
    rig.backPoint = &AddPoint(bay, "Back", {0, 0, -washBay::reach});
    // One name on each face; the one at the back is turned by 180 degrees to be read from that
    // side.
    for (const float side : {-1.0f, 1.0f}) {
        stock.washName.PlaceWithoutColliders(gantry, {0, washBay::name, side * washBay::face},
                                             Quaternion::Euler(0, side > 0 ? 0.0f : 180.0f, 0));
    }
}

// Needs rig.gantry, so AddGantry comes first. Everything here is a child of the gantry and rides
// with it.
void AddBrushes(WashRigAnimator& rig) {
    constexpr float aside = 1.74f, middle = 2.0f; // metres
    constexpr float upperAt = -0.35f, sidesAt = 0.3f;
    const world::TileStock& stock = world::TileStock::Get();
    SceneObject& gantry = *rig.gantry;
    SceneObject& holder = stock.washCarriage.PlaceWithoutColliders(gantry, {0, washBay::parked, upperAt}, {});
    rig.topBrushHolder = &holder;
    // A child of its own, so that the brush can spin while its carriage only goes up and down. The
    // model sits one level deeper, which keeps its quarter turn out of the spin.
    rig.topBrush = &holder.AddChild("Upper Brush");
    stock.washUpperBrush.PlaceWithoutColliders(*rig.topBrush, {}, Quaternion::Euler(0, 90, 0));
    // The height here is only a start; FitTo replaces it to suit the roof of a bus.
    rig.topBrushTopPoint = &AddPoint(gantry, "Top", {0, 3.5f, upperAt});
    rig.topBrushBottomPoint = &AddPoint(gantry, "Bottom", {0, 1.1f, upperAt});
    const auto addSide = [&](float side) {
        // Tipped by 90 degrees to stand upright, which is why the animator spins the side brushes
        // about their own z axis.
        return &stock.washSideBrush.PlaceWithoutColliders(gantry, {side * aside, middle, sidesAt},
                                                          Quaternion::Euler(-90, 0, 0));
    };
    rig.leftSideBrush = addSide(-1.0f);
    rig.rightSideBrush = addSide(1.0f);
}

// `way` is where it points.
Particles& AddSpray(WashRigAnimator& rig, Vector3 place, Vector3 way, Vector3 reach) {
    SceneObject& nozzles = rig.gantry->AddChild("Spray");
    // A look rotation needs an up direction that is not parallel to the way, so a spray pointing
    // down takes forward instead.
    nozzles.SetLocalPose(place, Quaternion::LookRotation(way, way.y < 0 ? Vector3::Forward() : Vector3::Up()));
    auto& spray = nozzles.AddComponent<Particles>();
    spray.reach = reach;
    // In this list it starts and stops with the others.
    rig.sprays.push_back(&spray);
    return spray;
}

void MakeWater(Particles& spray) {
    // Fast and short-lived: at 5 metres a second for 0.45 seconds, a drop gets about 2.25 metres.
    spray.rate = 110.0f;
    spray.lifetime = 0.45f;
    spray.speed = 5.0f;
    spray.spread = 0.25f;
    spray.startSize = 0.05f;
    spray.endSize = 0.22f;
    spray.stretch = 0.03f;
    spray.color = Color(0.86f, 0.93f, 1.0f, 0.8f);
}

// It clings to the bus and slides down.
void MakeFoam(Particles& spray) {
    // Slow and long-lived: 0.25 metres a second over 2.4 seconds is some 0.6 metres, with little
    // gravity to pull it down.
    spray.rate = 95.0f;
    spray.lifetime = 2.4f;
    spray.speed = 0.25f;
    spray.spread = 1.0f;
    spray.gravity = 0.03f;
    spray.startSize = 0.26f;
    spray.endSize = 0.07f;
    spray.color = Color(0.95f, 0.98f, 1.0f, 1.6f);
}

void AddSprays(WashRigAnimator& rig) {
    constexpr float behind = -0.62f; // where the pipes are
    for (const float side : {-1.0f, 1.0f}) {
        // Water points inwards from 2.1 metres out on either side; the foam below starts further
        // in, at 1.36, and points outwards.
        MakeWater(AddSpray(rig, {side * 2.1f, 2.1f, behind}, {-side, 0, 0}, {0, 1.6f, 0}));
        MakeFoam(AddSpray(rig, {side * 1.36f, 1.9f, 0}, {side, 0, 0}, {0.4f, 1.3f, 0}));
    }
    MakeWater(AddSpray(rig, {0, 4.9f, behind}, Vector3::Down(), {1.3f, 0, 0}));
}

// The order matters: brushes and sprays are hung on the gantry, so it must exist before them.
void AddBay(SceneObject& root, const world::PlannedBay& place) {
    SceneObject& bay = root.AddChild("Wash Bay");
    bay.SetPose(place.position, place.rotation);
    auto& rig = bay.AddComponent<WashRigAnimator>();
    // The bay's own origin is the place for the bus; gantry, end points and sprays are laid out
    // around it.
    rig.busPoint = &bay;
    rig.stopMarker = &StopMarker::Add(bay);
    rig.markerVisuals = {&rig.stopMarker->paint->GetObject()};
    AddGantry(bay, rig);
    AddBrushes(rig);
    AddSprays(rig);
    rig.washAudio = &bay.AddComponent<AudioSource>();
    // The name must match the one under which RegisterWashBays registers the clip.
    rig.washAudio->clip = Resources::Load<AudioClip>("Sounds/Care/Wash");
    rig.washAudio->loops = true;
    // Fully spatial, so that it is heard from the bay.
    rig.washAudio->spatialBlend = 1.0f;
    rig.washAudio->nearDistance = 15.0f;
}

// On the map it lies where one drives out, as the mark of the pumps would cover it.
void AddMark(SceneObject& root, const world::TilePlan& plan, const world::PlannedForecourt& court) {
    SceneObject& mark = root.AddChild("Wash Mark");
    mark.SetPosition(plan.InYard(court, 2 * world::yard::wash, world::yard::middle));
    MapMark::Add(mark, MapMarkKind::Wash);
}

void AddWashBay(SceneObject& root, const world::TilePlan& plan, const world::PlannedForecourt& court) {
    AddMark(root, plan, court);
    AddBay(root, court.washBay);
}

} // namespace

void RegisterWashBays() {
    // Water rushes, a motor hums, and the brushes beat on the panels.
    AudioClip::Register("Sounds/Care/Wash", [] {
        // The sound is made 0.2 seconds longer than the loop, as MakeSeamless uses up the overlap
        // to join end and beginning.
        constexpr float length = 3.0f, overlap = 0.2f, turn = 0.2f; // seconds
        Sound wash(length + overlap);
        wash.AddNoise(0.5f, 5).HighPass(500).LowPass(3800).LowPass(5200);
        wash.Add(Sound(length + overlap).AddTone(90, 0.2f, Wave::Saw).AddTone(180, 0.1f).LowPass(900));
        wash.MakeSeamless(overlap);
        // Fifteen beats at 0.2 seconds fill the 3 seconds exactly, so the rhythm runs on across
        // the loop. They are added after the seam is made, or the blending would touch them as
        // well.
        for (int i = 0; i < 15; ++i) {
            const Sound beat =
                Sound(0.19f).AddNoise(1.0f, 9 + i).HighPass(120).LowPass(800).LowPass(1200).Fade(0.04f, 0.13f);
            wash.AddRound(beat, turn * static_cast<float>(i), i % 2 == 0 ? 1.9f : 1.5f);
        }
        return wash.Normalize(0.5f).ToClip("Wash");
    });
    // Static, so the token is kept for the rest of the program and a second call of this function
    // does not fit the bays twice.
    [[maybe_unused]] static const Token listener = world::FitYards(world::ForecourtKind::FuelStation, &AddWashBay);
}

} // namespace facilities
