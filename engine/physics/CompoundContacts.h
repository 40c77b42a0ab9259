#pragma once
// CompoundContacts: where two things of several parts touch. Most vehicles are on a tile with hundreds of houses, walls
// and lamps, and near none of them: Bullet's way, which costs as much as when they touch, is kept for the others.

#include <BulletCollision/CollisionDispatch/btCompoundCompoundCollisionAlgorithm.h>

namespace engine {

class CompoundContacts final : public btCompoundCompoundCollisionAlgorithm {
public:
    struct Maker : btCollisionAlgorithmCreateFunc {
        btCollisionAlgorithm* CreateCollisionAlgorithm(btCollisionAlgorithmConstructionInfo& info,
                                                       const btCollisionObjectWrapper* a,
                                                       const btCollisionObjectWrapper* b) override;
    };

    CompoundContacts(const btCollisionAlgorithmConstructionInfo& info, const btCollisionObjectWrapper& a,
                     const btCollisionObjectWrapper& b)
        : btCompoundCompoundCollisionAlgorithm(info, &a, &b, false) {}

    void processCollision(const btCollisionObjectWrapper* a, const btCollisionObjectWrapper* b,
                          const btDispatcherInfo& info, btManifoldResult* result) override;

private:
    bool AreNear(const btCollisionObjectWrapper& small, const btCollisionObjectWrapper& great);

    bool _wereNear = false; // in the last step: then contacts have to end
    // Where no part of the greater one is, as seen from that; first it holds nothing.
    btDbvtAabbMm _free = btDbvtAabbMm::FromMM({1, 1, 1}, {0, 0, 0});
};

} // namespace engine
