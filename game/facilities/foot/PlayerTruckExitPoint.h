#pragma once
// PlayerTruckExitPoint: beside the door of the player's bus: where its driver gets out and in again. While he is away
// the bus obeys nobody, and an arrow hangs over it.

#include "game/facilities/foot/IInteractableV2.h"

#include "engine/core/Event.h"
#include "engine/scene/Component.h"

namespace engine {
class VehicleController;
}

namespace facilities {

class PlayerTruckExitPoint : public engine::Component, public IInteractableV2 {
    COMPONENT(PlayerTruckExitPoint, Component)

public:
    // Beside the front door.
    static PlayerTruckExitPoint& Attach(engine::SceneObject& bus);

    engine::Ref<engine::SceneObject> arrowMarkerPoint;
    engine::Ref<engine::Sprite> buttonSprite;
    FIELDS(arrowMarkerPoint, buttonSprite)

    engine::Event<> OnInteract; // he gets in
    engine::Event<> OnMovedAway;

    void OnExitVehicle(); // he is out

    engine::Ref<engine::SceneObject> GetLookAtPoint() const override { return nullptr; }
    engine::Vector3 GetWorldPosition() const override { return GetObject().TransformPoint({0, 0, towardsDoor}); }
    bool NeedsIntearactionButton() const override { return true; }
    engine::Ref<engine::Sprite> GetButtonSprite() const override { return buttonSprite; }
    void Interact() override;
    void MovedAway() override { OnMovedAway.Raise(); }
    void HasMovedInsideRadius() override {}
    float GetRadius() const override { return 4.0f; } // from where he got out to the far side of the open door
    bool IsActive() const override { return true; }

private:
    static constexpr float towardsDoor = 1.2f; // metres: half-way

    void SetObeying(bool isObeying);
    void ToggleVehicleArrowMarker(bool isShown);

    engine::Ref<engine::SceneObject> _arrowObj;
};

} // namespace facilities
