// How a bus that drives itself gets away from what it touches, or stands too close before: it looks round, backs up and
// drives past it at a walking pace. Where there is no way, or none from a little farther back, it is put back onto the
// road, as a player asks for in the pause.

#include "engine/core/Time.h"
#include "engine/physics/Body.h"
#include "engine/physics/Physics.h"
#include "game/foundation/Layers.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/CheckPointSystem.h"
#include "game/gameflow/ride/RideDriver.h"
#include "game/vehicle/PlayerVehicleManager.h"
#include "game/world/builders/BusBuilder.h"

#include <algorithm>
#include <vector>

using namespace engine;
using foundation::Layer;

namespace gameflow {

void RideDriver::WhenWedged() { LookForWayOut(); }

// Something fixed stands right before its nose: pushing wouldn't help.
bool RideDriver::IsAtWall() const {
    constexpr float reach = 1.0f; // metres
    if (!HasWheel() || _waited == 0.0f || !IsClearOfLines(GetNose() + reach)) {
        return false;
    }
    const Vector3 middle = GetObject().TransformPoint({0, 1.2f, GetNose() + 0.5f * reach});
    return !Physics::IsBoxFree(middle, {0.5f * world::BusMeasures::width, 0.5f, 0.5f * reach},
                               GetObject().GetRotation(), {.layers = foundation::wallLayers});
}

void RideDriver::LookForWayOut() {
    constexpr float reach = 80.0f;  // metres
    constexpr float behind = 30.0f; // more than it backs off
    constexpr float nearby = 20.0f; // metres; farther on it is another place
    constexpr int most = 4;
    const Vector3 here = GetObject().GetPosition();
    _tries = Distance(here, _triedAt) < nearby ? _tries + 1 : 1;
    _triedAt = _tries == 1 ? here : _triedAt;
    _atWallFor = 0.0f;
    if (_tries > most) {
        _tries = 0;
        _wayOut.reset();
        GameManager::GetInstance()->checkPoints->RepositionToLastCheckpoint();
        return;
    }
    const Vector3 beside = RouteDriver::GetLane(GetDistance());
    const Vector3 way = (RouteDriver::GetLane(GetDistance() + 1.0f) - beside).Normalized();
    std::vector<Vector3> lane{beside - way * behind};
    float length = -behind;
    for (const Vector3 place : GetWayAhead()) {
        length += Distance(lane.back(), place);
        lane.push_back(place);
        if (length > reach) {
            break;
        }
    }
    const bool wasInVain = _wayOut && _isOnWayOut;
    _isOnWayOut = false;
    _heldUpBy = nullptr;
    _wayOut = std::make_unique<WayOut>(GetObject(), std::move(lane), wasInVain);
    SearchWayOut();
}

// Where there is none, it may find one from a little farther back.
void RideDriver::SearchWayOut() {
    constexpr float aLittle = 3.0f; // metres
    _wayOut->Search();
    if (!_wayOut->IsSearching()) {
        BackUp(_wayOut->IsFound() ? _wayOut->GetBackway() : aLittle, 0.0f);
    }
}

void RideDriver::GetOut() {
    constexpr float patience = 5.0f; // seconds
    constexpr float hesitation = 0.8f;
    if (_wayOut && !_isOnWayOut && _heldUpBy && _heldUpBy->GetVelocity().Length() > standstill) {
        _wayOut.reset(); // he drives on
        StopBackingUp();
    }
    if (IsHeld() || IsBackingUp()) {
        return;
    }
    if (!_wayOut) {
        _atWallFor = IsAtWall() ? _atWallFor + Time::GetDelta() : 0.0f;
        if (_atWallFor > hesitation) {
            LookForWayOut();
        }
    } else if (_wayOut->IsSearching()) {
        SearchWayOut();
    } else if (!_isOnWayOut && _wayOut->IsFound() && _wayOut->HasBackedUp()) {
        FollowWayOut();
    } else if (!_isOnWayOut) {
        _tries += _wayOut->IsFound() ? 0 : 1; // twice in vain is enough
        LookForWayOut();
    } else if (GetDistance() > _wayOut->GetLength() || IsPastIt()) {
        _wayOut.reset();
    } else if (_waited > (_wayOut->FindRoomAmongOthers() < infinity ? patience : hesitation)) {
        LookForWayOut();
    }
}

// Its course leads straight on, and is as free as its lane usually is: beside roadworks there is no more room for long.
bool RideDriver::IsPastIt() const {
    constexpr float sight = 30.0f;   // metres
    constexpr float straight = 2.0f; // degrees
    const Vector3 middle = GetLaneAhead(0.5f * sight);
    const float bend = Angle(middle - GetLaneAhead(0.0f), GetLaneAhead(sight) - middle);
    const float turned = Angle(GetObject().GetForward(), middle - GetLaneAhead(0.0f));
    return std::max(bend, turned) < straight && FindLead(0.0f, sight).distance > sight;
}

// And the rest of its way behind that.
void RideDriver::FollowWayOut() {
    const std::vector<Vector3> course = _wayOut->GetCourse();
    const std::span<const Vector3> ahead = GetWayAhead();
    const auto rest = std::ranges::find(ahead, course.back());
    const std::vector<Vector3> behind(rest == ahead.end() ? rest : rest + 1, ahead.end());
    ForgetWay();
    AddWay(course);
    AddWay(behind);
    FindItself();
    _aside = _wantedAside = 0.0f;
    _isOvertaking = _passesBeside = false;
    _isOnWayOut = true;
    _waited = 0.0f;
}

// Whoever walks or drives there, and what is fixed.
bool RideDriver::IsFreeBehind() const {
    constexpr float reach = 1.5f; // metres
    constexpr LayerMask others =
        foundation::wallLayers | foundation::MaskOf({Layer::AIVehicle, Layer::Pedestrian, Layer::Passenger});
    const world::BusMeasures& bus = GetComponent<vehicle::PlayerVehicleManager>()->model->measures;
    const Vector3 middle = GetObject().TransformPoint({0, 1.2f, bus.back - 0.5f * reach});
    return Physics::IsBoxFree(middle, {0.5f * bus.width, 0.5f, 0.4f * reach}, GetObject().GetRotation(),
                              {.layers = others});
}

} // namespace gameflow
