#include "engine/physics/BulletWorld.h"

#include "engine/physics/Body.h"
#include "engine/physics/BulletMaths.h"
#include "engine/physics/TriangleMesh.h"

#include <algorithm>

namespace engine {

namespace {

const PhysicsMaterial usualMaterial;

const PhysicsMaterial& GetMaterial(const ColliderProxy& part) {
    return part.collider->material ? *part.collider->material : usualMaterial;
}

// Of two ways to combine, the later one in the list holds.
float Combine(float a, float b, FrictionCombine combineA, FrictionCombine combineB) {
    switch (std::max(combineA, combineB)) {
    case FrictionCombine::Average:
        return (a + b) * 0.5f;
    case FrictionCombine::Multiply:
        return a * b;
    case FrictionCombine::Minimum:
        return std::min(a, b);
    case FrictionCombine::Maximum:
        return std::max(a, b);
    }
    return a;
}

btVector3 GetPointVelocity(const btCollisionObject& object, const btVector3& point) {
    const btRigidBody* body = btRigidBody::upcast(&object);
    return body ? body->getVelocityInLocalPoint(point - body->getWorldTransform().getOrigin()) : btVector3(0, 0, 0);
}

void SetSurface(btManifoldPoint& point, const btPersistentManifold& manifold, const PhysicsMaterial& a,
                const PhysicsMaterial& b) {
    const auto combineFriction = [&](float PhysicsMaterial::* friction) {
        return Combine(a.*friction, b.*friction, a.frictionCombine, b.frictionCombine);
    };
    point.m_combinedFriction = combineFriction(&PhysicsMaterial::dynamicFriction);
    point.m_combinedRestitution = Combine(a.bounciness, b.bounciness, a.bounceCombine, b.bounceCombine);
    if (a.staticFriction == a.dynamicFriction && b.staticFriction == b.dynamicFriction) {
        return;
    }
    constexpr float slowestSlip = 0.1f; // m/s
    const btVector3& place = point.m_positionWorldOnB;
    const btVector3 slip =
        GetPointVelocity(*manifold.getBody0(), place) - GetPointVelocity(*manifold.getBody1(), place);
    const btVector3 along = slip - point.m_normalWorldOnB * slip.dot(point.m_normalWorldOnB);
    if (along.length2() < slowestSlip * slowestSlip) {
        point.m_combinedFriction = combineFriction(&PhysicsMaterial::staticFriction);
    }
}

// Bodies that slide over a mesh would catch at the edges between its triangles, and jump: the faces push, nothing else.
// False where a body only meets the edge of a triangle, whose neighbour has to hold it.
bool PushAlongFace(btManifoldPoint& point, const btPersistentManifold& manifold, const Solid& a, const Solid& b) {
    const bool isMeshFirst = a.mesh != nullptr;
    const TriangleMesh& mesh = isMeshFirst ? *a.mesh : *b.mesh;
    const btCollisionObject& object = isMeshFirst ? *manifold.getBody0() : *manifold.getBody1();
    const int triangle = isMeshFirst ? point.m_index0 : point.m_index1;
    if (triangle < 0) {
        return true; // foreseen for something fast, before it touches a triangle
    }
    const btVector3 face =
        object.getWorldTransform().getBasis() * ToBullet(mesh.GetNormal(static_cast<std::uint32_t>(triangle)));
    const btVector3 normal = isMeshFirst ? -face : face;
    const float agreement = normal.dot(point.m_normalWorldOnB);
    point.m_normalWorldOnB = normal;
    point.m_distance1 = (point.m_positionWorldOnA - point.m_positionWorldOnB).dot(normal);
    constexpr float edgeOn = 0.3f;
    if (agreement > -edgeOn) {
        return agreement > edgeOn;
    }
    // More than half of it is behind the face, where the shorter way out is the wrong one. Only what came from outside
    // is taken back: a roof that grazes a bridge from below isn't lifted onto it.
    const Shape& shape = (isMeshFirst ? b.GetPart(point.m_index1) : a.GetPart(point.m_index0)).shape;
    const Vector3 outward = FromBullet(face);
    const Vector3 onFace = FromBullet(isMeshFirst ? point.m_positionWorldOnA : point.m_positionWorldOnB);
    const float reach = shape.GetReachAlong(outward);
    const float height = Dot(shape.frame.origin - onFace, outward);
    point.m_distance1 = height - reach;
    return height > -0.7f * reach;
}

float GetDepenetrationSpeed(const Solid& solid) {
    const Ref<Body>& body = solid.parts.front()->body;
    return solid.isDynamic && body ? body->maxDepenetrationSpeed : infinity;
}

} // namespace

// Bullet's groups are our layers. The fixed world never meets itself.
bool BulletParts::PairFilter::needBroadphaseCollision(btBroadphaseProxy* a, btBroadphaseProxy* b) const {
    const auto isBody = [](const btBroadphaseProxy* proxy) {
        return btRigidBody::upcast(static_cast<const btCollisionObject*>(proxy->m_clientObject)) != nullptr;
    };
    return (a->m_collisionFilterGroup & b->m_collisionFilterMask) && (isBody(a) || isBody(b));
}

bool BulletParts::Dispatcher::needsCollision(const btCollisionObject* a, const btCollisionObject* b) {
    return (Solid::Of(*a).isDynamic || Solid::Of(*b).isDynamic) && btCollisionDispatcher::needsCollision(a, b);
}

BulletWorld::BulletWorld() : btDiscreteDynamicsWorld(&dispatcher, &broadphase, &solver, &configuration) {
    setGravity({0, 0, 0});
    getPairCache()->setOverlapFilterCallback(&pairFilter);
    broadphase.setVelocityPrediction(0.25f);                // so that what drives is looked up anew in few steps only
    setForceUpdateAllAabbs(false);                          // or each step walks over all that is fixed
    m_solverInfo.m_splitImpulsePenetrationThreshold = 0.0f; // or things jump when they come out of each other
    // Friction along two fixed directions: with one that follows the velocity things creep down a slope.
    m_solverInfo.m_solverMode = SOLVER_USE_WARMSTARTING | SOLVER_SIMD | SOLVER_USE_2_FRICTION_DIRECTIONS |
                                SOLVER_DISABLE_VELOCITY_DEPENDENT_FRICTION_DIRECTION;
    meshToBox.m_swapped = true;
    dispatcher.registerCollisionCreateFunc(BOX_SHAPE_PROXYTYPE, FAST_CONCAVE_MESH_PROXYTYPE, &boxToMesh);
    dispatcher.registerCollisionCreateFunc(FAST_CONCAVE_MESH_PROXYTYPE, BOX_SHAPE_PROXYTYPE, &meshToBox);
    dispatcher.registerCollisionCreateFunc(COMPOUND_SHAPE_PROXYTYPE, COMPOUND_SHAPE_PROXYTYPE, &compoundToCompound);
    dispatcher.setDispatcherFlags(0); // contacts end at a distance of 2 cm, however large things are
}

void BulletWorld::Add(Solid& solid) {
    solid.number = ++_lastNumber;
    solid.object->setUserPointer(&solid);
    const auto layers = static_cast<int>(solid.layers);
    const auto collidingWith = static_cast<int>(Layers::GetCollidingWith(solid.layers));
    if (btRigidBody* body = btRigidBody::upcast(solid.object.get())) {
        addRigidBody(body, layers, collidingWith);
    } else {
        addCollisionObject(solid.object.get(), layers, collidingWith);
    }
}

void BulletWorld::Remove(Solid& solid) { removeCollisionObject(solid.object.get()); }

void BulletWorld::NoticeMoved(Solid& solid) { updateSingleAabb(solid.object.get()); }

void BulletWorld::ForgetContacts(Solid& solid) {
    getPairCache()->cleanProxyFromPairs(solid.object->getBroadphaseHandle(), &dispatcher);
}

void BulletWorld::RefreshLayers() {
    for (int i = 0; i < m_collisionObjects.size(); ++i) {
        btCollisionObject& object = *m_collisionObjects[i];
        object.getBroadphaseHandle()->m_collisionFilterMask =
            static_cast<int>(Layers::GetCollidingWith(Solid::Of(object).layers));
    }
    for (int i = 0; i < m_collisionObjects.size(); ++i) {
        refreshBroadphaseProxy(m_collisionObjects[i]); // finds its pairs anew
    }
}

void BulletWorld::Step(float seconds) {
    m_dispatchInfo.m_useContinuous = false;
    for (int i = 0; i < m_nonStaticRigidBodies.size(); ++i) {
        m_dispatchInfo.m_useContinuous |= m_nonStaticRigidBodies[i]->getCcdMotionThreshold() > 0.0f;
    }
    stepSimulation(seconds, 0);
}

void BulletWorld::predictUnconstraintMotion(btScalar seconds) {
    if (m_dispatchInfo.m_useContinuous) {
        btDiscreteDynamicsWorld::predictUnconstraintMotion(seconds);
    }
}

void BulletWorld::createPredictiveContacts(btScalar seconds) {
    if (m_dispatchInfo.m_useContinuous) {
        btDiscreteDynamicsWorld::createPredictiveContacts(seconds);
    } else {
        releasePredictiveContacts();
    }
}

void BulletWorld::CollectManifolds() {
    _manifolds.clear();
    const auto pack = [](int high, int low) {
        return static_cast<std::uint64_t>(static_cast<std::uint32_t>(high)) << 32 | static_cast<std::uint32_t>(low);
    };
    for (int i = 0; i < dispatcher.getNumManifolds(); ++i) {
        btPersistentManifold* points = dispatcher.getManifoldByIndexInternal(i);
        if (points->getNumContacts() == 0) {
            continue;
        }
        const btManifoldPoint& first = points->getContactPoint(0);
        const Solid& a = Solid::Of(*points->getBody0());
        const Solid& b = Solid::Of(*points->getBody1());
        _manifolds.push_back(
            {pack(a.number, b.number), pack(a.GetNumberOf(first.m_index0), b.GetNumberOf(first.m_index1)), points});
    }
    std::ranges::sort(_manifolds, [](const Manifold& a, const Manifold& b) {
        return a.solids != b.solids ? a.solids < b.solids : a.parts < b.parts;
    });
}

void BulletWorld::Prepare(btPersistentManifold& manifold) const {
    const Solid& a = Solid::Of(*manifold.getBody0());
    const Solid& b = Solid::Of(*manifold.getBody1());
    const float speed = std::min(GetDepenetrationSpeed(a), GetDepenetrationSpeed(b));
    float deepest = speed * m_solverInfo.m_timeStep / m_solverInfo.m_erp2;
    if (manifold.getBody0()->isKinematicObject() || manifold.getBody1()->isKinematicObject()) {
        // Nothing stops it. What can't get out of its way is to stay on this side of the road, and not to be pressed
        // into it the harder the further it went.
        deepest = std::min(deepest, 0.02f);
    }
    for (int i = manifold.getNumContacts() - 1; i >= 0; --i) {
        btManifoldPoint& point = manifold.getContactPoint(i);
        const ColliderProxy& partA = a.GetPart(point.m_index0);
        const ColliderProxy& partB = b.GetPart(point.m_index1);
        const bool doLayersCollide = Layers::DoCollide(partA.layer, partB.layer); // other parts of the two do
        const bool isOnMesh = a.mesh || b.mesh;
        if (!doLayersCollide || (isOnMesh && !PushAlongFace(point, manifold, a, b))) {
            manifold.removeContactPoint(i);
            continue;
        }
        SetSurface(point, manifold, GetMaterial(partA), GetMaterial(partB));
        point.m_distance1 = std::max(point.m_distance1, -deepest);
    }
}

void BulletWorld::solveConstraints(btContactSolverInfo& info) {
    CollectManifolds();
    std::vector<btPersistentManifold*> manifolds;
    manifolds.reserve(_manifolds.size());
    for (const Manifold& manifold : _manifolds) {
        Prepare(*manifold.points);
        manifolds.push_back(manifold.points);
    }
    // The later a contact is solved, the more it counts: what is pushed onto the road from above stays above it, and
    // the pusher, whom nothing stops, goes into it.
    std::ranges::stable_partition(manifolds, [](const btPersistentManifold* manifold) {
        return manifold->getBody0()->isKinematicObject() || manifold->getBody1()->isKinematicObject();
    });
    std::vector<btCollisionObject*> bodies(static_cast<std::size_t>(m_nonStaticRigidBodies.size()));
    for (int i = 0; i < m_nonStaticRigidBodies.size(); ++i) {
        bodies[static_cast<std::size_t>(i)] = m_nonStaticRigidBodies[i];
    }
    btTypedConstraint** joints = m_constraints.size() > 0 ? &m_constraints[0] : nullptr;
    if (!bodies.empty()) {
        solver.solveGroup(bodies.data(), static_cast<int>(bodies.size()), manifolds.data(),
                          static_cast<int>(manifolds.size()), joints, m_constraints.size(), info, nullptr, &dispatcher);
    }
}

} // namespace engine
