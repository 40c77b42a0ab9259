/*
 * Builds the templates from which AI vehicles are copied. RegisterVehicleTemplates files a builder
 * under a path for each kind, and the load functions ask for the same paths. BuildVehicle puts the
 * parts together from the shapes and class data of the world; a truck also gets a trailer, a
 * second body on a joint that the truck's controller looks after. The order within BuildVehicle
 * counts, because later parts look up earlier ones.
 */
#include "game/ai_vehicles/AIVehicleBuilder.h"

#include "engine/assets/Resources.h"
#include "engine/physics/Joint.h"
#include "game/ai_vehicles/looks/VehicleAppearance.h"
#include "game/ai_vehicles/modules/VehicleLampModule.h"
#include "game/ai_vehicles/modules/VehicleSoundModules.h"
#include "game/ai_vehicles/physics/TrailerChoice.h"
#include "game/ai_vehicles/physics/Underside.h"
#include "game/ai_vehicles/senses/VehicleSensor.h"
#include "game/foundation/Layers.h"
#include "game/world/lamps/LightBeam.h"
#include "game/world/vehicles/VehicleClasses.h"

#include <algorithm>

namespace ai_vehicles {

using engine::Resources;
using engine::SceneObject;
using engine::Vector3;
using world::VehicleKind;

namespace {

constexpr const char* truckWithTrailer = "Traffic/Truck With Trailer";

std::string GetTemplatePath(VehicleKind kind) { return "Traffic/" + std::string(engine::ToText(kind)); }

// A mass of exactly 3500 still counts as light.
bool IsHeavy(VehicleKind kind) { return world::VehicleClasses::Get(kind).mass > 3500; }

std::vector<WheelData> PlaceWheels(const world::VehicleAxles& axles, bool isHeavy) {
    std::vector<WheelData> wheels;
    const auto add = [&](Vector3 hub, WheelPosition position) {
        const WheelData wheel{hub, position, axles.wheelRadius, isHeavy ? 0.22f : 0.16f};
        wheels.push_back(wheel);
        // A hub beside the middle stands for a pair: x = 0.8 gives wheels at 0.8 and -0.8. A hub
        // at exactly 0 gives a single wheel, as on a two-wheeler.
        if (hub.x != 0) {
            wheels.push_back(wheel);
            wheels.back().mount.x = -hub.x;
        }
    };
    add(axles.front, WheelPosition::Front);
    add(axles.rear, WheelPosition::Back);
    return wheels;
}

// Clear of kerbs and humps, which the wheels take.
void AddHull(SceneObject& object, const world::ColliderBox& box, float wheelRadius) {
    // The top of the box stays and its underside moves up to the clearance. A box from 0 to 3 m
    // with wheels of 0.5 m becomes one from 0.5 to 3 m: centre 1.75, height 2.5. Small wheels
    // still leave 0.3 m.
    const float clearance = std::max(wheelRadius, 0.3f);
    const float top = box.center.y + box.size.y * 0.5f;
    object.AddComponent<engine::BoxCollider>().SetBox({box.center.x, (top + clearance) * 0.5f, box.center.z},
                                                      {box.size.x, top - clearance, box.size.z});
    object.AddComponent<Underside>();
}

// A truck tows it. It lies below the truck, so that both come and go together.
void AddTrailer(SceneObject& truck) {
    constexpr float mass = 6000; // kg
    SceneObject& trailer = truck.AddChild("Trailer");
    // Brings both hitches to the same point, so the joint starts without a pull. With the truck's
    // at z = -3 and the trailer's at z = 4, the trailer lies at -7 and its hitch at -7 + 4 = -3.
    trailer.SetLocalPosition(world::truckHitch - world::trailerHitch);
    engine::Body& body = trailer.AddComponent<engine::Body>();
    body.mass = mass;
    AddHull(trailer, world::GetTrailerBox(), world::GetTrailerAxles().wheelRadius);
    body.SetCenterOfMass({0, 1.1f, -0.05f});
    auto& hitch = trailer.AddComponent<engine::BallJoint>();
    hitch.anchor = world::trailerHitch;
    hitch.connectedBody = truck.GetComponent<engine::Body>();

    // Looked up before the trailer gets a VehicleAppearance of its own. The trailer is a child of
    // the truck, so a later search could come upon the wrong one.
    const auto look = truck.GetComponentInChildren<VehicleAppearance>(true);
    look->trailer = &world::PlaceTrailer(trailer, {}).AddComponent<VehicleAppearance>();
    look->trailer->kind = VehicleKind::Truck;
    auto& controller = *truck.GetComponent<PhysicsVehicleController>();
    // The trailer has no controller: the truck's gets its body and wheels.
    controller.trailerBody = &body;
    controller.trailerWheels = PlaceWheels(world::GetTrailerAxles(), true);
}

// One for both headlamps, in the middle of the nose.
void AddHeadlightBeam(SceneObject& root, VehicleKind kind) {
    constexpr float lampHeight = 0.75f;
    const world::ColliderBox box = world::GetVehicleBox(kind);
    auto& beam = root.AddComponent<world::LightBeam>();
    // The front face of the box: with its centre at 0.2 and a length of 4.4 m, the lamp sits at z
    // = 2.4.
    beam.lamp = {0.0f, lampHeight, box.center.z + 0.5f * box.size.z};
    beam.startRadius = 0.35f * box.size.x;
    beam.SetEnabled(false); // until it gets dark
}

} // namespace

void BuildVehicle(SceneObject& root, VehicleKind kind) {
    engine::Body& body = root.AddComponent<engine::Body>();
    body.mass = world::VehicleClasses::Get(kind).mass;
    AddHull(root, world::GetVehicleBox(kind), world::GetAxles(kind).wheelRadius);
    SceneObject& look = world::PlaceVehicle(root, kind, {}, {}, {});
    look.AddComponent<VehicleAppearance>().kind = kind;
    if (kind == VehicleKind::Truck) {
        root.AddComponent<TrailerChoice>();
    }
    auto& controller = root.AddComponent<PhysicsVehicleController>();
    controller.wheels = PlaceWheels(world::GetAxles(kind), IsHeavy(kind));
    controller.performance = MakePerformance(kind);
    root.AddComponent<VehicleLampModule>();
    AddHeadlightBeam(root, kind);
    AddVehicleSounds(root, kind);
    root.AddComponent<VehicleSensor>();
    // Every truck is built with a trailer, whichever template it comes from; the templates differ
    // in the share of TrailerChoice.
    if (kind == VehicleKind::Truck) {
        AddTrailer(root);
    }
    // Comes last, so that the trailer and all other children get the layer, too.
    root.SetLayerOfTree(static_cast<int>(foundation::Layer::AIVehicle));
}

VehiclePerformanceProfile MakePerformance(VehicleKind kind) {
    const world::VehicleClass& type = world::VehicleClasses::Get(kind);
    // The casts below cut off fractions: a top speed of 52.7 becomes 52.
    return {.maxSteer = 40.0f, // as far as its wheels are drawn to turn
            .minPossibleSpeed = static_cast<int>(type.topSpeeds.x),
            .maxPossibleSpeed = static_cast<int>(type.topSpeeds.y),
            .accelerationTime = type.secondsToTopSpeed,
            .brakingG = type.braking,
            .steeringTime = IsHeavy(kind) ? 2.0f : 1.5f,
            .corneringG = type.bends,
            .comHeightOffset = IsHeavy(kind) ? -0.4f : -0.2f,
            .rollDamping = 1.5f}; // a scooter that swings back too late falls over
}

engine::Ref<SceneObject> LoadVehicleTemplate(VehicleKind kind) {
    // Registration uses GetTemplatePath as well, so the two paths can't drift apart.
    return Resources::LoadTemplate(GetTemplatePath(kind));
}

engine::Ref<SceneObject> LoadTruckWithTrailerTemplate() { return Resources::LoadTemplate(truckWithTrailer); }

void RegisterVehicleTemplates() {
    RegisterVehicleSounds();
    for (VehicleKind kind : engine::EnumValues<VehicleKind>()) {
        // Captures kind by value, as the builder may run when the loop is long over. A new kind
        // gets its template without a change here.
        Resources::RegisterTemplate(GetTemplatePath(kind), [kind](SceneObject& root) { BuildVehicle(root, kind); });
    }
    Resources::RegisterTemplate(truckWithTrailer, [](SceneObject& root) {
        BuildVehicle(root, VehicleKind::Truck);
        // Relies on BuildVehicle adding a TrailerChoice to trucks.
        root.GetComponent<TrailerChoice>()->share = 1;
    });
}

} // namespace ai_vehicles
