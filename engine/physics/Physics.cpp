/*
 * Answers questions about the colliders and passes settings, steps and drawing on to the one
 * PhysicsWorld. A ray, sweep or overlap query first has waiting moves followed, then walks the
 * collider trees; each candidate gets an exact test, and what passes it goes to a callback. The
 * callback can shorten the reach while the walk goes on, which is how the nearest hit is found and
 * how a line test ends early. Sweeps measure by the share of their way, rays by multiples of their
 * direction.
 */
#include "engine/physics/Physics.h"

#include "engine/core/Time.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/ShapeQueries.h"

#include <algorithm>

namespace engine {

namespace {

// Follows waiting moves before handing out the trees, so that a query sees poses set just before
// it. Call it anew for each query: a kept reference would skip that and dangle after Clear.
const ColliderTrees& GetTrees() {
    PhysicsWorld& world = PhysicsWorld::Get();
    world.FollowMoves();
    return world.GetTrees();
}

// Calls found(proxy, hit, reach) for each collider that the ray meets before `reach`, in metres.
template <class Found>
void VisitHits(const Ray& ray, float reach, const QueryFilter& filter, Found&& found) {
    // For the trees a ray is a box without extents. What `found` writes to `limit` also bounds the
    // exact tests that come after it.
    GetTrees().VisitAlong(ray.origin, ray.direction, Vector3::Zero(), filter, reach,
                          [&](const ColliderProxy& proxy, float& limit) {
                              SweepHit hit;
                              if (HitWithRay(proxy.shape, ray.origin, ray.direction, limit, hit)) {
                                  found(proxy, hit, limit);
                              }
                          });
}

// The share counts lengths of the ray's direction, so it is a distance in metres only when that
// direction has length 1.
Hit MakeRayHit(const ColliderProxy& proxy, const SweepHit& hit, const Ray& ray) {
    return {proxy.ref, proxy.body, ray.GetPoint(hit.share), hit.normal, hit.share};
}

// The same for a shape that moves by `way`.
template <class Found>
void VisitHits(const Shape& moving, Vector3 way, const QueryFilter& filter, Found&& found) {
    // The trees go by the bounds of the shape, which may meet colliders that the shape itself
    // misses; Sweep then decides. The reach of 1 stands for the whole way.
    const Bounds bounds = moving.GetBounds();
    float reach = 1.0f;
    GetTrees().VisitAlong(bounds.center, way, bounds.extents, filter, reach,
                          [&](const ColliderProxy& proxy, float& limit) {
                              SweepHit hit;
                              // Sweep isn't told the limit, so hits beyond it are turned away
                              // here. A shape that overlaps at the start yields another result
                              // than Hits and is passed over.
                              if (Sweep(moving, way, proxy.shape, hit) == SweepResult::Hits && hit.share <= limit) {
                                  found(proxy, hit, limit);
                              }
                          });
}

// The share is a part of the way: 0.25 of a way of 10 m gives a distance of 2.5 m.
Hit MakeSweepHit(const ColliderProxy& proxy, const SweepHit& hit, Vector3 way) {
    return {proxy.ref, proxy.body, hit.point, hit.normal, way.Length() * hit.share};
}

// For VisitHits: after each hit only nearer ones count.
struct Nearest {
    // The proxy of the last hit taken, null while there is none. As each hit lowers the limit to
    // its own share, the last one taken is the nearest.
    const ColliderProxy* proxy = nullptr;
    SweepHit hit;

    void operator()(const ColliderProxy& found, const SweepHit& foundHit, float& limit) {
        proxy = &found;
        hit = foundHit;
        limit = foundHit.share;
    }
};

// Leaves `hit` as it was when nothing is met.
bool SweepToNearest(const Shape& moving, Vector3 way, Hit& hit, const QueryFilter& filter) {
    Nearest nearest;
    VisitHits(moving, way, filter, nearest);
    if (nearest.proxy) {
        hit = MakeSweepHit(*nearest.proxy, nearest.hit, way);
    }
    return nearest.proxy != nullptr;
}

std::size_t CollectOverlaps(const Shape& shape, std::span<Ref<Collider>> found, const QueryFilter& filter) {
    std::size_t count = 0;
    // The callback writes before it compares the count with the room, so an empty span must not
    // get that far.
    if (found.empty()) {
        return count;
    }
    GetTrees().VisitBox(shape.GetBounds(), filter, [&](const ColliderProxy& proxy) {
        if (DoOverlap(shape, proxy.shape)) {
            found[count++] = proxy.ref;
        }
        // Goes on only while there is room; with one slot the first overlap is enough.
        return count < found.size();
    });
    return count;
}

// An endless way would have no direction. Nothing stands 100 km away.
Vector3 GetWay(Vector3 direction, float distance) { return direction * std::min(distance, 1e5f); }

Shape MakeBox(Vector3 center, Vector3 halfExtents, Quaternion rotation) {
    return Shape::Box(Frame::At(center, rotation), halfExtents);
}

} // namespace

// Gravity lives in the world object, so Clear brings back its default.
Vector3 Physics::GetGravity() { return PhysicsWorld::Get().gravity; }
void Physics::SetGravity(Vector3 gravity) { PhysicsWorld::Get().gravity = gravity; }
float Physics::GetBounceThreshold() { return PhysicsWorld::Get().GetBullet().GetBounceThreshold(); }
void Physics::SetBounceThreshold(float speed) { PhysicsWorld::Get().GetBullet().SetBounceThreshold(speed); }

// --- Rays ---

bool Physics::Raycast(const Ray& ray, float distance, Hit& hit, const QueryFilter& filter) {
    Nearest nearest;
    VisitHits(ray, distance, filter, nearest);
    if (nearest.proxy) {
        hit = MakeRayHit(*nearest.proxy, nearest.hit, ray);
    }
    return nearest.proxy != nullptr;
}

// The limit stays as it is, so the whole distance is searched. Once the span is full, further hits
// are dropped: which ones are kept depends on the order of the walk, not on nearness.
std::size_t Physics::RaycastAll(const Ray& ray, float distance, std::span<Hit> hits, const QueryFilter& filter) {
    std::size_t count = 0;
    VisitHits(ray, distance, filter, [&](const ColliderProxy& proxy, const SweepHit& found, float&) {
        if (count < hits.size()) {
            hits[count++] = MakeRayHit(proxy, found, ray);
        }
    });
    return count;
}

bool Physics::IsLineBlocked(Vector3 from, Vector3 to, const QueryFilter& filter) {
    // The direction is brought to length 1, so that the length of the way can serve as the reach
    // in metres.
    const Vector3 way = to - from;
    bool isBlocked = false;
    VisitHits({from, way.Normalized()}, way.Length(), filter, [&](const ColliderProxy&, const SweepHit&, float& limit) {
        isBlocked = true;
        limit = -1.0f; // one is enough
    });
    return isBlocked;
}

// --- Sweeps ---

bool Physics::BoxCast(Vector3 center, Vector3 halfExtents, Quaternion rotation, Vector3 direction, float distance,
                      Hit& hit, const QueryFilter& filter) {
    return SweepToNearest(MakeBox(center, halfExtents, rotation), GetWay(direction, distance), hit, filter);
}

std::size_t Physics::BoxCastAll(Vector3 center, Vector3 halfExtents, Quaternion rotation, Vector3 direction,
                                float distance, std::span<Hit> hits, const QueryFilter& filter) {
    const Shape box = MakeBox(center, halfExtents, rotation);
    // The hits need the same way as the sweep, as their shares refer to it.
    const Vector3 way = GetWay(direction, distance);
    std::size_t count = 0;
    VisitHits(box, way, filter, [&](const ColliderProxy& proxy, const SweepHit& found, float&) {
        if (count < hits.size()) {
            hits[count++] = MakeSweepHit(proxy, found, way);
        }
    });
    return count;
}

bool Physics::SphereCast(Vector3 center, float radius, Vector3 direction, float distance, Hit& hit,
                         const QueryFilter& filter) {
    return SweepToNearest(Shape::Sphere(center, radius), GetWay(direction, distance), hit, filter);
}

// --- Overlaps ---

bool Physics::IsBoxFree(Vector3 center, Vector3 halfExtents, Quaternion rotation, const QueryFilter& filter) {
    // A single slot will do, since only none or some matters.
    Ref<Collider> found;
    return OverlapBox(center, halfExtents, rotation, {&found, 1}, filter) == 0;
}

std::size_t Physics::OverlapBox(Vector3 center, Vector3 halfExtents, Quaternion rotation,
                                std::span<Ref<Collider>> found, const QueryFilter& filter) {
    return CollectOverlaps(MakeBox(center, halfExtents, rotation), found, filter);
}

std::size_t Physics::OverlapSphere(Vector3 center, float radius, std::span<Ref<Collider>> found,
                                   const QueryFilter& filter) {
    return CollectOverlaps(Shape::Sphere(center, radius), found, filter);
}

// Works on the two shapes alone: neither the trees nor the present poses of the objects matter.
// `direction` has a meaning only when this returns true.
bool Physics::GetPenetration(const Collider& a, Vector3 positionA, Quaternion rotationA, const Collider& b,
                             Vector3 positionB, Quaternion rotationB, Vector3& direction, float& distance) {
    const auto place = [](const Collider& collider, Vector3 position, Quaternion rotation) {
        // Seen from its own object, the shape keeps its offset there; the next line carries that
        // offset to the given pose.
        Shape shape = collider.GetShapeSeenFrom(collider.GetObject());
        shape.frame = Frame::At(position, rotation).ToWorld(shape.frame);
        return shape;
    };
    // Qualified, because the member of the same name hides the free function here.
    distance = engine::GetPenetration(place(a, positionA, rotationA), place(b, positionB, rotationB), direction);
    return distance > 0.0f;
}

// --- Layers and steps ---

std::span<Body* const> Physics::GetBodies() { return PhysicsWorld::Get().GetBodies(); }

void Physics::SetLayersCollide(int a, int b, bool collide) {
    // The table changes first, so that Bullet refreshes from the new state.
    Layers::SetCollide(a, b, collide);
    PhysicsWorld::Get().GetBullet().RefreshLayers();
}

void Physics::BeginStep() { PhysicsWorld::Get().FollowMoves(); }
void Physics::Step(float seconds) { PhysicsWorld::Get().Step(seconds); }

void Physics::BeginDrawing() { PhysicsWorld::Get().BeginDrawing(Time::GetPhysicsStepShare()); }
void Physics::EndDrawing() { PhysicsWorld::Get().EndDrawing(); }

// The layer table is kept outside the world and needs its own reset. The next call to
// PhysicsWorld::Get makes a fresh world.
void Physics::Clear() {
    PhysicsWorld::Reset();
    Layers::Reset();
}

} // namespace engine
