#include "game/cameras/RideViews.h"

#include "engine/core/Time.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/foundation/Layers.h"
#include "game/world/GivesWay.h"
#include "game/world/builders/Foliage.h"
#include "game/world/dressing/Roof.h"

#include <algorithm>
#include <cmath>
#include <utility>

using namespace engine;

namespace cameras {

COMPONENT_CODE(SimChaseView)
COMPONENT_CODE(SimOrbitView)
COMPONENT_CODE(SimMountedView)
COMPONENT_CODE(SimTopDownView)
COMPONENT_CODE(SimCharacterView)

// Glides `value` to `target`; false once it is there and still.
static bool Glide(float& value, float target, float& velocity, float seconds) {
    if (Approximately(value, target) && Approximately(velocity, 0.0f)) {
        return false;
    }
    value = SmoothDamp(value, target, velocity, seconds, Time::GetDelta());
    return true;
}

static constexpr LayerMask walls = foundation::wallLayers;

static void SetRecentering(CameraAxis& axis, float center, bool isOn, float wait, float time) {
    axis.center = center;
    axis.recenters = isOn;
    axis.recenterWait = wait;
    axis.recenterTime = time;
}

// --- Chase ---

void SimChaseView::OnBind() {
    if (!GetAnchor()) {
        return;
    }
    GetVirtualCamera()->trackingTarget = GetAnchor();
    GetVirtualCamera()->lookAtTarget = GetAnchor();
    _distance = ByLength(_minDistance, _maxDistance, _shortVehicleLength, _longVehicleLength);
    _height = ByLength(_minHeight, _maxHeight, _shortVehicleLength, _longVehicleLength);
    if (const Ref<FollowBody> follow = GetComponent<FollowBody>()) {
        follow->tracker.positionDamping = _positionDamping;
        follow->tracker.rotationDamping = _rotationDamping;
        follow->arm.obstacles = walls;
        follow->horizontal.SetRange(-180.0f, 180.0f, true);
        follow->vertical.SetRange(-10.0f, 40.0f);
        for (CameraAxis* axis : follow->GetAxes()) {
            SetRecentering(*axis, 0.0f, true, 2.0f, 1.5f);
        }
    }
    Recenter();
}

void SimChaseView::OnActivated() {
    Recenter();
    world::ClearLeaves(_distance);
}

void SimChaseView::OnDeactivated() { world::ClearLeaves(world::clearsNoLeaves); }

// The box of one whose length was named has its middle on the road.
static float GetRoofHeight(const Bounds& vehicle) { return vehicle.GetSize().y; }

// Most of its roof, from where the camera would stand. That isn't in the roof of a platform, which stops nobody.
bool SimChaseView::IsSeenFromFront() const {
    constexpr int mostHidden = 1;  // of its corners
    constexpr float beside = 1.5f; // metres
    const SceneObject& vehicle = GetTarget()->GetObject();
    const Bounds& box = GetTarget()->GetLocalBounds();
    const Vector3 eye = vehicle.TransformPoint({0.0f, _height, _distance});
    for (const float side : {-beside, 0.0f, beside}) {
        if (world::Roof::IsAbove(eye + vehicle.GetRight() * side)) {
            return false;
        }
    }
    int hidden = 0;
    for (const float x : {box.GetMin().x, box.GetMax().x}) {
        for (const float z : {box.GetMin().z, box.GetMax().z}) {
            const Vector3 corner = vehicle.TransformPoint({x, GetRoofHeight(box), z});
            hidden += Physics::IsLineBlocked(eye, corner, {.layers = walls}) ? 1 : 0;
        }
    }
    return hidden <= mostHidden;
}

// Decided once each time that it sets back: the picture doesn't go to and fro.
float SimChaseView::GetReverseTarget() {
    const bool isReversing = _swingOnReverse && GetTarget() && GetTarget()->IsReversing();
    if (std::exchange(_wasReversing, isReversing) != isReversing) {
        _isInFront = isReversing && IsSeenFromFront();
    }
    return _isInFront ? 1.0f : 0.0f;
}

// What hangs over the vehicle's lane between places so many metres before its middle. It looks half-way up, so that
// neither a slope nor a vehicle that leans back matters.
Ref<world::Roof> SimChaseView::FindOverWay(float from, float to, bool keepsLow) const {
    constexpr float halfWay = 3.0f, step = 1.6f; // metres
    const SceneObject& vehicle = GetTarget()->GetObject();
    for (float along = from; along < to; along += step) {
        if (const auto roof = world::Roof::FindHigh(vehicle.TransformPoint({0.0f, halfWay, along}), keepsLow)) {
            return roof;
        }
    }
    return nullptr;
}

// Fuel stations, workshops and toll plazas have roofs below which it must follow, and towns signs.
Ref<world::Roof> SimChaseView::FindRoofOverWay() const {
    constexpr float soon = 10.0f, behind = 4.0f; // metres
    return FindOverWay(-_distance - behind, GetTarget()->GetLength() * 0.5f + soon, true);
}

// It goes over that of a wash: the brushes below it would fill the picture.
bool SimChaseView::IsAtGantry() const {
    constexpr float soon = 9.0f, behind = 4.0f; // metres
    return FindOverWay(-_distance - behind, -_distance + soon, false) != nullptr;
}

// 0..1, of what is between it and the vehicle, as seen from above, when it stands so many degrees to the right of
// straight behind.
float SimChaseView::GetRoofShare(float turn) const {
    constexpr int steps = 6;
    constexpr float eaves = 3.8f, beside = 0.6f; // metres
    const SceneObject& vehicle = GetTarget()->GetObject();
    const Bounds& box = GetTarget()->GetLocalBounds();
    const Vector3 eye = Quaternion::Euler(0.0f, -turn, 0.0f) * Vector3{0.0f, 0.0f, -_distance};
    int covered = 0;
    for (const float along : {box.GetMin().z, box.GetMax().z}) {
        for (int i = 0; i < steps; ++i) {
            const Vector3 place = Lerp(eye, {0.0f, 0.0f, along}, static_cast<float>(i) / steps);
            for (const float side : {-beside, beside}) {
                covered += world::Roof::KeepsDry(vehicle.TransformPoint({place.x + side, eaves, place.z})) ? 1 : 0;
            }
        }
    }
    return static_cast<float>(covered) / (4.0f * steps);
}

// Beside a platform at which the vehicle stands askew, it looks along that.
float SimChaseView::GetTurnTarget(bool hasRoofOverWay) const {
    if (!IsActive() || !GetTarget() || hasRoofOverWay) {
        return 0.0f;
    }
    float best = 0.0f, least = GetRoofShare(best);
    for (const float turn : {8.0f, -8.0f, 16.0f, -16.0f, 24.0f, -24.0f, 32.0f, -32.0f, 40.0f, -40.0f}) {
        if (least <= 0.0f) {
            break;
        }
        if (const float share = GetRoofShare(turn); share < least) {
            best = turn;
            least = share;
        }
    }
    return best;
}

static float GetSpeed(const Ref<Body>& body, Vector3 way) { return body ? Dot(body->GetVelocity(), way) : 0.0f; }

// Somebody on the road before its nose, whom it may hide. Not those who come along beside it, nor houses and cones.
bool SimChaseView::FindAhead(float farthest, Hit& hit) const {
    using foundation::Layer;
    constexpr LayerMask layers = foundation::MaskOf({Layer::AIVehicle, Layer::Environment, Layer::Pedestrian});
    constexpr float comesAlong = -1.0f; // m/s
    const SceneObject& vehicle = GetTarget()->GetObject();
    const Vector3 nose = vehicle.TransformPoint({0.0f, 1.3f, GetTarget()->GetLocalBounds().GetMax().z}); // over cones
    if (!Physics::BoxCast(nose, {1.2f, 0.5f, 0.1f}, vehicle.GetRotation(), vehicle.GetForward(), farthest, hit,
                          {.layers = layers})) {
        return false;
    }
    if (hit.collider->GetComponent<world::GivesWay>()) { // a parked car, or a barrier
        return !world::GivesWay::IsTrifle(hit.collider->GetObject());
    }
    const Ref<Body> other = hit.collider->GetComponentInParents<Body>();
    return other && GetSpeed(other, vehicle.GetForward()) > comesAlong;
}

std::optional<float> SimChaseView::FindHidden() const {
    constexpr float farthest = 4.0f; // metres; through a hole in the roof, who is farther away seems to ride on it
    constexpr float aside = 45.0f;   // degrees; from there on he looks past the vehicle, or back at it
    Hit hit;
    const bool looksOverIt =
        GetTarget() && !_isInFront && std::abs(GetComponent<FollowBody>()->horizontal.value) <= aside;
    return looksOverIt && FindAhead(farthest, hit) ? std::optional(hit.distance) : std::nullopt;
}

// Metres before its nose to somebody whom its driver would run into, as only from higher up one sees how near he is: he
// is slower, or as fast, but so near that a touch of his brake is enough. In a queue it doesn't go up, but stays there
// until he has gone.
float SimChaseView::FindDanger() const {
    constexpr float farthest = 14.0f;
    constexpr float near = 6.0f;
    constexpr float closing = 0.5f; // m/s
    constexpr float slowest = 2.0f;
    const SceneObject& vehicle = GetTarget()->GetObject();
    const Vector3 ahead = vehicle.GetForward();
    const float speed = GetSpeed(vehicle.GetComponentInParents<Body>(), ahead);
    Hit hit;
    const bool isInQueue = speed <= slowest && Time::GetNow() >= _seesOverUntil;
    if (isInQueue || !FindAhead(farthest, hit)) {
        return infinity;
    }
    const float approach = speed - GetSpeed(hit.collider->GetComponentInParents<Body>(), ahead);
    const bool isNear = hit.distance < near || speed <= slowest;
    return approach > (isNear ? -closing : closing) ? hit.distance : infinity;
}

// Above the vehicle's own zero: from there the back of a car so far before its nose is seen over its roof.
float SimChaseView::GetHeightToSee(float away) const {
    constexpr float window = 1.3f, behindIt = 1.0f; // metres: how high it is, and how far from the car's end
    const Bounds& box = GetTarget()->GetLocalBounds();
    const float roof = GetRoofHeight(box);
    return roof + (roof - window) * (_distance + box.GetMax().z) / (away + behindIt);
}

// Degrees to the right at which it would see the place to which the GPS leads next. Where the way turns off, that is
// behind the vehicle's own roof, or out of the picture.
float SimChaseView::GetWayAside() const {
    constexpr float next = 28.0f; // metres from the vehicle's nose
    if (!IsActive() || !_way || GetTarget()->IsReversing()) {
        return 0.0f;
    }
    const SceneObject& vehicle = GetTarget()->GetObject();
    const float nose = GetTarget()->GetLocalBounds().GetMax().z;
    Vector3 place{0.0f, 0.0f, nose};
    float left = next;
    for (const Vector3 point : _way->gpsPoints) {
        const Vector3 to = vehicle.InverseTransformPoint(point);
        if (left == next && to.z < nose) {
            if (to.z < -nose) {
                return 0.0f; // the way leads on behind the vehicle, which has to turn round first
            }
            continue; // the vehicle stands on it
        }
        const float length = Distance(place, to);
        place = Lerp(place, to, left / std::max(length, left));
        left -= length;
        if (left <= 0.0f) {
            break;
        }
    }
    return std::atan2(place.x, place.z + _distance) * radiansToDegrees;
}

float SimChaseView::GetRiseTarget(float turn, float wayAside, const Ref<world::Roof>& roofOverWay) {
    constexpr float overRoofs = 3.0f, overTurns = 3.5f; // metres
    constexpr float bend = 5.0f, corner = 15.0f;        // degrees aside
    constexpr float mostRoof = 0.2f;                    // the vehicle's tail may stand below one
    constexpr double look = 2.0;                        // seconds; it doesn't go up and down behind whoever brakes
    if (!IsActive() || !GetAnchor()) {
        return _rise;
    }
    const float usual = GetTarget()->GetObject().InverseTransformPoint(GetAnchor()->GetPosition()).y + _height;
    const float least = std::max(_leastHeight - usual, 0.0f);
    if (roofOverWay) { // which is level, also where the vehicle has driven uphill below it
        const float uphill = GetTarget()->GetObject().GetPosition().y - roofOverWay->GetObject().GetPosition().y;
        return least - std::max(uphill, 0.0f);
    }
    if (GetRoofShare(_isInFront ? 180.0f : turn) > mostRoof || IsAtGantry()) {
        return overRoofs;
    }
    if (const float away = FindDanger(); away < infinity) {
        constexpr float lowest = 2.5f, highest = 5.5f; // metres; from higher he would see too little of the road
        _overBus = std::clamp(GetHeightToSee(away) - usual - least, lowest, highest);
        _seesOverUntil = Time::GetNow() + look;
    }
    const float overBus = Time::GetNow() < _seesOverUntil ? _overBus : 0.0f;
    return least + std::max(overBus, overTurns * InverseLerp(bend, corner, std::abs(wayAside)));
}

void SimChaseView::Recenter() {
    _reverseBlend = GetReverseTarget();
    _reverseVelocity = 0.0f;
    _turn = GetTurnTarget(GetTarget() && FindRoofOverWay());
    _turnVelocity = 0.0f;
    if (const Ref<FollowBody> follow = GetComponent<FollowBody>()) {
        follow->horizontal.SnapToCenter();
        follow->vertical.SnapToCenter();
    }
    ApplyOffset();
}

void SimChaseView::EachFrame() {
    constexpr float riseTime = 0.8f, turnTime = 0.8f, lookTime = 0.8f; // seconds
    constexpr float mostAside = 15.0f; // degrees; the vehicle stays near the picture's middle
    if (!GetTarget()) {
        return;
    }
    const Ref<world::Roof> roofOverWay = IsActive() ? FindRoofOverWay() : nullptr;
    const float turn = GetTurnTarget(roofOverWay != nullptr);
    const float wayAside = GetWayAside();
    const bool swings = Glide(_reverseBlend, GetReverseTarget(), _reverseVelocity, _reverseSwingTime);
    const bool turns = Glide(_turn, turn, _turnVelocity, turnTime);
    const bool rises = Glide(_rise, GetRiseTarget(turn, wayAside, roofOverWay), _riseVelocity, riseTime);
    const bool isOverWash = IsActive() && !roofOverWay && IsAtGantry();
    const bool comesNearer = Glide(_nearer, isOverWash ? 0.5f : 0.0f, _nearerVelocity, riseTime);
    if (swings || turns || rises || comesNearer) {
        ApplyOffset();
    }
    if (Glide(_aside, Clamp(wayAside * 0.5f, -mostAside, mostAside), _asideVelocity, lookTime)) {
        GetComponent<ComposerAim>()->aside = _aside;
    }
}

// Around the vehicle's right-hand side, at the same distance all the way.
void SimChaseView::ApplyOffset() {
    constexpr float withRise = 0.6f; // of it: from higher up one still sees where the road leads
    if (const Ref<FollowBody> follow = GetComponent<FollowBody>()) {
        const float angle = Lerp(_turn * degreesToRadians, pi, Clamp01(_reverseBlend));
        const float distance = _distance * (1.0f - _nearer);
        follow->offset = {distance * std::sin(angle), _height + _rise, -distance * std::cos(angle)};
    }
    if (const Ref<ComposerAim> composer = GetComponent<ComposerAim>()) {
        composer->targetOffset = {0.0f, _lookAtUpOffset + withRise * _rise, 0.0f};
    }
}

// --- Orbit ---

static constexpr float lowestPitch = -5.0f;
static constexpr float highestPitch = 50.0f;

void SimOrbitView::OnBind() {
    const Ref<OrbitBody> body = GetComponent<OrbitBody>();
    if (!GetAnchor() || !body) {
        return;
    }
    GetVirtualCamera()->trackingTarget = GetAnchor();
    GetVirtualCamera()->lookAtTarget = GetAnchor();
    const float radius = ByLength(_minRadius, _maxRadius, _shortVehicleLength, _longVehicleLength);
    body->top = {0.65f * radius, radius * _topHeightFraction};
    body->middle = {radius, 0.28f * radius};
    body->bottom = {0.85f * radius, radius * _bottomHeightFraction};
    body->tracker.positionDamping = _positionDamping;
    body->tracker.rotationDamping = _rotationDamping;
    body->arm.obstacles = walls;
    ConfigureAxes(*body);
    if (const Ref<ComposerAim> composer = GetComponent<ComposerAim>()) {
        composer->targetOffset = {0.0f, _lookAtUpOffset, 0.0f};
    }
}

void SimOrbitView::ConfigureAxes(OrbitBody& body) const {
    body.horizontal.SetRange(-180.0f, 180.0f, true);
    SetRecentering(body.horizontal, _initialYaw, _recenterWhenIdle, _recenterWait, _recenterTime);
    body.vertical.SetRange(lowestPitch, highestPitch);
    SetRecentering(body.vertical, body.vertical.ClampValue(_initialPitch), _recenterWhenIdle, _recenterWait,
                   _recenterTime);
    body.radial.SetRange(_minZoomScale, _maxZoomScale);
    SetRecentering(body.radial, body.radial.ClampValue(_initialZoom), false, 0.0f, 0.0f);
}

void SimOrbitView::OnActivated() {
    if (const Ref<OrbitBody> body = GetComponent<OrbitBody>()) {
        for (CameraAxis* axis : body->GetAxes()) {
            axis->SnapToCenter();
        }
    }
    GetVirtualCamera()->InvalidatePreviousState();
}

void SimOrbitView::Recenter() {
    if (const Ref<OrbitBody> body = GetComponent<OrbitBody>()) {
        body->horizontal.TriggerRecentering();
        body->vertical.TriggerRecentering();
        body->radial.value = body->radial.center;
    }
}

void SimOrbitView::LookFrom(const Place& place) {
    const Ref<OrbitBody> body = GetComponent<OrbitBody>();
    if (!body) {
        return;
    }
    body->horizontal.center = place.yaw;
    body->vertical.center = body->vertical.ClampValue(place.pitch);
    body->radial.center = body->radial.ClampValue(place.zoom);
    GetComponent<ComposerAim>()->aside = place.aside;
    OnActivated();
}

// --- Mounted ---

void SimMountedView::SetLimits(float pan, float tiltMin, float tiltMax) {
    _panLimit = pan;
    _tiltMin = tiltMin;
    _tiltMax = std::max(tiltMax, tiltMin + 1.0f);
}

void SimMountedView::OnBind() {
    if (!GetAnchor()) {
        return;
    }
    GetVirtualCamera()->trackingTarget = GetAnchor();
    GetVirtualCamera()->lookAtTarget = nullptr;
    if (const Ref<PanTiltAim> aim = GetComponent<PanTiltAim>()) {
        aim->pan.SetRange(-_panLimit, _panLimit);
        aim->tilt.SetRange(_tiltMin, _tiltMax);
        for (CameraAxis* axis : aim->GetAxes()) {
            SetRecentering(*axis, 0.0f, _recenterWhenIdle, _recenterWait, _recenterTime);
        }
    }
}

void SimMountedView::OnActivated() {
    if (const Ref<PanTiltAim> aim = GetComponent<PanTiltAim>()) {
        aim->pan.SnapToCenter();
        aim->tilt.SnapToCenter();
    }
}

void SimMountedView::Recenter() {
    if (const Ref<PanTiltAim> aim = GetComponent<PanTiltAim>()) {
        aim->pan.TriggerRecentering();
        aim->tilt.TriggerRecentering();
    }
}

// --- Top-down ---

void SimTopDownView::OnBind() {
    const Ref<FollowBody> follow = GetComponent<FollowBody>();
    if (!GetAnchor() || !follow || !GetTarget()) {
        return;
    }
    GetVirtualCamera()->trackingTarget = &GetTarget()->GetObject();
    GetVirtualCamera()->lookAtTarget = nullptr;
    if (const Ref<PanTiltAim> aim = GetComponent<PanTiltAim>()) {
        aim->leansWithTarget = false; // the map stays flat when the bus leans
        aim->pan.SetRange(0.0f, 0.0f);
        aim->tilt.SetRange(_lookDownAngle, _lookDownAngle);
        SetRecentering(aim->pan, 0.0f, false, 0.0f, 0.0f);
        SetRecentering(aim->tilt, _lookDownAngle, false, 0.0f, 0.0f);
    }
    _height = ByLength(_minHeight, _maxHeight, _shortVehicleLength, _longVehicleLength);
    follow->tracker.positionDamping = _positionDamping;
    Recenter();
}

void SimTopDownView::OnActivated() {
    Recenter();
    world::Roof::HideHigh(true);
}

void SimTopDownView::OnDeactivated() { world::Roof::HideHigh(false); }

float SimTopDownView::GetLeadTarget() const { return GetTarget() && GetTarget()->IsReversing() ? -1.0f : 1.0f; }

void SimTopDownView::Recenter() {
    _lead = GetLeadTarget();
    _leadVelocity = 0.0f;
    ApplyOffset();
}

void SimTopDownView::EachFrame() {
    if (GetTarget() && Glide(_lead, GetLeadTarget(), _leadVelocity, _leadShiftTime)) {
        ApplyOffset();
    }
}

void SimTopDownView::ApplyOffset() {
    const Ref<FollowBody> follow = GetComponent<FollowBody>();
    if (follow && GetTarget()) {
        const float share = Clamp01((_lead + 1.0f) / 2.0f);
        const float distance = GetTarget()->GetLength() * LerpUnclamped(_reverseLead, _forwardLead, share);
        follow->offset = {0.0f, _height, _lead * distance};
    }
}

// --- On foot ---

void SimCharacterView::OnBind() {
    const Ref<ShoulderBody> body = GetComponent<ShoulderBody>();
    if (!GetAnchor() || !body) {
        return;
    }
    GetVirtualCamera()->trackingTarget = GetAnchor();
    GetVirtualCamera()->lookAtTarget = nullptr;
    body->shoulderOffset = _shoulderOffset;
    body->cameraDistance = _cameraDistance;
    body->verticalArmLength = _verticalArmLength;
    body->cameraSide = _cameraSide;
    body->damping = _damping;
    body->avoidsObstacles = _avoidObstacles;
    body->obstacleLayers = _obstacleLayers;
    body->cameraRadius = _cameraRadius;
}

} // namespace cameras
