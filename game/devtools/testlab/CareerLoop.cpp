#include "game/devtools/testlab/CareerLoop.h"

#include "engine/core/Console.h"
#include "engine/core/Format.h"
#include "engine/core/Text.h"
#include "engine/core/Time.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/vehicle/VehicleModules.h"
#include "game/career/player/PlayerData.h"
#include "game/facilities/care/RepairAreaUI.h"
#include "game/facilities/care/RepairBayItem.h"
#include "game/facilities/care/TowServiceUI.h"
#include "game/facilities/driver/PlayerParameterUI.h"
#include "game/facilities/fuel/PetrolBunkController.h"
#include "game/facilities/rest/RestStopMenu.h"
#include "game/facilities/stops/StopMarker.h"
#include "game/facilities/wash/WashAreaUI.h"
#include "game/facilities/wash/WashRigAnimator.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/Attention.h"
#include "game/gameflow/ride/BusCareSystem.h"
#include "game/gameflow/ride/BusWay.h"
#include "game/gameflow/ride/DestinationSystem.h"
#include "game/gameflow/ride/DetourSystem.h"
#include "game/gameflow/ride/DriverSystem.h"
#include "game/gameflow/ride/GpsSystem.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/gameflow/ride/RestStopSystem.h"
#include "game/gameflow/ride/RideDriver.h"
#include "game/gameflow/ride/WashSystem.h"
#include "game/garage/condition/BusConditionConfigSO.h"
#include "game/garage/condition/BusConditionTracker.h"
#include "game/garage/condition/VehicleDirt.h"
#include "game/menus/jobs/NewJobCard.h"
#include "game/ui/buttons/Price.h"
#include "game/ui/console/TapCommand.h"

#include <array>
#include <stdexcept>

using namespace engine;
using career::PlayerData;
using facilities::PlayerParameterType;
using gameflow::Distraction;
using gameflow::GameManager;
using gameflow::GameState;
using ui::TapOn;
using ui::TapWords;

namespace devtools {

COMPONENT_CODE(CareerLoop)

// What a career must have had, by the names of receipts.
static constexpr std::array needed{"a full tank", "a meal", "some sleep", "a toll", "a wash", "a repair", "a tow"};

void CareerLoop::Play(int rides, std::string rideCommand) {
    AddPlayer().AddComponent<CareerLoop>().Begin(rides, std::move(rideCommand));
}

static GameManager& GetRide() { return *GameManager::GetInstance(); }
static SceneObject& GetBus() { return *GetRide().bus->TruckTransform; }
static float GetFuel() { return GetBus().GetComponent<FuelTank>()->GetShare(); }

// --- From ride to ride ---

Routine CareerLoop::ChooseJob() {
    static constexpr std::array lengths{"Medium", "Long", "Very long", "Short"};
    const char* length = lengths.at(static_cast<std::size_t>(_ride - 1) % lengths.size());
    if (Sees(length)) {
        co_await TapWords(length);
    }
    if (!_had.contains("a meal")) { // it is had where passengers rest, and not each job leads there
        const std::vector<Ref<menus::NewJobCard>> cards = Scenes::FindAll<menus::NewJobCard>();
        const auto card = std::ranges::find_if(
            cards, [](const auto& each) { return each->GetJob().hasRestStop && !each->GetJob().isAdJob; });
        if (card != cards.end()) {
            (*card)->GetComponent<Button>()->Click();
        }
    }
}

void CareerLoop::HandleRideDone() {
    for (const Receipt& receipt : _receipts.GetAll()) {
        _had.insert(receipt.what);
    }
}

std::vector<std::string> CareerLoop::GetMissing() const {
    std::vector<std::string> missing;
    std::ranges::copy_if(needed, std::back_inserter(missing),
                         [this](const char* what) { return !_had.contains(what); });
    return missing;
}

// Not each road leads past a wash bay when the bus is dirty.
bool CareerLoop::WantsAnotherRide() const {
    constexpr int mostRides = 5;
    return !GetMissing().empty() && _ride < mostRides;
}

void CareerLoop::CheckSession() const {
    if (const std::vector<std::string> missing = GetMissing(); !missing.empty()) {
        throw std::runtime_error("it never had " + Join(missing, ", "));
    }
}

// --- What to halt for ---

// What he has had already waits until he has had everything.
bool CareerLoop::IsWanted(const char* what, int price) const {
    constexpr int reserve = 500; // for food
    const bool isNew = !_had.contains(what);
    return (isNew || GetMissing().empty()) && PlayerData::Instance()->cash >= price + reserve &&
           std::ranges::count(_receipts.GetAll(), what, &Receipt::what) == 0;
}

// Near enough to turn off for, and on the way to the ride's end.
static bool IsNear(Vector3 place) {
    constexpr float nearest = 80.0f, farthest = 500.0f; // metres
    const float way = GetRide().gps->MeasureWay(place);
    return way > nearest && way < farthest &&
           gameflow::BusWay::Find(place, GetRide().destination->GetRouteEnd()).length < infinity;
}

static std::optional<Vector3> FindNear(const auto& places, const auto& getPlace) {
    for (const auto& each : places) {
        if (const Vector3 place = getPlace(*each); IsNear(place)) {
            return place;
        }
    }
    return {};
}

std::optional<CareerLoop::Errand> CareerLoop::FindErrand() const {
    constexpr int dearestRepair = 5000;
    const auto getBox = [](const auto& place) { return place.stopMarker->GetObject().GetPosition(); };
    const auto getBay = [](const auto& rig) { return rig.busPoint->GetPosition(); };
    const facilities::PetrolBunkController& stations = *GetRide().stations;
    if (IsWanted("a tow", garage::BusConditionConfigSO::Get().towRecoverCost + dearestRepair) &&
        GetRide().care->FindRecoverRefusal().empty()) {
        return Errand{"to call the tow service", &CareerLoop::CallTow};
    }
    if (IsWanted("a wash", GetRide().wash->_washAreaUI->_cashCost) &&
        GetBus().GetComponent<garage::VehicleDirt>()->GetVisibility() > 0.1f) {
        if (const auto bay = FindNear(stations.GetWashBays(), getBay)) {
            return Errand{"to a wash bay", &CareerLoop::Wash, *bay};
        }
    }
    if (IsWanted("a repair", dearestRepair) && GetRide().care->PlayerBusConditionTracker->GetCondition() < 95.0f) {
        if (const auto bay = FindNear(Scenes::FindAll<facilities::RepairBayItem>(), getBox)) {
            return Errand{"to a workshop", &CareerLoop::Mend, *bay};
        }
    }
    if (IsWanted("a full tank", 1000) && GetFuel() < 0.98f && FindNear(stations.GetPetrolBunkItems(), getBox)) {
        return Errand{"to a fuel station", &CareerLoop::FillUp};
    }
    if (IsWanted("a meal", 500) && GetRide().driver->needs->GetObject().IsActive() &&
        GetRide().detours->CanPlanBreak()) {
        return Errand{"to a rest stop", &CareerLoop::AskForRest};
    }
    return {};
}

bool CareerLoop::WantsToHalt() {
    constexpr double interval = 1.0;
    if (Time::GetRealNow() < _nextLook || GetRide().GetState() != GameState::Playing ||
        !GetRide().attention->IsFree()) {
        return false;
    }
    _nextLook = Time::GetRealNow() + interval;
    _errand = FindErrand();
    return _errand.has_value();
}

Routine CareerLoop::Halt() {
    Log("halt", Format("ride {0}: {1}", _ride, _errand->name));
    co_await (this->*_errand->run)(_errand->place);
}

// --- The halts ---

// The price is what the button says.
Routine CareerLoop::Buy(std::string what, Ref<Button> button) {
    co_await Await(what + " can be bought", 10,
                   [button] { return button->IsInteractable() && GroupState::At(button->GetObject()).alpha >= 0.99f; });
    co_await RealSeconds(0.3);
    _receipts.Add(ReceiptKind::Paid, what, button->GetComponentInChildren<Label>()->GetText());
    co_await TapOn(button);
}

static void Expect(bool isDelivered, const char* what) {
    if (!isDelivered) {
        throw std::runtime_error(Format("{0} was paid for and not delivered", what));
    }
}

// The button stands where the price was, and doesn't hear a press that follows at once.
Routine CareerLoop::TakeBus() {
    co_await Await("the bus can be taken", 60, [] { return Sees("Take your bus"); });
    co_await RealSeconds(1.0);
    co_await TapWords("Take your bus");
}

Routine CareerLoop::FillUp(Vector3 /*pump*/) {
    co_await Press(ui::RideKey::WayToFuel);
    co_await TapWords("Yes");
    const auto isAtPump = [] { return GetRide().attention->IsTakenBy(Distraction::Pump); };
    co_await DriveUntil("the bus stands at a pump", [=] { return isAtPump() || IsAtRestStop(); });
    if (!isAtPump()) { // his passengers' rest comes before it
        co_await Rest();
        co_await DriveUntil("the bus stands at a pump", isAtPump);
    }
    co_await TapWords("Full");
    co_await Buy("a full tank", GetRide().stations->_petrolBunkUI->_fillFuelButton);
    co_await Await("the hose is off", 10, [] { return !GetRide().attention->IsTakenBy(Distraction::Pump); });
    Expect(GetFuel() > 0.99f, "a full tank");
}

Routine CareerLoop::Wash(Vector3 bay) {
    _driver->SetErrand(bay);
    co_await DriveUntil("the bus stands in the wash bay",
                        [] { return GetRide().attention->IsTakenBy(Distraction::Wash); });
    _driver->SetErrand({});
    co_await Buy("a wash", GetRide().wash->_washAreaUI->_payButton);
    co_await TakeBus();
    co_await Await("the brushes are done", 60, [] { return GetRide().attention->IsFree(); });
    Expect(GetBus().GetComponent<garage::VehicleDirt>()->GetVisibility() < 0.01f, "a wash");
}

Routine CareerLoop::Mend(Vector3 bay) {
    _driver->SetErrand(bay);
    co_await DriveUntil("the bus stands in the workshop", [] { return GetRide().care->_repairAreaUI->IsOpen(); });
    _driver->SetErrand({});
    co_await PayRepair();
}

// Some buses are dear: a player who can't pay drives on as he came.
Routine CareerLoop::PayRepair() {
    if (ui::GetCost(*GetRide().care->_repairAreaUI->_payButton)->amount > PlayerData::Instance()->cash) {
        co_await Press(ui::RideKey::Close);
        co_return;
    }
    co_await Buy("a repair", GetRide().care->_repairAreaUI->_payButton);
    co_await TakeBus();
    const garage::BusConditionTracker& tracker = *GetRide().care->PlayerBusConditionTracker;
    Expect(tracker.GetCondition() > tracker.GetCapacity() - 0.1f, "a repair");
}

// Where it is put down he is offered a repair, or told that there is nothing to mend.
Routine CareerLoop::CallTow(Vector3 /*place*/) {
    const Vector3 before = GetBus().GetPosition();
    co_await Press(ui::RideKey::Drawer);
    co_await RealSeconds(0.5);
    co_await Press(ui::RideKey::Tow);
    co_await Buy("a tow", GetRide().care->_towServiceUI->_recoverCard.button);
    co_await Await("the bus is looked at", 10,
                   [] { return GetRide().care->_repairAreaUI->IsOpen() || Sees("No repair needed"); });
    Expect(Distance(before, GetBus().GetPosition()) > facilities::StopMarker::reach, "a tow");
    if (GetRide().care->_repairAreaUI->IsOpen()) {
        co_await PayRepair();
    } else {
        co_await TapWords("Okay");
    }
}

// By the bars that say how he is.
Routine CareerLoop::AskForRest(Vector3 /*place*/) {
    const Ref<facilities::PlayerParameterUI> bars = GetRide().driver->needs->playerParameterUI;
    if (!bars->_playerParameterCanvas->interactable) {
        co_await TapOn(bars->_playerParameterButton);
    }
    co_await TapOn(bars->_playerParameterCanvas);
    co_await TapWords("Yes");
}

Routine CareerLoop::WhilePassengersRest() {
    const Ref<facilities::RestStopMenu> menu = GetRide().driver->restMenu;
    const Ref<facilities::PlayerParameter> needs = GetRide().driver->needs;
    if (!menu->IsOpen()) {
        co_return; // nobody gets hungry on his first ride
    }
    co_await TapWords("Eat");
    co_await TapOn(menu->_foodMenu->_foodCards.front().addButton);
    const float hunger = needs->GetAmount(PlayerParameterType::Hungry);
    co_await Buy("a meal", menu->_foodMenu->_buyButton);
    Expect(needs->GetAmount(PlayerParameterType::Hungry) > hunger, "a meal");
    co_await TapWords("Sleep");
    co_await TapOn(menu->_sleepSlider);
    const float sleep = needs->GetAmount(PlayerParameterType::Sleep);
    co_await Buy("some sleep", menu->_sleepWithoutAdButton);
    Expect(needs->GetAmount(PlayerParameterType::Sleep) > sleep, "some sleep");
}

void AddCareerCommand() {
    Console::Add("career.play",
                 "[RIDES [ROUTE | CITY CITY]]: as rides.play, and halts on the way for fuel, food, sleep, a wash, a "
                 "repair and a tow, on further rides if need be",
                 [](const std::vector<std::string>& arguments) {
                     const auto [rides, rideCommand] = TestLabGameLoop::ReadRides(arguments);
                     CareerLoop::Play(rides, rideCommand);
                     return std::string();
                 });
}

} // namespace devtools
