/*
 * Defines doors on two levels: the controller owns its groups by value, and each group owns its
 * panels by value. Outside code names a door by PassengerDoorID, and FindDoor turns that id into a
 * group. The groups have to be filled in before Initialize runs, since it works only once.
 */
#pragma once
// BusDoorController: moves the passenger doors of a bus.

#include "game/vehicle/doors/PassengerDoorPanel.h"

#include <map>
#include <memory>
#include <vector>

namespace vehicle {

GAME_ENUM(PassengerDoorID, int, None, Front, Rear, Middle)

// A door with all its leaves.
struct PassengerDoorGroup {
    PassengerDoorID _doorID = PassengerDoorID::None;
    std::vector<PassengerDoorPanel> _panels;
    bool _openOnInitialize = false;

    RECORD(PassengerDoorGroup, _doorID, _panels, _openOnInitialize)

    PassengerDoorID GetDoorID() const { return _doorID; }
    bool IsOpen() const { return _isOpen; } // what it was told last; the leaves may still be on their way

    void Initialize(const engine::Component& owner);
    void Open(bool instant);
    void Close(bool instant);
    // Goes by the last order, not by where the leaves are, so a toggle halfway through opening
    // turns them back.
    void Toggle(bool instant) { _isOpen ? Close(instant) : Open(instant); }
    void KillTweens();

private:
    bool _isOpen = false;
};

class BusDoorController : public engine::Component {
    COMPONENT(BusDoorController, Component)

public:
    std::vector<PassengerDoorGroup> _doorGroups;
    FIELDS(_doorGroups)

    bool IsInitialized() const { return _isInitialized; }
    void Initialize();

    // False for all ids until Initialize has filled the lookup.
    bool HasDoor(PassengerDoorID id) const { return _groupLookup.contains(id); }
    bool IsDoorOpen(PassengerDoorID id) const;
    void OpenDoor(PassengerDoorID id, bool instant);
    void CloseDoor(PassengerDoorID id, bool instant);
    void ToggleDoor(PassengerDoorID id, bool instant);
    void OpenAllDoors(bool instant);
    void CloseAllDoors(bool instant);

private:
    void WhenCreated() { Initialize(); }
    void WhenDisabled();
    // The operation's name serves only the warning about an unknown id.
    PassengerDoorGroup* FindDoor(PassengerDoorID id, const char* operation);

    std::map<PassengerDoorID, std::size_t> _groupLookup; // places in _doorGroups
    bool _isInitialized = false;
};

} // namespace vehicle
