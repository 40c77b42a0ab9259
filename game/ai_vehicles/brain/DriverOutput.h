#pragma once
// DriverOutput: what reaches the vehicle at the end of a tick: one command for its wheels, its lamps and its horn.

#include "game/ai_vehicles/brain/DriverPart.h"

namespace ai_vehicles {

class DriverOutput : public DriverPart {
public:
    explicit DriverOutput(OwnVehicle& own) : DriverPart(own) {}

    NodeStatus Headlights();
    NodeStatus HornControl();
    NodeStatus Apply();
    bool GateHorn(bool isWanted); // whether it sounds: short, and not again at once

private:
    bool WouldDazzle() const;
    void NoteReason(const vehicle::DriveCommand& command);
    Vector3 SideNudge() const;

    float _hornOnFor = 0.0f;
    float _hornCooldownLeft = 0.0f;
};

} // namespace ai_vehicles
