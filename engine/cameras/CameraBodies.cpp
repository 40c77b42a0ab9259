#include "engine/cameras/CameraBodies.h"

#include "engine/cameras/Damping.h"
#include "engine/physics/Physics.h"

#include <algorithm>
#include <array>

namespace engine {

COMPONENT_CODE(FollowBody)
COMPONENT_CODE(OrbitBody)
COMPONENT_CODE(HardLockBody)
COMPONENT_CODE(ShoulderBody)
COMPONENT_CODE(DollyBody)

static Quaternion GetHeading(Quaternion rotation) {
    const Vector3 forward = ProjectOnPlane(rotation * Vector3::Forward(), Vector3::Up());
    return forward.SquareLength() < 1e-6f ? Quaternion::Identity() : Quaternion::LookRotation(forward);
}

void TargetTracker::Update(const SceneObject& target, float seconds) {
    const Vector3 place = target.GetPosition();
    heading = Slerp(heading, GetHeading(target.GetRotation()), GetClosedShare(rotationDamping, seconds));
    const Vector3 gap = heading.Inverse() * (lastTarget - position);
    const Vector3 movement = heading.Inverse() * (place - lastTarget);
    position = place - heading * Vector3{GetGapAfter(gap.x, movement.x, positionDamping.x, seconds),
                                         GetGapAfter(gap.y, movement.y, positionDamping.y, seconds),
                                         GetGapAfter(gap.z, movement.z, positionDamping.z, seconds)};
    lastTarget = place;
}

Vector3 CameraArm::Reach(Vector3 target, Vector3 wanted, float seconds) {
    if (obstacles == 0) {
        return wanted;
    }
    constexpr float overTheRoof = 3.4f;
    const Vector3 shoulder{target.x, std::max(wanted.y, target.y + overTheRoof), target.z};
    const Vector3 way = wanted - shoulder;
    const float length = std::max(way.Length(), 0.01f);
    Hit hit;
    const bool isBlocked = Physics::SphereCast(shoulder, width, way * (1.0f / length), length + distanceToWalls, hit,
                                               {.layers = obstacles});
    const float free = isBlocked ? Clamp01((hit.distance - distanceToWalls) / length) : 1.0f;
    _share += (free - _share) * GetClosedShare(free < _share ? 0.3f : 2.0f, seconds); // out of the wall at once
    return _share > 0.999f ? wanted : shoulder + way * _share;
}

void FollowBody::Apply(const VirtualCamera& camera, CameraPose& pose, float seconds) {
    if (!camera.trackingTarget) {
        return;
    }
    for (CameraAxis* axis : GetAxes()) {
        axis->Update(std::max(seconds, 0.0f));
    }
    tracker.Update(*camera.trackingTarget, seconds);
    const Quaternion around = tracker.heading * Quaternion::Euler(vertical.value, horizontal.value, 0.0f);
    pose.position = arm.Reach(camera.trackingTarget->GetPosition(), tracker.position + around * offset, seconds);
    pose.rotation = tracker.heading;
}

OrbitBody::Ring OrbitBody::GetRing() const {
    const float height = InverseLerp(vertical.lowest, vertical.highest, vertical.value);
    // A curve that passes all three rings.
    const auto along = [height](float low, float half, float high) {
        const float t = height;
        return low * (1 - t) * (1 - 2 * t) + half * 4 * t * (1 - t) + high * t * (2 * t - 1);
    };
    return {along(bottom.radius, middle.radius, top.radius), along(bottom.height, middle.height, top.height)};
}

void OrbitBody::Apply(const VirtualCamera& camera, CameraPose& pose, float seconds) {
    if (!camera.trackingTarget) {
        return;
    }
    for (CameraAxis* axis : GetAxes()) {
        axis->Update(std::max(seconds, 0.0f));
    }
    tracker.Update(*camera.trackingTarget, seconds);
    const Ring ring = GetRing();
    const Quaternion around = tracker.heading * Quaternion::Euler(0.0f, horizontal.value, 0.0f);
    const Vector3 wanted = tracker.position + around * Vector3{0.0f, ring.height, -ring.radius} * radial.value;
    pose.position = arm.Reach(camera.trackingTarget->GetPosition(), wanted, seconds);
    pose.rotation = around;
}

void HardLockBody::Apply(const VirtualCamera& camera, CameraPose& pose, float) {
    if (camera.trackingTarget) {
        pose.position = camera.trackingTarget->GetPosition();
        pose.rotation = camera.trackingTarget->GetRotation();
    }
}

// As far as nothing stands in the way of a ball.
Vector3 ShoulderBody::Reach(Vector3 from, Vector3 wanted, float radius) const {
    const Vector3 way = wanted - from;
    const float length = way.Length();
    Hit hit;
    if (!avoidsObstacles || length < 1e-4f ||
        !Physics::SphereCast(from, radius, way * (1.0f / length), length, hit, {.layers = obstacleLayers})) {
        return wanted;
    }
    constexpr float skin = 0.01f; // metres: a camera that touches a wall could not glide along it
    return from + way * (std::max(hit.distance - skin, 0.0f) / length);
}

Vector3 ShoulderBody::Reach(Vector3 from, Vector3 wanted) const { return Reach(from, wanted, cameraRadius); }

// From whom it follows to his shoulder, or so many times as far aside.
Vector3 ShoulderBody::GetOffset(float aside) const {
    const float side = LerpUnclamped(-shoulderOffset.x, shoulderOffset.x, cameraSide);
    return {side * aside, shoulderOffset.y + verticalArmLength, shoulderOffset.z};
}

// To his shoulder, unless a post stands before that, and not before a place behind his back, over his other shoulder or
// wide of either. One beside its way counts half: it would fill the edge of the picture.
float ShoulderBody::FindSide(Vector3 target, Quaternion view) const {
    constexpr float behind = 0.5f, beside = 0.5f; // metres that are free behind the camera, and beside its way to him
    constexpr float reluctance = 0.3f;            // metres of that way for which it doesn't go one step aside
    float best = 1.0f, least = infinity;
    for (const float side : {1.0f, 0.0f, -1.0f, 2.0f, -2.0f}) {
        const float usual = reluctance * std::fabs(side - 1.0f);
        if (usual >= least) {
            continue; // it can't be better
        }
        const Vector3 eye = target + view * (GetOffset(side) + Vector3::Back() * (cameraDistance + behind));
        const float blocked =
            Distance(eye, Reach(target, eye, cameraRadius)) + Distance(eye, Reach(target, eye, beside));
        const float cost = blocked + usual;
        if (cost < least) {
            least = cost;
            best = side;
        }
    }
    return best;
}

Vector3 ShoulderBody::GetShoulder(Vector3 target, Quaternion view) const {
    return Reach(target, target + view * GetOffset(FindSide(target, view)));
}

Vector3 ShoulderBody::GetBehind(Vector3 shoulder, Quaternion view) const {
    const Vector3 wanted = shoulder + view * Vector3::Back() * cameraDistance;
    const Vector3 free = Reach(shoulder, wanted);
    return free != wanted && SeesPast(shoulder, wanted) ? wanted : free;
}

// A post that comes between them hides him for a moment only; before it the camera would jump to him and back.
bool ShoulderBody::SeesPast(Vector3 shoulder, Vector3 camera) const {
    constexpr float besidePost = 0.6f; // metres
    const Vector3 aside = Cross(Vector3::Up(), camera - shoulder).Normalized() * besidePost;
    const QueryFilter filter{.layers = obstacleLayers};
    Ref<Collider> found;
    return Physics::OverlapSphere(camera, cameraRadius, {&found, 1}, filter) == 0 &&
           !Physics::IsLineBlocked(camera + aside, shoulder + aside, filter) &&
           !Physics::IsLineBlocked(camera - aside, shoulder - aside, filter);
}

// A wall or a vehicle, into which it would glide when it turns quickly. A post only passes by.
bool ShoulderBody::IsInside(Vector3 camera, Quaternion view) const {
    constexpr float overPost = 0.5f; // metres
    const Quaternion heading = GetHeading(view);
    const auto isTaken = [&](Vector3 aside) {
        Ref<Collider> found;
        return Physics::OverlapSphere(camera + heading * aside * overPost, 0.5f * cameraRadius, {&found, 1},
                                      {.layers = obstacleLayers}) > 0;
    };
    return avoidsObstacles && isTaken({}) &&
           std::ranges::any_of(std::array{Vector3::Left(), Vector3::Right(), Vector3::Forward(), Vector3::Back()},
                               isTaken);
}

bool ShoulderBody::HasRoom(Vector3 target, Quaternion view) const {
    const Vector3 shoulder = GetShoulder(target, view);
    return Distance(shoulder, GetBehind(shoulder, view)) >= leastDistance;
}

bool ShoulderBody::IsBehindPost(Vector3 target, Quaternion view) const {
    constexpr float halfBody = 0.25f; // metres
    const Vector3 shoulder = GetShoulder(target, view);
    const Vector3 eye = GetBehind(shoulder, view), aside = view * Vector3::Right() * halfBody;
    return std::ranges::any_of(std::array{target, target - aside, target + aside}, [&](Vector3 place) {
        return Physics::IsLineBlocked(eye, place, {.layers = obstacleLayers});
    });
}

// It glides to the side from which it sees him. Whoever walks close along a bus comes past its end with his shoulder
// before it: as long as there is room behind his back the camera is there at once.
Vector3 ShoulderBody::FindShoulder(Vector3 target, Quaternion view, float seconds) {
    constexpr float glide = 0.25f; // seconds
    constexpr int halvings = 6;
    const auto getShoulder = [&](float aside) {
        return Reach(target, _tracker.position + _tracker.heading * GetOffset(aside));
    };
    const auto hasRoom = [&](float aside) {
        const Vector3 shoulder = getShoulder(aside);
        return Distance(shoulder, GetBehind(shoulder, view)) >= leastDistance;
    };
    const float side = FindSide(target, view);
    _aside = seconds < 0.0f ? side : SmoothDamp(_aside, side, _asideVelocity, glide, seconds);
    if (hasRoom(_aside) || !hasRoom(0.0f)) {
        return getShoulder(_aside);
    }
    float free = 0.0f, blocked = _aside;
    for (int i = 0; i < halvings; ++i) {
        const float middle = (free + blocked) / 2;
        (hasRoom(middle) ? free : blocked) = middle;
    }
    _aside = free;
    _asideVelocity = 0.0f;
    return getShoulder(_aside);
}

// With a wall close behind it the camera would stand in the head of whom it follows.
void ShoulderBody::RiseAbove(Vector3 shoulder, CameraPose& pose, float seconds) {
    constexpr float aheadOfHim = 0.35f; // metres: he stands below the middle of the picture, and his way in it
    constexpr float underRoof = 4.0f;   // where it can't rise it would see nothing but the ground at his feet
    constexpr float past = 1.0f;        // seconds: it doesn't jump at the edges of awnings
    constexpr float trifle = 0.01f;     // metres
    const float missing = std::max(leastDistance - _room, 0.0f);
    const float free = Distance(shoulder, Reach(shoulder, shoulder + Vector3::Up() * missing));
    _rise += (free - _rise) * GetClosedShare(past, seconds);
    const float wanted = std::max(missing, _rise);
    if (wanted < trifle) {
        return;
    }
    const Vector3 above = shoulder + Vector3::Up() * _rise;
    const float ahead = Lerp(underRoof, aheadOfHim, _rise / wanted);
    const Vector3 aim = shoulder + pose.rotation * Vector3::Forward() * ahead;
    pose.position = Reach(above, above + pose.position - shoulder);
    pose.rotation = Quaternion::LookRotation(aim - pose.position);
}

void ShoulderBody::Apply(const VirtualCamera& camera, CameraPose& pose, float seconds) {
    if (!camera.trackingTarget) {
        return;
    }
    constexpr float nearer = 0.5f, farther = 2.0f; // seconds
    _tracker.positionDamping = damping;
    _tracker.rotationDamping = 0.0f;
    _tracker.Update(*camera.trackingTarget, seconds);
    pose.rotation = camera.trackingTarget->GetRotation(); // looks up and down with the player
    const Vector3 shoulder = FindShoulder(camera.trackingTarget->GetPosition(), pose.rotation, seconds);
    const float room = Distance(shoulder, GetBehind(shoulder, pose.rotation));
    _room += (room - _room) * GetClosedShare(room < _room ? nearer : farther, seconds);
    if (IsInside(shoulder + pose.rotation * Vector3::Back() * _room, pose.rotation)) {
        _room = room;
    }
    pose.position = shoulder + pose.rotation * Vector3::Back() * _room;
    RiseAbove(shoulder, pose, seconds);
}

void DollyBody::Apply(const VirtualCamera&, CameraPose& pose, float) {
    if (!path) {
        return;
    }
    const SplineSample sample = path->GetAtShare(position);
    pose.position = sample.position;
    if (facesForward) {
        pose.rotation = Quaternion::LookRotation(sample.direction);
    }
}

} // namespace engine
