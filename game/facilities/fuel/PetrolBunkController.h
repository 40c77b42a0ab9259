#pragma once
// PetrolBunkController: the fuel stations of a ride. It notices the bus at a pump, sells fuel there, and helps a driver
// whose tank has run dry.
//
// What is bought is paid at once and is in the tank at once, so nobody pays for a ride that he breaks off.

#include "game/facilities/fuel/PetrolBunkItem.h"
#include "game/facilities/fuel/PetrolBunkUI.h"

namespace career {
class ICurrencyResolver;
}

namespace facilities {

class FuelChecker;
class RepairBayItem;
class WashRigAnimator;

class PetrolBunkController : public engine::Component {
    COMPONENT(PetrolBunkController, Component)

public:
    engine::Ref<PetrolBunkUI> _petrolBunkUI;
    FIELDS(_petrolBunkUI)

    // Once a ride, when its bus is there. The wallet outlives the controller.
    void InitializeFuelChecker(engine::Ref<FuelChecker> fuelChecker, career::ICurrencyResolver& currencyResolver,
                               bool isQuickJob);

    // Those on a tile that has come, or goes. Twice is as once.
    void AddPetrolPunkItems(const engine::SceneObject& tile);
    void RemovePetrolPunkItems(const engine::SceneObject& tile);
    bool areArrivalsIgnored = false; // made at run time: while the bus is towed to a pump
    const std::vector<engine::Ref<PetrolBunkItem>>& GetPetrolBunkItems() const { return _petrolBunkItems; }
    // The driver wants fuel: he may stand before a pump that he has sent away.
    void ExpectBus();
    void ExpectBusAtWash(); // the same there
    const std::vector<engine::Ref<WashRigAnimator>>& GetWashBays() const { return _washBays; }
    const std::vector<engine::Ref<RepairBayItem>>& GetWorkshops() const { return _workshops; }
    bool IsBeforeWash(const PetrolBunkItem& pump) const; // one only has to drive on; from the others none is reached
    bool IsBehindWorkshop(const PetrolBunkItem& pump) const; // one comes by it on the way there

    // Cash that this ride's fuel has cost.
    int GetMoneySpentedInFuel() const { return _moneySpentedInFuel; }
    void Resume(int cash) { _moneySpentedInFuel = cash; } // of what it had cost when the ride was left

    engine::Event<PetrolBunkItem&> OnReachedPetrolBunk;
    engine::Event<WashRigAnimator&> OnReachedWashBay;
    engine::Event<> OnEmptyTank;
    engine::Event<> OnRefuelled;           // something was filled in
    engine::Event<> OnDismissed;           // the player was asked, and drives on without
    engine::Event<bool> OnServing;         // the player is asked, or no longer
    engine::Event<StopMarker&> OnPutAside; // he bought nothing at this pump, and still could

private:
    void WhenCreated();
    void WhenDisabled();
    void EachFrame();

    using Arrival = void (PetrolBunkController::*)(StopMarker& marker);
    template <class T>
    void Add(const engine::SceneObject& tile, std::vector<engine::Ref<T>>& known, Arrival onArrival);
    void Watch(StopMarker& marker);
    void OnStoppedAtWash(StopMarker& marker);
    void OnStoppedAtPetrolBunk(StopMarker& marker);
    void OnReFuel(int cash, const std::function<void()>& onPaid);
    void OnEmptyTankListener();
    void OnAdsRefill();
    void OnCashRefill();
    void OnPetrolBunkUIClose(PetrolBunkUIMode mode);
    bool TryBuyFuel(int cash, float litres);
    void Fill(float litres);
    float GetGift() const;             // litres, for a driver who buys nothing on the road
    void LetGo(PetrolBunkUIMode mode); // without having bought anything
    void SetFullBrake(bool on);
    void ApplyFullBrake();
    engine::SceneObject& GetBus() const;

    engine::Ref<FuelChecker> _fuelChecker;
    career::ICurrencyResolver* _currencyResolver = nullptr;
    std::vector<engine::Ref<PetrolBunkItem>> _petrolBunkItems;
    std::vector<engine::Ref<WashRigAnimator>> _washBays;
    std::vector<engine::Ref<RepairBayItem>> _workshops;
    engine::Ref<PetrolBunkItem> _pump; // where the bus stands
    bool _isQuickJob = true;
    bool _engineStoppedForEmptyTank = false;
    bool _fullBrakeHeld = false;
    bool _refuelResolved = true; // the player has bought something since he was asked
    int _moneySpentedInFuel = 0;
};

} // namespace facilities
