#pragma once
// FuelChecker: watches the tank of the player's bus. It warns once when little is left, and again after the bus was
// filled up or has run dry.
//
//   bus.GetComponent<FuelChecker>()->WhenLow(this, &Hud::ShowLowFuel);

#include "engine/core/Event.h"
#include "engine/scene/Component.h"

namespace engine {
class FuelTank;
}

namespace facilities {

class FuelChecker : public engine::Component {
    COMPONENT(FuelChecker, Component)

public:
    static constexpr bool isOnePerObject = true;
    static constexpr float LOW_FUEL_WARNING_PERCENT = 0.3f; // share of the tank

    // Every bus of the player gets one from now on.
    static void FitPlayerBuses();

    // Each time that little is left; at once, too, when there was a warning already.
    template <class T>
    void WhenLow(T* owner, void (T::*method)()) {
        _onLessThanThirtyPercent.Add(owner, method);
        if (_warningRisen) {
            (owner->*method)();
        }
    }
    engine::Event<> OnEmptyTank;

    // Litres, kept between none and a full tank. Before the bus has started they do nothing.
    void AddFuel(float litresToAdd);
    void SetFuelAmount(float litres);

    float GetNormalizedFuelRemainingPercent() const; // 0..1
    bool IsRefuelingNeeded() const;
    double GetSecondsSinceLowFuelWarning() const; // -1 without one

private:
    void WhenStarted();
    void EachFrame();
    void HandleEmpty();

    engine::Ref<engine::FuelTank> _fuelModule;
    engine::Event<> _onLessThanThirtyPercent;
    bool _warningRisen = false;
    double _lowFuelWarningTime = 0.0; // seconds of the game's clock
};

} // namespace facilities
