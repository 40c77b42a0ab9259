#include "engine/navigation/NavAgent.h"

#include "engine/core/Time.h"
#include "engine/maths/Flat.h"
#include "engine/maths/Maths.h"
#include "engine/navigation/OnFoot.h"
#include "engine/navigation/WalkArea.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace engine {

COMPONENT_CODE(NavAgent)

namespace {

constexpr float onGround = 0.5f;   // metres from walkable ground that still count as on it
constexpr float atCorner = 0.12f;  // metres at which a corner is passed
constexpr float givingWay = 0.65f; // share of the speed that goes aside
constexpr float touching = 0.38f;  // metres between two who can't come nearer
constexpr float squeezed = 0.35f;  // the same for whoever is hemmed in
constexpr float patience = 0.4f;   // seconds; then he squeezes past

// Metres at which others are noticed.
float GetSight(AvoidanceQuality quality) {
    constexpr float sights[] = {0, 0.7f, 1.2f, 1.6f, 2.0f};
    static_assert(std::size(sights) == memberCount<AvoidanceQuality>);
    return sights[static_cast<std::size_t>(quality)];
}

} // namespace

void NavAgent::WhenCreated() { OnFoot::Add(GetObject(), *this); }

void NavAgent::WhenDestroyed() { OnFoot::Remove(GetObject()); }

void NavAgent::WhenDisabled() {
    _way.clear();
    _velocity = {};
    _heldUp = 0;
    _lookAt.reset();
}

bool NavAgent::IsOnNavMesh() const {
    return IsActiveAndEnabled() && WalkArea::FindNearest(GetObject().GetPosition(), onGround).has_value();
}

bool NavAgent::SetDestination(Vector3 point) {
    _isStopped = false;
    _lookAt.reset();
    _nearest = infinity;
    _inVain = 0;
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

// The agent with the larger avoidancePriority gives way more.
float NavAgent::GetShareFor(const Component& mover) const {
    const auto* other = dynamic_cast<const NavAgent*>(&mover);
    if (!other || !other->IsActiveAndEnabled()) {
        return 0;
    }
    return other->avoidancePriority < avoidancePriority ? 1.0f : 0.6f;
}

// Aside of those ahead, and away from those who are too near.
Vector3 NavAgent::GetGivingWay(Vector3 direction) const {
    const float sight = GetSight(avoidance);
    if (sight <= 0) {
        return {};
    }
    const Vector3 aside{direction.z, 0, -direction.x};
    Vector3 sum{};
    for (const Other& other : _others) {
        const Vector3 away = -other.way;
        const float distance = away.Length();
        if (distance < 1e-4f) {
            continue;
        }
        const float ahead = -Dot(away, direction) / distance;
        const float nearness = 1 - distance / sight;
        if (ahead > 0.3f) {
            // To the left when it stands right in the way: all do the same and pass each other.
            const float side = Dot(away, aside) > 0.05f ? 1.0f : -1.0f;
            sum += aside * (side * nearness * ahead * other.share * 1.6f);
        }
        if (distance < keptAway) {
            sum += away / distance * ((1 - distance / keptAway) * other.share);
        }
    }
    const float length = sum.Length();
    return length > givingWay ? sum * (givingWay / length) : sum;
}

void NavAgent::LookAround() {
    constexpr float soon = 0.3f; // seconds: where they will be
    const float sight = GetSight(avoidance);
    const Vector3 position = GetObject().GetPosition();
    for (const OnFoot::Person& other : OnFoot::GetAll()) {
        const Vector3 way = Flat(other.place - position);
        if (other.who != &GetObject() && way.SquareLength() < sight * sight &&
            AreOnSameGround(other.place.y, position.y)) {
            const Vector3 later = way + Flat(other.velocity) * soon;
            _others.push_back({way, later, std::max(later.Length(), 1e-3f), GetShareFor(*other.mover)});
        }
    }
}

// Whether nobody is in the way within so many metres.
bool NavAgent::IsFree(Vector3 direction, float gap, float distance) const {
    return std::ranges::none_of(_others, [&](const Other& other) {
        const float ahead = Dot(other.later, direction);
        return ahead > 0.02f && ahead < distance && (other.later - direction * ahead).SquareLength() < gap * gap;
    });
}

// Somebody stands where the way bends or ends: to come near is enough. Whoever only crosses its end is waited for.
bool NavAgent::IsCornerTaken() const {
    constexpr float standing = 0.02f; // metres that he will have gone
    const Vector3 corner = Flat(_way.front() - GetObject().GetPosition());
    return corner.SquareLength() < keptAway * keptAway &&
           std::ranges::any_of(
               _others,
               [&](const Other& other) {
                   return (other.later - corner).SquareLength() < touching * touching &&
                          (_way.size() > 1 || Distance(other.later, other.way) < standing);
               });
}

// Past somebody who is in the way, as near to this direction as it goes; none when all are blocked. All ways past him
// touch the circle round him.
Vector3 NavAgent::FindWayRound(Vector3 direction, float gap, float distance) const {
    const Vector3 before = _velocity.SquareLength() > 0.01f ? _velocity.Normalized() : direction;
    Vector3 best{};
    float most = 0; // nobody turns back
    const auto tryWay = [&](Vector3 past) {
        // Whoever has begun to go round on one side goes on so.
        const float worth = Dot(past, direction) + 0.4f * Dot(past, before);
        if (worth > most && Dot(past, direction) > -0.1f && IsFree(past, gap, distance) &&
            WalkArea::FindNearest(GetObject().GetPosition() + past * touching, 0.05f)) {
            most = worth;
            best = past;
        }
    };
    for (const Other& other : _others) {
        const float angle = std::asin(std::min((gap + 0.01f) / other.distance, 1.0f)) * radiansToDegrees;
        tryWay(Quaternion::Euler(0, -angle, 0) * (other.later / other.distance));
        tryWay(Quaternion::Euler(0, angle, 0) * (other.later / other.distance));
    }
    return best;
}

// The direction nearest to this one that leads past everybody, with as much room as there is.
Vector3 NavAgent::FindWayPast(Vector3 direction, float distance) const {
    for (const float gap : {0.52f, 0.42f, squeezed + 0.01f}) {
        if (gap < touching && _heldUp < patience) {
            break;
        }
        if (IsFree(direction, gap, distance)) {
            return direction;
        }
        if (const Vector3 past = FindWayRound(direction, gap, distance); past != Vector3{}) {
            return past;
        }
    }
    return {};
}

// What is left of the movement leads along them.
Vector3 NavAgent::StopBeforeOthers(Vector3 velocity) const {
    const float least = _heldUp < patience ? touching : squeezed;
    for (const Other& other : _others) {
        const float distance = other.way.Length();
        if (distance < least && distance > 1e-3f) {
            const Vector3 towards = other.way / distance;
            velocity = velocity - towards * std::max(Dot(velocity, towards), 0.0f);
        }
    }
    return velocity;
}

void NavAgent::PassCorners() {
    const auto isPassed = [this] {
        const float distance = Flat(_way.front() - GetObject().GetPosition()).Length();
        return distance < (_way.size() > 1 ? atCorner : 0.02f) || IsCornerTaken();
    };
    while (!_way.empty() && isPassed()) {
        _way.erase(_way.begin());
    }
}

void NavAgent::MeasureGain(float seconds) {
    constexpr float gain = 0.1f, longest = 4.0f; // metres, and seconds after which he tries once more
    float rest = 0;
    Vector3 before = GetObject().GetPosition();
    for (const Vector3 corner : _way) {
        rest += Flat(corner - std::exchange(before, corner)).Length();
    }
    _inVain += seconds;
    if (rest < _nearest - gain || _inVain > longest) {
        _nearest = rest;
        _inVain = 0;
    }
}

// Whoever gets no nearer stands until the way ahead is free: he doesn't walk to and fro behind a crowd.
bool NavAgent::WaitsForRoom(Vector3 direction) const {
    constexpr float room = 0.42f, ahead = 1.0f; // metres
    return IsHemmedIn() && !IsFree(direction, room, ahead);
}

// None while he stands, or has to wait.
Vector3 NavAgent::ChooseDirection() const {
    if (_isStopped || _way.empty()) {
        return {};
    }
    const Vector3 rest = Flat(_way.front() - GetObject().GetPosition());
    const float distance = rest.Length();
    if (WaitsForRoom(rest.Normalized())) {
        return {};
    }
    const bool isArriving = _way.size() == 1 && distance < keptAway;
    const Vector3 aside = isArriving ? Vector3{} : GetGivingWay(rest.Normalized());
    return FindWayPast((rest.Normalized() + aside).Normalized(), distance);
}

// Whoever has to turn round does that first: nobody glides sideways.
float NavAgent::GetTurnedShare(Vector3 direction) const {
    return SmoothStep(0, 1, 1.3f * Dot(direction, GetObject().GetForward()));
}

void NavAgent::SpeedUp(Vector3 wished, float seconds) {
    const Vector3 change = wished - _velocity;
    const float most = acceleration * seconds;
    _velocity += change.Length() > most ? change.Normalized() * most : change;
    _velocity = StopBeforeOthers(_velocity);
    const bool isHeldUp = !_way.empty() && !_isStopped && _velocity.Length() < 0.25f * speed;
    const float recovery = _heldUp > patience ? 1.0f : 4.0f;
    _heldUp = isHeldUp ? _heldUp + seconds : std::max(_heldUp - recovery * seconds, 0.0f);
}

void NavAgent::Go(float seconds) {
    SceneObject& self = GetObject();
    const Vector3 position = self.GetPosition();
    Vector3 next = position + _velocity * seconds;
    if (!_way.empty()) { // slopes and steps of the ground are walked up evenly
        const float rest = std::max(Flat(_way.front() - position).Length(), 0.01f);
        next.y += (_way.front().y - position.y) * std::min(_velocity.Length() * seconds / rest, 1.0f);
    }
    const std::optional<Vector3> ground = WalkArea::FindNearest(next, keptAway);
    const bool isOverEdge = ground && Flat(*ground - next).SquareLength() > 1e-6f;
    self.SetPosition(isOverEdge ? *ground : next);
    if (isOverEdge && !_way.empty()) { // who went round somebody may have a corner before him now
        if (std::vector<Vector3> way; WalkArea::FindWay(*ground, _way.back(), way)) {
            _way = std::move(way);
        }
    }
}

// Ahead, but for the last step, for which nobody turns.
Vector3 NavAgent::GetWhereToLook(Vector3 direction) const {
    constexpr float lastStep = 0.15f; // metres
    const Vector3 position = GetObject().GetPosition();
    const bool isGoing =
        direction.SquareLength() > 0 && (_way.size() > 1 || Flat(_way.front() - position).Length() > lastStep);
    if (!isGoing) {
        return _lookAt ? Flat(*_lookAt - position) : Vector3{};
    }
    // Past others he steps aside without turning away from where he wants to go.
    constexpr float mostAside = 55.0f; // degrees
    const Vector3 straight = Flat(_way.front() - position);
    return RotateTowards(Quaternion::LookRotation(straight), Quaternion::LookRotation(direction), mostAside) *
           Vector3::Forward();
}

void NavAgent::EachFrame() {
    const float seconds = Time::GetDelta();
    _others.clear();
    if (!_way.empty()) {
        LookAround();
        PassCorners();
        MeasureGain(seconds);
    }
    const Vector3 direction = ChooseDirection();
    SpeedUp(direction * (GetWishedSpeed() * GetTurnedShare(direction)), seconds);
    if (_velocity.SquareLength() > 1e-6f) {
        Go(seconds);
    }
    if (const Vector3 look = GetWhereToLook(direction); look.SquareLength() > 0.01f) {
        constexpr float calmly = 0.75f; // of his speed, while he stands
        SceneObject& self = GetObject();
        const float degrees = turnSpeed * (direction == Vector3{} ? calmly : 1.0f) * seconds;
        self.SetRotation(RotateTowards(self.GetRotation(), Quaternion::LookRotation(look), degrees));
    }
}

} // namespace engine
