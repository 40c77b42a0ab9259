// How a bus that drives itself gets away from what it touches, or stands too close before: it looks round, backs up and
// drives past it at a walking pace. Where there is no way it is put back onto the road, as a player asks for in the
// pause.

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

void RideDriver::LookForWayOut() {
    constexpr float reach = 80.0f;  // metres
    constexpr float behind = 30.0f; // more than it backs off
    constexpr float nearby = 20.0f; // metres; farther on it is another place
    constexpr int most = 4;
    const Vector3 here = GetObject().GetPosition();
    _tries = Distance(here, _triedAt) < nearby ? _tries + 1 : 1;
    _triedAt = _tries == 1 ? here : _triedAt;
    if (_tries > most) {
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
    _isOnWayOut = false;
    _heldUpBy = _lead.who ? _lead.who->GetComponent<Body>() : Ref<Body>();
    _wayOut = std::make_unique<WayOut>(GetObject(), std::move(lane));
}

void RideDriver::GetOut() {
    constexpr float patience = 5.0f; // seconds
    if (_wayOut && !_isOnWayOut && _heldUpBy && _heldUpBy->GetVelocity().Length() > standstill) {
        _wayOut.reset(); // he drives on
        StopBackingUp();
    }
    if (!_wayOut || IsHeld() || IsBackingUp()) {
        return;
    }
    if (_wayOut->IsSearching()) {
        _wayOut->Search();
        if (_wayOut->IsFound()) {
            BackUp(_wayOut->GetBackway(), 0.0f);
        }
    } else if (!_isOnWayOut && _wayOut->IsFound() && _wayOut->HasBackedUp()) {
        FollowWayOut();
    } else if (!_isOnWayOut || GetDistance() > _wayOut->GetLength() || IsPastIt()) {
        _wayOut.reset(); // it is through, or has to look again
    } else if (_waited > patience) {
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
    _isOvertaking = false;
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
