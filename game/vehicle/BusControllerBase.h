#pragma once
// BusControllerBase: the doors of any bus as one: those for passengers, and the flaps of the luggage hold.

#include "engine/animation/Tween.h"
#include "engine/scene/Component.h"

#include <vector>

namespace vehicle {

class BusDoorController;

GAME_ENUM(LuggageDoorEnum, int, None, Left, Right)

struct LuggageDoorAnimRef {
    int doorID = 0; // along the bus
    LuggageDoorEnum doorEnum = LuggageDoorEnum::None;
    engine::Ref<engine::SceneObject> doorTransform;
    engine::Vector3 doorOpenRotation; // local, degrees
    engine::Vector3 doorCloseRotation;

    RECORD(LuggageDoorAnimRef, doorID, doorEnum, doorTransform, doorOpenRotation, doorCloseRotation)
};

class BusControllerBase : public engine::Component {
    COMPONENT(BusControllerBase, Component)

public:
    virtual void Initialize();
    virtual void OnDoorOpened();
    virtual void OnDoorClosed();

    void OpenCloseAllLuggageDoors(bool open);
    void OpenCloseSpecificLuggageDoor(const LuggageDoorAnimRef& door, bool open, float delay);
    void OpenCloseSpecificLuggageDoor(int doorID, LuggageDoorEnum side, bool open, float delay);

    // A bus has a single door that moves as a whole, a controller for doors with leaves, or both.
    engine::Ref<engine::SceneObject> _passengerDoor;
    engine::Vector3 _doorOpenPosition;
    engine::Vector3 _doorOpenRotation; // local, degrees
    float _doorOpenDuration = 1.0f;    // seconds
    engine::Vector3 _doorClosedPosition;
    engine::Vector3 _doorClosedRotation;
    float _doorCloseDuration = 1.0f;
    engine::Ref<BusDoorController> _busDoorController;

    std::vector<LuggageDoorAnimRef> _luggageDoors;
    engine::Ease _luggageDoorEase = engine::Ease::OutQuad;
    float _luggageDoorOpenCloseDelay = 0.25f; // seconds that each takes longer than the one before it
    float _luggageDoorOpenCloseDuration = 1.0f;
    bool _openLeftAndRightDoors = false; // else only those on the left

    bool isPassengerDoorOpen = false; // or opening

    FIELDS(_passengerDoor, _doorOpenPosition, _doorOpenRotation, _doorOpenDuration, _doorClosedPosition,
           _doorClosedRotation, _doorCloseDuration, _busDoorController, _luggageDoors, _luggageDoorEase,
           _luggageDoorOpenCloseDelay, _luggageDoorOpenCloseDuration, _openLeftAndRightDoors, isPassengerDoorOpen)

protected:
    void KillDoorTweens();

private:
    engine::Ref<engine::Tween> MakeDoorSequence(engine::Vector3 position, engine::Vector3 rotation, float duration);

    engine::Ref<engine::Tween> _doorOpenSeq;
    engine::Ref<engine::Tween> _doorCloseSeq;
};

// The doors of a bus that the game drives.
class AIBusController : public BusControllerBase {
    COMPONENT(AIBusController, BusControllerBase)

private:
    void WhenEnabled() { Initialize(); }
    void WhenDisabled() { KillDoorTweens(); }
};

} // namespace vehicle
