/*
 * Boils the intents of one round down to a single DriveCommand. A round starts with Begin,
 * collects intents through Submit and ends with Resolve, which walks the list once and keeps a
 * pointer to the winner of each kind. The winners may come from different intents, so the command
 * can steer for one, slow down for another and stop for a third.
 */
#include "game/vehicle/driving/VehicleCommandArbiter.h"

#include <algorithm>

namespace vehicle {

using engine::Vector3;

namespace {

constexpr float slowestSpeed = 0.01f; // m/s; what is slower stands

// The later of two equals wins.
void PreferHigher(const DrivingIntent& intent, const DrivingIntent*& best) {
    if (!best || intent.Priority >= best->Priority) {
        best = &intent;
    }
}

} // namespace

DrivingIntent DrivingIntent::CruiseTo(Vector3 target, Vector3 next, float maxSpeed) {
    return {.Priority = IntentPriority::Cruise,
            .HasTarget = true,
            .Target = target,
            .NextTarget = next,
            .HasSpeedCap = true,
            .MaxSpeed = maxSpeed};
}

// The priority is stored but has no say in which cap wins; Resolve compares speeds alone.
DrivingIntent DrivingIntent::SpeedCap(IntentPriority priority, float maxSpeed, const char* reason) {
    return {.Priority = priority, .HasSpeedCap = true, .MaxSpeed = maxSpeed, .reason = reason};
}

DrivingIntent DrivingIntent::StopAt(IntentPriority priority, Vector3 position, float gap, const char* reason) {
    return {.Priority = priority, .HasStop = true, .StopPosition = position, .StopGap = gap, .reason = reason};
}

DrivingIntent DrivingIntent::GearOverride(IntentPriority priority, int gear) {
    return {.Priority = priority, .HasGear = true, .Gear = gear};
}

DrivingIntent DrivingIntent::Steer(IntentPriority priority, float steerPercent) {
    return {.Priority = priority, .HasSteerOverride = true, .SteerPercent = steerPercent};
}

// Pointers from FindStop lead into this list, so they end here, and a Submit that makes the list
// grow can end them too.
void VehicleCommandArbiter::Begin() {
    _intents.clear();
    HasControlStop = false;
}

void VehicleCommandArbiter::Submit(const DrivingIntent& intent) {
    _intents.push_back(intent);
    if (intent.HasStop && intent.Priority == IntentPriority::TrafficControl) {
        HasControlStop = true;
    }
}

// Goes by the order of submission, not by distance, so this need not be the stop that Resolve
// picks.
const DrivingIntent* VehicleCommandArbiter::FindStop(IntentPriority priority) const {
    const auto found = std::ranges::find_if(
        _intents, [&](const DrivingIntent& intent) { return intent.HasStop && intent.Priority == priority; });
    return found == _intents.end() ? nullptr : &*found;
}

bool VehicleCommandArbiter::Resolve(Vector3 vehiclePosition, DriveCommand& command) {
    command = {};
    // Cleared before anything else, so a round without a target doesn't show the reasons of the
    // one before.
    _speedReason = _stopReason = "";

    const DrivingIntent* target = nullptr;
    const DrivingIntent* cap = nullptr;
    const DrivingIntent* stop = nullptr;
    const DrivingIntent* gear = nullptr;
    const DrivingIntent* steering = nullptr;
    float stopDistance = 0.0f;
    for (const DrivingIntent& intent : _intents) {
        if (intent.HasTarget) {
            PreferHigher(intent, target);
        }
        if (intent.HasGear) {
            PreferHigher(intent, gear);
        }
        if (intent.HasSteerOverride) {
            PreferHigher(intent, steering);
        }
        // The strict comparison lets the first of two equal caps keep its place, and so its
        // reason; PreferHigher does the opposite.
        if (intent.HasSpeedCap && (!cap || intent.MaxSpeed < cap->MaxSpeed)) {
            cap = &intent;
        }
        if (intent.HasStop) {
            // Compares the way left to drive, gap included: a stop 20 m off with a gap of 5 leaves
            // 15 m and beats one 16 m off without a gap. Inside the gap the value is negative,
            // which still counts as nearer.
            const float distance = Distance(vehiclePosition, intent.StopPosition) - intent.StopGap;
            if (!stop || distance < stopDistance) {
                stop = &intent;
                stopDistance = distance;
            }
        }
    }
    // Caps, stops and gears alone make no command; they only shape the way to a target.
    if (!target) {
        return false;
    }

    // No cap means speed 0, not unlimited speed, so a bare target doesn't set the vehicle going. A
    // negative cap also becomes 0.
    const float speed = cap ? std::max(cap->MaxSpeed, 0.0f) : 0.0f;
    command = DriveCommand::ForwardTo(target->Target, target->NextTarget, speed);
    if (gear) {
        command.TargetGear = gear->Gear;
    }
    if (steering) {
        command.SteerPercent = steering->SteerPercent;
    }
    if (stop) {
        command.StopPosition = stop->StopPosition;
        // This is the gap to keep, not the distance measured above.
        command.DistanceToStop = stop->StopGap;
        // MaxAllowedSpeed keeps the cap, since the vehicle may still have to roll up to the stop.
        command.TargetSpeed = 0.0f;
        _stopReason = stop->reason;
    }
    if (speed <= slowestSpeed) {
        command.MaxAllowedSpeed = 0.0f;
    }
    // Only the pointer is kept, so the text of a reason must outlive the round; string literals
    // do.
    _speedReason = cap ? cap->reason : "";
    return true;
}

} // namespace vehicle
