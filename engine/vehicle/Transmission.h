#pragma once
// Transmission: the gearbox. Changes forward gears by itself, and between drive, neutral and reverse as it is told to.

#include "engine/core/Enum.h"
#include "engine/core/Event.h"
#include "engine/core/Fields.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace engine {

GAME_ENUM(ShiftMode, int, Automatic, Manual)
// What changes between drive, neutral and reverse: the gearbox, when the driver brakes on at standstill, or only a
// command.
GAME_ENUM(DirectionChange, int, Automatic, OnlyByCommand)

class Transmission {
public:
    // Negative entries are reverse gears, the others forward ones, the last the top gear. Held by reference: what is
    // changed in the list reaches the gearbox at once.
    std::shared_ptr<std::vector<float>> gears =
        std::make_shared<std::vector<float>>(std::vector{-5.5f, 5.0f, 2.85f, 1.68f, 1.15f, 0.85f});
    float finalGearRatio = 4.9f;
    ShiftMode mode = ShiftMode::Automatic;
    DirectionChange directionChange = DirectionChange::Automatic;

    float shiftDuration = 0.25f; // seconds without torque
    float clutchDuration = 0.3f; // seconds after it in which the torque comes back
    float postShiftBan = 0.6f;   // seconds until the next automatic shift
    float damage = 0.0f;         // 0..1: makes shifts slower

    RECORD(Transmission, gears, finalGearRatio, mode, directionChange, shiftDuration, postShiftBan, damage, _upshiftRpm,
           _downshiftRpm)

    float GetUpshiftRpm() const { return _upshiftRpm; }
    void SetUpshiftRpm(float rpm) { _upshiftRpm = rpm; }
    float GetDownshiftRpm() const { return _downshiftRpm; }
    void SetDownshiftRpm(float rpm) { _downshiftRpm = rpm; }

    // Below 0 reverse, 0 neutral, 1 and up forward.
    int GetGear() const { return _gear; }
    std::string GetGearName() const; // "R", "N", "1" ...; "R2" for a second reverse gear
    int GetForwardGearCount() const;
    int GetReverseGearCount() const;
    // With the final ratio and the sign of the direction; 0 in neutral.
    float GetTotalRatio() const { return GetTotalRatio(_gear); }
    float GetTotalRatio(int gear) const;

    bool IsShifting() const { return _timeToShift > 0.0f; }
    float GetClutchShare() const { return _clutchShare; } // of the torque that reaches the gears, 0..1
    // Gears that the box doesn't have become its nearest one. Rolling forward it refuses reverse.
    void ShiftInto(int gear, bool instantly = false);
    void ShiftUp() { ShiftInto(_gear + 1); }
    void ShiftDown() { ShiftInto(_gear - 1); }
    Event<int> OnShifted; // the new gear

    // What the gearbox sees of the vehicle in one step.
    struct Drive {
        float engineRpm = 0.0f;
        float revLimit = 2500.0f; // no shift speed lies beyond what the engine reaches
        float wheelRpm = 0.0f;
        float forwardSpeed = 0.0f; // m/s
        float throttle = 0.0f;     // pedals 0..1, before any swap in reverse
        float brake = 0.0f;
        float push = 0.0f;                           // m/s² that the engine gives it now
        std::function<float(int gear)> findMostPush; // and would give it at this speed with the pedal down
    };
    void Step(const Drive& drive, float seconds);
    // A step of a vehicle that is held where it is.
    void Rest();

private:
    void ChooseDirection(const Drive& drive);
    void ChooseForwardGear(const Drive& drive);

    float _upshiftRpm = 2250.0f;
    float _downshiftRpm = 950.0f;
    int _gear = 0;
    float _timeToShift = 0.0f;
    float _timeToNextChoice = 0.0f;
    float _clutchShare = 1.0f;
    bool _isBrakeReleased = false; // since the vehicle stands
    float _acceleration = 0.0f;    // m/s², smoothed
    float _resistance = 0.0f;      // m/s² that hill, air and ground take from it, smoothed
    float _lastSpeed = 0.0f;       // m/s
};

} // namespace engine
