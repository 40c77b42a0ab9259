#pragma once
// TollController: one toll plaza. It asks the driver for the toll when his bus stands before a boom, raises the boom
// when he has paid, and lowers it behind him. Whoever stands across two lanes pays once, and both booms rise.

#include "game/facilities/toll/TollGates.h"

#include <optional>

namespace engine {
class VehicleController;
}

namespace facilities {

class TollMenu;

struct TollStopPointData {
    engine::Ref<engine::SceneObject> stopPoint; // where the front of a bus waits; looks along the lane
    engine::Ref<engine::SceneObject> exitPoint; // where its middle is when it has passed
    engine::Ref<TollGates> tollGateAnimation;
    RECORD(TollStopPointData, stopPoint, exitPoint, tollGateAnimation)
};

// The lanes of a plaza.
class TollPointReference : public engine::Component {
    COMPONENT(TollPointReference, Component)

public:
    std::vector<TollStopPointData> tollStopPointDatas;
    FIELDS(tollStopPointDatas)
};

class TollController : public engine::Component {
    COMPONENT(TollController, Component)

public:
    static constexpr int TOLL_PAY_AMOUNT = 300;

    engine::Ref<TollPointReference> _tollPointReference;
    FIELDS(_tollPointReference)

    // All plazas of a ride share the menu; only the one that has opened it answers.
    void Initialize(engine::Ref<engine::SceneObject> playerTruckManager, engine::Ref<TollMenu> tollMenu);
    // The toll was paid before the game was closed, and the bus hasn't passed yet.
    void Resume();

    bool IsPayed() const { return isPayed; }
    const std::vector<engine::Ref<TollGates>>& GetTollGates() const { return tollGates; }

    engine::Event<> OnPayed;  // with the sum in the menu
    engine::Event<> OnPassed; // the boom comes down again

private:
    void EachFrame();
    const TollStopPointData* FindLane() const;
    void OfferToll(const TollStopPointData* lane); // none when the bus has turned or was put elsewhere
    void CallToBoom(const TollStopPointData* lane);
    void ChargeWhoSlipsThrough(const TollStopPointData* lane);
    void PayToll();
    void AdPayToll();
    void CommonPayToll();
    void MoveBooms();
    void WatchExit();

    engine::Ref<engine::SceneObject> playerTruckManager;
    engine::Ref<engine::VehicleController> _vehicleController;
    engine::Ref<TollMenu> _tollMenu;
    std::vector<engine::Ref<TollGates>> tollGates;
    const TollStopPointData* _currentStopData = nullptr; // none while the bus is away
    const TollStopPointData* _unpaidLane = nullptr;      // in which the bus was before the stop line
    std::optional<engine::Vector3> _askedAt;             // where the bus stood then
    double _lastAsked = 0.0;                             // game time at which the menu was still open
    float _stoodFor = 0.0f;                              // seconds, too far from the boom to pay
    bool isPayed = false;
};

// On a tile: its plazas.
class TollReference : public engine::Component {
    COMPONENT(TollReference, Component)

public:
    engine::Ref<engine::SceneObject> tollParent; // above them
    FIELDS(tollParent)

    // Finds them, once the tile is there.
    void Initialize();
    const std::vector<engine::Ref<TollController>>& GetTollControllers() const { return tollController; }

private:
    std::vector<engine::Ref<TollController>> tollController;
};

// All toll plazas of tiles get booms and a way to pay from now on.
void RegisterTollPlazas();

} // namespace facilities
