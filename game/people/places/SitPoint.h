#pragma once
// SitPoint: a place on a bench, for one at a time. Who wants it walks to the floor before it.

#include "game/people/places/DestinationPoint.h"

namespace people {

class SitPoint : public DestinationPoint {
    COMPONENT(SitPoint, DestinationPoint)

public:
    // Whoever holds it counts it as free, too.
    bool IsSlotAvailable(engine::Ref<const engine::Object> candidate) const {
        return !_slotObject || _slotObject == candidate;
    }
    void SetSlotAvaiability(engine::Ref<const engine::Object> holder) { _slotObject = holder; } // none gives it back

    engine::Vector3 GetTargetPosition() const override;

private:
    engine::Ref<const engine::Object> _slotObject;
};

} // namespace people
