#pragma once
// BaseInteraction: a spot of a rest stop with an arrow over it. What comes of using it is decided by whoever listens.

#include "game/facilities/foot/IInteractableV2.h"

#include "engine/core/Event.h"
#include "engine/scene/Component.h"

namespace facilities {

class BaseInteraction : public engine::Component, public IInteractableV2 {
    COMPONENT(BaseInteraction, Component)

public:
    engine::Ref<engine::SceneObject> pinkMarkerPoint; // where the arrow hangs; without one beside the spot
    engine::Ref<engine::Sprite> buttonSprite;
    bool isActive = true;
    FIELDS(pinkMarkerPoint, buttonSprite, isActive)

    engine::Event<> OnInteract;
    engine::Event<> OnMovedAway;

    engine::Ref<engine::SceneObject> GetLookAtPoint() const override { return nullptr; }
    engine::Vector3 GetWorldPosition() const override { return GetObject().GetPosition(); }
    bool NeedsIntearactionButton() const override { return true; }
    engine::Ref<engine::Sprite> GetButtonSprite() const override { return buttonSprite; }
    void Interact() override;
    void MovedAway() override { OnMovedAway.Raise(); }
    void HasMovedInsideRadius() override {}
    float GetRadius() const override { return 2.0f; }
    bool IsActive() const override { return isActive; }

    engine::Routine SpawnArrowMarker(); // and shows it
    void TogglePinkMarker(bool isShown);

private:
    engine::Ref<engine::SceneObject> _arrowObj;
};

class CashCollectionInteraction : public BaseInteraction {
    COMPONENT(CashCollectionInteraction, BaseInteraction)
};

class FoodInteraction : public BaseInteraction {
    COMPONENT(FoodInteraction, BaseInteraction)
};

class RestRoomInteraction : public BaseInteraction {
    COMPONENT(RestRoomInteraction, BaseInteraction)

public:
    float GetRadius() const override { return 3.0f; } // from each side of the bed
};

} // namespace facilities
