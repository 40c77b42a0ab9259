// Pages for fuel on the road, and for a rented bus in the showroom.

#include "engine/vehicle/VehicleModules.h"
#include "game/devtools/testground/TestGround.h"
#include "game/devtools/testground/TesterPanel.h"
#include "game/devtools/testground/menus/MenuTesting.h"
#include "game/devtools/testlab/RideSteps.h"
#include "game/facilities/fuel/PetrolBunkController.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/DetourSystem.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/menus/MenuScreens.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenTable.h"

using namespace engine;
using facilities::PetrolBunkController;
using gameflow::GameManager;

namespace devtools {

namespace {

// --- On the road ---

PetrolBunkController& GetStations() { return *GameManager::GetInstance()->stations; }

float GetTankSize() { return GameManager::GetInstance()->bus->TruckTransform->GetComponent<FuelTank>()->capacity; }

// The pump's screen, wherever the bus is.
class PetrolUITester : public Component {
    COMPONENT(PetrolUITester, Component)

public:
    float currentFuelAmount = 0.4f; // share of the tank
    FIELDS(currentFuelAmount)

private:
    void WhenStarted() { StartRoutine(Open()); }
    Routine Open() {
        co_await RideSteps::StartEngine(); // before it nobody sells fuel
        GetStations()._petrolBunkUI->Open(currentFuelAmount, GetTankSize());
    }
};

// The help that comes when the tank has run dry, and what it reports.
class PetrolunkTestingUI : public Component {
    COMPONENT(PetrolunkTestingUI, Component)

private:
    void WhenStarted() { StartRoutine(Offer()); }
    Routine Offer() {
        co_await RideSteps::StartEngine();
        TesterPanel& panel = TesterPanel::Add(GetObject());
        panel.AddButton("Run dry", this, [] { GetStations()._petrolBunkUI->OpenAdsPopup(0.0f, GetTankSize(), 5.0f); });
        panel.Say([this] { return _reports; });
        const auto report = [this](const char* words) { _reports += std::string(words) + "\n"; };
        GetStations().OnEmptyTank.Add(this, [report] { report("On Empty Tank"); });
        GetStations()._petrolBunkUI->OnCashRefill.Add(this, [report] { report("On Cash Refill"); });
        GetStations()._petrolBunkUI->OnAdsRefill.Add(this, [report] { report("On Ads Refill"); });
        GetStations()._petrolBunkUI->OnClose.Add(this, [report](auto) { report("On Close"); });
        RunCommand("ride.fuel 0");
    }

    std::string _reports; // made at run time
};

class PetrolControllerTester : public Component {
    COMPONENT(PetrolControllerTester, Component)

private:
    void WhenStarted() {
        TesterPanel::Add(GetObject()).AddButton("Find the nearest fuel", this, [] {
            GameManager::GetInstance()->detours->BeginDetour(gameflow::DetourType::FuelStation);
        });
    }
};

// --- In the menu ---

class TruckShowRoomMenuTester : public Component {
    COMPONENT(TruckShowRoomMenuTester, Component)

private:
    void WhenStarted() {
        TesterPanel& panel = TesterPanel::Add(GetObject());
        panel.AddButton("Mock Back Button Pressed", this,
                        [] { ui::GetScreenController(menus::menuScreens)->GoBack(); });
        panel.AddButton("Complete Truck", this, [] { garage::GarageSaveData::CompleteRent(); });
        panel.Say([] {
            garage::VehicleID model;
            return garage::GarageSaveData::TryGetRentedTruck(model) ? "A bus is rented" : "No bus is rented";
        });
        OpenMenuScreen(ui::screens::showroom);
    }
};

COMPONENT_CODE(PetrolUITester)
COMPONENT_CODE(PetrolunkTestingUI)
COMPONENT_CODE(PetrolControllerTester)
COMPONENT_CODE(TruckShowRoomMenuTester)

const TestPages pages = {
    {"fuel pump", TestBase::Ride, "its screen, wherever the bus is", &AddTester<PetrolUITester>},
    {"empty tank", TestBase::Ride, "the help that comes, and what it reports", &AddTester<PetrolunkTestingUI>},
    {"nearest fuel", TestBase::Ride, "leads the driver there", &AddTester<PetrolControllerTester>},
    {"showroom", TestBase::Menu, "and how a rented bus is given back", &AddTester<TruckShowRoomMenuTester>},
};

} // namespace

} // namespace devtools
