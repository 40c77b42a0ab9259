/*
 * Carries out orders to open or close the doors of a bus, by id or all together. Initialize puts
 * the door groups in their starting pose and records where each id sits in _doorGroups. Orders by
 * id go through that lookup, while the all-doors calls walk the vector itself. A group hands the
 * order to its panels, which do the moving, and remembers only what it was told. The lookup holds
 * indices, so _doorGroups must keep its order after Initialize.
 */
#include "game/vehicle/doors/BusDoorController.h"

#include "game/foundation/logging/GameDebug.h"

using foundation::GameDebug;

namespace vehicle {

COMPONENT_CODE(BusDoorController)

void PassengerDoorGroup::Initialize(const engine::Component& owner) {
    if (_panels.empty()) {
        GameDebug::LogWarning("[PassengerDoorGroup] No panels configured for " + std::string(engine::ToText(_doorID)),
                              &owner);
        return;
    }
    for (PassengerDoorPanel& panel : _panels) {
        panel.Initialize(owner);
    }
    // Instant, so the leaves start in a known pose. The panels must be initialised first, because
    // they ignore orders until then.
    _openOnInitialize ? Open(true) : Close(true);
}

void PassengerDoorGroup::Open(bool instant) {
    for (PassengerDoorPanel& panel : _panels) {
        panel.Open(instant);
    }
    // A group without panels never counts as open, so Toggle on it keeps choosing Open.
    _isOpen = !_panels.empty();
}

void PassengerDoorGroup::Close(bool instant) {
    for (PassengerDoorPanel& panel : _panels) {
        panel.Close(instant);
    }
    _isOpen = false;
}

void PassengerDoorGroup::KillTweens() {
    for (PassengerDoorPanel& panel : _panels) {
        panel.KillTween();
    }
}

void BusDoorController::Initialize() {
    if (_isInitialized) {
        return;
    }
    _isInitialized = true;
    if (_doorGroups.empty()) {
        GameDebug::LogWarning("[BusDoorController] No door groups assigned.", this);
    }
    for (std::size_t i = 0; i < _doorGroups.size(); ++i) {
        PassengerDoorGroup& door = _doorGroups[i];
        door.Initialize(*this);
        // With Front at places 0 and 2, the lookup keeps 0. Place 2 has already taken its starting
        // pose, but from now on only OpenAllDoors and CloseAllDoors reach it.
        if (!_groupLookup.emplace(door.GetDoorID(), i).second) { // the first one keeps the id
            GameDebug::LogError("[BusDoorController] Duplicate door group id found: " +
                                    std::string(engine::ToText(door.GetDoorID())),
                                this);
        }
    }
}

void BusDoorController::WhenDisabled() {
    for (PassengerDoorGroup& door : _doorGroups) {
        door.KillTweens();
    }
}

// The pointer leads into _doorGroups, so use it at once and don't keep it over a change of the
// vector.
PassengerDoorGroup* BusDoorController::FindDoor(PassengerDoorID id, const char* operation) {
    const auto found = _groupLookup.find(id);
    if (found != _groupLookup.end()) {
        return &_doorGroups[found->second];
    }
    GameDebug::LogWarning("[BusDoorController] " + std::string(operation) + " failed. No group for " +
                              std::string(engine::ToText(id)),
                          this);
    return nullptr;
}

// An unknown id counts as closed and logs nothing, unlike the orders that go through FindDoor.
bool BusDoorController::IsDoorOpen(PassengerDoorID id) const {
    const auto found = _groupLookup.find(id);
    return found != _groupLookup.end() && _doorGroups[found->second].IsOpen();
}

void BusDoorController::OpenDoor(PassengerDoorID id, bool instant) {
    if (PassengerDoorGroup* door = FindDoor(id, "OpenDoor")) {
        door->Open(instant);
    }
}

void BusDoorController::CloseDoor(PassengerDoorID id, bool instant) {
    if (PassengerDoorGroup* door = FindDoor(id, "CloseDoor")) {
        door->Close(instant);
    }
}

void BusDoorController::ToggleDoor(PassengerDoorID id, bool instant) {
    if (PassengerDoorGroup* door = FindDoor(id, "ToggleDoor")) {
        door->Toggle(instant);
    }
}

void BusDoorController::OpenAllDoors(bool instant) {
    for (PassengerDoorGroup& door : _doorGroups) {
        door.Open(instant);
    }
}

void BusDoorController::CloseAllDoors(bool instant) {
    for (PassengerDoorGroup& door : _doorGroups) {
        door.Close(instant);
    }
}

} // namespace vehicle
