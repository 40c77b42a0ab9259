#pragma once
// RoadEventPoint: a place beside the road where something may happen: a police check, a broken-down vehicle. Tiles
// bring them; RoadEventManager chooses among them. A point knows where the lanes and the shoulder run beside it, so
// that what is set up there follows the road.

#include "engine/core/Enum.h"
#include "engine/maths/Quaternion.h"
#include "engine/scene/SceneObject.h"

#include <array>
#include <vector>

namespace facilities {

GAME_ENUM(RoadEventType, int, PoliceCheck, Barricade, Breakdown, PoliceCheckPost, TrafficRegulatorBarricade)

// The parts of an event that stand in places of their own. Gates are in the kerb lane and sections on the shoulder, in
// the order in which traffic comes to them.
GAME_ENUM(RoadEventSlot, int, Gate1, Gate2, Gate3, Section1, Section2, Section3, Section4)

// Where each slot is beside a straight road, seen from the point: x towards the middle of the road, z along the
// traffic.
inline constexpr std::array<engine::Vector3, 7> straightSlots{
    {{2.55f, 0, -30}, {2.55f, 0, 0}, {2.55f, 0, 16}, {0, 0, -30}, {0, 0, -14}, {0, 0, 0}, {0, 0, 14}}};
static_assert(straightSlots.size() == engine::memberCount<RoadEventSlot>);

struct SlotPose {
    RoadEventSlot slot = RoadEventSlot::Gate1;
    engine::Vector3 position;    // in the point's own space
    engine::Quaternion rotation; // the same
    RECORD(SlotPose, slot, position, rotation)
};

class RoadEventPoint : public engine::Component {
    COMPONENT(RoadEventPoint, Component)

public:
    std::vector<RoadEventType> _allowedEvents{RoadEventType::Barricade};
    bool _alwaysSpawn = false; // has an event on every ride
    std::vector<SlotPose> _slots;
    FIELDS(_allowedEvents, _alwaysSpawn, _slots)

    bool Allows(RoadEventType type) const;
    // Zero and no turn when it doesn't have the slot.
    bool TryGetSlot(RoadEventSlot slot, engine::Vector3& localPosition, engine::Quaternion& localRotation) const;
};

// On the root of an event: which of its objects stand in a slot.
class RoadEventLayout : public engine::Component {
    COMPONENT(RoadEventLayout, Component)

public:
    struct Slot {
        RoadEventSlot slot = RoadEventSlot::Gate1;
        engine::Ref<engine::SceneObject> marker; // comes to lie where the point has the slot
        std::vector<engine::Ref<engine::SceneObject>> members;
        RECORD(Slot, slot, marker, members)
    };
    std::vector<Slot> _slots;
    FIELDS(_slots)

    // All members of a slot move with its marker, as one. What the point has no place for stays.
    void Apply(const RoadEventPoint& point);
};

// Tiles have such points from now on. They sleep until a ride that passes them wakes them.
void RegisterRoadEventPoints();

} // namespace facilities
