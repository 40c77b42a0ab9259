/*
 * Carries a body from its scene object to a btRigidBody and back. Around a step, FollowPose takes
 * over what game code has placed, Refresh renews form, mass and constraints, Accelerate and
 * HandToSolver prepare the velocities, and TakeFromSolver writes the outcome to the object.
 * Bullet's transform stands at the centre of mass, but the poses kept here are those of the scene
 * object, so `center` is applied at each crossing. Whoever sets the object's pose here must call
 * TakeNoticeOfPose next, or the body would follow its own move.
 */
#include "engine/physics/BodyProxy.h"

#include "engine/core/Log.h"
#include "engine/physics/BulletForms.h"
#include "engine/physics/BulletWorld.h"

#include <BulletCollision/CollisionShapes/btEmptyShape.h>

#include <algorithm>
#include <cstring>

namespace engine {

// Nobody builds a road beyond: what gets there was flung or fell out of the world.
static bool IsInWorld(Vector3 position) {
    constexpr float farthest = 1e6f;
    constexpr float lowest = -1000.0f;
    constexpr float highest = 10000.0f;
    // Comparisons with NaN are false, so a position that is no number counts as outside as well.
    return std::abs(position.x) < farthest && std::abs(position.z) < farthest && position.y > lowest &&
           position.y < highest;
}

BodyProxy::BodyProxy(Body& owner, BulletWorld& bullet) : body(&owner), _bullet(bullet) {
    // There is no shape yet: isFormStale starts as true, so the first Refresh builds one and adds
    // the solid to the world.
    btRigidBody::btRigidBodyConstructionInfo info(1.0f, nullptr, nullptr);
    auto rigid = std::make_unique<btRigidBody>(info);
    rigid->setDamping(0.0f, 0.0f); // damping and gravity are ours
    rigid->setFlags(BT_DISABLE_WORLD_GRAVITY);
    rigid->setActivationState(DISABLE_DEACTIVATION);
    solid.object = std::move(rigid);
    solid.isDynamic = true;

    // One off the real version makes HasMoved true, so that FollowPose doesn't return early but
    // places the body and fills `previous` and `current`.
    _poseVersion = owner.GetObject().GetPoseVersion() - 1; // not known yet
    FollowPose(Phase::BetweenSteps);
    _lastGood = current;
}

BodyProxy::~BodyProxy() {
    if (_isInWorld) {
        _bullet.Remove(solid);
    }
}

void BodyProxy::Add(ColliderProxy& collider) {
    const auto getId = [](const ColliderProxy* proxy) { return proxy->ref.GetId(); };
    // Keeps the list sorted by id, so the order of the parts doesn't depend on the order in which
    // colliders were added.
    colliders.insert(std::ranges::upper_bound(colliders, collider.ref.GetId(), {}, getId), &collider);
    isFormStale = true;
}

void BodyProxy::Remove(ColliderProxy& collider) {
    std::erase(colliders, &collider);
    isFormStale = true;
}

// --- Places ---

void BodyProxy::TakeNoticeOfPose() {
    body->GetObject().GetLocalToWorld(); // counts as read: only a later move gives it another version
    _poseVersion = body->GetObject().GetPoseVersion();
}

void BodyProxy::FollowPose(Phase phase) {
    if (!HasMoved()) {
        return;
    }
    const SceneObject& object = body->GetObject();
    TakeNoticeOfPose();
    const Pose pose{object.GetPosition(), object.GetRotation()};
    if (!IsFinite(pose.position) || !std::isfinite(pose.rotation.w)) {
        PutBack("was put nowhere");
        return;
    }
    btRigidBody& rigid = GetRigid();
    // Read before Place, which overwrites it.
    const btTransform cameFrom = rigid.getInterpolationWorldTransform();
    if (!_placed || std::memcmp(&pose, &*_placed, sizeof pose) != 0) { // what stands is put there anew in each frame
        Place(pose);
    }
    const bool pushes = phase != Phase::BetweenSteps && body->_isKinematic; // on its way
    // Bullet works out the velocity of a kinematic body from the way between this transform and
    // the world transform. With the old one kept, the body pushes what it meets; with both the
    // same, it has jumped and has no speed.
    rigid.setInterpolationWorldTransform(pushes ? cameFrom : rigid.getWorldTransform());
    // BeforeSolve leaves both poses alone, as TakeFromSolver shifts them after the step.
    // AfterSolve changes only the end of the glide, and BetweenSteps sets both ends, so that
    // nothing is drawn on the way.
    if (phase != Phase::BeforeSolve) {
        current = pose;
    }
    if (phase == Phase::BetweenSteps) {
        previous = pose;
    }
}

void BodyProxy::Place(const Pose& pose) {
    _placed = pose;
    btRigidBody& rigid = GetRigid();
    // The frame is first that of the object, so that it can carry `center` into the world, and
    // only then moves there. An unturned object at height 10 with its centre of mass at -0.5 gets
    // a frame at height 9.5.
    body->_frame = Frame::At(pose.position, pose.rotation);
    body->_frame.origin = body->_frame.PointToWorld(center);
    rigid.setWorldTransform(ToBullet(body->_frame));
    rigid.setInterpolationWorldTransform(rigid.getWorldTransform());
    // Bullet keeps the inverse inertia in world axes, so it has to be worked out again after each
    // turn.
    rigid.updateInertiaTensor();
}

void BodyProxy::Jump() {
    const SceneObject& object = body->GetObject();
    // With both poses alike, GetBetween gives the same place for any share, and nothing glides.
    previous = current = {object.GetPosition(), object.GetRotation()};
    GetRigid().setInterpolationWorldTransform(GetRigid().getWorldTransform());
}

void BodyProxy::PutBack(std::string_view reason) {
    Log::Error(body->GetObject().GetPath() + " " + std::string(reason) + " and is back where it last stood well");
    body->GetObject().SetPose(_lastGood.position, _lastGood.rotation);
    TakeNoticeOfPose();
    Place(_lastGood);
    previous = current = _lastGood;
    body->Stop();
    // Bullet keeps velocities of its own, so they are cleared here along with the body's.
    GetRigid().setLinearVelocity({0, 0, 0});
    GetRigid().setAngularVelocity({0, 0, 0});
}

// --- What it is made of ---

void BodyProxy::Refresh() {
    // Has to come first: centre, mass and inertia are compared below with what Bullet was given
    // last.
    body->RefreshMass();
    if (!AreNearlyEqual(center, body->_centerOfMass)) {
        center = body->_centerOfMass;
        // The parts are placed relative to the centre of mass, so another centre needs another
        // form, and the frame moves with it.
        isFormStale = true;
        Place({body->GetObject().GetPosition(), body->GetObject().GetRotation()});
    }
    if (_mass != body->mass || _isKinematic != body->_isKinematic || !AreNearlyEqual(_inertia, body->_inertia)) {
        ApplyMass();
    }
    ApplyConstraints();
    if (isFormStale) {
        isFormStale = false;
        if (_isInWorld) {
            // Taken out under the old form and layers, and added again once the new ones are set.
            _bullet.Remove(solid);
        }
        BuildForm();
        _bullet.Add(solid);
        _isInWorld = true;
    }
}

void BodyProxy::ForgetContacts() {
    if (_isInWorld) {
        _bullet.ForgetContacts(solid);
    }
}

void BodyProxy::BuildForm() {
    std::vector<std::unique_ptr<btCollisionShape>> forms;
    solid.parts.clear();
    solid.layers = 0;
    float smallest = infinity; // half the thinnest part
    for (const ColliderProxy* collider : colliders) {
        if (collider->isTrigger || !collider->own.IsConvex()) {
            continue;
        }
        // `parts` and `forms` grow together, so the same index means the same collider in both.
        // Triggers and meshes are in neither.
        solid.parts.push_back(collider);
        solid.layers |= 1u << collider->layer;
        forms.push_back(MakeForm(collider->own));
        const Vector3 extents = collider->own.GetBounds().extents;
        smallest = std::min({smallest, extents.x, extents.y, extents.z});
    }

    // A single part that needs no moving goes without a compound, which costs half of the time.
    std::unique_ptr<btCompoundShape> compound;
    const Frame* only = solid.parts.size() == 1 ? &solid.parts[0]->own.frame : nullptr;
    // Two equal axes are enough, since the third follows from them.
    const bool isSimple = only && AreNearlyEqual(only->origin, center) &&
                          AreNearlyEqual(only->right, Vector3::Right()) && AreNearlyEqual(only->up, Vector3::Up());
    if (forms.empty()) {
        // Bullet wants a shape in any case, and this one touches nothing.
        forms.push_back(std::make_unique<btEmptyShape>());
    } else if (!isSimple) {
        compound = std::make_unique<btCompoundShape>(true, static_cast<int>(forms.size()));
        for (std::size_t i = 0; i < forms.size(); ++i) {
            Frame frame = solid.parts[i]->own.frame;
            // Children are placed as seen from the centre of mass: a part at height 1 with the
            // centre at 0.4 goes to 0.6.
            frame.origin -= center;
            // The compound doesn't own its children, so solid.forms has to keep them alive as long
            // as it is used.
            compound->addChildShape(ToBullet(frame), forms[i].get());
        }
    }

    btRigidBody& rigid = GetRigid();
    rigid.setCollisionShape(compound ? compound.get() : forms[0].get());
    const bool isFast = body->isFast && smallest < infinity;
    // A threshold of 0 switches the sweep off. With a thinnest half of 0.5, a fast body is swept
    // once it moves more than 0.5 m in a step, with a sphere of radius 0.4 that stays inside it.
    rigid.setCcdMotionThreshold(isFast ? smallest : 0.0f);
    rigid.setCcdSweptSphereRadius(isFast ? smallest * 0.8f : 0.0f);
    std::swap(solid.forms, forms); // the old ones go only now
    std::swap(solid.compound, compound);
}

void BodyProxy::ApplyMass() {
    btRigidBody& rigid = GetRigid();
    constexpr int kinds = btCollisionObject::CF_STATIC_OBJECT | btCollisionObject::CF_KINEMATIC_OBJECT;
    const int flags = rigid.getCollisionFlags() & ~kinds;
    rigid.setCollisionFlags(flags);
    if (body->_isKinematic) {
        rigid.setMassProps(0.0f, {0, 0, 0}); // also makes it static, which it isn't
        rigid.setCollisionFlags(flags | btCollisionObject::CF_KINEMATIC_OBJECT);
    } else {
        rigid.setMassProps(1.0f / body->_inverseMass, ToBullet(body->_inertia));
    }
    rigid.updateInertiaTensor();
    if (_isKinematic != body->_isKinematic) { // it has not come from anywhere
        rigid.setInterpolationWorldTransform(rigid.getWorldTransform());
    }
    solid.isDynamic = !body->_isKinematic;
    // Remembered so that Refresh calls this again only after a change.
    _mass = body->mass;
    _inertia = body->_inertia;
    _isKinematic = body->_isKinematic;
}

void BodyProxy::ApplyConstraints() {
    // Bullet multiplies its impulses by these factors, so 0 keeps them off an axis. Speed that is
    // there already isn't touched by them, which is why HandToSolver clears it.
    const auto free = [](bool isFrozen) { return isFrozen ? 0.0f : 1.0f; };
    const Body::Constraints& frozen = body->constraints;
    btRigidBody& rigid = GetRigid();
    rigid.setLinearFactor({free(frozen.freezeX), free(frozen.freezeY), free(frozen.freezeZ)});
    rigid.setAngularFactor({free(frozen.freezePitch), free(frozen.freezeYaw), free(frozen.freezeRoll)});
}

// --- The step ---

// v = (v + (gravity + force / mass) * dt) * max(0, 1 - damping * dt), and the same for turning.
void BodyProxy::Accelerate(Vector3 gravity, float seconds) {
    if (!body->_isKinematic) {
        Vector3 acceleration = body->_acceleration + body->_force * body->_inverseMass;
        acceleration += body->usesGravity ? gravity : Vector3::Zero();
        const Vector3 angularAcceleration = body->_angularAcceleration + body->GetTurnBy(body->_torque);
        // From rest with gravity -10, damping 0.5 and a step of 0.02 s, this gives -0.2 * 0.99 =
        // -0.198. The max keeps strong damping from turning the motion round: 60 * 0.02 = 1.2
        // would give a factor of -0.2, and gives 0 instead.
        body->_velocity =
            (body->_velocity + acceleration * seconds) * std::max(0.0f, 1.0f - body->linearDamping * seconds);
        body->_angularVelocity = (body->_angularVelocity + angularAcceleration * seconds) *
                                 std::max(0.0f, 1.0f - body->angularDamping * seconds);
    }
    // Kinematic bodies drop their forces too, or these would pile up and all act at once when the
    // body becomes dynamic.
    body->ForgetForces();
}

void BodyProxy::HandToSolver() {
    if (body->_isKinematic) {
        return; // how fast it moves follows from where it was put
    }
    if (!IsFinite(body->_velocity) || !IsFinite(body->_angularVelocity)) {
        PutBack("was pushed by a force that is no number");
    }
    const auto keepFree = [](Vector3 v, bool isXFrozen, bool isYFrozen, bool isZFrozen) {
        return Vector3{isXFrozen ? 0.0f : v.x, isYFrozen ? 0.0f : v.y, isZFrozen ? 0.0f : v.z};
    };
    const Body::Constraints& frozen = body->constraints;
    body->_velocity = keepFree(body->_velocity, frozen.freezeX, frozen.freezeY, frozen.freezeZ);
    // Frozen axes are cleared before the length is clamped, so they take nothing from the others.
    // With a limit of 7, a pitch of 6 stays 6 even if a frozen yaw stood at 30.
    body->_angularVelocity =
        ClampLength(keepFree(body->_angularVelocity, frozen.freezePitch, frozen.freezeYaw, frozen.freezeRoll),
                    body->maxAngularSpeed);
    solid.velocity = body->_velocity;
    GetRigid().setLinearVelocity(ToBullet(body->_velocity));
    GetRigid().setAngularVelocity(ToBullet(body->_angularVelocity));
}

void BodyProxy::TakeFromSolver() {
    const btRigidBody& rigid = GetRigid();
    const Vector3 velocity = FromBullet(rigid.getLinearVelocity());
    const Vector3 angularVelocity = FromBullet(rigid.getAngularVelocity());
    SceneObject& object = body->GetObject();
    // Before any of the returns, so that a glide starts where the last one ended. PutBack sets
    // both poses again.
    previous = current;
    if (body->_isKinematic) {
        // Here the solver only reports the velocity that Bullet derived from the move; the place
        // is the object's own.
        solid.velocity = body->_velocity = velocity;
        body->_angularVelocity = angularVelocity;
        current = {object.GetPosition(), object.GetRotation()};
        return;
    }
    const Vector3 place = FromBullet(rigid.getWorldTransform().getOrigin());
    if (!IsFinite(place) || !IsFinite(velocity) || !IsFinite(angularVelocity) || !IsInWorld(place)) {
        PutBack("was flung out of the world");
        return;
    }
    body->_velocity = velocity;
    body->_angularVelocity = angularVelocity;

    const Quaternion rotation = FromBullet(rigid.getWorldTransform().getRotation());
    body->_frame = Frame::At(place, rotation);
    // The solver has moved the body, so even the pose that game code set last has to be placed
    // anew if it is set again.
    _placed.reset();
    // Undoes what Place did: seen from the centre of mass, the object's origin lies at -center.
    current = {body->_frame.PointToWorld(-center), rotation};
    object.SetPose(current.position, current.rotation);
    TakeNoticeOfPose();

    constexpr float fastestFall = 3.0f; // m/s
    constexpr float fastestGood = 100.0f;
    // Sliding along at 50 m/s is remembered, but falling at 4 m/s isn't, so PutBack doesn't return
    // a body to the middle of a fall.
    if (std::abs(velocity.y) < fastestFall && velocity.SquareLength() < fastestGood * fastestGood) {
        _lastGood = current;
    }
}

} // namespace engine
