#include "game/devtools/route/RideCommands.h"

#include "engine/core/Console.h"
#include "engine/vehicle/VehicleModules.h"
#include "game/facilities/driver/PlayerParameter.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/DriverSystem.h"
#include "game/gameflow/ride/RideDriver.h"

using namespace engine;
using gameflow::RideDriver;

namespace devtools {

void AddRideDriverCommand() {
    Console::Add("ride.drive", "the bus of the ride drives by itself", [](const std::vector<std::string>&) {
        RideDriver::TakeWheel();
        return std::string();
    });
    Console::Add("ride.fuel", "SHARE: how full the tank of the ride's bus is, 0 to 1", [](const auto& arguments) {
        FuelTank& tank = *RideDriver::GetBus().GetComponent<FuelTank>();
        tank.amount = tank.capacity * Clamp01(std::strtof(arguments.at(0).c_str(), nullptr));
        return std::string();
    });
    Console::Add("ride.needs", "FOOD SLEEP: how full and how rested the driver is, 0 to 1", [](const auto& arguments) {
        facilities::PlayerParameter& needs = *gameflow::GameManager::GetInstance()->driver->needs;
        needs.SetAmount(facilities::PlayerParameterType::Hungry, std::strtof(arguments.at(0).c_str(), nullptr));
        needs.SetAmount(facilities::PlayerParameterType::Sleep, std::strtof(arguments.at(1).c_str(), nullptr));
        needs.GetObject().SetActive(true); // also on a first ride
        return std::string();
    });
}

} // namespace devtools
