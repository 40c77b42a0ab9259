#pragma once
// SlotPoint: a place for one at a time. SitPoint: one on a bench; a person who wants it walks to the floor before it.
// WanderPoint: somewhere to stroll to for people who have time.

#include "game/people/places/DestinationPoint.h"

namespace people {

class SlotPoint : public DestinationPoint {
    COMPONENT(SlotPoint, DestinationPoint)

public:
    // Whoever holds it counts it as free, too.
    bool IsSlotAvailable(engine::Ref<const engine::Object> candidate) const {
        return !_slotObject || _slotObject == candidate;
    }
    void SetSlotAvaiability(engine::Ref<const engine::Object> holder) { _slotObject = holder; } // none gives it back

private:
    engine::Ref<const engine::Object> _slotObject;
};

class SitPoint : public SlotPoint {
    COMPONENT(SitPoint, SlotPoint)

public:
    float GetRadius() const override { return 0.08f; } // one sits down from right before it
    engine::Vector3 GetTargetPosition() const override;
};

class WanderPoint : public SlotPoint {
    COMPONENT(WanderPoint, SlotPoint)
};

} // namespace people
