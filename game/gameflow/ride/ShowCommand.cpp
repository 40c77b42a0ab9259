#include "game/gameflow/ride/ShowCommand.h"

#include "engine/core/Console.h"
#include "engine/scene/SceneObject.h"
#include "game/facilities/care/RepairAreaUI.h"
#include "game/facilities/detours/ReRouteUI.h"
#include "game/facilities/driver/PlayerParameterUI.h"
#include "game/facilities/fuel/PetrolBunkController.h"
#include "game/facilities/fuel/PetrolBunkUI.h"
#include "game/facilities/intermediate/IntermediateTicketScreen.h"
#include "game/facilities/rest/CommissionScreenController.h"
#include "game/facilities/rest/RestStopMenu.h"
#include "game/facilities/stops/StopPoint.h"
#include "game/facilities/toll/TollMenu.h"
#include "game/facilities/weighing/WeightCheckMenu.h"
#include "game/facilities/weighing/WeightTollController.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/BusCareSystem.h"
#include "game/gameflow/ride/DestinationSystem.h"
#include "game/gameflow/ride/DetourSystem.h"
#include "game/gameflow/ride/DriverSystem.h"
#include "game/gameflow/ride/IntermediateStopSystem.h"
#include "game/gameflow/ride/OnFootSystem.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/gameflow/ride/RestStopSystem.h"
#include "game/gameflow/ride/RideWallet.h"
#include "game/gameflow/ride/StopFlow.h"
#include "game/gameflow/ride/TollSystem.h"
#include "game/garage/condition/BusConditionTracker.h"

#include <map>
#include <stdexcept>

namespace gameflow {

static facilities::PetrolBunkUI& GetPump(GameManager& ride) {
    if (!ride.HasRideStarted()) {
        throw std::invalid_argument("nobody sells fuel before the engine runs");
    }
    return *ride.stations->_petrolBunkUI;
}

static std::string Show(const std::vector<std::string>& words) {
    static const std::map<std::string, void (*)(GameManager&)> screens{
        {"toll", [](GameManager& ride) { ride.tolls->_tollMenu->Open(); }},
        {"weight", [](GameManager& ride) { ride.tolls->_weightTollController->weightTollMenu->Initialize(6500.0f); }},
        {"fuel", [](GameManager& ride) { GetPump(ride).Open(0.3f, 60.0f); }},
        {"dry", [](GameManager& ride) { GetPump(ride).OpenAdsPopup(0, 60, 5); }},
        {"detour",
         [](GameManager& ride) {
             ride.detours->_reRouteUI->Initialize(facilities::ReRouteType::FuelStation, "Drive to a fuel station?");
         }},
        {"rest", [](GameManager& ride) { ride.driver->HandleAtRestStop(true); }},
        {"commission", [](GameManager& ride) { ride.rest->_commissionScreenController->Open(12); }},
        {"ticket",
         [](GameManager& ride) {
             ride.shelters->_ticketScreen->Initialize(45, 31, 42);
             ride.shelters->_ticketScreen->Open({}, 5);
         }},
        {"repair",
         [](GameManager& ride) {
             ride.care->_repairAreaUI->Open(ride.care->PlayerBusConditionTracker->GetUniqueID(), RideWallet::Get(),
                                            *ride.bus->TruckTransform);
         }},
        {"stop", // the next one, wherever it is: the bus stands in its box at once
         [](GameManager& ride) {
             facilities::StopPoint& box = *ride.destination->_busStopPointMarker;
             box.GetObject().SetPose(ride.bus->TruckTransform->GetPosition(), ride.bus->TruckTransform->GetRotation());
             box.OnStopPointPosUpdated.Raise();
         }},
        {"foot", [](GameManager& ride) { ride.foot->OnTruckExit(); }},
        {"tow", [](GameManager& ride) { ride.care->RequestTowService(); }},
    };
    const engine::Ref<GameManager> ride = GameManager::GetInstance();
    const auto screen = words.empty() ? screens.end() : screens.find(words.front());
    if (!ride || screen == screens.end()) {
        std::string names;
        for (const auto& [name, open] : screens) {
            names += " " + name;
        }
        throw std::invalid_argument("needs a ride and one of:" + names);
    }
    screen->second(*ride);
    return "";
}

void AddShowCommand() {
    engine::Console::Add("ride.show", "SCREEN: opens what a place beside the road would, wherever the bus is", Show);
}

} // namespace gameflow
