#pragma once
// PhysicsWorld: the bodies, colliders and joints that are switched on, and the step that moves them. Game code asks
// Physics and talks to the components.

#include "engine/physics/BodyGlides.h"
#include "engine/physics/BulletWorld.h"
#include "engine/physics/ColliderTrees.h"
#include "engine/physics/ContactReports.h"
#include "engine/physics/JointList.h"
#include "engine/physics/TriggerReports.h"

#include <atomic>
#include <mutex>
#include <unordered_map>
#include <vector>

namespace engine {

class PhysicsWorld {
public:
    static PhysicsWorld& Get();
    // An empty world as at the start of the game.
    static void Reset();

    Vector3 gravity{0.0f, -9.81f, 0.0f};

    void Add(Collider& collider);
    void Remove(Collider& collider);
    // Its form, place, layer, kind or body may have changed.
    void Follow(Collider& collider);

    void Add(Body& body);
    void Remove(Body& body);
    void Teleport(Body& body, Vector3 position, Quaternion rotation);

    JointList& GetJoints() { return _joints; }

    // Puts everything where game code has put its objects since the last call. Queries begin with it, from any thread.
    void FollowMoves();

    void Step(float seconds);

    void BeginDrawing(float share);
    void EndDrawing();

    const ColliderTrees& GetTrees() const { return _trees; }
    BulletWorld& GetBullet() { return _bullet; }
    const std::vector<Body*>& GetBodies() const { return _bodies; }

private:
    // What is switched on at one scene object.
    struct Parts {
        Body* body = nullptr;
        std::vector<Collider*> colliders; // by id
    };

    void FollowObject(const SceneObject& object, Phase phase);
    void Follow(Collider& collider, const Ref<Body>& body);
    Ref<Body> FindBodyFor(const SceneObject& object) const; // the nearest one, at this object or above it
    void ForgetIfEmpty(const SceneObject& object);
    Phase GetPhase() const;
    void SortBodies();
    void Refresh();

    BulletWorld _bullet;
    ColliderTrees _trees;
    JointList _joints{_bullet};
    ContactReports _contacts;
    TriggerReports _triggers;
    BodyGlides _glides;
    int _drawings = 0; // a still may be taken while a frame is drawn

    std::unordered_map<const SceneObject*, Parts> _parts;
    std::vector<Body*> _bodies; // those higher in the tree of scene objects first, then by id
    bool _isOrderStale = false;
    double _lastSolve = -1.0; // physics time

    std::mutex _followMutex;
    std::atomic<bool> _isFollowing = false;
};

} // namespace engine
