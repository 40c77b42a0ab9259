/*
 * Builds a complete bus on a large plane, and offers a driver's controls and readings for it. The
 * constructor puts ground and bus into the shared world, so a World::Clear has to come before a
 * fresh start. Pedals are plain values that the vehicle reads as the world steps, so a Press shows
 * its effect only after stepping.
 */
#pragma once
// A bus of twelve tonnes on a plane or a slope, and a driver who presses its pedals.

#include "engine/World.h"
#include "engine/core/Time.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Scene.h"
#include "engine/vehicle/VehicleController.h"

namespace engine {

struct TestBus {
    Ref<VehicleController> vehicle;

    // `slope` in degrees: the ground rises ahead.
    explicit TestBus(float slope = 0.0f) {
        SceneObject& ground = SceneObject::Create("Ground");
        // The top face passes through the object's origin, so the slope turns the ground about the
        // very point where the bus is set down.
        ground.AddComponent<BoxCollider>().SetBox({0, -0.5f, 0}, {4000, 1, 4000});
        ground.SetEulerAngles({-slope, 0, 0});

        SceneObject& bus = SceneObject::Create("Bus");
        // The controller checks its body, wheels and gears when it is enabled. Kept inactive, the
        // bus is complete before that happens.
        bus.SetActive(false);
        Body& body = bus.AddComponent<Body>();
        body.mass = 12'000;
        body.SetCenterOfMass({0, 1.15f, 0.1f});
        bus.AddComponent<BoxCollider>().SetBox({0, 1.9f, 0}, {2.5f, 2.4f, 12});
        AddWheel(bus, {-1.05f, 0, 3.35f}, true);
        AddWheel(bus, {1.05f, 0, 3.35f}, true);
        AddWheel(bus, {-1.0f, 0, -2.9f}, false);
        AddWheel(bus, {1.0f, 0, -2.9f}, false);
        vehicle = &bus.AddComponent<VehicleController>();
        vehicle->input.isAutomatic = false;
        bus.SetPose(ground.GetUp() * 0.1f, ground.GetRotation());
        bus.SetActive(true);
    }

    static void AddWheel(SceneObject& bus, Vector3 place, bool isFront) {
        SceneObject& hub = bus.AddChild(isFront ? "Front Wheel" : "Rear Wheel");
        VehicleWheel& wheel = hub.AddComponent<VehicleWheel>();
        wheel.radius = 0.51f;
        // The place's y is not used: the height follows from the radius, 0.51 + 0.147 = 0.657.
        hub.SetLocalPosition({place.x, wheel.radius + 0.147f, place.z});
        wheel.isSteered = isFront;
        wheel.isDriven = !isFront;
        wheel.handbrakeShare = isFront ? 0.0f : 1.0f;
    }

    void StartEngine() const {
        // The 1.5 seconds pass with the pedals as they stand, so a throttle pressed before acts
        // during the start.
        vehicle->engine.Start();
        World::StepFor(1.5);
    }

    void Press(float throttle, float brake, float steering = 0.0f) const {
        // Leaving out the steering also centres the wheel.
        vehicle->input.values.throttle = throttle;
        vehicle->input.values.brake = brake;
        vehicle->input.values.steering = steering;
    }

    float GetKmh() const { return vehicle->GetForwardSpeed() * 3.6f; }
    Vector3 GetPosition() const { return vehicle->GetObject().GetPosition(); }

    // Seconds until the bus is this fast; 60 when it never is.
    float MeasureTimeTo(float kmh) const {
        // Measured in the world's time. The callback ends the stepping in the frame that reaches
        // the speed.
        const double start = Time::GetNow();
        World::StepFor(60, [&] { return GetKmh() >= kmh; });
        return static_cast<float>(Time::GetNow() - start);
    }
};

} // namespace engine
