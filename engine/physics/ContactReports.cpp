#include "engine/physics/ContactReports.h"

#include "engine/physics/BulletMaths.h"
#include "engine/physics/Receivers.h"

#include <algorithm>

namespace engine {

namespace {

bool DoesTouch(const btPersistentManifold& points) {
    constexpr float nearest = 0.005f; // metres
    for (int i = 0; i < points.getNumContacts(); ++i) {
        const btManifoldPoint& point = points.getContactPoint(i);
        if (point.getDistance() < nearest || point.getAppliedImpulse() > 0.0f) {
            return true;
        }
    }
    return false;
}

// What the first of the two gets at this point.
Vector3 GetImpulse(const btManifoldPoint& point) {
    return FromBullet(point.m_normalWorldOnB * point.m_appliedImpulse +
                      point.m_lateralFrictionDir1 * point.m_appliedImpulseLateral1 +
                      point.m_lateralFrictionDir2 * point.m_appliedImpulseLateral2);
}

void FillPoints(Contact& contact, const btPersistentManifold& points, float side) {
    const Solid& a = Solid::Of(*points.getBody0());
    const Solid& b = Solid::Of(*points.getBody1());
    contact.relativeVelocity = (b.velocity - a.velocity) * side;
    contact.points.reserve(static_cast<std::size_t>(points.getNumContacts()));
    for (int i = 0; i < points.getNumContacts(); ++i) {
        const btManifoldPoint& point = points.getContactPoint(i);
        contact.points.push_back({FromBullet(point.getPositionWorldOnB()), FromBullet(point.m_normalWorldOnB) * side,
                                  point.getAppliedImpulse()});
        contact.impulse += GetImpulse(point) * side;
    }
}

} // namespace

void ContactReports::Collect(const BulletWorld& bullet) {
    std::vector<Touch> touching;
    touching.reserve(_touching.size());
    for (const BulletWorld::Manifold& manifold : bullet.GetManifolds()) {
        const btPersistentManifold& points = *manifold.points;
        if (points.getNumContacts() == 0) {
            continue;
        }
        const Solid& a = Solid::Of(*points.getBody0());
        const Solid& b = Solid::Of(*points.getBody1());
        const btManifoldPoint& first = points.getContactPoint(0);
        const ColliderProxy& partA = a.GetPart(first.m_index0);
        const ColliderProxy& partB = b.GetPart(first.m_index1);
        const Touch touch{
            {partA.ref.GetId(), partB.ref.GetId(), a.GetPartNumber(first.m_index0), b.GetPartNumber(first.m_index1)},
            partA.ref,
            partB.ref,
            partA.body,
            partB.body};
        const bool didTouch = std::ranges::binary_search(_touching, touch.pair, {}, &Touch::pair);
        if (!didTouch && !DoesTouch(points)) {
            continue;
        }
        touching.push_back(touch);
        if (didTouch) {
            Add(touch, &points, "WhileTouching", &Callbacks::WhileTouching);
        } else {
            Add(touch, &points, "WhenTouched", &Callbacks::WhenTouched);
        }
    }
    std::ranges::sort(touching, {}, &Touch::pair);
    for (const Touch& touch : _touching) {
        if (touch.colliderA && touch.colliderB && !std::ranges::binary_search(touching, touch.pair, {}, &Touch::pair)) {
            Add(touch, nullptr, "WhenTouchEnded", &Callbacks::WhenTouchEnded);
        }
    }
    _touching = std::move(touching);
}

void ContactReports::Add(const Touch& touch, const btPersistentManifold* points, const char* name, Callback callback) {
    const auto addFor = [&](const Ref<Collider>& own, const Ref<Body>& ownBody, const Ref<Collider>& other,
                            const Ref<Body>& otherBody, float side) {
        if (!HasReceiver(*own, ownBody, callback)) {
            return;
        }
        Report& report = _reports.emplace_back();
        report.contact.collider = own;
        report.contact.otherCollider = other;
        report.contact.otherBody = otherBody;
        report.contact.otherObject = otherBody ? &otherBody->GetObject() : &other->GetObject();
        if (points) {
            FillPoints(report.contact, *points, side);
        }
        report.body = ownBody;
        report.name = name;
        report.callback = callback;
    };
    addFor(touch.colliderA, touch.bodyA, touch.colliderB, touch.bodyB, 1.0f);
    addFor(touch.colliderB, touch.bodyB, touch.colliderA, touch.bodyA, -1.0f);
}

void ContactReports::Deliver() {
    for (const Report& report : std::exchange(_reports, {})) {
        const Contact& contact = report.contact;
        SendToReceivers(contact.collider, report.body, report.name, report.callback, contact,
                        [&contact] { return contact.collider && contact.otherCollider; });
    }
}

} // namespace engine
