/*
 * Moves the passenger door and the luggage flaps with tweens. Initialize has to run before the
 * first opening: it builds one paused sequence for each direction of the single door, and
 * OnDoorOpened and OnDoorClosed then replay them and pass the order on to the door controller if
 * there is one. Flaps get a fresh tween on each order instead. KillDoorTweens ends both kinds,
 * after which Initialize must run again before the single door can move.
 */
#include "game/vehicle/BusControllerBase.h"

#include "game/foundation/logging/GameDebug.h"
#include "game/vehicle/doors/BusDoorController.h"

#include <algorithm>

using engine::Quaternion;
using engine::Ref;
using engine::Tween;
using engine::Vector3;
using foundation::GameDebug;

namespace vehicle {

COMPONENT_CODE(BusControllerBase)
COMPONENT_CODE(AIBusController)

static std::string NameDoor(int doorID, LuggageDoorEnum side) {
    return "DoorID: " + std::to_string(doorID) + ", Side: " + std::string(engine::ToText(side));
}

// May be called again, since a sequence that exists is kept. Without a single door both stay null,
// which Swap accepts.
void BusControllerBase::Initialize() {
    if (!_passengerDoor) {
        return;
    }
    if (!_doorOpenSeq) {
        _doorOpenSeq = MakeDoorSequence(_doorOpenPosition, _doorOpenRotation, _doorOpenDuration);
    }
    if (!_doorCloseSeq) {
        _doorCloseSeq = MakeDoorSequence(_doorClosedPosition, _doorClosedRotation, _doorCloseDuration);
    }
}

Ref<Tween> BusControllerBase::MakeDoorSequence(Vector3 position, Vector3 rotation, float duration) {
    engine::Sequence& sequence = engine::Sequence::Create(_passengerDoor.Get());
    sequence.Append(LocalMoveTo(*_passengerDoor, position, duration));
    sequence.Join(LocalRotateTo(*_passengerDoor, Quaternion::Euler(rotation), duration));
    sequence.SetKept().SetPaused();
    return &sequence;
}

// Pauses the opposite movement first, as both sequences drive the same door and would pull it two
// ways.
static void Swap(const Ref<Tween>& running, const Ref<Tween>& wanted) {
    if (running) {
        running->Pause();
    }
    if (wanted) {
        wanted->Restart();
    }
}

void BusControllerBase::OnDoorOpened() {
    Swap(_doorCloseSeq, _doorOpenSeq);
    if (_busDoorController) {
        _busDoorController->OpenAllDoors(false);
    }
    isPassengerDoorOpen = true;
}

// Closing also shuts the luggage flaps, while opening leaves them alone. The flag changes at once,
// before the door has finished moving.
void BusControllerBase::OnDoorClosed() {
    Swap(_doorOpenSeq, _doorCloseSeq);
    if (_busDoorController) {
        _busDoorController->CloseAllDoors(false);
    }
    OpenCloseAllLuggageDoors(false);
    isPassengerDoorOpen = false;
}

// Forgetting the sequences lets Initialize build new ones when the bus is enabled again. Flap
// tweens are stored nowhere, so they are ended through the object that they turn.
void BusControllerBase::KillDoorTweens() {
    for (Ref<Tween>* sequence : {&_doorOpenSeq, &_doorCloseSeq}) {
        if (*sequence) {
            (*sequence)->Kill();
        }
        *sequence = {};
    }
    for (const LuggageDoorAnimRef& door : _luggageDoors) {
        if (door.doorTransform) {
            engine::Tweens::KillOf(*door.doorTransform);
        }
    }
}

// With the default times the first entry takes 1 s, the second 1.25 s and the third 1.5 s.
void BusControllerBase::OpenCloseAllLuggageDoors(bool open) {
    float delay = 0.0f;
    for (const LuggageDoorAnimRef& door : _luggageDoors) {
        if (_openLeftAndRightDoors) {
            OpenCloseSpecificLuggageDoor(door, open, delay);
        } else {
            OpenCloseSpecificLuggageDoor(door.doorID, LuggageDoorEnum::Left, open, delay);
        }
        delay += _luggageDoorOpenCloseDelay;
    }
}

void BusControllerBase::OpenCloseSpecificLuggageDoor(const LuggageDoorAnimRef& door, bool open, float delay) {
    if (!door.doorTransform) {
        GameDebug::LogWarning("[BusControllerBase] Door transform is null for " + NameDoor(door.doorID, door.doorEnum));
        return;
    }
    engine::Tweens::KillOf(*door.doorTransform);
    const Quaternion rotation = Quaternion::Euler(open ? door.doorOpenRotation : door.doorCloseRotation);
    // All begin together and end one after the other.
    LocalRotateTo(*door.doorTransform, rotation, _luggageDoorOpenCloseDuration + delay).SetEase(_luggageDoorEase);
}

void BusControllerBase::OpenCloseSpecificLuggageDoor(int doorID, LuggageDoorEnum side, bool open, float delay) {
    const auto found = std::ranges::find_if(
        _luggageDoors, [&](const LuggageDoorAnimRef& door) { return door.doorID == doorID && door.doorEnum == side; });
    if (found == _luggageDoors.end()) {
        GameDebug::LogWarning("[BusControllerBase] No luggage door found for " + NameDoor(doorID, side));
        return;
    }
    OpenCloseSpecificLuggageDoor(*found, open, delay);
}

} // namespace vehicle
