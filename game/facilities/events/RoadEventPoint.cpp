#include "game/facilities/events/RoadEventPoint.h"

#include <algorithm>

using namespace engine;

namespace facilities {

COMPONENT_CODE(RoadEventPoint)
COMPONENT_CODE(RoadEventLayout)

bool RoadEventPoint::Allows(RoadEventType type) const {
    return std::ranges::find(_allowedEvents, type) != _allowedEvents.end();
}

bool RoadEventPoint::TryGetSlot(RoadEventSlot slot, Vector3& localPosition, Quaternion& localRotation) const {
    const auto found = std::ranges::find(_slots, slot, &SlotPose::slot);
    localPosition = found == _slots.end() ? Vector3{} : found->position;
    localRotation = found == _slots.end() ? Quaternion::Identity() : found->rotation;
    if (Dot(localRotation, localRotation) == 0.0f) { // never set
        localRotation = Quaternion::Identity();
    }
    return found != _slots.end();
}

void RoadEventLayout::Apply(const RoadEventPoint& point) {
    const SceneObject& root = GetObject();
    const Quaternion toRoot = root.GetRotation().Inverse();
    for (const Slot& slot : _slots) {
        Vector3 target;
        Quaternion targetRotation;
        if (!slot.marker || !point.TryGetSlot(slot.slot, target, targetRotation)) {
            continue;
        }
        const Vector3 from = root.InverseTransformPoint(slot.marker->GetPosition());
        const Quaternion turn = targetRotation * (toRoot * slot.marker->GetRotation()).Inverse();
        for (const Ref<SceneObject>& member : slot.members) {
            if (member) {
                const Vector3 place = target + turn * (root.InverseTransformPoint(member->GetPosition()) - from);
                member->SetPose(root.TransformPoint(place), root.GetRotation() * turn * toRoot * member->GetRotation());
            }
        }
    }
}

} // namespace facilities
