#include "game/vehicle/collisions/LastingHits.h"

#include "engine/core/Time.h"
#include "game/vehicle/collisions/CollisionFaultResolver.h"
#include "game/world/GivesWay.h"

#include <algorithm>

using namespace engine;

namespace vehicle {

bool LastingHits::Follow(const Contact& contact) {
    constexpr double patience = 60.0; // seconds in which he gets free
    constexpr double bounce = 5.0;    // seconds in which a rail throws the bus back, and it comes again
    constexpr float slowly = 5.0f;    // m/s: whoever is faster has begun anew
    const double now = Time::GetNow();
    std::erase_if(_hits, [=](const Hit& hit) { return now - hit.lastTouch > patience; });
    const auto hit = std::ranges::find(_hits, contact.otherObject, &Hit::object);
    if (hit == _hits.end()) {
        return false;
    }
    if (now - hit->lastTouch > bounce && contact.relativeVelocity.Length() > slowly) {
        _hits.erase(hit);
        return false;
    }
    hit->lastTouch = now;
    return true;
}

bool LastingHits::IsToBlame(const Contact& contact, const SceneObject& bus, const Ref<Body>& body, bool isStanding) {
    if (Follow(contact) || world::GivesWay::IsTrifle(*contact.otherObject)) {
        return false;
    }
    const bool isHisFault =
        !isStanding && (!contact.otherBody || CollisionFaultResolver::IsPlayerAtFault(contact, bus, body));
    if (!isHisFault) {
        Add(contact);
    }
    return isHisFault;
}

void LastingHits::Add(const Contact& contact) { _hits.push_back({contact.otherObject, Time::GetNow()}); }

} // namespace vehicle
