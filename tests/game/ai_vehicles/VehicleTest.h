#pragma once
// Vehicles on a flat road, for tests.

#include "engine/World.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/physics/Collider.h"
#include "game/ai_vehicles/AIVehicleBuilder.h"
#include "game/ai_vehicles/physics/VehiclePhysicsManager.h"
#include "game/foundation/Layers.h"

#include <gtest/gtest.h>

namespace ai_vehicles {

class VehicleTest : public testing::Test {
protected:
    void SetUp() override {
        engine::World::Clear();
        engine::Random::Shared().Seed(1); // whichever tests came before
        RegisterVehicleTemplates();
        AddBox(foundation::Layer::Road, {0, -1, 0}, {4000, 2, 4000});
    }
    void TearDown() override { engine::World::Clear(); }

    static engine::SceneObject& AddBox(foundation::Layer layer, engine::Vector3 place, engine::Vector3 size) {
        engine::SceneObject& object = engine::SceneObject::Create(std::string(engine::ToText(layer)));
        object.SetLayer(static_cast<int>(layer));
        object.SetPosition(place);
        object.AddComponent<engine::BoxCollider>().SetBox({}, size);
        return object;
    }
    static PhysicsVehicleController& Add(world::VehicleKind kind, engine::Vector3 place = {}, float yaw = 0) {
        return *Instantiate(*LoadVehicleTemplate(kind), place, engine::Quaternion::Euler(0, yaw, 0))
                    .GetComponent<PhysicsVehicleController>();
    }
    static VehiclePhysicsManager& GetPhysics() { return *VehiclePhysicsManager::GetInstance(); }
    static void Command(const PhysicsVehicleController& car, const vehicle::DriveCommand& command) {
        GetPhysics().SetDriveCommand(car.GetVehicleId(), command);
    }
    // Frames of one physics step each.
    static void Step(int count = 1) {
        for (int i = 0; i < count; ++i) {
            engine::World::Step(engine::Time::physicsStep);
        }
    }
};

} // namespace ai_vehicles
