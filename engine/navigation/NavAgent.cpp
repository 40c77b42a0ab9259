#include "engine/navigation/NavAgent.h"

#include "engine/core/Time.h"
#include "engine/maths/Flat.h"
#include "engine/maths/Maths.h"
#include "engine/navigation/WalkArea.h"

#include <algorithm>
#include <cmath>

namespace engine {

COMPONENT_CODE(NavAgent)

namespace {

constexpr float onGround = 0.5f;   // metres from walkable ground that still count as on it
constexpr float atCorner = 0.12f;  // metres at which a corner is passed
constexpr float keptAway = 0.62f;  // metres between two who stand together
constexpr float givingWay = 0.65f; // share of the speed that goes aside

std::vector<NavAgent*>& GetAgents() {
    static auto& agents = *new std::vector<NavAgent*>;
    return agents;
}

// Metres at which others are noticed.
float GetSight(AvoidanceQuality quality) {
    constexpr float sights[] = {0, 0.7f, 1.2f, 1.6f, 2.0f};
    return sights[static_cast<std::size_t>(quality)];
}

} // namespace

void NavAgent::WhenEnabled() {
    GetAgents().push_back(this);
    _velocity = {};
}

void NavAgent::WhenDisabled() {
    std::erase(GetAgents(), this);
    _way.clear();
    _velocity = {};
}

bool NavAgent::IsOnNavMesh() const {
    return IsActiveAndEnabled() && WalkArea::FindNearest(GetObject().GetPosition(), onGround).has_value();
}

bool NavAgent::SetDestination(Vector3 point) {
    _isStopped = false;
    return WalkArea::FindWay(GetObject().GetPosition(), point, _way);
}

bool NavAgent::Warp(Vector3 point) {
    const std::optional<Vector3> ground = WalkArea::FindNearest(point, onGround);
    if (!ground) {
        return false;
    }
    _way.clear();
    _velocity = {};
    GetObject().SetPosition(*ground);
    return true;
}

// So that it comes to rest at the end of its way.
float NavAgent::GetWishedSpeed() const {
    if (_isStopped || _way.empty()) {
        return 0;
    }
    const float rest = _way.size() > 1 ? infinity : Flat(_way.front() - GetObject().GetPosition()).Length();
    return std::min(speed, std::sqrt(2 * acceleration * 0.6f * rest) + 0.05f);
}

// Aside of those ahead, and away from those who are too near. The agent with the larger avoidancePriority gives way
// more.
Vector3 NavAgent::GetGivingWay(Vector3 direction) const {
    const float sight = GetSight(avoidance);
    if (sight <= 0) {
        return {};
    }
    const Vector3 position = GetObject().GetPosition();
    const Vector3 aside{direction.z, 0, -direction.x};
    Vector3 sum{};
    for (const NavAgent* other : GetAgents()) {
        const Vector3 away = Flat(position - other->GetObject().GetPosition());
        const float distance = away.Length();
        if (other == this || distance >= sight || distance < 1e-4f) {
            continue;
        }
        const float ahead = -Dot(away, direction) / distance;
        const float nearness = 1 - distance / sight;
        const float share = other->avoidancePriority < avoidancePriority ? 1.0f : 0.6f;
        if (ahead > 0.3f) {
            // To the left when it stands right in the way: all do the same and pass each other.
            const float side = Dot(away, aside) > 0.05f ? 1.0f : -1.0f;
            sum += aside * (side * nearness * ahead * share * 1.6f);
        }
        if (distance < keptAway) {
            sum += away / distance * ((1 - distance / keptAway) * share);
        }
    }
    const float length = sum.Length();
    return length > givingWay ? sum * (givingWay / length) : sum;
}

void NavAgent::EachFrame() {
    const float step = Time::GetDelta();
    SceneObject& self = GetObject();
    const Vector3 position = self.GetPosition();
    while (!_way.empty() && Flat(_way.front() - position).Length() < (_way.size() > 1 ? atCorner : 0.02f)) {
        _way.erase(_way.begin());
    }
    Vector3 wished{};
    if (const float wishedSpeed = GetWishedSpeed(); wishedSpeed > 0) {
        const Vector3 direction = Flat(_way.front() - position).Normalized();
        const bool isArriving = _way.size() == 1 && Flat(_way.front() - position).Length() < keptAway;
        const Vector3 aside = isArriving ? Vector3{} : GetGivingWay(direction);
        wished = (direction + aside).Normalized() * wishedSpeed;
    }
    const Vector3 change = wished - _velocity;
    const float most = acceleration * step;
    _velocity += change.Length() > most ? change.Normalized() * most : change;
    if (_velocity.SquareLength() < 1e-6f) {
        return;
    }
    Vector3 next = position + _velocity * step;
    if (!_way.empty()) { // slopes and steps of the ground are walked up evenly
        const float rest = std::max(Flat(_way.front() - position).Length(), 0.01f);
        next.y += (_way.front().y - position.y) * std::min(_velocity.Length() * step / rest, 1.0f);
    }
    // An agent that gives way stays on the ground.
    const std::optional<Vector3> ground = WalkArea::FindNearest(next, keptAway);
    if (ground && Flat(*ground - next).SquareLength() > 1e-6f) {
        next = *ground;
    }
    self.SetPosition(next);
    if (_velocity.Length() > 0.15f) {
        self.SetRotation(RotateTowards(self.GetRotation(), Quaternion::LookRotation(_velocity), turnSpeed * step));
    }
}

} // namespace engine
