/*
 * Spares Bullet's full test for two compound shapes while no part of one is near the other. Each
 * step first compares the world bounds of both, then looks up the box of the shape with fewer
 * parts in the other's tree of parts. A box found empty is remembered between steps, so that small
 * moves need no search. Bullet's own algorithm runs while they are near and once more after they
 * part.
 */
#include "engine/physics/CompoundContacts.h"

#include <BulletCollision/CollisionDispatch/btCollisionDispatcher.h>
#include <BulletCollision/CollisionDispatch/btCollisionObjectWrapper.h>
#include <BulletCollision/CollisionShapes/btCompoundShape.h>
#include <LinearMath/btAabbUtil2.h>

#include <utility>

namespace engine {

namespace {

// The cast is unchecked: the object must have a compound shape.
const btCompoundShape& GetCompound(const btCollisionObjectWrapper& object) {
    return static_cast<const btCompoundShape&>(*object.getCollisionShape());
}

// Bullet keeps the two as a pair while they are somewhere near each other.
bool DoBoundsTouch(const btCollisionObjectWrapper& a, const btCollisionObjectWrapper& b) {
    const btBroadphaseProxy& boundsA = *a.getCollisionObject()->getBroadphaseHandle();
    const btBroadphaseProxy& boundsB = *b.getCollisionObject()->getBroadphaseHandle();
    return TestAabbAgainstAabb2(boundsA.m_aabbMin, boundsA.m_aabbMax, boundsB.m_aabbMin, boundsB.m_aabbMax);
}

bool IsAnyPartIn(const btDbvtAabbMm& room, const btDbvtNode& parts) {
    return Intersect(parts.volume, room) &&
           (parts.isleaf() || IsAnyPartIn(room, *parts.childs[0]) || IsAnyPartIn(room, *parts.childs[1]));
}

} // namespace

btCollisionAlgorithm* CompoundContacts::Maker::CreateCollisionAlgorithm(btCollisionAlgorithmConstructionInfo& info,
                                                                        const btCollisionObjectWrapper* a,
                                                                        const btCollisionObjectWrapper* b) {
    void* memory = info.m_dispatcher1->allocateCollisionAlgorithm(sizeof(CompoundContacts));
    return new (memory) CompoundContacts(info, *a, *b);
}

// Whether any part of the greater one is near the smaller one.
bool CompoundContacts::AreNear(const btCollisionObjectWrapper& small, const btCollisionObjectWrapper& great) {
    const btDbvt* parts = GetCompound(great).getDynamicAabbTree();
    // Without a tree nothing can be ruled out, so Bullet's test decides.
    if (!parts || !parts->m_root) {
        return true;
    }
    constexpr btScalar touching = 0.1f; // metres: more than those at which contacts begin and end
    constexpr btScalar around = 1.0f;   // in which it may move before it has to look again
    btVector3 low, high;
    // The box is taken in the greater one's space, so what `_free` remembers stays right when both
    // move together.
    GetCompound(small).getAabb(great.getWorldTransform().inverse() * small.getWorldTransform(), low, high);
    const auto getRoom = [&](btScalar margin) {
        const btVector3 more(margin, margin, margin);
        return btDbvtAabbMm::FromMM(low - more, high + more);
    };
    // After a search with 1 m around, a box of the same size may shift by up to 0.9 m along each
    // axis before its 0.1 m room leaves `_free`.
    if (_free.Contain(getRoom(touching))) {
        return false;
    }
    if (!IsAnyPartIn(getRoom(around), *parts->m_root)) {
        _free = getRoom(around);
        return false;
    }
    return IsAnyPartIn(getRoom(touching), *parts->m_root);
}

void CompoundContacts::processCollision(const btCollisionObjectWrapper* a, const btCollisionObjectWrapper* b,
                                        const btDispatcherInfo& info, btManifoldResult* result) {
    const bool isFirstSmall = GetCompound(*a).getNumChildShapes() <= GetCompound(*b).getNumChildShapes();
    const bool areNear = DoBoundsTouch(*a, *b) && (isFirstSmall ? AreNear(*a, *b) : AreNear(*b, *a));
    // The exchange stands first because `||` would otherwise skip it while they are near, and the
    // step in which they part would go unnoticed.
    if (std::exchange(_wereNear, areNear) || areNear) {
        btCompoundCompoundCollisionAlgorithm::processCollision(a, b, info, result);
    }
}

} // namespace engine
