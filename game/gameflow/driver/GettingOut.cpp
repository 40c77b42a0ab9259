#include "game/gameflow/driver/GettingOut.h"

#include "engine/core/Time.h"
#include "engine/physics/Body.h"
#include "engine/physics/Physics.h"
#include "game/foundation/Layers.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/driver/LinesAhead.h"
#include "game/gameflow/driver/WhoIsAhead.h"
#include "game/gameflow/ride/CheckPointSystem.h"
#include "game/gameflow/ride/WayOut.h"
#include "game/vehicle/PlayerVehicleManager.h"
#include "game/world/builders/BusBuilder.h"

#include <algorithm>
#include <cmath>
#include <span>
#include <vector>

using namespace engine;
using foundation::Layer;

namespace gameflow {

GettingOut::GettingOut(RouteDriver& driver, OwnBus& bus, PlaceBesideLane& place, const LinesAhead& lines,
                       const WhoIsAhead& ahead)
    : _driver(driver), _bus(bus), _place(place), _lines(lines), _ahead(ahead) {}

GettingOut::~GettingOut() = default;

void GettingOut::Forget() { _wayOut.reset(); }

void GettingOut::Stop() {
    _wayOut.reset();
    _driver.StopBackingUp();
}

void GettingOut::GetOut() {
    constexpr float patience = 5.0f; // seconds
    constexpr float hesitation = 0.8f;
    if (_wayOut && !_isFollowing && _heldUpBy && _heldUpBy->GetVelocity().Length() > OwnBus::standstill) {
        Stop(); // he drives on
    }
    if (_bus.IsHeld() || _driver.IsBackingUp()) {
        return;
    }
    if (!_wayOut) {
        _atWallFor = StandsBeforeWall() ? _atWallFor + Time::GetDelta() : 0.0f;
        if (_atWallFor > hesitation) {
            LookForWay();
        }
    } else if (_wayOut->IsSearching()) {
        Search();
    } else if (!_isFollowing && _wayOut->IsFound() && _wayOut->HasBackedUp()) {
        FollowWay();
    } else if (!_isFollowing) {
        _tries += _wayOut->IsFound() ? 0 : 1; // twice in vain is enough
        LookForWay();
    } else if (_bus.GetDistance() > _wayOut->GetLength() || IsPastIt()) {
        _wayOut.reset();
    } else if (_bus.GetWaited() > (_wayOut->FindRoomAmongOthers() < infinity ? patience : hesitation)) {
        LookForWay();
    }
}

// Something fixed, right before its nose: pushing wouldn't help.
bool GettingOut::StandsBeforeWall() const {
    constexpr float reach = 1.0f; // metres
    if (!_bus.HasWheel() || _bus.GetWaited() == 0.0f || !_lines.IsClear(_bus.GetNose() + reach)) {
        return false;
    }
    const SceneObject& bus = _bus.GetObject();
    const Vector3 middle = bus.TransformPoint({0, 1.2f, _bus.GetNose() + 0.5f * reach});
    return !Physics::IsBoxFree(middle, {0.5f * world::BusMeasures::width, 0.5f, 0.5f * reach}, bus.GetRotation(),
                               {.layers = foundation::wallLayers});
}

void GettingOut::LookForWay() {
    constexpr float nearby = 20.0f; // metres; farther on it is another place
    constexpr int most = 4;
    const Vector3 here = _bus.GetObject().GetPosition();
    _tries = Distance(here, _triedAt) < nearby ? _tries + 1 : 1;
    _triedAt = _tries == 1 ? here : _triedAt;
    _atWallFor = 0.0f;
    if (_tries > most) {
        _tries = 0;
        _wayOut.reset();
        GameManager::GetInstance()->checkPoints->RepositionToLastCheckpoint();
        return;
    }
    const bool wasInVain = _wayOut && _isFollowing;
    _isFollowing = false;
    _heldUpBy = nullptr;
    _wayOut = std::make_unique<WayOut>(_bus.GetObject(), GetLaneFromBehind(), wasInVain);
    Search();
}

void GettingOut::LookForWayPast(Ref<SceneObject> who) {
    LookForWay();
    _heldUpBy = who ? who->GetComponent<Body>() : Ref<Body>();
}

std::vector<Vector3> GettingOut::GetLaneFromBehind() const {
    constexpr float reach = 80.0f;  // metres
    constexpr float behind = 30.0f; // more than it backs off
    const LaneSpot beside = _bus.GetSpotAhead(0.0f);
    std::vector<Vector3> lane{beside.place - beside.way * behind};
    float length = -behind;
    for (const Vector3 place : _driver.GetWayAhead()) {
        length += Distance(lane.back(), place);
        lane.push_back(place);
        if (length > reach) {
            break;
        }
    }
    return lane;
}

// Where there is none, it may find one from a little farther back.
void GettingOut::Search() {
    constexpr float aLittle = 3.0f; // metres
    _wayOut->Search();
    if (!_wayOut->IsSearching()) {
        _driver.BackUp(_wayOut->IsFound() ? _wayOut->GetBackway() : aLittle, 0.0f);
    }
}

// And the rest of its way behind that.
void GettingOut::FollowWay() {
    const std::vector<Vector3> course = _wayOut->GetCourse();
    const std::span<const Vector3> ahead = _driver.GetWayAhead();
    const auto rest = std::ranges::find(ahead, course.back());
    const std::vector<Vector3> behind(rest == ahead.end() ? rest : rest + 1, ahead.end());
    _driver.ForgetWay();
    _driver.AddWay(course);
    _driver.AddWay(behind);
    _driver.FindItself();
    _place.StartInLane();
    _isFollowing = true;
    _bus.StartWaitingAnew();
}

// Its course leads straight on, and is as free as its lane usually is: beside roadworks there is no more room for long.
bool GettingOut::IsPastIt() const {
    constexpr float sight = 30.0f;   // metres
    constexpr float straight = 2.0f; // degrees
    const Vector3 here = _driver.GetLaneAhead(0.0f);
    const Vector3 middle = _driver.GetLaneAhead(0.5f * sight);
    const float bend = Angle(middle - here, _driver.GetLaneAhead(sight) - middle);
    const float turned = Angle(_bus.GetObject().GetForward(), middle - here);
    return std::max(bend, turned) < straight && _ahead.Find(0.0f, sight).distance > sight;
}

float GettingOut::GetTopSpeed() const {
    constexpr float walkingPace = 3.5f, straightOn = 5.0f;
    constexpr float straight = 2.0f; // degrees of the wheels
    const float turn = std::abs(_bus.GetVehicle().steering.GetAngle());
    return _isFollowing && turn < straight ? straightOn : walkingPace;
}

float GettingOut::FindRoom() const { return _isFollowing ? _wayOut->FindRoom() : 0.0f; }

// Whoever walks or drives there, and what is fixed.
bool GettingOut::IsFreeBehind() const {
    constexpr float reach = 1.5f; // metres
    constexpr LayerMask others =
        foundation::wallLayers | foundation::MaskOf({Layer::AIVehicle, Layer::Pedestrian, Layer::Passenger});
    const SceneObject& bus = _bus.GetObject();
    const world::BusMeasures& measures = bus.GetComponent<vehicle::PlayerVehicleManager>()->model->measures;
    const Vector3 middle = bus.TransformPoint({0, 1.2f, measures.back - 0.5f * reach});
    return Physics::IsBoxFree(middle, {0.5f * measures.width, 0.5f, 0.4f * reach}, bus.GetRotation(),
                              {.layers = others});
}

} // namespace gameflow
