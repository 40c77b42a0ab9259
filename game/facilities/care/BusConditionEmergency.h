#pragma once
// BusConditionEmergency: a bus that is about to break down on the road. The ride stands still until the driver has had
// it mended for an advertisement, or goes on with what holds together for a while.

#include "engine/core/Event.h"
#include "engine/scene/Component.h"

namespace garage {
class BusConditionTracker;
}

namespace facilities {

class BusConditionEmergency : public engine::Component {
    COMPONENT(BusConditionEmergency, Component)

public:
    // Once a ride.
    void Initialize(garage::BusConditionTracker& tracker);
    bool IsOpen() const { return _isOpen; }
    engine::Event<bool> OnHeld; // whether the ride has to stand still
    engine::Event<> OnRepaired; // for an advertisement

private:
    void HandleConditionChanged(float condition, float capacity);
    void Ask();
    void WatchAd();
    void Skip();
    void Resolve(float condition);
    float GetAdRestoreValue() const;

    engine::Ref<garage::BusConditionTracker> _tracker;
    int _shownThisRide = 0;
    bool _isOpen = false;
};

} // namespace facilities
