/*
 * Moves characters to a destination in two ways and tells listeners their smoothed speed through
 * OnMove. NavAgentMover leaves the way to a navigation agent and only watches how far it has come;
 * PointToPointMover shifts the object itself in a straight line, and steers aside from the others
 * in a shared list of active movers. Either remembers which destination object it was given, and
 * answers questions about that one alone. The helpers at the end find random walkable places and
 * offer a check that can be repeated until a destination is reached.
 */
#include "game/people/passengers/Movers.h"

#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/maths/Flat.h"
#include "engine/maths/Maths.h"
#include "engine/maths/RandomPoints.h"
#include "engine/navigation/WalkArea.h"
#include "game/people/boarding/QueueResolver.h"

#include <algorithm>

namespace people {

using engine::AvoidanceQuality;
using engine::Vector3;
using foundation::AIContext;
using foundation::AILodBand;
using foundation::IDestination;

namespace {

constexpr float smoothTime = 0.15f;        // seconds
constexpr float separationRadius = 0.55f;  // metres
constexpr float separationStrength = 1.8f; // share of the way that goes aside

// Compares addresses: two destinations at the same place are still different ones.
bool IsSame(const Destination& held, const IDestination& other) { return held && held.Get() == &other; }

// Those who are enabled now.
std::vector<const AIContext*>& GetActiveMovers() {
    // Made with new and never deleted, so that a mover destroyed while the program ends can still
    // take itself out of the list.
    static auto& movers = *new std::vector<const AIContext*>;
    return movers;
}

} // namespace

// --- Across the ground ---

NavAgentMover::NavAgentMover(engine::NavAgent& agent) : _agent(&agent), _desiredAvoidance(agent.avoidance) {
    // The agent stays off until Enable. Its own avoidance setting was read before and remains the
    // wanted one.
    agent.SetEnabled(false);
}

void NavAgentMover::SendAgent() {
    // Off the mesh the target is only remembered; Enable and EnsureOnNavMesh send it again.
    if (_destination && _agent->IsOnNavMesh()) {
        _agent->SetDestination(_target);
    }
}

void NavAgentMover::SetDestination(const IDestination& destination) {
    _destination = &destination;
    _reachedCurrentDestination = false;
    _target = destination.GetTargetPosition();
    // Square metres, without the height.
    DistanceToDestination = Flat(_target - _agent->GetObject().GetPosition()).SquareLength();
    SendAgent();
}

bool NavAgentMover::IsDestinationReached(const IDestination& targetDestination) const {
    return _reachedCurrentDestination && IsSame(_destination, targetDestination);
}

bool NavAgentMover::IsTravellToDestination(const IDestination& destination) const {
    constexpr float mostDrift = 0.25f; // square metres that it may have moved since
    // Measured against the place that was sent to the agent. A destination that moved 0.4 m gives
    // 0.16 and is still the same trip; 0.6 m gives 0.36, so IsReachedDestination sends the agent
    // anew.
    return !_reachedCurrentDestination && IsSame(_destination, destination) &&
           Flat(destination.GetTargetPosition() - _target).SquareLength() <= mostDrift;
}

void NavAgentMover::Stop() { _agent->SetStopped(true); }

void NavAgentMover::SettleFor(float distance) {
    // Counts as arrived when others block the way and the rest is shorter than the given distance,
    // so that he doesn't push on for a place he can't get to.
    if (_destination && !_reachedCurrentDestination && _agent->IsHemmedIn() &&
        DistanceToDestination < distance * distance) {
        _reachedCurrentDestination = true;
        Stop();
    }
}

void NavAgentMover::LookAt(Vector3 point) { _agent->LookAt(point); }

void NavAgentMover::Enable(AIContext& /*context*/) {
    if (_agent->IsEnabled()) {
        return;
    }
    _agent->SetEnabled(true);
    ApplyAvoidance();
    SendAgent();
}

void NavAgentMover::Disable(AIContext& /*context*/) {
    if (!_agent || !_agent->IsEnabled()) {
        return;
    }
    _agent->SetEnabled(false);
    // Forgotten here, so an agent that is enabled again stands still until it gets a new
    // destination.
    _destination = nullptr;
    _target = {};
    _smoothSpeed = _speedChange = 0.0f;
    OnMove.Raise(0.0f);
}

void NavAgentMover::Update(AIContext& context) {
    if (!_agent || !_agent->IsActiveAndEnabled()) {
        OnMove.Raise(0.0f);
        return;
    }
    // The avoidance is touched only when the band changes, not in each update.
    if (_lastLodBand != context.LodBand) {
        _lastLodBand = context.LodBand;
        _lodCap = LodCapForBand(context.LodBand);
        ApplyAvoidance();
    }
    if (OnMove) {
        _smoothSpeed = engine::SmoothDamp(_smoothSpeed, _agent->GetVelocity().Length(), _speedChange, smoothTime,
                                          engine::Time::GetDelta());
        OnMove.Raise(_smoothSpeed);
    }
    if (_destination && !_reachedCurrentDestination) {
        // Measured to the place copied by SetDestination, even if the destination has moved since.
        DistanceToDestination = Flat(_target - _agent->GetObject().GetPosition()).SquareLength();
        // The agent stops earlier when somebody stands there.
        const float reach = _destination->GetRadius() + (_agent->HasWay() ? 0.0f : engine::NavAgent::keptAway);
        _reachedCurrentDestination = DistanceToDestination <= reach * reach;
    }
}

void NavAgentMover::SetMovementSpeed(float speed) { _agent->speed = speed; }

bool NavAgentMover::EnsureOnNavMesh(float maxDistance) {
    if (!_agent || !_agent->IsActiveAndEnabled()) {
        return false;
    }
    if (_agent->IsOnNavMesh()) {
        return true;
    }
    const std::optional<Vector3> ground = engine::WalkArea::FindNearest(_agent->GetObject().GetPosition(), maxDistance);
    if (!ground || !_agent->Warp(*ground)) {
        return false;
    }
    // The target may have been set while the agent was off the mesh, when SendAgent did nothing.
    SendAgent();
    return true;
}

void NavAgentMover::ToggleObtsacleAvoidance(bool on) {
    _desiredAvoidance = on ? AvoidanceQuality::Medium : AvoidanceQuality::None;
    ApplyAvoidance();
}

// The lower of the two wins, which needs the enum's values to rise with quality. A wanted Medium
// stays Medium when near, becomes Low in the Mid band and None when far.
void NavAgentMover::ApplyAvoidance() { _agent->avoidance = std::min(_desiredAvoidance, _lodCap); }

AvoidanceQuality NavAgentMover::LodCapForBand(AILodBand band) {
    switch (band) {
    case AILodBand::Near:
        return AvoidanceQuality::High;
    case AILodBand::Mid:
        return AvoidanceQuality::Low;
    case AILodBand::Far:
        break;
    }
    return AvoidanceQuality::None;
}

// --- From point to point ---

PointToPointMover::~PointToPointMover() { std::erase(GetActiveMovers(), _registeredCtx.Get()); }

void PointToPointMover::SetDestination(const IDestination& destination) {
    _destination = &destination;
    _reachedCurrentDestination = false;
}

bool PointToPointMover::IsDestinationReached(const IDestination& targetDestination) const {
    return _reachedCurrentDestination && IsSame(_destination, targetDestination);
}

bool PointToPointMover::IsTravellToDestination(const IDestination& destination) const {
    return !_reachedCurrentDestination && IsSame(_destination, destination);
}

void PointToPointMover::Stop() {
    // Unlike NavAgentMover::Stop this drops the destination, so the next IsReachedDestination sets
    // it again and he walks on.
    _destination = nullptr;
    _reachedCurrentDestination = false;
}

void PointToPointMover::Enable(AIContext& context) {
    // Enabling twice must not list him twice, or the others would be pushed aside by him doubly.
    if (!_registeredCtx) {
        GetActiveMovers().push_back(&context);
    }
    _registeredCtx = &context;
    // Otherwise the first update would take the jump from his former place for speed.
    _lastPosition = context.GetPosition();
}

void PointToPointMover::Disable(AIContext& context) {
    std::erase(GetActiveMovers(), &context);
    _registeredCtx = nullptr;
    OnMove.Raise(0.0f);
}

void PointToPointMover::ReportSpeed(float speed) {
    if (OnMove) {
        _smoothSpeed = engine::SmoothDamp(_smoothSpeed, speed, _speedChange, smoothTime, engine::Time::GetDelta());
        OnMove.Raise(_smoothSpeed);
    }
}

void PointToPointMover::Hold(AIContext& context) {
    // Kept up to date while he stands, so that a later update doesn't count what happened
    // meanwhile as a step.
    _lastPosition = context.GetPosition();
    ReportSpeed(0.0f);
}

// Aside of those who come near; never along the way.
Vector3 PointToPointMover::GetSeparation(Vector3 direction) const {
    // Needs the context from Enable, so Update may only walk between Enable and Disable.
    const Vector3 position = _registeredCtx->GetPosition();
    Vector3 sum{};
    for (const AIContext* other : GetActiveMovers()) {
        const Vector3 away = Flat(position - other->GetPosition());
        const float distance = away.Length();
        // A distance of 0 is he himself, or someone on the very same spot, for whom there is no
        // direction to go aside.
        if (distance > 0 && distance < separationRadius) {
            // The push grows as they come closer: nothing at 0.55 m, half at 0.275 m, which the
            // strength then turns into 0.9.
            sum += away / distance * (1 - distance / separationRadius);
        }
    }
    sum = sum * separationStrength;
    // Takes out the part that lies along the way, so others can neither brake him nor drive him
    // on. This works only for a direction of length 1.
    return sum - direction * Dot(sum, direction);
}

void PointToPointMover::Update(AIContext& context) {
    const float step = engine::Time::GetDelta();
    engine::SceneObject& self = context.GetSelf();
    const Vector3 position = self.GetPosition();
    DistanceToDestination = 0.0f;
    // Taken from how far he really moved since the last update, so being moved by something else
    // counts too. A frame without time gives 0 instead of a division by zero.
    ReportSpeed(step > 0 ? Distance(position, _lastPosition) / step : 0.0f);
    _lastPosition = position;
    if (!_destination || _reachedCurrentDestination) {
        return;
    }
    const Vector3 way = _destination->GetTargetPosition() - position;
    const float rest = way.Length();
    // So close there is no usable direction, and dividing by the rest could fail.
    if (rest <= 0.001f) {
        _reachedCurrentDestination = true;
        return;
    }
    Vector3 direction = way / rest;
    // Brought back to length 1, so that going aside turns him but doesn't make him faster.
    direction = (direction + GetSeparation(direction)).Normalized();
    QueueResolver::FaceTowards(self, position + direction, step);
    // Never farther than the rest: at a speed of 1.2 and a frame of 0.05s the step is 0.06 m, but
    // only 0.04 m if no more is left.
    const Vector3 next = position + direction * std::min(_speed * step, rest);
    self.SetPosition(next);
    // Unlike NavAgentMover this includes the height.
    DistanceToDestination = (_destination->GetTargetPosition() - next).SquareLength();
    _reachedCurrentDestination = DistanceToDestination <= _destination->GetRadius() * _destination->GetRadius();
}

// --- Random places ---

namespace MoverExtension {

constexpr float randomRadius = 0.5f; // metres at which a random place is reached

bool IsReachedDestination(foundation::IMovementWrapper& mover, const IDestination& destination) {
    if (mover.IsDestinationReached(destination)) {
        return true;
    }
    // Meant to be called again and again: the destination is set only when he isn't on his way to
    // it, so the trip doesn't begin anew with each call.
    if (!mover.IsTravellToDestination(destination)) {
        mover.SetDestination(destination);
    }
    return false;
}

std::shared_ptr<CustomDestination> GetRandomNavMeshPosition(Vector3 origin, float radius) {
    const Vector3 around = origin + engine::InsideUnitSphere(engine::Random::Shared()) * radius;
    // The nearest ground may lie a radius away from the drawn point, so the place can be up to two
    // radii from the origin. Without ground in reach it is the origin itself.
    return std::make_shared<CustomDestination>(engine::WalkArea::FindNearest(around, radius).value_or(origin),
                                               randomRadius);
}

std::shared_ptr<CustomDestination> GetRandomNavMeshPosition(Vector3 origin, float minRadius, float maxRadius) {
    // The centre is first shifted by minRadius in a random direction. With 5 and 3, the point
    // drawn around it lies 2 to 8 m from the origin, before it is moved to the ground.
    return GetRandomNavMeshPosition(origin + engine::OnUnitSphere(engine::Random::Shared()) * minRadius, maxRadius);
}

Vector3 GetRandomNavMeshPoint(int maxIterations, Vector3 origin, float radius) {
    Vector3 around = origin;
    for (int i = 0; i < maxIterations; ++i) {
        // Each try goes on from the last point, not from the origin, so the search wanders farther
        // off until it meets ground.
        around += engine::InsideUnitSphere(engine::Random::Shared()) * radius;
        if (const std::optional<Vector3> ground = engine::WalkArea::FindNearest(around, radius)) {
            return *ground;
        }
    }
    return origin;
}

bool CanWalkTo(Vector3 from, Vector3 to) {
    constexpr float near = 1.0f; // metres
    std::vector<Vector3> way;
    // A way that ends short of the goal isn't enough: its last point must be less than a metre
    // from it.
    return engine::WalkArea::FindWay(from, to, way) && !way.empty() && Distance(way.back(), to) < near;
}

} // namespace MoverExtension

} // namespace people
