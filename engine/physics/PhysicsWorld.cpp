/*
 * Keeps the colliders and bodies that are switched on, listed by scene object, and runs the
 * physics step. Moves of scene objects wait until FollowMoves takes them and brings the proxies
 * and the collider trees up to date. A step refreshes everything, lets Bullet solve, takes the
 * results back, and tells of contacts and triggers only after all of them are collected. Bodies
 * are kept with parents before children, and each collider belongs to the nearest body at or above
 * its object.
 */
#include "engine/physics/PhysicsWorld.h"

#include "engine/core/Guarded.h"
#include "engine/core/Time.h"

#include <algorithm>
#include <utility>

namespace engine {

static PhysicsWorld* world = nullptr; // not destroyed at the end of the program, when scenes may still refer to it

// Makes the world at the first call, and again at the first one after Reset.
PhysicsWorld& PhysicsWorld::Get() {
    if (!world) {
        world = new PhysicsWorld;
    }
    return *world;
}

// The pointer is cleared before the destructor runs, so Get can't hand out a world that is being
// destroyed.
void PhysicsWorld::Reset() { delete std::exchange(world, nullptr); }

// --- Colliders ---

void PhysicsWorld::Add(Collider& collider) {
    collider._proxy = std::make_unique<ColliderProxy>(collider, _bullet);
    std::vector<Collider*>& colliders = _parts[&collider.GetObject()].colliders;
    // Sorted by id, so the order doesn't depend on which collider was switched on first.
    colliders.insert(std::ranges::upper_bound(colliders, collider.GetId(), {}, &Collider::GetId), &collider);
    collider.GetObject().SetMovesWatched(true);
    Follow(collider);
}

void PhysicsWorld::Remove(Collider& collider) {
    if (collider._proxy) {
        // The body and the trees let go of the proxy before it is destroyed.
        collider._proxy->JoinBody(nullptr);
        _trees.Remove(*collider._proxy);
        collider._proxy = nullptr;
        std::erase(_parts[&collider.GetObject()].colliders, &collider);
        ForgetIfEmpty(collider.GetObject());
    }
}

// Expects an entry for the object; both callers have just used it.
void PhysicsWorld::ForgetIfEmpty(const SceneObject& object) {
    const auto parts = _parts.find(&object);
    if (!parts->second.body && parts->second.colliders.empty()) {
        _parts.erase(parts);
    }
}

void PhysicsWorld::Follow(Collider& collider) { Follow(collider, FindBodyFor(collider.GetObject())); }

void PhysicsWorld::Follow(Collider& collider, const Ref<Body>& body) {
    ColliderProxy& proxy = *collider._proxy;
    // The body is settled first, so that the proxy follows as a part of the right one.
    proxy.JoinBody(body);
    if (proxy.Follow()) {
        _trees.Place(proxy);
    }
}

// Starts at the object itself and climbs. A collider on a wheel below a car finds the car's body,
// unless the wheel has one. An empty result means the fixed world.
Ref<Body> PhysicsWorld::FindBodyFor(const SceneObject& object) const {
    for (const SceneObject* above = &object; above; above = above->GetParent()) {
        if (const auto parts = _parts.find(above); parts != _parts.end() && parts->second.body) {
            return parts->second.body;
        }
    }
    return {};
}

// --- Bodies ---

void PhysicsWorld::Add(Body& body) {
    body._proxy = std::make_unique<BodyProxy>(body, _bullet);
    // Must be entered before the colliders below look for their body. Those with a nearer body
    // find that one again and stay with it.
    _parts[&body.GetObject()].body = &body;
    _bodies.push_back(&body);
    _isOrderStale = true;
    body.GetObject().SetMovesWatched(true);
    for (const Ref<Collider>& collider : body.GetObject().GetComponentsInChildren<Collider>()) {
        if (collider->_proxy) {
            Follow(*collider);
        }
    }
}

void PhysicsWorld::Remove(Body& body) {
    if (!body._proxy) {
        return;
    }
    _joints.LoosenAllOf(body);
    std::erase(_bodies, &body);
    // Keeps the proxy alive until its colliders have left it.
    const std::unique_ptr<BodyProxy> proxy = std::move(body._proxy);
    _parts[&body.GetObject()].body = nullptr; // from now on its colliders find another one
    ForgetIfEmpty(body.GetObject());
    // Walks a copy, as following moves colliders to another body and may change the list.
    for (ColliderProxy* collider : std::vector<ColliderProxy*>(proxy->colliders)) {
        Follow(*collider->collider);
    }
}

// Only for a body that is switched on. The new pose must have reached the proxy before it jumps.
void PhysicsWorld::Teleport(Body& body, Vector3 position, Quaternion rotation) {
    body.GetObject().SetPose(position, rotation);
    FollowMoves();
    body._proxy->Jump();
}

// --- Following ---

Phase PhysicsWorld::GetPhase() const {
    if (!Time::IsInPhysicsStep()) {
        return Phase::BetweenSteps;
    }
    // An exact comparison works because _lastSolve is a copy of the same clock, not a computed
    // time.
    return _lastSolve == Time::GetPhysicsNow() ? Phase::AfterSolve : Phase::BeforeSolve;
}

void PhysicsWorld::FollowMoves() {
    // Others must wait until all is followed, not only until it is taken.
    if (!SceneObject::AreMovesWaiting() && !_isFollowing.load()) {
        return;
    }
    const std::scoped_lock lock(_followMutex);
    // Raised before the moves are taken; otherwise another thread could find neither waiting moves
    // nor this flag, and query trees that are half updated.
    _isFollowing = true;
    const Phase phase = GetPhase();
    for (const Ref<SceneObject>& object : SceneObject::TakeMoved()) {
        FollowObject(*object, phase);
    }
    _isFollowing = false;
}

void PhysicsWorld::FollowObject(const SceneObject& object, Phase phase) {
    const auto found = _parts.find(&object);
    if (found == _parts.end()) {
        return;
    }
    const Parts& parts = found->second;
    if (parts.body) {
        BodyProxy& proxy = *parts.body->_proxy;
        proxy.FollowPose(phase);
        // A new parent can change the depth, which makes the order stale.
        _isOrderStale |= proxy.depth != object.GetDepth();
    }
    const Ref<Body> body = parts.body ? Ref<Body>(parts.body) : FindBodyFor(object);
    for (Collider* collider : parts.colliders) {
        // Colliders that have kept both their body and their place need no work.
        if (collider->_proxy->body.GetId() != body.GetId() || !collider->_proxy->HasStayed()) {
            Follow(*collider, body);
        }
    }
}

// --- The step ---

void PhysicsWorld::Step(float seconds) {
    Refresh();
    for (Body* body : _bodies) {
        body->_proxy->Accelerate(gravity, seconds);
    }
    Guarded("before a physics step", [&] { Physics::OnBeforeSolve.Raise(seconds); });
    // The handlers may have moved or changed things, so all is refreshed again before the solver
    // gets it.
    Refresh();
    for (Body* body : _bodies) {
        body->_proxy->HandToSolver();
    }
    _bullet.Step(seconds);
    // Set before the results are taken back, so that the moves followed below count as after the
    // solve.
    _lastSolve = Time::GetPhysicsNow();
    for (Body* body : _bodies) {
        body->_proxy->TakeFromSolver();
    }

    // All is found before anybody is told, as whoever is told may destroy any of it. Contacts come first: following may
    // take colliders to another body, and Bullet's list still knows the old one.
    _contacts.Collect(_bullet);
    FollowMoves();
    _triggers.Collect(_trees, _bodies);
    Guarded("after a physics step", [&] { Physics::OnAfterSolve.Raise(seconds); });
    _contacts.Deliver();
    _triggers.Deliver();
}

// Brings Bullet up to date with what game code has changed.
void PhysicsWorld::Refresh() {
    FollowMoves();
    // Comes after following, which may have found the order stale.
    SortBodies();
    for (Body* body : _bodies) {
        body->_proxy->Refresh();
    }
    _joints.Refresh();
}

void PhysicsWorld::SortBodies() {
    if (!_isOrderStale) {
        return;
    }
    _isOrderStale = false;
    for (Body* body : _bodies) {
        body->_proxy->depth = body->GetObject().GetDepth();
    }
    // Depth decides, then id: depth 0 with id 9 goes before depth 1 with id 3.
    std::ranges::sort(_bodies, {}, [](const Body* body) { return std::pair(body->_proxy->depth, body->GetId()); });
}

// --- Drawing ---

void PhysicsWorld::BeginDrawing(float share) {
    // Drawings may be nested: only the outermost begins and ends the glides, and the share of an
    // inner one is ignored.
    if (_drawings++ > 0) {
        return;
    }
    FollowMoves();
    SortBodies();
    _glides.Begin(_bodies, share);
}

void PhysicsWorld::EndDrawing() {
    if (--_drawings == 0) {
        _glides.End(_bodies);
    }
}

} // namespace engine
