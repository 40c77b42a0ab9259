/*
 * Registers one template for each kind of vehicle and loads them again by the same path. When a
 * template is built, the vehicle comes first and a driver is then added to it. The driver's brain
 * gets its masks from the "Vehicle" road system, which must be there by then, and a choice of
 * profiles.
 */
#include "game/ai_vehicles/brain/DriverBuilder.h"

#include "engine/assets/Resources.h"
#include "game/ai_vehicles/AIVehicleBuilder.h"
#include "game/ai_vehicles/brain/BehaviourTreeVehicleBrain.h"
#include "game/traffic/graph/WaypointSystemDefinition.h"

namespace ai_vehicles {

using engine::Resources;
using engine::SceneObject;
using world::VehicleKind;

namespace {

std::string GetTemplatePath(VehicleKind kind) { return "Traffic/Driven/" + std::string(engine::ToText(kind)); }

// These names must be known to the road system, as GetAgentMask() asks it for their bits.
// Hatchbacks, saloons and vans share one.
const char* GetAgentName(VehicleKind kind) {
    switch (kind) {
    case VehicleKind::Scooter:
        return "TwoWheeler";
    case VehicleKind::ThreeWheeler:
        return "Auto";
    case VehicleKind::Truck:
        return "Truck";
    case VehicleKind::Bus:
        return "Bus";
    case VehicleKind::Hatchback:
    case VehicleKind::Saloon:
    case VehicleKind::Van:
        return "Car";
    }
}

void AddDriver(SceneObject& vehicle, VehicleKind kind) {
    const engine::Ref<traffic::WaypointSystemDefinition> roads = traffic::WaypointSystemRegistry::Get("Vehicle");
    auto& brain = vehicle.AddComponent<BehaviourTreeVehicleBrain>();
    brain._agentTypeMask = GetAgentMask(kind);
    // Yards and stands are for those who are sent there.
    brain._blockedWaypointMask =
        roads->BlockedMaskForAgent(brain._agentTypeMask) | roads->TagBit("ServiceLane") | roads->TagBit("Obstructed");
    // Appends to the profiles that this brain can have. A bus gets just the calm one, other kinds
    // all four.
    const auto add = [&brain](const char* name) {
        brain._driverProfiles.push_back(Resources::Load<VehicleDriverProfile>(std::string("Drivers/") + name));
    };
    add("Calm");
    if (kind != VehicleKind::Bus) {
        add("Usual");
        add("Brisk");
        add("Hurried");
    }
}

} // namespace

int GetAgentMask(VehicleKind kind) {
    return traffic::WaypointSystemRegistry::Get("Vehicle")->AgentBit(GetAgentName(kind));
}

engine::Ref<SceneObject> LoadTrafficTemplate(VehicleKind kind) {
    return Resources::LoadTemplate(GetTemplatePath(kind));
}

void RegisterTrafficTemplates() {
    for (VehicleKind kind : engine::EnumValues<VehicleKind>()) {
        // The kind is captured by value, because the builder may run after the loop has moved on.
        Resources::RegisterTemplate(GetTemplatePath(kind), [kind](SceneObject& root) {
            BuildVehicle(root, kind);
            AddDriver(root, kind);
        });
    }
}

} // namespace ai_vehicles
