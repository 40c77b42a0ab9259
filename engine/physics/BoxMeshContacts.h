#pragma once
// BoxMeshContacts: where a box touches the triangles of something fixed, worked out exactly from corners and edges.
// Most of what lies on a road is a box, and this takes a fourth of the time of Bullet's way for any convex form.

#include "engine/maths/Vector.h"

#include <BulletCollision/BroadphaseCollision/btCollisionAlgorithm.h>
#include <BulletCollision/CollisionDispatch/btCollisionCreateFunc.h>

#include <array>
#include <vector>

class btCollisionDispatcher;

namespace engine {

class BoxMeshContacts final : public btCollisionAlgorithm {
public:
    struct Point {     // seen from the mesh
        Vector3 place; // on the face
        Vector3 normal;
        float height; // of the box above it; below 0 where it is in the ground
        int triangle;
    };

    // `m_swapped` says that the mesh is the first of the two.
    struct Maker : btCollisionAlgorithmCreateFunc {
        btCollisionAlgorithm* CreateCollisionAlgorithm(btCollisionAlgorithmConstructionInfo& info,
                                                       const btCollisionObjectWrapper* a,
                                                       const btCollisionObjectWrapper* b) override;

        std::array<std::vector<Point>, 2> found; // kept only to spare the memory from being taken anew for each pair
    };

    BoxMeshContacts(const btCollisionAlgorithmConstructionInfo& info, const btCollisionObjectWrapper& a,
                    const btCollisionObjectWrapper& b, Maker& maker);
    ~BoxMeshContacts() override;

    void processCollision(const btCollisionObjectWrapper* a, const btCollisionObjectWrapper* b,
                          const btDispatcherInfo& info, btManifoldResult* result) override;
    btScalar calculateTimeOfImpact(btCollisionObject*, btCollisionObject*, const btDispatcherInfo&,
                                   btManifoldResult*) override {
        return 1.0f;
    }
    void getAllContactManifolds(btManifoldArray& manifolds) override;

private:
    Maker& _maker;
    // What lies flat under the box, and what stands beside it: four points each hold it in a corner, too.
    std::array<btPersistentManifold*, 2> _manifolds;
};

} // namespace engine
