#include "engine/vehicle/Transmission.h"

#include "engine/maths/Maths.h"

#include <algorithm>
#include <cmath>

namespace engine {

static constexpr float standstill = 0.3f;    // m/s
static constexpr float pressedPedal = 0.05f; // less is a resting foot

int Transmission::GetReverseGearCount() const {
    return static_cast<int>(std::ranges::count_if(*gears, [](float ratio) { return ratio < 0.0f; }));
}

int Transmission::GetForwardGearCount() const { return static_cast<int>(gears->size()) - GetReverseGearCount(); }

float Transmission::GetTotalRatio(int gear) const {
    int forward = 0;
    int reverse = 0;
    for (const float ratio : *gears) {
        const int number = ratio < 0.0f ? --reverse : ++forward;
        if (number == gear) {
            return ratio * finalGearRatio;
        }
    }
    return 0.0f;
}

std::string Transmission::GetGearName() const {
    if (_gear == 0) {
        return "N";
    }
    if (_gear > 0) {
        return std::to_string(_gear);
    }
    return _gear == -1 ? "R" : "R" + std::to_string(-_gear);
}

void Transmission::ShiftInto(int gear, bool instantly) {
    gear = Clamp(gear, -GetReverseGearCount(), GetForwardGearCount());
    constexpr float tooFastForReverse = 1.0f; // m/s
    if (gear == _gear || (gear < 0 && _lastSpeed > tooFastForReverse)) {
        return;
    }
    _gear = gear;
    _timeToShift = instantly ? 0.0f : shiftDuration * (1.0f + damage);
    _timeToNextChoice = _timeToShift + postShiftBan;
    OnShifted.Raise(_gear);
}

void Transmission::Step(const Drive& drive, float seconds) {
    _timeToShift = std::max(0.0f, _timeToShift - seconds);
    _timeToNextChoice = std::max(0.0f, _timeToNextChoice - seconds);
    const float acceleration = (drive.forwardSpeed - _lastSpeed) / seconds;
    _acceleration += (acceleration - _acceleration) * std::min(seconds / 0.3f, 1.0f);
    _resistance += (drive.push - acceleration - _resistance) * std::min(seconds / 0.5f, 1.0f);
    _lastSpeed = drive.forwardSpeed;
    if (IsShifting()) {
        _clutchShare = 0.0f;
        return;
    }
    _clutchShare = MoveTowards(_clutchShare, 1.0f, seconds / std::max(clutchDuration, 0.01f));
    if (directionChange == DirectionChange::Automatic) {
        ChooseDirection(drive);
    }
    if (mode == ShiftMode::Automatic && _gear > 0 && _timeToNextChoice <= 0.0f) {
        ChooseForwardGear(drive);
    }
}

// It stands, and sets off in first gear. A brake that is pressed when it comes free doesn't mean backward.
void Transmission::Rest() {
    if (mode == ShiftMode::Automatic && _gear > 1) {
        ShiftInto(1, true);
    }
    _lastSpeed = 0.0f;
    _acceleration = 0.0f;
    _resistance = 0.0f;
    _isBrakeReleased = false;
}

// At standstill the throttle means forward, and the brake backward once it was let go: a driver who waits at a crossing
// with his foot on the brake stays where he is. In reverse the pedals are swapped, so he goes on with the one that he
// holds.
void Transmission::ChooseDirection(const Drive& drive) {
    if (_gear == 0 && drive.throttle > pressedPedal) { // also while it rolls: the driver wants to get away
        ShiftInto(1);
        return;
    }
    if (std::abs(drive.forwardSpeed) > standstill) {
        _isBrakeReleased = false;
        return;
    }
    _isBrakeReleased |= drive.brake <= pressedPedal;
    if (_gear < 0 && drive.throttle > pressedPedal) {
        ShiftInto(1);
    } else if (_gear >= 0 && drive.brake > pressedPedal && drive.throttle <= pressedPedal && _isBrakeReleased) {
        ShiftInto(-1);
    }
}

void Transmission::ChooseForwardGear(const Drive& drive) {
    const auto rpmIn = [&](int gear) { return drive.wheelRpm * std::abs(GetTotalRatio(gear)); };
    const float highest = std::min(_upshiftRpm, 0.92f * drive.revLimit);
    const float lowest = std::min(_downshiftRpm, 0.42f * drive.revLimit);
    // Nobody drives, and yet it gets faster: downhill a lower gear holds it back.
    if (drive.throttle <= pressedPedal && _acceleration > 0.1f && rpmIn(_gear) < drive.revLimit) {
        if (_gear > 1 && rpmIn(_gear - 1) < highest) {
            ShiftInto(_gear - 1);
        }
        return;
    }
    // A light foot shifts earlier. The next gear must not be left again at once: on a hill it has to climb, too.
    const auto getSpare = [&](int gear) { return drive.findMostPush(gear) - _resistance; }; // m/s²
    const float upshift = LerpUnclamped(highest * 0.75f, highest, drive.throttle);
    if (_gear < GetForwardGearCount() && drive.engineRpm >= upshift && rpmIn(_gear) >= upshift * 0.95f &&
        rpmIn(_gear + 1) > lowest * 1.05f && getSpare(_gear + 1) > 0.1f) {
        ShiftInto(_gear + 1);
        return;
    }
    // The pedal is down, and the hill still takes speed away.
    if (_gear > 1 && drive.throttle > 0.9f && getSpare(_gear) < -0.02f && rpmIn(_gear - 1) < highest * 0.95f) {
        ShiftInto(_gear - 1);
        return;
    }
    // The pedal is down, and the gear below pulls harder for a while, as after a brake.
    constexpr float worthIt = 1.25f, room = 0.75f;
    if (_gear > 1 && drive.throttle > 0.9f && rpmIn(_gear - 1) < room * highest &&
        drive.findMostPush(_gear - 1) > worthIt * drive.findMostPush(_gear)) {
        ShiftInto(_gear - 1);
        return;
    }
    if (_gear > 1 && rpmIn(_gear) < lowest) {
        int gear = _gear - 1;
        while (gear > 1 && rpmIn(gear) < lowest) {
            --gear;
        }
        ShiftInto(gear);
    }
}

} // namespace engine
