#include "game/devtools/route/DrivingRecord.h"

#include "engine/core/Console.h"
#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "engine/vehicle/VehicleController.h"
#include "game/foundation/Layers.h"
#include "game/gameflow/ride/RideDriver.h"
#include "game/traffic/graph/IPathQueryService.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "game/vehicle/BusEvents.h"
#include "game/vehicle/PlayerVehicleManager.h"
#include "game/vehicle/collisions/CollisionFaultResolver.h"
#include "game/world/builders/BusBuilder.h"

#include <cstdio>

using namespace engine;
using foundation::Layer;
using gameflow::RideDriver;

namespace devtools {

COMPONENT_CODE(DrivingRecord)

DrivingRecord& DrivingRecord::Begin() { return RideDriver::GetBus().GetOrAddComponent<DrivingRecord>(); }

void DrivingRecord::WhenCreated() { vehicle::BusEvents::SignalRuleBraked.Add(this, &DrivingRecord::NoteRedLight); }

void DrivingRecord::NoteRedLight() { Write("passed a red light", true); }

void DrivingRecord::WhenTouched(const Contact& contact) {
    constexpr double pause = 5.0; // seconds; who scrapes along touches many times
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
        !contact.otherBody || vehicle::CollisionFaultResolver::IsPlayerAtFault(contact, GetObject(), body);
    const Vector3 spot = GetObject().InverseTransformPoint(contact.points.front().point);
    const Vector3 way =
        GetObject().InverseTransformDirection(contact.otherBody ? contact.otherBody->GetVelocity() : Vector3{});
    Write(Format("{0} {1} ({2}), {3:F1} m to its right and {4:F1} m before its middle, which drove {5:F1} m/s ahead "
                 "and {6:F1} to the right, seen from the bus",
                 isFault ? "touched" : "was touched by", other.GetName(), ToText(static_cast<Layer>(other.GetLayer())),
                 spot.x, spot.z, way.z, way.x),
          isFault);
}

void DrivingRecord::EachFrame() {
    const world::BusMeasures& bus = GetComponent<vehicle::PlayerVehicleManager>()->model->measures;
    for (const float side : {-0.5f, 0.5f}) {
        Measure(GetObject().TransformPoint({side * bus.width, 0, bus.front}));
        Measure(GetObject().TransformPoint({side * bus.width, 0, bus.back}));
    }
}

// By the nearest waypoint of its own direction.
void DrivingRecord::Measure(Vector3 corner) {
    constexpr float reach = 10.0f;
    const auto roads = traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery();
    std::vector<int> near;
    roads->GetWaypointsInRadius(corner, reach, near, {.typeMask = traffic::WaypointType::Vehicle});
    const traffic::RuntimeWaypoint* lane = nullptr;
    for (const int id : near) {
        const traffic::RuntimeWaypoint* waypoint = roads->TryGetWaypoint(id);
        const bool isOwn = Dot(waypoint->GetForward(), GetObject().GetForward()) > 0.5f;
        if (isOwn && (!lane || Distance(waypoint->worldPosition, corner) < Distance(lane->worldPosition, corner))) {
            lane = waypoint;
        }
    }
    if (lane) {
        const Vector3 right = Cross(Vector3::Up(), lane->GetForward());
        const float toTheRight = Dot(corner - lane->worldPosition, right);
        Note(_overEdge, -toTheRight - lane->halfWidthLeft, corner);
        Note(_overMiddle, toTheRight - lane->halfWidthRight, corner);
    }
}

void DrivingRecord::Note(Reach& reach, float metres, Vector3 place) {
    if (metres > reach.most) {
        reach = {metres, place};
    }
}

std::string DrivingRecord::Describe() const {
    const Ref<RideDriver> driver = GetComponent<RideDriver>();
    return Format("{0} faults on the road, {1:F1} m over its edge at {2:F0} {3:F0}, {4:F1} m over its middle at {5:F0} "
                  "{6:F0}, {7}",
                  _faults, _overEdge.most, _overEdge.place.x, _overEdge.place.z, _overMiddle.most, _overMiddle.place.x,
                  _overMiddle.place.z, driver ? driver->DescribeWay() : "nobody drives");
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
