#pragma once
// PhysicsWorld: the bodies and colliders that are switched on, and the step that moves them. Game code asks Physics and
// talks to the components.

#include "engine/physics/BodyProxy.h"
#include "engine/physics/BulletWorld.h"
#include "engine/physics/ColliderTrees.h"
#include "engine/physics/ContactReports.h"
#include "engine/physics/Joint.h"
#include "engine/physics/TriggerReports.h"

#include <atomic>
#include <mutex>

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
    void NoticeKindChanged(Body& body);
    void Teleport(Body& body, Vector3 position, Quaternion rotation);

    void Add(Joint& joint);
    void Remove(Joint& joint);

    // Puts everything where game code has put its objects since the last call. Queries begin with it, from any thread.
    void FollowMoves();

    void Step(float seconds);

    void BeginDrawing();
    void EndDrawing();

    const ColliderTrees& GetTrees() const { return _trees; }
    BulletWorld& GetBullet() { return _bullet; }

private:
    void FollowObject(SceneObject& object);
    void FollowPose(Body& body);
    void Place(Body& body, const BodyProxy::Pose& pose);
    void RefreshFixedSolids(ColliderProxy& proxy, bool isFormChanged);
    void MoveToBody(ColliderProxy& proxy, Ref<Body> body);
    void RehomeCollidersBelow(SceneObject& object);

    void RefreshBodies();
    void RefreshBody(Body& body);
    void RefreshJoint(Joint& joint);
    void Loosen(Joint& joint);
    void Accelerate(Body& body, float seconds) const;
    void HandToSolver(Body& body);
    void TakeFromSolver(Body& body);
    void PutBack(Body& body, std::string_view reason);
    void TakeNoticeOfPoses();

    // A body that is drawn elsewhere than it stands. Both poses are those against its parent.
    struct Glide {
        Ref<Body> body;
        BodyProxy::Pose standing;
        BodyProxy::Pose drawn;
    };

    BulletWorld _bullet;
    ColliderTrees _trees;
    std::vector<Body*> _bodies;  // those higher in the tree of scene objects first, then by id
    std::vector<Joint*> _joints; // by id
    ContactReports _contacts;
    TriggerReports _triggers;
    std::vector<Glide> _glides;
    bool _isOrderStale = false;
    double _lastSolve = -1.0; // physics time

    std::mutex _followMutex;
    std::atomic<bool> _isFollowing = false;
};

} // namespace engine
