#pragma once
// Villager: somebody on the square, who does what he needs most. His clothes show what that is.

#include "engine/maths/Color.h"
#include "game/foundation/ai/UtilityAIController.h"
#include "game/foundation/grid/EntityBase.h"

namespace devtools {

class Villager : public foundation::UtilityAIController {
    COMPONENT(Villager, UtilityAIController)

public:
    static constexpr float walkingSpeed = 1.3f; // metres a second

    engine::Ref<engine::SceneObject> body; // sways while he walks

    FIELDS(body)

    // Stops when the place is this near.
    void WalkTo(engine::Vector3 destination, float reach);
    void Stop() { _isWalking = false; }
    bool HasArrived() const { return !_isWalking; }
    void SetClothes(engine::Color color);

private:
    void WhenStarted();
    void EachFrame();
    void Sway();

    engine::Vector3 _destination;
    float _reach = 0.0f; // metres
    bool _isWalking = false;
    float _walked = 0.0f; // metres, for the steps
};

// So that others find him when they want to talk.
class VillagerEntity : public foundation::EntityBase {
    COMPONENT(VillagerEntity, EntityBase)

public:
    foundation::GridEntityType GetEntityType() const override { return foundation::GridEntityType::Pedestrian; }
};

} // namespace devtools
