#pragma once
// Physics: the questions that game code asks the world of colliders.
//
// Every query skips what its start shape already overlaps, goes by a layer mask, leaves triggers out unless asked, and
// sees poses that were set a moment ago. They may run on several threads at once, but not during a step.

#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"

#include <span>

namespace engine {

struct Hit {
    Ref<Collider> collider;
    Ref<Body> body; // none for the fixed world
    Vector3 point;
    Vector3 normal;
    float distance = 0.0f;
};

struct QueryFilter {
    LayerMask layers = allLayers & ~MaskOf({ignoreRaycastLayer});
    bool withTriggers = false;
    Ref<Body> ignored = nullptr; // its colliders are passed through
};

class Physics {
public:
    static Vector3 GetGravity();
    static void SetGravity(Vector3 gravity);

    // Slower hits than this don't bounce, m/s.
    static float GetBounceThreshold();
    static void SetBounceThreshold(float speed);

    // The nearest hit within `distance` metres.
    static bool Raycast(const Ray& ray, float distance, Hit& hit, const QueryFilter& filter = {});
    // All hits into `hits`, one a collider, in no order; returns how many there are, at most as many as there is room
    // for.
    static std::size_t RaycastAll(const Ray& ray, float distance, std::span<Hit> hits, const QueryFilter& filter = {});
    static bool IsLineBlocked(Vector3 from, Vector3 to, const QueryFilter& filter = {});

    // A box that is swept along `direction`.
    static bool BoxCast(Vector3 center, Vector3 halfExtents, Quaternion rotation, Vector3 direction, float distance,
                        Hit& hit, const QueryFilter& filter = {});
    static std::size_t BoxCastAll(Vector3 center, Vector3 halfExtents, Quaternion rotation, Vector3 direction,
                                  float distance, std::span<Hit> hits, const QueryFilter& filter = {});
    static bool SphereCast(Vector3 center, float radius, Vector3 direction, float distance, Hit& hit,
                           const QueryFilter& filter = {});

    // Which colliders a box or ball touches now.
    static bool IsBoxFree(Vector3 center, Vector3 halfExtents, Quaternion rotation, const QueryFilter& filter = {});
    static std::size_t OverlapBox(Vector3 center, Vector3 halfExtents, Quaternion rotation,
                                  std::span<Ref<Collider>> found, const QueryFilter& filter = {});
    static std::size_t OverlapSphere(Vector3 center, float radius, std::span<Ref<Collider>> found,
                                     const QueryFilter& filter = {});

    // How far and which way the first collider must move to leave the second, with both at these poses.
    static bool GetPenetration(const Collider& a, Vector3 positionA, Quaternion rotationA, const Collider& b,
                               Vector3 positionB, Quaternion rotationB, Vector3& direction, float& distance);

    // All that are switched on, in the order in which a step moves them. Holds until one comes or goes.
    static std::span<Body* const> GetBodies();

    static void SetLayersCollide(int a, int b, bool collide);

    // Around each physics step, after EachPhysicsStep: for what works on many bodies at once, as vehicles do.
    static inline Event<float /*seconds*/> OnBeforeSolve;
    static inline Event<float /*seconds*/> OnAfterSolve;

    // While cameras, sounds and pictures are made, bodies with all on them stand between their last two steps: so they
    // glide, however many steps a frame has. Afterwards they are back where the last step has left them.
    static void BeginDrawing();
    static void EndDrawing();

private:
    friend class World;
    // What is put somewhere before it jumps there; what is put somewhere between it and the step moves there.
    static void BeginStep();
    static void Step(float seconds);
    static void Clear();
};

} // namespace engine
