#include "game/vehicle/BusDials.h"

#include "engine/maths/Maths.h"
#include "engine/vehicle/VehicleController.h"
#include "game/world/builders/BusBuilder.h"

namespace vehicle {

using world::BusModel;

COMPONENT_CODE(BusDials)

namespace {

constexpr float kilometresAnHour = 3.6f; // for each m/s

void Turn(engine::SceneObject& needle, float share) {
    const float turn = BusModel::needleRest - BusModel::needleTurn * engine::Clamp01(share);
    needle.SetLocalEulerAngles({BusModel::needleTilt, 0, turn});
}

} // namespace

void BusDials::Add(engine::SceneObject& bus) {
    BusDials& dials = bus.AddComponent<BusDials>();
    dials.speedNeedle = bus.FindChild("Body/Speed Needle");
    dials.revolutionNeedle = bus.FindChild("Body/Revolution Needle");
}

void BusDials::EachFrame() {
    const auto vehicle = GetComponent<engine::VehicleController>();
    Turn(*speedNeedle, vehicle->GetSpeed() * kilometresAnHour / BusModel::needleSpeed);
    Turn(*revolutionNeedle, vehicle->engine.GetRpm() / BusModel::needleRevolutions);
}

} // namespace vehicle
