#include "game/facilities/fuel/PetrolBunkController.h"

#include "engine/core/Format.h"
#include "engine/physics/Body.h"
#include "engine/vehicle/VehicleController.h"
#include "engine/vehicle/VehicleModules.h"
#include "game/career/currencies/ICurrencyResolver.h"
#include "game/career/milestones/MilestoneManager.h"
#include "game/facilities/care/RepairBayItem.h"
#include "game/facilities/fuel/FuelChecker.h"
#include "game/facilities/fuel/RefuelReport.h"
#include "game/facilities/stops/StopMarker.h"
#include "game/facilities/wash/WashRigAnimator.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/services/remote/ABTestingManager.h"
#include "game/ui/messages/Toast.h"

#include <algorithm>

using namespace engine;
using career::ItemBuyValueData;
using career::ResourceArg;

namespace facilities {

COMPONENT_CODE(PetrolBunkController)

void PetrolBunkController::WhenCreated() {
    _petrolBunkUI->OnFuelRefillClicked.Add(this, &PetrolBunkController::OnReFuel);
    _petrolBunkUI->OnClose.Add(this, &PetrolBunkController::OnPetrolBunkUIClose);
    _petrolBunkUI->OnAdsRefill.Add(this, &PetrolBunkController::OnAdsRefill);
    _petrolBunkUI->OnCashRefill.Add(this, &PetrolBunkController::OnCashRefill);
}

void PetrolBunkController::WhenDisabled() { SetFullBrake(false); }

SceneObject& PetrolBunkController::GetBus() const { return _fuelChecker->GetObject(); }

// --- Stations ---

void PetrolBunkController::InitializeFuelChecker(Ref<FuelChecker> fuelChecker,
                                                 career::ICurrencyResolver& currencyResolver, bool isQuickJob) {
    _fuelChecker = fuelChecker;
    _currencyResolver = &currencyResolver;
    _isQuickJob = isQuickJob;
    _fuelChecker->OnEmptyTank.Remove(this, &PetrolBunkController::OnEmptyTankListener);
    _fuelChecker->OnEmptyTank.Add(this, &PetrolBunkController::OnEmptyTankListener);
    for (const Ref<PetrolBunkItem>& item : _petrolBunkItems) {
        Watch(*item->stopMarker);
    }
    for (const Ref<WashRigAnimator>& rig : _washBays) {
        Watch(*rig->stopMarker);
    }
    if (_fuelChecker->GetNormalizedFuelRemainingPercent() <= 0.0f) {
        OnEmptyTankListener(); // as when the ride was left
    }
}

template <class T>
void PetrolBunkController::Add(const SceneObject& tile, std::vector<Ref<T>>& known, Arrival onArrival) {
    for (const Ref<T>& item : tile.GetComponentsInChildren<T>()) {
        if (std::ranges::count(known, item) > 0) {
            continue;
        }
        known.push_back(item);
        if (!onArrival) {
            continue;
        }
        item->stopMarker->OnStoppedAtMarker.Add(this, onArrival);
        if (_fuelChecker) {
            Watch(*item->stopMarker);
        }
    }
}

void PetrolBunkController::AddPetrolPunkItems(const SceneObject& tile) {
    Add(tile, _workshops, nullptr); // others wait for the bus there
    Add(tile, _petrolBunkItems, &PetrolBunkController::OnStoppedAtPetrolBunk);
    Add(tile, _washBays, &PetrolBunkController::OnStoppedAtWash);
}

template <class T>
static void Forget(const SceneObject& tile, std::vector<Ref<T>>& known) {
    for (const Ref<T>& item : tile.GetComponentsInChildren<T>(true)) {
        std::erase(known, item);
    }
}

void PetrolBunkController::RemovePetrolPunkItems(const SceneObject& tile) {
    Forget(tile, _workshops);
    Forget(tile, _petrolBunkItems);
    Forget(tile, _washBays);
}

void PetrolBunkController::ExpectBus() {
    for (const Ref<PetrolBunkItem>& pump : _petrolBunkItems) {
        pump->stopMarker->Reset();
    }
}

void PetrolBunkController::ExpectBusAtWash() {
    for (const Ref<WashRigAnimator>& rig : _washBays) {
        rig->stopMarker->Reset();
    }
}

// In the same lane, so far ahead.
static bool SeesInLane(const PetrolBunkItem& pump, Vector3 place, float from, float to) {
    constexpr float halfLane = 2.0f; // metres
    const Vector3 seen = pump.GetObject().InverseTransformPoint(place);
    return std::abs(seen.x) < halfLane && seen.z > from && seen.z < to;
}

bool PetrolBunkController::IsBeforeWash(const PetrolBunkItem& pump) const {
    return std::ranges::any_of(_washBays, [&](const Ref<WashRigAnimator>& rig) {
        return SeesInLane(pump, rig->busPoint->GetPosition(), 0.0f, 40.0f);
    });
}

bool PetrolBunkController::IsBehindWorkshop(const PetrolBunkItem& pump) const {
    return std::ranges::any_of(_workshops, [&](const Ref<RepairBayItem>& workshop) {
        return SeesInLane(pump, workshop->stopMarker->GetObject().GetPosition(), -60.0f, 0.0f);
    });
}

void PetrolBunkController::Watch(StopMarker& marker) {
    marker.Initialize(_fuelChecker->GetComponent<VehicleController>());
}

void PetrolBunkController::OnStoppedAtWash(StopMarker& marker) {
    const auto rig = std::ranges::find(_washBays, &marker, [](const auto& one) { return &*one->stopMarker; });
    if (rig != _washBays.end() && !areArrivalsIgnored) {
        OnReachedWashBay.Raise(**rig);
    }
}

// --- At a pump ---

void PetrolBunkController::EachFrame() {
    if (_pump && !_pump->stopMarker->IsBusThere()) {
        _petrolBunkUI->Close();
    }
}

// The bus stays where the hose reaches it.
void PetrolBunkController::OnStoppedAtPetrolBunk(StopMarker& marker) {
    const auto pump = std::ranges::find(_petrolBunkItems, &marker, [](const auto& item) { return &*item->stopMarker; });
    if (pump == _petrolBunkItems.end() || _petrolBunkUI->IsOpen() || areArrivalsIgnored) {
        return;
    }
    _pump = *pump;
    foundation::GameDebug::Log("On Petrol Bunk Reached");
    OnReachedPetrolBunk.Raise(*_pump);
    GetBus().GetComponent<Body>()->SetKinematic(true);
    _refuelResolved = false;
    RefuelReport::TellShown(PetrolBunkUIMode::PetrolBunkReached, _isQuickJob, *_fuelChecker);
    _petrolBunkUI->Open(_fuelChecker->GetNormalizedFuelRemainingPercent(), GetBus().GetComponent<FuelTank>()->capacity);
    OnServing.Raise(true);
}

void PetrolBunkController::OnReFuel(int cash, const std::function<void()>& onPaid) {
    constexpr float FULL_TANK = 0.98f;
    const float litres = _petrolBunkUI->GetCapacityFromPetrolSlider();
    if (!TryBuyFuel(cash, litres)) {
        return;
    }
    onPaid();
    if (_pump) { // else a developer has opened the screen on the road
        _pump->Connect(GetBus());
    }
    if (_fuelChecker->GetNormalizedFuelRemainingPercent() >= FULL_TANK) {
        career::MilestoneManager::OnTaskCompleted.Raise(career::TaskType::RefuelFullTank, 1);
    }
}

// The player hears why he gets nothing, and can choose less.
bool PetrolBunkController::TryBuyFuel(int cash, float litres) {
    const PetrolBunkUIMode mode = _petrolBunkUI->GetPetrolBunkUIMode();
    const bool isAtPump = mode == PetrolBunkUIMode::PetrolBunkReached;
    const char* where = isAtPump ? "RefuelGameOnBunk" : "RefuelGameOnInsufficient";
    const auto fill = [=, this] {
        _moneySpentedInFuel += cash;
        Fill(litres);
    };
    const bool isPaid =
        _currencyResolver->TrySell(ItemBuyValueData::Cash(cash), ResourceArg::ItemTypeAndID("RefuelGame", where), fill,
                                   {.context = "fuel", .purpose = "buy this item"});
    RefuelReport::TellAction(isPaid ? "paid_cash" : "insufficient_cash", litres, mode, cash, _isQuickJob);
    return isPaid;
}

void PetrolBunkController::Fill(float litres) {
    _refuelResolved = true;
    _fuelChecker->AddFuel(litres);
    OnRefuelled.Raise();
}

// --- Out of fuel on the road ---

void PetrolBunkController::OnEmptyTankListener() {
    VehicleController& bus = *GetBus().GetComponent<VehicleController>();
    _engineStoppedForEmptyTank = true;
    bus.engine.Stop();
    SetFullBrake(true);
    if (!_petrolBunkUI->IsOpen()) {
        _refuelResolved = false;
        _petrolBunkUI->OpenAdsPopup(0.0f, GetBus().GetComponent<FuelTank>()->capacity, GetGift());
        RefuelReport::TellShown(PetrolBunkUIMode::AdsAndGemsRefill, _isQuickJob, *_fuelChecker);
        OnServing.Raise(true);
        OnEmptyTank.Raise(); // not again by whoever tries the starter meanwhile
    }
}

void PetrolBunkController::SetFullBrake(bool on) {
    if (!_fuelChecker || std::exchange(_fullBrakeHeld, on) == on) {
        return;
    }
    VehicleInput& input = GetBus().GetComponent<VehicleController>()->input;
    if (on) {
        input.OnModify.Add(this, &PetrolBunkController::ApplyFullBrake);
    } else {
        input.OnModify.Remove(this, &PetrolBunkController::ApplyFullBrake);
    }
}

// The pedal of a bus that stands would ask for reverse.
void PetrolBunkController::ApplyFullBrake() {
    constexpr float standing = 0.5f; // m/s
    VehicleController& bus = *GetBus().GetComponent<VehicleController>();
    VehicleInputValues& values = bus.input.values;
    const float speed = bus.GetForwardSpeed();
    const bool isSwapped = bus.input.swapsInReverse && speed < -standing;
    values.throttle = isSwapped ? 1.0f : 0.0f;
    values.brake = isSwapped || std::abs(speed) < standing ? 0.0f : 1.0f;
    values.handbrake = 1.0f;
}

void PetrolBunkController::OnAdsRefill() {
    Fill(0.3f * GetBus().GetComponent<FuelTank>()->capacity);
    _petrolBunkUI->Close();
    RefuelReport::TellAction("watched_ad", 30.0f, PetrolBunkUIMode::AdsAndGemsRefill, 0, _isQuickJob);
}

void PetrolBunkController::OnCashRefill() {
    const float litres = _petrolBunkUI->GetCapacityFromPetrolSlider();
    if (TryBuyFuel(_petrolBunkUI->GetCashFromPetrolSlider(), litres)) {
        _petrolBunkUI->Close();
    }
}

// Nobody stays on the road for good: he gets a canister, or with a contract the reserve, with which most get to a
// station.
float PetrolBunkController::GetGift() const {
    const float capacity = GetBus().GetComponent<FuelTank>()->capacity;
    if (!_isQuickJob) {
        return FuelTank::reserve * capacity;
    }
    float canister = 0.0f;
    services::ABTestingManager::Instance().TryGetValue("quickjob_grace_fuel", canister, 5.0f);
    return std::clamp(canister, 1.0f, capacity); // whatever is set from afar, he gets away
}

void PetrolBunkController::LetGo(PetrolBunkUIMode mode) {
    if (mode == PetrolBunkUIMode::AdsAndGemsRefill) {
        const float gift = GetGift();
        _fuelChecker->AddFuel(gift);
        ui::ShowToast(Format("You got {0:0.#} L for nothing.", gift));
        if (_isQuickJob) {
            return RefuelReport::TellAction("grace_fuel_added", gift, mode, 0, _isQuickJob);
        }
    }
    RefuelReport::TellAction("dismissed", 0.0f, mode, 0, _isQuickJob);
    OnDismissed.Raise();
}

// --- Driving on ---

void PetrolBunkController::OnPetrolBunkUIClose(PetrolBunkUIMode mode) {
    const bool isBought = std::exchange(_refuelResolved, true);
    if (!isBought) {
        LetGo(mode);
    }
    SetFullBrake(false);
    if (std::exchange(_engineStoppedForEmptyTank, false)) {
        GetBus().GetComponent<VehicleController>()->engine.Start();
    }
    if (const Ref<PetrolBunkItem> pump = std::exchange(_pump, nullptr)) {
        pump->Disconnect();
        GetBus().GetComponent<Body>()->SetKinematic(false);
        if (!isBought && _fuelChecker->GetNormalizedFuelRemainingPercent() < PetrolBunkUI::full) {
            OnPutAside.Raise(*pump->stopMarker);
        }
    }
    OnServing.Raise(false);
}

} // namespace facilities
