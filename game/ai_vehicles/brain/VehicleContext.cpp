#include "game/ai_vehicles/brain/VehicleContext.h"

#include "engine/core/Time.h"
#include "game/ai_vehicles/brain/TightPass.h"
#include "game/ai_vehicles/brain/VehicleManeuverSlot.h"
#include "game/ai_vehicles/physics/PhysicsVehicleController.h"
#include "game/ai_vehicles/senses/VehiclePerceptionManager.h"
#include "game/ai_vehicles/senses/VehicleSensor.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"

#include <algorithm>
#include <cmath>

namespace ai_vehicles {

using engine::infinity;

namespace {

constexpr float thinnestBody = 0.05f; // metres; what is thinner hasn't been measured

// Of one collider, as seen from the body's place.
float GetReachAlong(const engine::Collider& collider, Vector3 center, Vector3 direction) {
    const engine::Bounds bounds = collider.GetWorldBounds();
    Vector3 half = bounds.extents;
    Vector3 axes = {std::abs(direction.x), std::abs(direction.y), std::abs(direction.z)};
    if (const auto* box = dynamic_cast<const engine::BoxCollider*>(&collider)) {
        const engine::SceneObject& object = collider.GetObject();
        const Quaternion rotation = object.GetRotation();
        half = box->GetSize() * object.GetWorldScale() * 0.5f;
        axes = {std::abs(Dot(direction, rotation * Vector3::Right())),
                std::abs(Dot(direction, rotation * Vector3::Up())),
                std::abs(Dot(direction, rotation * Vector3::Forward()))};
    }
    return Dot(half, axes) + std::abs(Dot(direction, bounds.center - center));
}

} // namespace

VehicleContext::VehicleContext() {
    _planScratch.reserve(64);
    _pathScratch.reserve(32);
    _laneProbeScratch.reserve(48);
    _shiftChain.reserve(4);
    _limitSegments.reserve(24);
}

VehicleContext::~VehicleContext() = default;

void VehicleContext::SetController(Ref<PhysicsVehicleController> controller) {
    _controller = controller;
    _hasController = static_cast<bool>(controller);
}

void VehicleContext::SetSensor(Ref<VehicleSensor> sensor) {
    _sensor = sensor;
    _hasSensor = static_cast<bool>(sensor);
}

// --- Pose ---

void VehicleContext::BeginTickPose() {
    if (!_hasController) {
        return;
    }
    _posCache = _controller->GetFrontAxlePosition();
    _rotCache = _controller->GetObject().GetRotation();
    _fwdCache = _rotCache * Vector3::Forward();
    _rightCache = _rotCache * Vector3::Right();
    _poseCached = true;
}

Vector3 VehicleContext::GetPosition() const {
    if (_poseCached || !_hasController) {
        return _posCache;
    }
    return _controller->GetFrontAxlePosition();
}

Quaternion VehicleContext::GetBodyRotation() const {
    if (_poseCached || !_hasController) {
        return _rotCache;
    }
    return _controller->GetObject().GetRotation();
}

Vector3 VehicleContext::GetBodyForward() const {
    return _poseCached ? _fwdCache : GetBodyRotation() * Vector3::Forward();
}

Vector3 VehicleContext::GetBodyRight() const {
    return _poseCached ? _rightCache : GetBodyRotation() * Vector3::Right();
}

VehicleId VehicleContext::GetVehicleId() const {
    return _hasController ? _controller->GetVehicleId() : VehicleId::None;
}

Vector3 VehicleContext::GetLaneForward() const {
    const Vector3 way = {_bb.Wishes.Next.x - _bb.Wishes.Target.x, 0, _bb.Wishes.Next.z - _bb.Wishes.Target.z};
    return way.SquareLength() > 0.01f ? way.Normalized() : GetBodyForward();
}

// --- Senses ---

NodeStatus VehicleContext::Perceive() {
    VehiclePerception& seen = _bb.Perception.Snapshot;
    seen = _hasSensor ? _sensor->GetPerception() : VehiclePerception();
    _neighbourTotal = -1;
    if (const Ref<VehiclePerceptionManager> senses = VehiclePerceptionManager::TryGetInstance(); senses && _hasSensor) {
        _neighbourTotal = senses->GetNeighbours(_sensor->GetSensorId(), _neighbourBuf);
        senses->TryGetSenseStride(_sensor->GetSensorId(), _neighbourStride);
    }
    VehicleState& vehicle = _bb.Vehicle;
    vehicle.Speed = CurrentSpeed();
    vehicle.Position = GetPosition();
    vehicle.BumperAhead = _hasSensor && _hasController
                              ? std::max(0.0f, Dot(_sensor->GetFrontOrigin() - GetPosition(), GetBodyForward()))
                              : 0.0f;
    if (_hasController) {
        vehicle.Forward = GetBodyForward();
        vehicle.Gear = _controller->GetCurrentGear();
    }
    if (IsVehicleLike(seen.Forward.Class) && ComesAlongOtherLane(seen.Forward.Body)) {
        seen.Forward = PerceptionHit::Clear();
    }
    _situation.Evaluate(_bb, {.Speed = vehicle.Speed,
                              .EmergencyTTC = EmergencyTTC,
                              .EmergencyDistance = EmergencyBrakeDistance,
                              .StationarySpeed = LeadStationarySpeed,
                              .Velocity = vehicle.Velocity,
                              .Forward = GetBodyForward(),
                              .BrakeDecel = BrakingDeceleration(),
                              .Latency = EmergencyLatency});
    _bb.Recovery.ReverseRequested = _bb.Recovery.StopIsControl = _bb.Recovery.EmergencyBrake = false;
    return NodeStatus::Success;
}

// --- Road ---

bool VehicleContext::EnsureQuery() {
    if (const std::int64_t frame = engine::Time::GetFrameCount(); frame != _queryFrame) {
        _queryFrame = frame;
        const auto graph = traffic::RuntimePathMergeSystem::TryGetInstance();
        const Ref<traffic::IPathQueryService> query = graph ? graph->GetPathQuery() : nullptr;
        if (query != _query) {
            _query = query;
            _routeGraphVersion = -1;
        }
    }
    return static_cast<bool>(_query);
}

Vector3 VehicleContext::WaypointPos(int index) const {
    Vector3 position;
    const std::vector<int>& route = _bb.Route.Waypoints;
    const bool isOnRoute = index >= 0 && index < static_cast<int>(route.size());
    if (isOnRoute && _query && _query->TryGetWaypointPosition(route[static_cast<std::size_t>(index)], position)) {
        return position;
    }
    return GetPosition();
}

float VehicleContext::AheadOf(int waypoint) const {
    Vector3 position;
    if (!_query || !_query->TryGetWaypointPosition(waypoint, position)) {
        return -infinity;
    }
    return Dot(position - GetPosition(), GetBodyForward());
}

Vector3 VehicleContext::WaypointForward(int waypoint, Vector3 fallback) const {
    const traffic::RuntimeWaypoint* found = _query ? _query->TryGetWaypoint(waypoint) : nullptr;
    return found ? found->GetForward() : fallback;
}

bool VehicleContext::NodeDisabled(int waypoint) const { return _query && _query->IsDisabled(waypoint); }

bool VehicleContext::NodeClosed(int waypoint) const {
    int tags = 0;
    return !_query || !_query->TryGetWaypointTags(waypoint, tags) || (tags & defaultBlockedMask) != 0 ||
           NodeDisabled(waypoint);
}

bool VehicleContext::FacesAgainstBody(int waypoint) const {
    return _hasController && Dot(WaypointForward(waypoint, GetBodyForward()), GetBodyForward()) < 0;
}

// --- Body ---

float VehicleContext::BodyHalfWidth() const {
    if (const float half = _hasController ? _controller->GetBodyHalfWidth() : 0; half > thinnestBody) {
        return half;
    }
    return _hasSensor ? _sensor->GetRearHalfWidth() : DefaultLeadHalfWidth;
}

float VehicleContext::BodyHalfLength() const {
    if (!_hasSensor) {
        return 2.5f;
    }
    return std::max(1.0f, Dot(_sensor->GetFrontOrigin() - _sensor->GetRearOrigin(), GetBodyForward()) * 0.5f);
}

float VehicleContext::OwnLength() const {
    if (!_hasSensor) {
        return 4.5f;
    }
    return std::max(2.0f, Dot(_sensor->GetFrontOrigin() - _sensor->GetRearOrigin(), GetBodyForward()));
}

float VehicleContext::AxleAheadOfCentre() const {
    if (!_hasSensor || !_hasController) {
        return 0;
    }
    const Vector3 center = (_sensor->GetFrontOrigin() + _sensor->GetRearOrigin()) * 0.5f;
    return std::max(0.0f, Dot(GetPosition() - center, GetBodyForward()));
}

float VehicleContext::BrakingDeceleration() const { return _hasController ? _controller->GetBrakeDecelMS2() : 0.0f; }

float VehicleContext::CurrentSpeed() {
    if (BodyInstanceId() == 0) {
        return 0;
    }
    _bb.Vehicle.Velocity = _body->GetVelocity();
    return _bb.Vehicle.Velocity.Length();
}

int VehicleContext::BodyInstanceId() {
    if (!_hasBody && _hasController) {
        _body = _controller->GetBody();
        _hasBody = static_cast<bool>(_body);
    }
    return _hasBody ? _body->GetInstanceId() : 0;
}

bool VehicleContext::BodyMoving(const Ref<Body>& body) {
    return body && body->GetVelocity().SquareLength() > MovingBodySpeed * MovingBodySpeed;
}

bool VehicleContext::PartOf(const Ref<Body>& body, const Ref<Body>& vehicle) {
    if (!body || !vehicle) {
        return false;
    }
    return body == vehicle || body->GetObject().IsChildOf(vehicle->GetObject()) ||
           vehicle->GetObject().IsChildOf(body->GetObject());
}

float VehicleContext::HalfExtentAlong(const Ref<Body>& body, Vector3 direction, float fallback) {
    if (!body) {
        return fallback;
    }
    float reach = 0;
    for (const Ref<engine::Collider>& collider : body->GetObject().GetComponentsInChildren<engine::Collider>()) {
        if (!collider->IsTrigger() && collider->GetBody() == body) {
            reach = std::max(reach, GetReachAlong(*collider, body->GetObject().GetPosition(), direction));
        }
    }
    return reach > thinnestBody ? reach : fallback;
}

} // namespace ai_vehicles
