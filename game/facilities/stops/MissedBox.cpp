#include "game/facilities/stops/MissedBox.h"

#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "engine/maths/Flat.h"
#include "engine/physics/Physics.h"
#include "engine/vehicle/VehicleController.h"
#include "game/foundation/Layers.h"
#include "game/ui/messages/Toast.h"
#include "game/ui/ride/KeyCap.h"
#include "game/vehicle/PlayerVehicleManager.h"
#include "game/world/builders/BusBuilder.h"

#include <algorithm>
#include <cmath>
#include <utility>

using namespace engine;

namespace facilities {

// A post or a wall stands so close before its nose that it can't steer past.
static bool IsWayBlocked(const SceneObject& bus) {
    constexpr float reach = 1.5f, touching = 0.3f; // metres before the bumper and behind it
    const float front = bus.GetComponent<vehicle::PlayerVehicleManager>()->model->measures.front;
    const Vector3 half{0.5f * world::BusMeasures::width, 0.5f, 0.5f * (reach + touching)};
    const Vector3 middle{0.0f, 1.2f, front + reach - half.z};
    return !Physics::IsBoxFree(bus.TransformPoint(middle), half, bus.GetRotation(), {.layers = foundation::wallLayers});
}

// He wants to drive on, and would, if nothing held his bus: a corner beside it, or what lies before a wheel.
static bool IsPushing(const VehicleController& bus) {
    constexpr float pressed = 0.3f; // of its way
    return bus.IsFreeToDrive() && bus.input.GetThrottle() > pressed;
}

// With what he holds, where the gearbox goes into reverse by itself: it waits until the brake was let go.
static std::string BackUp(const VehicleController& bus, float metres) {
    const bool isBraking = bus.transmission.GetGear() >= 0 && bus.input.GetBrake() > 0.0f;
    return Format("back up {0} m{1}", std::max(std::lround(metres), 1L),
                  !bus.input.swapsInReverse ? ""
                  : isBraking               ? ui::ForHands("", " (press {Brake} again)")
                                            : ui::ForHands("", " ({Brake})"));
}

// How many degrees he has to turn to the right until he stands along it, either way round.
static float GetTurnInto(const SceneObject& box, const SceneObject& bus) {
    const Vector3 way = bus.GetRotation().Inverse() * box.GetForward();
    const float turn = std::atan2(way.x, way.z) / degreesToRadians;
    return turn > 90.0f ? turn - 180.0f : turn < -90.0f ? turn + 180.0f : turn;
}

// From his seat: a bus may stand in a box either way round. Empty where he may as well be held up on the road.
static std::string GetAdvice(const VehicleController& bus, const SceneObject& place, bool isHeldUp) {
    constexpr float nearby = 20.0f, nextLane = 5.0f; // metres
    constexpr float straight = 1.0f, inReach = 2.5f; // beside its middle
    constexpr float turn = 11.0f, leastTurn = 3.0f;  // the radius of his bends, and what isn't worth backing up
    constexpr float askew = 35.0f;                   // degrees
    const Vector3 box = bus.GetObject().InverseTransformPoint(place.GetPosition());
    const float lanesAway = std::abs(place.InverseTransformPoint(bus.GetObject().GetPosition()).x);
    const float aside = std::abs(box.x);
    const float missing = 2.0f * std::sqrt(turn * aside) - box.z; // for a bend there and one back
    const char* side = box.x < 0.0f ? "left" : "right";
    if (isHeldUp && box.z > 0.0f && (lanesAway < nextLane || Flat(box).Length() > nearby)) {
        return Format("Something is in the way: {0}, then steer {1}", BackUp(bus, std::max(missing, turn)), side);
    }
    if (lanesAway > nextLane || Flat(box).Length() > nearby) {
        return "";
    }
    if (const float missingTurn = GetTurnInto(place, bus.GetObject()); std::abs(missingTurn) > askew) {
        return Format("You stand across: {0}, then steer {1}", BackUp(bus, turn),
                      missingTurn < 0.0f ? "left" : "right");
    }
    if (aside > inReach && missing > leastTurn) {
        return Format("The box is on your {0}: {1}, then steer into it", side, BackUp(bus, missing));
    }
    return box.z < 0.0f ? "Too far: " + BackUp(bus, -box.z)
                        : Format(aside < straight ? "{0} m farther, into the yellow box"
                                                  : "{0} m farther, into the box on the {1}",
                                 std::max(std::lround(box.z), 1L), side);
}

// Where the bus is now: one that starts, or was put elsewhere, isn't held there.
void MissedBox::CountPushing(const VehicleController& bus) {
    constexpr float moved = 0.2f; // metres
    const Vector3 here = bus.GetObject().GetPosition();
    if (Distance(here, _pushesAt) > moved) {
        _pushesAt = here;
        _pushedFor = 0.0f;
    }
    _pushedFor += IsPushing(bus) ? Time::GetDelta() : 0.0f;
}

bool MissedBox::TryTell(const SceneObject& box, const VehicleController& bus, bool isMissed) {
    constexpr float slowest = 0.5f;    // m/s
    constexpr float patience = 1.5f;   // seconds
    constexpr float pause = 0.25f;     // until he is told again: what he reads stays
    constexpr float stuckAfter = 2.0f; // a bus that starts gently moves by then
    if (!isMissed) {
        _stoodFor = _pushedFor = 0.0f;
        Tell("");
        return false;
    }
    CountPushing(bus);
    if (_isHeldUp && bus.GetForwardSpeed() > slowest) { // he has got past it
        _isHeldUp = false;
        Tell("");
    }
    _stoodFor = bus.GetSpeed() < slowest ? _stoodFor + Time::GetDelta() : 0.0f;
    if (_stoodFor < patience) {
        return false;
    }
    _stoodFor -= pause;
    _isHeldUp = _pushedFor > stuckAfter || IsWayBlocked(bus.GetObject());
    Tell(GetAdvice(bus, box, _isHeldUp));
    return !_told.empty();
}

void MissedBox::Tell(const std::string& advice) {
    const std::string last = std::exchange(_told, advice);
    if (!last.empty() && last != advice) {
        ui::WithdrawToast(last);
    }
    if (!advice.empty()) {
        ui::ShowToast(advice);
    }
}

} // namespace facilities
