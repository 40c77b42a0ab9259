#include "engine/physics/PhysicsWorld.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/physics/BulletForms.h"
#include "engine/physics/StaticShapes.h"
#include "engine/scene/World.h"

#include <algorithm>
#include <cstring>
#include <utility>

namespace engine {

namespace {

PhysicsWorld* world = nullptr; // never destroyed at the end of the program, when scenes may still refer to it

bool IsFinite(Vector3 v) { return std::isfinite(v.x + v.y + v.z); }

// Nobody builds a road beyond: what gets there was flung or fell out of the world.
bool IsInWorld(Vector3 position) {
    constexpr float farthest = 1e6f;
    constexpr float lowest = -1000.0f;
    constexpr float highest = 10000.0f;
    return std::abs(position.x) < farthest && std::abs(position.z) < farthest && position.y > lowest &&
           position.y < highest;
}

bool AreAlike(Vector3 a, Vector3 b) {
    const float tolerance = 1e-5f * (1.0f + std::max(a.Length(), b.Length()));
    return (a - b).SquareLength() < tolerance * tolerance;
}

// Scales come out of matrices and shake a little.
bool AreAlike(const Shape& a, const Shape& b) {
    return a.kind == b.kind && a.mesh == b.mesh && a.tile == b.tile && AreAlike(a.half, b.half) &&
           AreAlike(a.frame.origin, b.frame.origin) && AreAlike(a.frame.right, b.frame.right) &&
           AreAlike(a.frame.up, b.frame.up);
}

void RaiseGuarded(const Event<float>& event, const char* name, float seconds) {
    try {
        event.Raise(seconds);
    } catch (...) {
        Log::Exception(name, std::current_exception());
    }
}

} // namespace

PhysicsWorld& PhysicsWorld::Get() {
    if (!world) {
        world = new PhysicsWorld;
    }
    return *world;
}

void PhysicsWorld::Reset() { delete std::exchange(world, nullptr); }

// --- Colliders ---

void PhysicsWorld::Add(Collider& collider) {
    collider._proxy = std::make_unique<ColliderProxy>(collider);
    collider.GetObject().SetMovesWatched(true);
    Follow(collider);
}

void PhysicsWorld::Remove(Collider& collider) {
    if (!collider._proxy) {
        return;
    }
    MoveToBody(*collider._proxy, nullptr);
    _trees.Remove(*collider._proxy);
    for (const auto& solid : collider._proxy->solids) {
        _bullet.Remove(*solid);
    }
    collider._proxy = nullptr;
}

static Ref<Body> FindBody(const SceneObject& from, bool (*isOn)(const Body&)) {
    for (const SceneObject* object = &from; object; object = object->GetParent()) {
        const Ref<Body> body = object->GetComponent<Body>();
        if (body && isOn(*body)) {
            return body;
        }
    }
    return {};
}

void PhysicsWorld::Follow(Collider& collider) {
    ColliderProxy& proxy = *collider._proxy;
    const SceneObject& object = collider.GetObject();
    MoveToBody(proxy, FindBody(object, [](const Body& body) { return body._proxy != nullptr; }));

    const SceneObject& base = proxy.body ? proxy.body->GetObject() : object;
    const Shape own = collider.GetShapeSeenFrom(base);
    const bool isFormChanged =
        !AreAlike(own, proxy.own) || proxy.layer != object.GetLayer() || proxy.isTrigger != collider.IsTrigger();
    Shape shape = own;
    shape.frame = Frame::At(base.GetPosition(), base.GetRotation()).ToWorld(own.frame);
    const Bounds bounds = shape.GetBounds();
    if (!IsFinite(bounds.center) || !IsFinite(bounds.extents)) {
        if (!proxy.body) { // bodies are put back whole
            Log::Error(collider.Describe() + " was put nowhere and stays where it was for physics");
        }
        return;
    }
    proxy.own = own;
    proxy.shape = shape;
    proxy.layer = object.GetLayer();
    proxy.isTrigger = collider.IsTrigger();
    _trees.Place(proxy);
    if (!proxy.body) {
        RefreshFixedSolids(proxy, isFormChanged);
    } else if (isFormChanged) {
        proxy.body->_proxy->isFormStale = true;
    }
}

void PhysicsWorld::MoveToBody(ColliderProxy& proxy, Ref<Body> body) {
    if (proxy.body.GetId() == body.GetId()) {
        return;
    }
    if (proxy.body && proxy.body->_proxy) {
        std::erase(proxy.body->_proxy->colliders, &proxy);
        proxy.body->_proxy->isFormStale = true;
    }
    proxy.body = body;
    if (body) {
        auto& siblings = body->_proxy->colliders;
        const auto byId = [](const ColliderProxy* collider) { return collider->ref.GetId(); };
        siblings.insert(std::ranges::upper_bound(siblings, proxy.ref.GetId(), {}, byId), &proxy);
        body->_proxy->isFormStale = true;
    }
    for (const auto& solid : proxy.solids) {
        _bullet.Remove(*solid);
    }
    proxy.solids.clear();
    proxy.own = Shape{.kind = ShapeKind::Box, .frame = {}, .half = -Vector3::One()}; // is like none
}

void PhysicsWorld::RefreshFixedSolids(ColliderProxy& proxy, bool isFormChanged) {
    const btTransform pose = ToBullet(proxy.shape.frame);
    if (!isFormChanged) {
        for (const auto& solid : proxy.solids) {
            solid->object->setWorldTransform(pose);
            _bullet.NoticeMoved(*solid);
        }
        return;
    }
    for (const auto& solid : proxy.solids) {
        _bullet.Remove(*solid);
    }
    proxy.solids.clear();
    if (proxy.isTrigger || (proxy.shape.kind == ShapeKind::Box && proxy.shape.half.SquareLength() == 0.0f)) {
        return;
    }
    const auto add = [&](btCollisionShape& form, int firstBox) -> Solid& {
        Solid& solid = *proxy.solids.emplace_back(std::make_unique<Solid>());
        solid.object = std::make_unique<btCollisionObject>();
        solid.object->setCollisionShape(&form);
        solid.object->setWorldTransform(pose);
        solid.parts = {&proxy};
        solid.firstBox = firstBox;
        solid.layers = 1u << proxy.layer;
        solid.collidesWith = Layers::GetCollidingWith(solid.layers);
        return solid;
    };
    if (proxy.shape.kind == ShapeKind::Tile) {
        for (const StaticShapes::Form& form : proxy.shape.tile->GetForms()) {
            Solid& solid = add(*form.shape, form.mesh ? -1 : form.firstBox);
            solid.mesh = form.mesh;
            _bullet.Add(solid);
        }
        return;
    }
    std::unique_ptr<btCollisionShape> form = MakeForm(proxy.shape);
    Solid& solid = add(*form, -1);
    solid.forms.push_back(std::move(form));
    solid.mesh = proxy.shape.kind == ShapeKind::Mesh ? proxy.shape.mesh : nullptr;
    _bullet.Add(solid);
}

// --- Bodies ---

void PhysicsWorld::Add(Body& body) {
    body._proxy = std::make_unique<BodyProxy>(body);
    _bodies.push_back(&body);
    _isOrderStale = true;
    body.GetObject().SetMovesWatched(true);
    body._proxy->poseVersion = body.GetObject().GetPoseVersion() - 1;
    FollowPose(body);
    body._proxy->previous = body._proxy->current;
    body._proxy->lastGood = body._proxy->current;
    RehomeCollidersBelow(body.GetObject());
}

void PhysicsWorld::Remove(Body& body) {
    if (!body._proxy) {
        return;
    }
    for (Joint* joint : _joints) {
        if (joint->_own.GetId() == body.GetId() || joint->_other.GetId() == body.GetId()) {
            Loosen(*joint);
        }
    }
    const std::unique_ptr<BodyProxy> proxy = std::move(body._proxy); // colliders now look for another body
    std::erase(_bodies, &body);
    for (ColliderProxy* collider : std::vector<ColliderProxy*>(proxy->colliders)) {
        Follow(*collider->collider);
    }
    if (proxy->isInWorld) {
        _bullet.Remove(proxy->solid);
    }
}

void PhysicsWorld::RehomeCollidersBelow(SceneObject& object) {
    for (const Ref<Collider>& collider : object.GetComponentsInChildren<Collider>()) {
        if (collider->_proxy) {
            Follow(*collider);
        }
    }
}

void PhysicsWorld::NoticeKindChanged(Body& body) {
    body.NoticeMassChanged();
    if (body._proxy && body._proxy->isInWorld) {
        _bullet.ForgetContacts(body._proxy->solid);
    }
}

void PhysicsWorld::Teleport(Body& body, Vector3 position, Quaternion rotation) {
    body.GetObject().SetPose(position, rotation);
    FollowMoves();
    BodyProxy& proxy = *body._proxy;
    proxy.previous = proxy.current;
    proxy.GetRigid().setInterpolationWorldTransform(proxy.GetRigid().getWorldTransform());
}

// --- Joints ---

void PhysicsWorld::Add(Joint& joint) {
    _joints.insert(std::ranges::upper_bound(_joints, joint.GetId(), {}, &Joint::GetId), &joint);
}

void PhysicsWorld::Remove(Joint& joint) {
    Loosen(joint);
    std::erase(_joints, &joint);
}

void PhysicsWorld::Loosen(Joint& joint) {
    if (joint._constraint) {
        _bullet.RemoveJoint(*joint._constraint);
        joint._constraint = nullptr;
    }
}

void PhysicsWorld::RefreshJoint(Joint& joint) {
    const Ref<Body> own = FindBody(joint.GetObject(), [](const Body& body) { return body._proxy != nullptr; });
    const Ref<Body> other = joint.connectedBody;
    const bool isSame = joint._constraint && joint._own.GetId() == own.GetId() &&
                        joint._other.GetId() == other.GetId() && joint._didBodiesCollide == joint.doBodiesCollide;
    if (!isSame) {
        Loosen(joint);
    }
    const bool wasConnectedOnce = joint._own.GetId() == own.GetId() && joint._other.GetId() == other.GetId();
    if (!own || own == other || (joint.connectedBody.GetId() != 0 && (!other || !other->_proxy))) {
        return;
    }

    const SceneObject& object = own->GetObject();
    const Quaternion otherRotation = other ? other->GetObject().GetRotation() : Quaternion::Identity();
    const Vector3 otherPosition = other ? other->GetObject().GetPosition() : Vector3::Zero();
    if (!wasConnectedOnce) {
        joint._rest = otherRotation.Inverse() * object.GetRotation();
    }
    if (joint.isConnectedAnchorAutomatic && (!wasConnectedOnce || joint._lastAnchor != joint.anchor)) {
        const Vector3 place = object.GetPosition() + object.GetRotation() * joint.anchor;
        joint.connectedAnchor = otherRotation.Inverse() * (place - otherPosition);
        joint._lastAnchor = joint.anchor;
    }
    const Joint::Ends ends{own->_proxy->GetRigid(),
                           other ? other->_proxy->GetRigid() : btTypedConstraint::getFixedBody(),
                           joint.anchor - own->_proxy->center,
                           joint.connectedAnchor - (other ? other->_proxy->center : Vector3::Zero()), joint._rest};
    joint._own = own;
    joint._other = other;
    joint._didBodiesCollide = joint.doBodiesCollide;
    if (!isSame) {
        joint._constraint = joint.Make(ends);
        _bullet.AddJoint(*joint._constraint, joint.doBodiesCollide);
    }
    joint.Apply(*joint._constraint, ends);
}

// --- Following ---

void PhysicsWorld::FollowMoves() {
    // Others must wait until all is followed, not only until it is taken.
    if (!SceneObject::AreMovesWaiting() && !_isFollowing.load()) {
        return;
    }
    const std::scoped_lock lock(_followMutex);
    _isFollowing = true;
    for (const Ref<SceneObject>& object : SceneObject::TakeMoved()) {
        FollowObject(*object);
    }
    _isFollowing = false;
}

void PhysicsWorld::FollowObject(SceneObject& object) {
    for (const auto& component : object.GetAllComponents()) {
        const ComponentType& type = component->GetType();
        if (type.IsA(Body::GetStaticType())) {
            auto& body = static_cast<Body&>(*component);
            if (body._proxy) {
                FollowPose(body);
            }
        } else if (type.IsA(Collider::GetStaticType())) {
            auto& collider = static_cast<Collider&>(*component);
            if (collider._proxy) {
                Follow(collider);
            }
        }
    }
}

void PhysicsWorld::FollowPose(Body& body) {
    BodyProxy& proxy = *body._proxy;
    SceneObject& object = body.GetObject();
    if (proxy.poseVersion == object.GetPoseVersion()) {
        return; // nobody but the last step has moved it
    }
    proxy.poseVersion = object.GetPoseVersion();
    const BodyProxy::Pose pose{object.GetPosition(), object.GetRotation()};
    if (!IsFinite(pose.position) || !std::isfinite(pose.rotation.w)) {
        PutBack(body, "was put nowhere");
        return;
    }
    int depth = 0;
    for (const SceneObject* above = object.GetParent(); above; above = above->GetParent()) {
        ++depth;
    }
    _isOrderStale |= depth != proxy.depth;
    proxy.depth = depth;

    // Within a step it moves there: a kinematic body pushes on its way, and what is drawn goes the same way.
    const bool isInStep = Time::IsInPhysicsStep();
    const bool isSolved = _lastSolve == Time::GetPhysicsNow();
    btRigidBody& rigid = proxy.GetRigid();
    const btTransform cameFrom = rigid.getInterpolationWorldTransform();
    Place(body, pose);
    if (isInStep && body.IsKinematic()) {
        rigid.setInterpolationWorldTransform(cameFrom);
    }
    if (!isInStep || isSolved) {
        proxy.current = pose;
    }
    if (!isInStep) {
        proxy.previous = pose;
    }
}

void PhysicsWorld::Place(Body& body, const BodyProxy::Pose& pose) {
    BodyProxy& proxy = *body._proxy;
    btRigidBody& rigid = proxy.GetRigid();
    body._frame = Frame::At(pose.position, pose.rotation);
    body._frame.origin = body._frame.PointToWorld(proxy.center);
    rigid.setWorldTransform(ToBullet(body._frame));
    rigid.setInterpolationWorldTransform(rigid.getWorldTransform());
    rigid.updateInertiaTensor();
    if (proxy.isInWorld) {
        _bullet.NoticeMoved(proxy.solid);
    }
}

void PhysicsWorld::PutBack(Body& body, std::string_view reason) {
    BodyProxy& proxy = *body._proxy;
    Log::Error(body.GetObject().GetPath() + " " + std::string(reason) + " and is back where it last stood well");
    SceneObject& object = body.GetObject();
    object.SetPose(proxy.lastGood.position, proxy.lastGood.rotation);
    object.GetLocalToWorld(); // counts as read: only a later move gives it another version
    proxy.poseVersion = object.GetPoseVersion();
    proxy.previous = proxy.current = proxy.lastGood;
    Place(body, proxy.lastGood);
    body._velocity = body._angularVelocity = Vector3::Zero();
    body._force = body._torque = body._acceleration = body._angularAcceleration = Vector3::Zero();
    proxy.GetRigid().setLinearVelocity({0, 0, 0});
    proxy.GetRigid().setAngularVelocity({0, 0, 0});
}

// --- The step ---

void PhysicsWorld::Step(float seconds) {
    FollowMoves();
    RefreshBodies();
    for (Body* body : _bodies) {
        Accelerate(*body, seconds);
    }
    RaiseGuarded(Physics::OnBeforeSolve, "before a physics step", seconds);
    FollowMoves();
    RefreshBodies();
    for (Body* body : _bodies) {
        HandToSolver(*body);
    }
    _bullet.Step(seconds);
    _lastSolve = Time::GetPhysicsNow();
    for (Body* body : _bodies) {
        TakeFromSolver(*body);
    }
    FollowMoves();

    // All is found before anybody is told, as who is told may destroy any of it.
    _contacts.Collect(_bullet);
    _triggers.BeginStep();
    for (const Body* body : _bodies) {
        _triggers.Collect(_trees, *body->_proxy);
    }
    RaiseGuarded(Physics::OnAfterSolve, "after a physics step", seconds);
    _contacts.Deliver();
    _triggers.Deliver();
}

void PhysicsWorld::RefreshBodies() {
    if (_isOrderStale) {
        _isOrderStale = false;
        std::ranges::sort(_bodies, {}, [](const Body* body) { return std::pair(body->_proxy->depth, body->GetId()); });
    }
    for (Body* body : _bodies) {
        RefreshBody(*body);
    }
    for (Joint* joint : _joints) {
        RefreshJoint(*joint);
    }
}

void PhysicsWorld::RefreshBody(Body& body) {
    BodyProxy& proxy = *body._proxy;
    body.RefreshMass();
    if (!AreAlike(proxy.center, body._centerOfMass)) {
        proxy.center = body._centerOfMass;
        proxy.isFormStale = true;
        Place(body, {body.GetObject().GetPosition(), body.GetObject().GetRotation()});
    }
    if (proxy.mass != body.mass || proxy.isKinematic != body._isKinematic || !AreAlike(proxy.inertia, body._inertia)) {
        proxy.ApplyMass(body.mass, body._inertia, body._isKinematic);
    }
    proxy.ApplyConstraints(body.constraints);
    if (proxy.isFormStale) {
        proxy.isFormStale = false;
        if (proxy.isInWorld) {
            _bullet.Remove(proxy.solid);
        }
        proxy.BuildForm();
        _bullet.Add(proxy.solid);
        proxy.isInWorld = true;
    }
}

// v = (v + (gravity + force / mass) * dt) * max(0, 1 - damping * dt), and the same for turning.
void PhysicsWorld::Accelerate(Body& body, float seconds) const {
    if (!body._isKinematic) {
        Vector3 acceleration = body._acceleration + body._force * body._inverseMass;
        acceleration += body.usesGravity ? gravity : Vector3::Zero();
        const Vector3 angularAcceleration = body._angularAcceleration + body.GetTurnBy(body._torque);
        body._velocity =
            (body._velocity + acceleration * seconds) * std::max(0.0f, 1.0f - body.linearDamping * seconds);
        body._angularVelocity = (body._angularVelocity + angularAcceleration * seconds) *
                                std::max(0.0f, 1.0f - body.angularDamping * seconds);
    }
    body._force = body._torque = body._acceleration = body._angularAcceleration = Vector3::Zero();
}

void PhysicsWorld::HandToSolver(Body& body) {
    if (body._isKinematic) {
        return; // how fast it moves follows from where it was put
    }
    if (!IsFinite(body._velocity) || !IsFinite(body._angularVelocity)) {
        PutBack(body, "was pushed by a force that is no number");
    }
    const auto keepFree = [](Vector3 v, bool isXFrozen, bool isYFrozen, bool isZFrozen) {
        return Vector3{isXFrozen ? 0.0f : v.x, isYFrozen ? 0.0f : v.y, isZFrozen ? 0.0f : v.z};
    };
    const Body::Constraints& frozen = body.constraints;
    body._velocity = keepFree(body._velocity, frozen.freezeX, frozen.freezeY, frozen.freezeZ);
    body._angularVelocity = ClampLength(
        keepFree(body._angularVelocity, frozen.freezePitch, frozen.freezeYaw, frozen.freezeRoll), body.maxAngularSpeed);
    BodyProxy& proxy = *body._proxy;
    proxy.solid.velocity = body._velocity;
    proxy.GetRigid().setLinearVelocity(ToBullet(body._velocity));
    proxy.GetRigid().setAngularVelocity(ToBullet(body._angularVelocity));
}

void PhysicsWorld::TakeFromSolver(Body& body) {
    BodyProxy& proxy = *body._proxy;
    const btRigidBody& rigid = proxy.GetRigid();
    const btTransform& place = rigid.getWorldTransform();
    const Vector3 velocity = FromBullet(rigid.getLinearVelocity());
    const Vector3 angularVelocity = FromBullet(rigid.getAngularVelocity());
    SceneObject& object = body.GetObject();
    proxy.previous = proxy.current;
    if (body._isKinematic) {
        proxy.solid.velocity = body._velocity = velocity;
        body._angularVelocity = angularVelocity;
        proxy.current = {object.GetPosition(), object.GetRotation()};
        return;
    }
    const Vector3 center = FromBullet(place.getOrigin());
    if (!IsFinite(center) || !IsFinite(velocity) || !IsFinite(angularVelocity) || !IsInWorld(center)) {
        PutBack(body, "was flung out of the world");
        return;
    }
    body._solvedVelocityChange = velocity - body._velocity;
    body._solvedAngularVelocityChange = angularVelocity - body._angularVelocity;
    body._velocity = velocity;
    body._angularVelocity = angularVelocity;

    const Quaternion rotation = FromBullet(place.getRotation());
    body._frame = Frame::At(center, rotation);
    proxy.current = {body._frame.PointToWorld(-proxy.center), rotation};
    object.SetPose(proxy.current.position, proxy.current.rotation);
    object.GetLocalToWorld(); // counts as read: only a later move gives it another version
    proxy.poseVersion = object.GetPoseVersion();

    constexpr float fastestFall = 3.0f; // m/s
    constexpr float fastestGood = 100.0f;
    if (std::abs(velocity.y) < fastestFall && velocity.SquareLength() < fastestGood * fastestGood) {
        proxy.lastGood = proxy.current;
    }
}

// --- Drawing ---

// So that nothing counts as put somewhere by game code.
void PhysicsWorld::TakeNoticeOfPoses() {
    for (Body* body : _bodies) {
        body->GetObject().GetLocalToWorld(); // counts as read: only a later move gives it another version
        body->_proxy->poseVersion = body->GetObject().GetPoseVersion();
    }
}

void PhysicsWorld::BeginDrawing() {
    FollowMoves();
    const auto getPose = [](const SceneObject& object) {
        return BodyProxy::Pose{object.GetLocalPosition(), object.GetLocalRotation()};
    };
    const float share = World::GetPhysicsStepShare();
    for (Body* body : _bodies) {
        const BodyProxy& proxy = *body->_proxy;
        const bool isStill = std::memcmp(&proxy.previous, &proxy.current, sizeof proxy.current) == 0;
        if (isStill || body->interpolation == Interpolation::None) {
            continue;
        }
        SceneObject& object = body->GetObject();
        const BodyProxy::Pose standing = getPose(object);
        const BodyProxy::Pose between = proxy.GetBetween(share);
        object.SetPose(between.position, between.rotation);
        _glides.push_back({body, standing, getPose(object)});
    }
    if (!_glides.empty()) {
        TakeNoticeOfPoses();
    }
}

void PhysicsWorld::EndDrawing() {
    if (_glides.empty()) {
        return;
    }
    std::vector<Ref<Body>> moved; // by somebody, while it was drawn
    for (const Glide& glide : std::exchange(_glides, {})) {
        if (!glide.body) {
            continue;
        }
        SceneObject& object = glide.body->GetObject();
        if (object.GetLocalPosition() == glide.drawn.position && object.GetLocalRotation() == glide.drawn.rotation) {
            object.SetLocalPose(glide.standing.position, glide.standing.rotation);
        } else {
            moved.push_back(glide.body);
        }
    }
    TakeNoticeOfPoses();
    for (const Ref<Body>& body : moved) {
        if (body->_proxy) {
            body->_proxy->poseVersion = 0;
        }
    }
}

} // namespace engine
