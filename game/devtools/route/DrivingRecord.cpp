#include "game/devtools/route/DrivingRecord.h"

#include "engine/core/Console.h"
#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "engine/physics/Physics.h"
#include "engine/vehicle/VehicleController.h"
#include "game/foundation/Layers.h"
#include "game/gameflow/ride/RideDriver.h"
#include "game/traffic/graph/IPathQueryService.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "game/vehicle/BusController.h"
#include "game/vehicle/BusEvents.h"
#include "game/vehicle/PlayerVehicleManager.h"
#include "game/vehicle/collisions/CollisionFaultResolver.h"
#include "game/world/builders/BusBuilder.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdio>
#include <span>

using namespace engine;
using foundation::Layer;
using gameflow::RideDriver;

namespace devtools {

COMPONENT_CODE(DrivingRecord)

DrivingRecord& DrivingRecord::Begin() { return RideDriver::GetBus().GetOrAddComponent<DrivingRecord>(); }

void DrivingRecord::WhenCreated() {
    using vehicle::BusEvents;
    BusEvents::SignalRuleBraked.Add(this, &DrivingRecord::NoteRedLight);
    BusEvents::OnSuddenBrake.Add(this, &DrivingRecord::NoteHardBrake);
    BusEvents::OnIndicatorMissed.Add(this, &DrivingRecord::NoteMissedIndicator);
    BusEvents::OnIndicatorWrong.Add(this, &DrivingRecord::NoteWrongIndicator);
}

// Perhaps for whoever is next before it.
void DrivingRecord::NoteHardBrake() {
    constexpr float beside = 4.0f; // metres
    int next = 0;
    float nearest = infinity;
    for (const auto& [id, place] : _moments.empty() ? std::map<int, Vector3>() : _moments.back().others) {
        if (std::abs(place.x) < beside && place.z > 0.0f && place.z < nearest) {
            nearest = place.z;
            next = id;
        }
    }
    Write(next ? "braked hard for who came" + DescribeApproach(next) : "braked hard, with nobody before it", false);
}

void DrivingRecord::WhenTouched(const Contact& contact) {
    constexpr double pause = 5.0; // seconds; a bus that scrapes along touches many times
    constexpr LayerMask counts = foundation::wallLayers | foundation::MaskOf({Layer::AIVehicle, Layer::Pedestrian,
                                                                              Layer::Obstacle, Layer::Facility});
    const SceneObject& other = *contact.otherObject;
    if ((counts >> other.GetLayer() & 1u) == 0 || contact.points.empty()) {
        return;
    }
    const auto [last, isNew] = _touched.try_emplace(other.GetInstanceId(), -pause);
    if (Time::GetPhysicsNow() - std::exchange(last->second, Time::GetPhysicsNow()) < pause) {
        return;
    }
    const Ref<Body> body = GetComponent<Body>();
    const bool isFault =
        !GetComponent<vehicle::BusController>()->IsStanding() &&
        (!contact.otherBody || vehicle::CollisionFaultResolver::IsPlayerAtFault(contact, GetObject(), body));
    const Vector3 spot = GetObject().InverseTransformPoint(contact.points.front().point);
    const Vector3 way =
        GetObject().InverseTransformDirection(contact.otherBody ? contact.otherBody->GetVelocity() : Vector3{});
    Write(Format("{0} {1} ({2}), {3:F1} m to its right and {4:F1} m before its middle, which drove {5:F1} m/s ahead "
                 "and {6:F1} to the right, seen from the bus{7}",
                 isFault ? "touched" : "was touched by", other.GetName(), ToText(static_cast<Layer>(other.GetLayer())),
                 spot.x, spot.z, way.z, way.x,
                 contact.otherBody ? DescribeApproach(contact.otherBody->GetObject().GetInstanceId()) : ""),
          isFault);
}

// Twice a second.
void DrivingRecord::Remember() {
    constexpr double pause = 0.5;
    constexpr std::size_t most = 10;
    constexpr float reach = 40.0f; // metres
    if (Time::GetNow() < _nextMoment) {
        return;
    }
    _nextMoment = Time::GetNow() + pause;
    const VehicleController& bus = *GetComponent<VehicleController>();
    Moment& now = _moments.emplace_back(bus.GetForwardSpeed(), bus.steering.GetAngle());
    std::array<Ref<Collider>, 64> found;
    const std::size_t count = Physics::OverlapSphere(GetObject().GetPosition(), reach, found,
                                                     {.layers = foundation::MaskOf({Layer::AIVehicle})});
    for (const Ref<Collider>& each : std::span(found).first(count)) {
        if (const Ref<Body> body = each->GetComponentInParents<Body>()) {
            const SceneObject& other = body->GetObject();
            now.others[other.GetInstanceId()] = GetObject().InverseTransformPoint(other.GetPosition());
        }
    }
    if (_moments.size() > most) {
        _moments.pop_front();
    }
}

std::string DrivingRecord::DescribeApproach(int other) const {
    std::string way;
    for (const Moment& moment : _moments) {
        if (const auto place = moment.others.find(other); place != moment.others.end()) {
            way += Format("{0}{1:F1} {2:F1} ({3:F1} m/s, {4:F0}°)", way.empty() ? ", by " : ", ", place->second.x,
                          place->second.z, moment.speed, moment.wheels);
        }
    }
    return way;
}

// What held it up is known best while it stands.
void DrivingRecord::MeasureWait() {
    constexpr float standstill = 0.3f;                    // m/s
    constexpr float worthTelling = 5.0f, tooLong = 40.0f; // seconds; a red light takes less
    const bool isWaiting = GetComponent<VehicleController>()->GetSpeed() < standstill &&
                           !GetComponent<vehicle::BusController>()->IsDoorOpen();
    const float before = std::exchange(_waited, isWaiting ? _waited + Time::GetDelta() : 0.0f);
    const auto hasReached = [&](float seconds) { return before < seconds && _waited >= seconds; };
    const Ref<RideDriver> driver = GetComponent<RideDriver>();
    if (hasReached(worthTelling)) {
        _heldUpBy = driver ? std::string(driver->GetObstacle()) + ": " + driver->DescribeWay() : "its driver";
    }
    if (!isWaiting && before >= worthTelling) {
        Write(Format("stood for {0:F0} s because of {1}", before, _heldUpBy), false);
    } else if (hasReached(tooLong)) {
        Write(Format("has stood for {0:F0} s", _waited), false);
    }
    Note(_longestWait, _waited, GetObject().GetPosition());
}

// While it drives.
void DrivingRecord::MeasurePeople() {
    constexpr float slowest = 1.0f; // m/s
    constexpr float reach = 12.0f;  // metres
    const world::BusMeasures& bus = GetComponent<vehicle::PlayerVehicleManager>()->model->measures;
    if (GetComponent<VehicleController>()->GetSpeed() < slowest) {
        return;
    }
    std::array<Ref<Collider>, 32> found;
    const std::size_t count = Physics::OverlapSphere(GetObject().GetPosition(), reach, found,
                                                     {.layers = foundation::MaskOf({Layer::Pedestrian})});
    for (const Ref<Collider>& each : std::span(found).first(count)) {
        const Vector3 place = GetObject().InverseTransformPoint(each->GetObject().GetPosition());
        const Vector3 nearest{Clamp(place.x, -0.5f * bus.width, 0.5f * bus.width), place.y,
                              Clamp(place.z, bus.back, bus.front)};
        Note(_closestBy, -Distance(place, nearest), each->GetObject().GetPosition());
    }
}

void DrivingRecord::EachFrame() {
    Remember();
    MeasureWait();
    MeasurePeople();
    const world::BusMeasures& bus = GetComponent<vehicle::PlayerVehicleManager>()->model->measures;
    for (const float side : {-0.5f, 0.5f}) {
        Measure(GetObject().TransformPoint({side * bus.width, 0, bus.front}));
        Measure(GetObject().TransformPoint({side * bus.width, 0, bus.back}));
    }
}

// Out of all lanes of its own direction that lead by there.
void DrivingRecord::Measure(Vector3 corner) {
    constexpr float reach = 10.0f;
    constexpr float beside = 6.0f; // metres along the lane
    const auto roads = traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery();
    std::vector<int> near;
    roads->GetWaypointsInRadius(corner, reach, near, {.typeMask = traffic::WaypointType::Vehicle});
    float overEdge = infinity;
    float overMiddle = infinity;
    for (const int id : near) {
        const traffic::RuntimeWaypoint& lane = *roads->TryGetWaypoint(id);
        const Vector3 way = corner - lane.worldPosition;
        const bool isOwn = Dot(lane.GetForward(), GetObject().GetForward()) > 0.5f;
        if (isOwn && std::abs(Dot(way, lane.GetForward())) < beside) {
            const float toTheRight = Dot(way, Cross(Vector3::Up(), lane.GetForward()));
            overEdge = std::min(overEdge, -toTheRight - lane.halfWidthLeft);
            overMiddle = std::min(overMiddle, toTheRight - lane.halfWidthRight);
        }
    }
    if (overEdge < infinity) {
        Note(_overEdge, overEdge, corner);
        Note(_overMiddle, overMiddle, corner);
    }
}

void DrivingRecord::Note(Reach& reach, float metres, Vector3 place) {
    if (metres > reach.most) {
        reach = {metres, place};
    }
}

std::string DrivingRecord::Describe() const {
    const Ref<RideDriver> driver = GetComponent<RideDriver>();
    const auto describe = [](const char* what, const Reach& reach) {
        return Format(what, std::abs(reach.most)) + Format(" at {0:F0} {1:F0}, ", reach.place.x, reach.place.z);
    };
    return Format("{0} faults on the road, ", _faults) + describe("{0:F1} m over its edge", _overEdge) +
           describe("{0:F1} m over its middle", _overMiddle) + describe("stood for {0:F0} s", _longestWait) +
           (_closestBy.most > -infinity ? describe("drove by somebody {0:F1} m away", _closestBy)
                                        : "drove by nobody, ") +
           (driver ? driver->DescribeWay() : "nobody drives");
}

void DrivingRecord::Write(const std::string& what, bool isFault) {
    _faults += isFault ? 1 : 0;
    const Vector3 place = GetObject().GetPosition();
    std::printf("%s\n",
                Format("[Driving record] at {0:F1} {1:F1}, {2:F0} s, {3:F1} m/s, the bus {4}; {5}", place.x, place.z,
                       Time::GetNow(), GetComponent<VehicleController>()->GetForwardSpeed(), what, Describe())
                    .c_str());
    std::fflush(stdout);
}

void AddDrivingRecordCommand() {
    Console::Add("ride.record",
                 "from now on prints whom the ride's bus touches and which red lights it passes; says how many so far",
                 [](const auto&) { return DrivingRecord::Begin().Describe(); });
}

} // namespace devtools
