/*
 * Turns Bullet's contact manifolds into reports for components. Collect lists the manifolds that
 * have points, sorted by pair of collider parts, and compares the pairs with those kept from its
 * last run to tell beginning, lasting and ended touches. Each becomes up to two reports, one for
 * each side, which wait until Deliver sends them. The reports copy what they need from the
 * manifolds, so Deliver doesn't read Bullet's data.
 */
#include "engine/physics/ContactReports.h"

#include "engine/physics/BulletMaths.h"
#include "engine/physics/Receivers.h"

#include <algorithm>

namespace engine {

namespace {

// What the first of the two gets at this point.
Vector3 GetImpulse(const btManifoldPoint& point) {
    // Bullet's normal points from the second body to the first, so a positive impulse pushes the
    // first away; the two friction parts lie across it.
    return FromBullet(point.m_normalWorldOnB * point.m_appliedImpulse +
                      point.m_lateralFrictionDir1 * point.m_appliedImpulseLateral1 +
                      point.m_lateralFrictionDir2 * point.m_appliedImpulseLateral2);
}

void AddPoints(Contact& contact, const btPersistentManifold& points, float side) {
    const Solid& a = Solid::Of(*points.getBody0());
    const Solid& b = Solid::Of(*points.getBody1());
    // Set again for each manifold, while points and impulse add up. `side` is -1 when the report's
    // own collider belongs to the second solid.
    contact.relativeVelocity = (b.velocity - a.velocity) * side;
    for (int i = 0; i < points.getNumContacts(); ++i) {
        const btManifoldPoint& point = points.getContactPoint(i);
        contact.points.push_back({FromBullet(point.getPositionWorldOnB()), FromBullet(point.m_normalWorldOnB) * side,
                                  point.getAppliedImpulse()});
        contact.impulse += GetImpulse(point) * side;
    }
}

} // namespace

// All that lies near each other, by pair. A pair may have several manifolds, as a box in a corner of a mesh.
std::vector<ContactReports::Touch> ContactReports::FindNear(const BulletWorld& bullet) {
    std::vector<Touch> near;
    near.reserve(bullet.GetManifolds().size());
    for (const BulletWorld::Manifold& manifold : bullet.GetManifolds()) {
        const btPersistentManifold& points = *manifold.points;
        if (points.getNumContacts() == 0) {
            continue;
        }
        const Solid& a = Solid::Of(*points.getBody0());
        const Solid& b = Solid::Of(*points.getBody1());
        // The first point's indices name the parts for the whole manifold.
        const btManifoldPoint& point = points.getContactPoint(0);
        const ColliderProxy* partA = &a.GetPart(point.m_index0);
        const ColliderProxy* partB = &b.GetPart(point.m_index1);
        int numberA = a.GetPartNumber(point.m_index0);
        int numberB = b.GetPartNumber(point.m_index1);
        // Ordering by id gives a pair the same key when Bullet swaps its bodies. With ids 7 and 4
        // the parts change places and `side` becomes -1.
        const bool isSwapped = partA->ref.GetId() > partB->ref.GetId();
        if (isSwapped) {
            std::swap(partA, partB);
            std::swap(numberA, numberB);
        }
        near.push_back({{partA->ref.GetId(), partB->ref.GetId(), numberA, numberB},
                        partA->ref,
                        partB->ref,
                        partA->body,
                        partB->body,
                        &points,
                        isSwapped ? -1.0f : 1.0f});
    }
    // Manifolds of one pair must lie side by side for Collect, and a stable sort keeps Bullet's
    // order among them.
    std::ranges::stable_sort(near, {}, &Touch::pair);
    return near;
}

void ContactReports::Collect(const BulletWorld& bullet) {
    const std::vector<Touch> near = FindNear(bullet);
    std::vector<Touch> touching;
    touching.reserve(_touching.size());
    for (auto first = near.begin(), end = first; first != near.end(); first = end) {
        end = std::find_if(first, near.end(), [&](const Touch& touch) { return touch.pair != first->pair; });
        const std::span<const Touch> manifolds(first, end);
        // The search needs `_touching` sorted, which it is because it was filled in the order of
        // `near`.
        const bool didTouch = std::ranges::binary_search(_touching, first->pair, {}, &Touch::pair);
        // A pair that touched before goes on as long as it has a contact point; a new one must
        // also be close or pushed.
        if (!didTouch && !DoesTouch(manifolds)) {
            continue;
        }
        touching.push_back(*first);
        touching.back().points = nullptr; // gone by the next step
        if (didTouch) {
            Add(manifolds, "WhileTouching", &Callbacks::WhileTouching);
        } else {
            Add(manifolds, "WhenTouched", &Callbacks::WhenTouched);
        }
    }
    for (const Touch& touch : _touching) {
        // A pair with a destroyed collider is dropped without a report.
        const bool areThere = touch.colliderA && touch.colliderB;
        if (areThere && !std::ranges::binary_search(touching, touch.pair, {}, &Touch::pair)) {
            // Its `points` is null by now, so the contact has neither points nor impulse.
            Add({&touch, 1}, "WhenTouchEnded", &Callbacks::WhenTouchEnded);
        }
    }
    _touching = std::move(touching);
}

bool ContactReports::DoesTouch(std::span<const Touch> manifolds) {
    constexpr float nearest = 0.005f; // metres
    for (const Touch& manifold : manifolds) {
        for (int i = 0; i < manifold.points->getNumContacts(); ++i) {
            const btManifoldPoint& point = manifold.points->getContactPoint(i);
            if (point.getDistance() < nearest || point.getAppliedImpulse() > 0.0f) {
                return true;
            }
        }
    }
    return false;
}

void ContactReports::Add(std::span<const Touch> manifolds, const char* name, Callback callback) {
    const auto addFor = [&](const Ref<Collider>& own, const Ref<Body>& ownBody, const Ref<Collider>& other,
                            const Ref<Body>& otherBody, float side) {
        // Asked first, so that no points are copied for a collider without a receiver.
        if (!HasReceiver(*own, ownBody, callback)) {
            return;
        }
        Report& report = _reports.emplace_back();
        report.contact.collider = own;
        report.contact.otherCollider = other;
        report.contact.otherBody = otherBody;
        report.contact.otherObject = otherBody ? &otherBody->GetObject() : &other->GetObject();
        for (const Touch& manifold : manifolds) {
            if (manifold.points) {
                // The two signs multiply: for b (-1) in a swapped manifold (-1) the result is 1,
                // as b is then Bullet's first body and its values hold unchanged.
                AddPoints(report.contact, *manifold.points, side * manifold.side);
            }
        }
        report.body = ownBody;
        report.name = name;
        report.callback = callback;
    };
    const Touch& touch = manifolds.front();
    addFor(touch.colliderA, touch.bodyA, touch.colliderB, touch.bodyB, 1.0f);
    addFor(touch.colliderB, touch.bodyB, touch.colliderA, touch.bodyA, -1.0f);
}

void ContactReports::Deliver() {
    // The list is taken out before the first callback, so reports added meanwhile wait for the
    // next Deliver and can't disturb this loop.
    for (const Report& report : std::exchange(_reports, {})) {
        const Contact& contact = report.contact;
        // An earlier callback may have destroyed a collider; the condition handed over is false
        // from then on.
        SendToReceivers(contact.collider, report.body, report.name, report.callback, contact,
                        [&contact] { return contact.collider && contact.otherCollider; });
    }
}

} // namespace engine
