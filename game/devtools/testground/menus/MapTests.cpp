// Pages for offices, the map of the country, and drivers who are on the road.

#include "engine/core/Format.h"
#include "game/company/drivers/EmployeeSaveData.h"
#include "game/company/offices/BranchOffices.h"
#include "game/country/MapMenu.h"
#include "game/devtools/testground/TestGround.h"
#include "game/devtools/testground/TesterPanel.h"
#include "game/devtools/testground/menus/CurrencyResolverTester.h"
#include "game/devtools/testground/menus/MenuTesting.h"
#include "game/foundation/time/TimerManager.h"
#include "game/jobs/contracts/DriverTrips.h"
#include "game/jobs/records/JobOrder.h"
#include "game/menus/drivers/EmployeeDriveStatusController.h"
#include "game/menus/jobs/NewJobMenu.h"
#include "game/menus/map/CityLootBoxMenu.h"
#include "game/ui/Theme.h"

using namespace engine;
using company::BranchOfficeEconomyLookUpTable;
using company::EmployeeID;
using company::EmployeeSaveData;
using country::MapMenu;
using world::TerrainID;

namespace devtools {

namespace {

// --- Offices ---

class BranchMenuTester : public Component {
    COMPONENT(BranchMenuTester, Component)

private:
    void WhenStarted() {
        GetObject().AddComponent<CurrencyResolverTester>().GiveToPlayer();
        TesterPanel::Add(GetObject()).AddText(DescribePrices());
        RunCommand("older.show Branch Offices");
    }

    // What an office costs, and what each of its levels adds to tickets.
    static std::string DescribePrices() {
        const BranchOfficeEconomyLookUpTable& table = BranchOfficeEconomyLookUpTable::Get();
        std::string lines;
        for (const company::BranchOfficeLookUpData& row : table.branchOfficeLookUpDatas) {
            lines += Format("{0}: {1}", ToText(row.cityTier), table.GetCityBuyCost(row.cityTier));
            for (int level = 1; level <= table.GetHighestLevel(row.cityTier); ++level) {
                lines += Format(", {0:P0}", table.GetRevenueBoosterPercent(row.cityTier, level));
            }
            lines += "\n";
        }
        return lines;
    }
};

class CityLootBoxTester : public Component {
    COMPONENT(CityLootBoxTester, Component)

public:
    int keys = 30; // for a box of each kind
    FIELDS(keys)

private:
    void WhenStarted() {
        auto& currencyResolverTester = GetObject().AddComponent<CurrencyResolverTester>();
        currencyResolverTester.keys = keys;
        currencyResolverTester.GiveToPlayer();
        OpenMenuScreen(menus::cityLootBoxScreen);
    }
};

class HeadQuatersTester : public Component {
    COMPONENT(HeadQuatersTester, Component)

private:
    void WhenStarted() { RunCommand("older.show Headquarters City"); }
};

// --- The map ---

// Glides to the state that is chosen in the list.
class HeadQuartersNewTester : public Component {
    COMPONENT(HeadQuartersNewTester, Component)

private:
    void WhenStarted() {
        std::vector<std::string> names;
        for (const world::StateID state : EnumValues<world::StateID>()) {
            if (state != world::StateID::Default) {
                names.emplace_back(ToText(state));
            }
        }
        _states = &ui::AddDropdown(TesterPanel::Add(GetObject()).GetColumn(), names);
        _states->OnChanged.Add(this, &HeadQuartersNewTester::StateClicked);
        MapMenu::GetInstance()->Open();
    }

    void StateClicked(int state) {
        const std::string& name = _states->GetOptions().at(static_cast<std::size_t>(state));
        MapMenu::GetInstance()->HighlightState(*FromText<world::StateID>(name));
    }

    Ref<Dropdown> _states; // made at run time
};

// With the permits of all states.
class MapMenuTesterNew : public Component {
    COMPONENT(MapMenuTesterNew, Component)

private:
    void WhenStarted() {
        OpenCities();
        MapMenu& mapMenu = *MapMenu::GetInstance();
        mapMenu.Open();
        mapMenu.WhenReady([&mapMenu] { mapMenu.UpdatePermitIcon(); });
    }
};

class CustommodeMenuTester : public Component {
    COMPONENT(CustommodeMenuTester, Component)

public:
    int playerLevel = 5; // from which it is open
    FIELDS(playerLevel)

private:
    void WhenStarted() {
        auto& currencyResolverTester = GetObject().AddComponent<CurrencyResolverTester>();
        currencyResolverTester.gameLevel = playerLevel;
        currencyResolverTester.GiveToPlayer();
        GiveBus();
        OpenCities(world::StateID::Tamil_Nadu); // between which he may choose
        OpenMenuScreen(ui::screens::jobs, menus::NewJobMenu::customTab);
    }
};

// --- Drivers ---

// He is hired if need be, and gets a new bus.
void SendDriver(EmployeeID driver, const jobs::JobLevelData& job, float seconds) {
    if (!EmployeeSaveData::TryGetEmployeeSaveData(driver)) {
        EmployeeSaveData::AddNumberOfEmployeeCanBuyCount();
        EmployeeSaveData::Hire(driver);
    }
    if (jobs::DriverTrips::Begin({.job = job, .busID = GiveBus(), .driver = driver})) {
        const std::string timer = EmployeeSaveData::TryGetEmployeeSaveData(driver)->GetTimerID();
        foundation::TimerManager::GetInstance()->StartCountdown(timer, seconds);
    }
}

jobs::JobLevelData MakeJob(TerrainID source, TerrainID destination, float metres) {
    jobs::JobLevelData job;
    job.jobType = jobs::JobType::Freight;
    job.sourceID = source;
    job.destinationID = destination;
    job.destinationFactoryID = world::FactoryID::BusStand_01;
    job.distanceInMeters = metres;
    job.reward = 5000.0f;
    return job;
}

// His trip takes seconds, by its length.
class EmployeeJobInserterTester : public Component {
    COMPONENT(EmployeeJobInserterTester, Component)

public:
    EmployeeID employeeID = EmployeeID::Kavya;
    float minTime = 20.0f;
    float maxTime = 120.0f;
    float minDistance = 40'000.0f;
    float maxDistance = 6'000'000.0f;
    FIELDS(employeeID, minTime, maxTime, minDistance, maxDistance)

private:
    void WhenStarted() {
        const jobs::JobLevelData job = MakeJob(TerrainID::Chennai, TerrainID::Madurai, 450'000.0f);
        const float share = Clamp01((job.distanceInMeters - minDistance) / (maxDistance - minDistance));
        SendDriver(employeeID, job, Lerp(minTime, maxTime, share));
        OpenMenuScreen(ui::screens::jobs, menus::NewJobMenu::driversTab);
    }
};

// On the map, until he arrives.
class EmployeeDriveStatusTest : public Component {
    COMPONENT(EmployeeDriveStatusTest, Component)

public:
    EmployeeID employeeID = EmployeeID::Ravi;
    float totalTimeForTesting = 20.0f; // seconds
    FIELDS(employeeID, totalTimeForTesting)

private:
    void WhenStarted() {
        SendDriver(employeeID, MakeJob(TerrainID::Chennai, TerrainID::Vellore, 150'000.0f), totalTimeForTesting);
        TesterPanel::Add(GetObject()).Say([this] {
            const bool isDriving = EmployeeSaveData::TryGetEmployeeSaveData(employeeID)->IsDriving();
            return Format(isDriving ? "{0} drives to Vellore" : "{0} has arrived", employeeID);
        });
        OpenMenuScreen(ui::screens::drivers);
    }
};

COMPONENT_CODE(BranchMenuTester)
COMPONENT_CODE(CityLootBoxTester)
COMPONENT_CODE(HeadQuatersTester)
COMPONENT_CODE(HeadQuartersNewTester)
COMPONENT_CODE(MapMenuTesterNew)
COMPONENT_CODE(CustommodeMenuTester)
COMPONENT_CODE(EmployeeJobInserterTester)
COMPONENT_CODE(EmployeeDriveStatusTest)

const TestPages pages = {
    {"branch offices", TestBase::Menu, "the first list of them, and what they bring", &AddTester<BranchMenuTester>},
    {"city boxes", TestBase::Menu, "with keys for each of them", &AddTester<CityLootBoxTester>},
    {"headquarters city", TestBase::Menu, "the first way to found a company", &AddTester<HeadQuatersTester>},
    {"map of states", TestBase::Menu, "glides to the state that you choose", &AddTester<HeadQuartersNewTester>},
    {"map of permits", TestBase::Menu, "a company that may work everywhere", &AddTester<MapMenuTesterNew>},
    {"custom mode", TestBase::Menu, "a ride of the player's own, at level 5", &AddTester<CustommodeMenuTester>},
    {"driver's job", TestBase::Menu, "a driver's trip, which takes half a minute",
     &AddTester<EmployeeJobInserterTester>},
    {"driver on the map", TestBase::Menu, "and how he arrives", &AddTester<EmployeeDriveStatusTest>},
};

} // namespace

} // namespace devtools
