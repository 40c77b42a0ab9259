#pragma once
// BulletWorld: Bullet's world, set up for this game. It finds contacts and solves them together with the joints;
// forces, queries and triggers are ours.
//
// Bullet keeps contacts in an order that depends on memory addresses. Here they are solved in an order of their own, so
// that the same game takes the same course each time.

#include "engine/physics/BoxMeshContacts.h"
#include "engine/physics/CompoundContacts.h"
#include "engine/physics/Solid.h"

#include <BulletCollision/BroadphaseCollision/btDbvtBroadphase.h>
#include <BulletCollision/CollisionDispatch/btCollisionDispatcher.h>
#include <BulletCollision/CollisionDispatch/btDefaultCollisionConfiguration.h>
#include <BulletDynamics/ConstraintSolver/btSequentialImpulseConstraintSolver.h>
#include <BulletDynamics/Dynamics/btDiscreteDynamicsWorld.h>

namespace engine {

// What the world is made of has to stand before it.
struct BulletParts {
    // Leaves out pairs that never push each other, before Bullet keeps a list of them.
    struct PairFilter : btOverlapFilterCallback {
        bool needBroadphaseCollision(btBroadphaseProxy* a, btBroadphaseProxy* b) const override;
    };

    // Leaves out those that don't at the moment.
    struct Dispatcher : btCollisionDispatcher {
        using btCollisionDispatcher::btCollisionDispatcher;
        bool needsCollision(const btCollisionObject* a, const btCollisionObject* b) override;
    };

    // All that finds contacts lives in rooms of one size.
    struct Rooms : btDefaultCollisionConstructionInfo {
        Rooms() { m_customCollisionAlgorithmMaxElementSize = sizeof(CompoundContacts); }
    };

    btDefaultCollisionConfiguration configuration{Rooms()};
    BoxMeshContacts::Maker boxToMesh;
    BoxMeshContacts::Maker meshToBox;
    CompoundContacts::Maker compoundToCompound;
    Dispatcher dispatcher{&configuration};
    PairFilter pairFilter;
    btDbvtBroadphase broadphase;
    btSequentialImpulseConstraintSolver solver;
};

class BulletWorld : private BulletParts, private btDiscreteDynamicsWorld {
public:
    BulletWorld();

    void Add(Solid& solid);
    void Remove(Solid& solid);
    // After something fixed was put somewhere else: where bodies are is looked up in each step.
    void NoticeMoved(Solid& solid);
    // After it changed what it may touch.
    void ForgetContacts(Solid& solid);

    // After the table of layers changed.
    void RefreshLayers();

    void AddJoint(btTypedConstraint& joint, bool doBodiesCollide) { addConstraint(&joint, !doBodiesCollide); }
    void RemoveJoint(btTypedConstraint& joint) { removeConstraint(&joint); }

    void Step(float seconds);

    // Two solids that nearly touch or do, after a step. All points lie on one part of each.
    struct Manifold {
        std::uint64_t solids; // their numbers
        std::uint64_t parts;
        btPersistentManifold* points;
    };

    const std::vector<Manifold>& GetManifolds() const { return _manifolds; }

    float GetBounceThreshold() const { return m_solverInfo.m_restitutionVelocityThreshold; }
    void SetBounceThreshold(float speed) { m_solverInfo.m_restitutionVelocityThreshold = speed; }

private:
    void calculateSimulationIslands() override {} // nothing sleeps, so nobody asks
    // Where bodies will be: only those that are fast could pass through something on their way.
    void predictUnconstraintMotion(btScalar seconds) override;
    void createPredictiveContacts(btScalar seconds) override;
    void solveConstraints(btContactSolverInfo& info) override;

    void CollectManifolds();
    void Prepare(btPersistentManifold& manifold) const;

    std::vector<Manifold> _manifolds;
    int _lastNumber = 0;
};

} // namespace engine
