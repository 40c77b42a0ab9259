#include "game/facilities/fuel/FuelChecker.h"

#include "engine/core/Time.h"
#include "engine/vehicle/VehicleModules.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/vehicle/PlayerBus.h"

#include <algorithm>

using namespace engine;
using foundation::GameDebug;

namespace facilities {

COMPONENT_CODE(FuelChecker)

void FuelChecker::FitPlayerBuses() {
    [[maybe_unused]] static const Token once =
        vehicle::OnPlayerBusMade.Add([](const world::Bus& bus) { bus.root->AddComponent<FuelChecker>(); });
}

void FuelChecker::WhenStarted() {
    _fuelModule = GetComponent<FuelTank>();
    if (!_fuelModule) {
        GameDebug::LogError("[FuelChecker] FuelModule not found!");
        return;
    }
    _fuelModule->OnEmpty.Add(this, &FuelChecker::HandleEmpty);
}

void FuelChecker::EachFrame() {
    if (!_warningRisen && IsRefuelingNeeded()) {
        _warningRisen = true;
        _lowFuelWarningTime = Time::GetNow();
        _onLessThanThirtyPercent.Raise();
    }
}

void FuelChecker::HandleEmpty() {
    _warningRisen = false;
    OnEmptyTank.Raise();
}

void FuelChecker::AddFuel(float litresToAdd) {
    if (_fuelModule) {
        SetFuelAmount(_fuelModule->amount + litresToAdd);
    }
}

void FuelChecker::SetFuelAmount(float litres) {
    if (!_fuelModule) {
        return;
    }
    _fuelModule->amount = std::clamp(litres, 0.0f, _fuelModule->capacity);
    if (_fuelModule->GetShare() > LOW_FUEL_WARNING_PERCENT) {
        _warningRisen = false;
    }
}

float FuelChecker::GetNormalizedFuelRemainingPercent() const { return _fuelModule ? _fuelModule->GetShare() : 0.0f; }

bool FuelChecker::IsRefuelingNeeded() const {
    return _fuelModule && _fuelModule->GetShare() < LOW_FUEL_WARNING_PERCENT;
}

double FuelChecker::GetSecondsSinceLowFuelWarning() const {
    return _warningRisen ? Time::GetNow() - _lowFuelWarningTime : -1.0;
}

} // namespace facilities
