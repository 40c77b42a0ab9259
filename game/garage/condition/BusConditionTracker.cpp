#include "game/garage/condition/BusConditionTracker.h"

#include "engine/core/Time.h"
#include "engine/vehicle/VehicleController.h"
#include "game/foundation/Layers.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/garage/condition/BusConditionConfigSO.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/vehicle/PlayerVehicleManager.h"
#include "game/vehicle/collisions/PlayerCollisionCounter.h"

#include <algorithm>

using engine::Ref;
using engine::Time;

namespace garage {

COMPONENT_CODE(BusConditionTracker)

static Ref<BusConditionTracker> current;

Ref<BusConditionTracker> BusConditionTracker::GetCurrent() { return current; }

static const BusConditionConfigSO& GetRules() { return BusConditionConfigSO::Get(); }

static Ref<vehicle::PlayerCollisionCounter> GetCollisions(const engine::Component& bus) {
    return bus.GetComponent<vehicle::PlayerVehicleManager>()->playerCollisionCounter;
}

// --- The ride ---

void BusConditionTracker::Initialize(const std::string& uniqueID, VehicleID model) {
    EndRide();
    _uniqueID = uniqueID;
    _vehicleID = model;
    _hasSaveEntry = GarageSaveData::TryGetBusCondition(uniqueID, _condition, _capacity);
    if (!_hasSaveEntry) {
        _condition = _capacity = GetRules().GetCapacity(model);
    }
    _unsavedWear = 0.0f;
    _isSpared = false;
    _lastCollisionWearTime = -1e9;
    GetCollisions(*this)->OnPlayerCollisionEvent.Add(this, &BusConditionTracker::HandlePlayerCollision);
    _isTracking = true;
    current = this;
    OnConditionChanged.Raise(_condition, _capacity);
}

void BusConditionTracker::EndRide() {
    if (!_isTracking) {
        return;
    }
    Save();
    if (const auto collisions = GetCollisions(*this)) {
        collisions->OnPlayerCollisionEvent.Remove(this, &BusConditionTracker::HandlePlayerCollision);
    }
    _isTracking = false;
    current = {};
}

// --- Wear ---

void BusConditionTracker::EachFrame() {
    constexpr float worthSaving = 1.0f; // points
    if (!_isTracking) {
        return;
    }
    const float km = GetComponent<engine::VehicleController>()->GetSpeed() * Time::GetDelta() * 0.001f;
    ApplyWear(km * GetRules().distanceWearPerKm);
    if (_unsavedWear >= worthSaving) {
        Save();
    }
}

void BusConditionTracker::EachPhysicsStep() { _speedBefore = GetComponent<engine::VehicleController>()->GetSpeed(); }

// 1 for a scratch, and more for each metre a second that it has lost at once.
float BusConditionTracker::GetForceOfHit() const {
    constexpr float scratch = 1.4f; // m/s
    return std::max(1.0f, (_speedBefore - GetComponent<engine::VehicleController>()->GetSpeed()) / scratch);
}

void BusConditionTracker::HandlePlayerCollision(int layer) {
    if (Time::GetNow() - _lastCollisionWearTime < GetRules().collisionCooldown) {
        return;
    }
    _lastCollisionWearTime = Time::GetNow();
    const bool isVehicle = layer == static_cast<int>(foundation::Layer::AIVehicle);
    const float scratch = isVehicle ? GetRules().aiVehicleCollisionWear : GetRules().environmentCollisionWear;
    if (ApplyWear(scratch * GetForceOfHit())) {
        Save();
        OnCollisionHit.Raise();
    }
}

// False when there was nothing left to lose.
bool BusConditionTracker::ApplyWear(float amount) {
    const float before = _condition;
    _condition = _isSpared ? before : GetRules().Clamp(before - amount, _capacity);
    if (_condition >= before) {
        return false;
    }
    _unsavedWear += before - _condition;
    OnConditionChanged.Raise(_condition, _capacity);
    return true;
}

void BusConditionTracker::SetCondition(float condition) {
    _condition = GetRules().Clamp(condition, _capacity);
    Save();
    OnConditionChanged.Raise(_condition, _capacity);
}

// --- The record ---

void BusConditionTracker::Flush() {
    if (_isTracking) {
        Save();
    }
}

void BusConditionTracker::Save() {
    if (_hasSaveEntry) {
        GarageSaveData::SetBusCondition(_uniqueID, _condition);
    }
    _unsavedWear = 0.0f;
}

} // namespace garage
