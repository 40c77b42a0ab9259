#pragma once
// BusConditionTracker: wears the bus of a ride by every kilometre and every collision. The player's own bus keeps its
// condition in the garage; one that is lent has it for the ride only.

#include "engine/core/Event.h"
#include "engine/scene/Component.h"
#include "game/garage/VehicleIds.h"

#include <string>

namespace engine {
class VehicleController;
}

namespace garage {

class BusConditionTracker : public engine::Component {
    COMPONENT(BusConditionTracker, Component)

public:
    // That of the bus which is being driven; none outside a ride.
    static engine::Ref<BusConditionTracker> GetCurrent();

    // `uniqueID` is empty for a lent bus, which begins as if new.
    void Initialize(const std::string& uniqueID, VehicleID model);
    void EndRide();

    float GetCondition() const { return _condition; } // points
    float GetCapacity() const { return _capacity; }
    bool IsTracking() const { return _isTracking; }
    bool HasSaveEntry() const { return _hasSaveEntry; } // it is the player's own
    const std::string& GetUniqueID() const { return _uniqueID; }
    VehicleID GetVehicleID() const { return _vehicleID; }

    void SpareBus() { _isSpared = true; } // from wear, for the rest of this ride
    void SetCondition(float condition);
    void Flush(); // what was lost since the last save

    engine::Event<float /*condition*/, float /*capacity*/> OnConditionChanged;
    engine::Event<> OnCollisionHit; // that has cost something

private:
    void WhenDisabled() { EndRide(); }
    void WhenQuitting() { Flush(); }
    void EachFrame();
    void EachPhysicsStep();
    float GetForceOfHit() const;
    void HandlePlayerCollision(int layer);
    bool ApplyWear(float amount);
    void Save();

    std::string _uniqueID;
    VehicleID _vehicleID = VehicleID::None;
    float _condition = 0.0f;
    float _capacity = 0.0f;
    float _unsavedWear = 0.0f;
    double _lastCollisionWearTime = 0.0;
    float _speedBefore = 0.0f; // m/s, before this step's contacts
    bool _isTracking = false;
    bool _hasSaveEntry = false;
    bool _isSpared = false;
};

} // namespace garage
