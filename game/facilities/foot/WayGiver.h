#pragma once
// WayGiver: the player on foot steps aside for those who can't go round him, as whoever comes down the steps of a bus.
// Whoever wants to go on does so only now and then: among many who get out he would never get past the door.

#include "engine/maths/Vector.h"
#include "engine/scene/Component.h"

#include <optional>

namespace people {
class TripWalker;
}

namespace facilities {

class ThirdPersonController;

class WayGiver : public engine::Component {
    COMPONENT(WayGiver, Component)

private:
    void WhenCreated();
    void WhenDisabled();
    void EachFrame();
    std::optional<engine::Vector3> FindPlaceAside() const;
    void StepTo(engine::Vector3 place);

    engine::Ref<ThirdPersonController> _legs; // rest meanwhile
    engine::Ref<people::TripWalker> _walker;
    double _nextStep = 0.0; // at the earliest
};

} // namespace facilities
