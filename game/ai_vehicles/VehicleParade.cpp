#include "game/ai_vehicles/VehicleParade.h"

#include "game/ai_vehicles/AIVehicleBuilder.h"
#include "game/ai_vehicles/modules/VehicleLampModule.h"
#include "game/ai_vehicles/physics/VehiclePhysicsManager.h"

#include <cmath>

namespace ai_vehicles {

using engine::SceneObject;
using vehicle::DriveCommand;

COMPONENT_CODE(VehicleParade)

void VehicleParade::Begin() { SceneObject::Create("Parade").AddComponent<VehicleParade>(); }

// An oval with two narrow ends.
void VehicleParade::WhenStarted() {
    constexpr int count = 60;
    for (int i = 0; i < count; ++i) {
        const float angle = 2 * engine::pi * static_cast<float>(i) / count;
        _round.push_back({30 * std::cos(angle), 0, -36 - 14 * std::sin(angle)});
    }
    std::vector<engine::Ref<SceneObject>> templates = {LoadTruckWithTrailerTemplate()};
    for (const world::VehicleKind kind : engine::EnumValues<world::VehicleKind>()) {
        templates.push_back(LoadVehicleTemplate(kind));
    }
    _guests.resize(templates.size());
    for (std::size_t i = 0; i < templates.size(); ++i) {
        Guest& guest = _guests[i];
        const std::size_t start = i * _round.size() / templates.size();
        guest.next = start + 2;
        SceneObject& vehicle = Instantiate(*templates[i], _round[start],
                                           engine::Quaternion::LookRotation(_round[start + 1] - _round[start]));
        vehicle.GetComponent<VehicleLampModule>()->autoSignalFromSteer = true;
        guest.vehicle = vehicle.GetComponent<PhysicsVehicleController>();
        guest.vehicle->WaypointNeeded.Add(this, [this, &guest] {
            ++guest.next;
            SendOn(guest);
        });
        SendOn(guest);
    }
}

void VehicleParade::SendOn(Guest& guest) {
    const auto place = [&](std::size_t number) { return _round[number % _round.size()]; };
    VehiclePhysicsManager::GetInstance()->SetDriveCommand(
        guest.vehicle->GetVehicleId(), DriveCommand::ForwardTo(place(guest.next), place(guest.next + 1), 6));
}

} // namespace ai_vehicles
