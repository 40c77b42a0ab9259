// People who walk together: children beside a grown-up, and grown-ups in pairs. Whoever is led has no mind of his own:
// far behind he follows the other one's path, and near by he walks at his side.

#include "engine/core/Random.h"
#include "engine/maths/Flat.h"
#include "engine/navigation/OnFoot.h"
#include "game/people/street/UtilityPedestrian.h"
#include "game/traffic/movers/MoverManager.h"

#include <algorithm>

namespace people {

using engine::Ref;
using engine::Vector3;
using traffic::MoverManager;
using traffic::WayRound;

namespace {

// Metres.
constexpr float sideOffset = 0.6f;
// Two limits keep him from switching to and fro. At 4 m he still walks beside if he did so before,
// but goes on following if he was only coming up.
constexpr float besideEnter = 3.0f, besideLeave = 6.0f;
constexpr float followGap = 1.2f, catchUpGap = 4.0f;
constexpr float waitForWardGap = 4.0f;
constexpr float standRegap = 2.5f;
constexpr float adoptRadius = 20.0f;
constexpr float besideSeat = 0.75f;

constexpr float repathInterval = 0.3f; // seconds

} // namespace

// --- Who may ---

bool UtilityPedestrian::GenderMayLead(PedGender guardian, PedGender child) {
    return guardian == PedGender::Female || child != PedGender::Female;
}

// Changes nothing, so WaitForGuardian may ask it of each candidate. The child is tested before it
// is dereferenced, and must have no guardian yet, as this one must have no ward.
bool UtilityPedestrian::CanGuard(const Ref<UtilityPedestrian>& child) const {
    return child && child.Get() != this && _isAlive && child->_isAlive && CanBeGuardian() && !_ward &&
           child->_age == PedAge::Child && !child->_guardian && GenderMayLead(_gender, child->_gender);
}

bool UtilityPedestrian::TryTakeWard(const Ref<UtilityPedestrian>& child) {
    if (!CanGuard(child)) {
        return false;
    }
    Join(*child);
    return true;
}

// The caller leads and the friend becomes the ward. Both must be without any tie, so that this
// makes pairs and not chains.
bool UtilityPedestrian::TryTakeCompanion(const Ref<UtilityPedestrian>& friendly) {
    const auto isFree = [](const UtilityPedestrian& each) {
        return each._isAlive && each._age != PedAge::Child && !each._ward && !each._guardian;
    };
    if (!friendly || friendly.Get() == this || !isFree(*this) || !isFree(*friendly)) {
        return false;
    }
    Join(*friendly);
    return true;
}

// Sets both ends together, since each side reaches the other through them. The timers start at
// zero, so he looks for a path, or a place beside, at the first update instead of after the
// interval.
void UtilityPedestrian::Join(UtilityPedestrian& ward) {
    _ward = &ward;
    ward._guardian = this;
    ward._orphanTime = ward._repathTimer = 0.0f;
    ward._followGoal = noRoute;
    ward._walkingBeside = false;
    ward._nextLookForPlace = 0.0f;
}

// --- Coming and going ---

void UtilityPedestrian::BeginAlone(int waypoint) {
    // Clears only his own ends. If he still has somebody, PartFromAll must come first, or the
    // other one goes on pointing to him.
    SpawnWaypointId = waypoint;
    _ward = _guardian = nullptr;
    _guardianLost = _walkingBeside = false;
    _orphanTime = _repathTimer = 0.0f;
    _followGoal = noRoute;
    if (CanBeGuardian() && std::ranges::find(s_guardians, this) == s_guardians.end()) {
        s_guardians.emplace_back(this);
    }
}

void UtilityPedestrian::PartFromAll() {
    std::erase_if(s_guardians, [this](const auto& each) { return !each || each.Get() == this; });
    if (_ward) {
        _ward->_guardian = nullptr;
        // While this is set WaitForGuardian returns at once, so an abandoned ward isn't taken
        // along by the next one.
        _ward->_guardianLost = true;
        _ward->_walkingBeside = false;
    }
    if (_guardian) {
        _guardian->_ward = nullptr;
    }
    _ward = _guardian = nullptr;
}

// --- On the way ---

void UtilityPedestrian::KeepTogether(float deltaTime) {
    constexpr float waitForWardScale = 0.6f;
    // Scales what is there instead of setting it, so _speedMul must be set afresh before each
    // call, or the speed would dwindle: 0.6, 0.36, 0.22.
    if (_ward && Distance(_ward->GetCurrentPosition(), GetCurrentPosition()) > waitForWardGap) {
        _speedMul *= waitForWardScale;
    }
    if (!_guardian) {
        if (std::exchange(_walkingBeside, false)) {
            _pedestrianAnimationElement->SetTalk(false);
        }
        if (_age == PedAge::Child) {
            WaitForGuardian(deltaTime);
        }
        return;
    }
    const float distance = Flat(_guardian->GetCurrentPosition() - GetCurrentPosition()).Length();
    if (distance > (_walkingBeside ? besideLeave : besideEnter)) {
        _walkingBeside = false;
        FollowGuardian(deltaTime, distance);
    } else if (!std::exchange(_walkingBeside, true)) {
        // WalkBeside leads him now, so the copied path goes. Forgetting the goal too makes
        // CopyPath take the path again when he falls behind.
        _followGoal = noRoute;
        ClearPath();
    }
    if (_age != PedAge::Child) {
        TalkToGuardian();
    }
}

// Friends talk when they stand.
void UtilityPedestrian::TalkToGuardian() {
    const bool stands = _walkingBeside && (_guardian->GetVelocity().Length() + GetVelocity().Length()) < 0.1f;
    if (stands) {
        _pedestrianContextElement->LookAt(_guardian->GetCurrentPosition());
    } else {
        _pedestrianContextElement->ClearGaze();
    }
    _pedestrianAnimationElement->SetTalk(stands);
}

// Somebody near may take him along.
void UtilityPedestrian::WaitForGuardian(float deltaTime) {
    constexpr float searchInterval = 1.0f; // seconds
    if (_guardianLost) {
        return;
    }
    _orphanTime += deltaTime;
    // On the carriageway he keeps his path, so that he isn't made to stop there.
    if (!StandsOnCarriageway()) {
        ClearPath();
    }
    _repathTimer -= deltaTime;
    if (_repathTimer > 0) {
        return;
    }
    _repathTimer = searchInterval;
    Ref<UtilityPedestrian> nearest;
    float best = adoptRadius;
    for (const Ref<UtilityPedestrian>& each : s_guardians) {
        // An empty entry counts as best, which fails the strict comparison below, so it is not
        // dereferenced. The same comparison leaves out anybody at 20 m or beyond.
        const float distance = each ? Distance(each->GetCurrentPosition(), GetCurrentPosition()) : best;
        if (distance < best && each->CanGuard(this)) {
            best = distance;
            nearest = each;
        }
    }
    if (nearest) {
        nearest->TryTakeWard(this);
    }
}

// The farther behind, the faster.
void UtilityPedestrian::FollowGuardian(float deltaTime, float distance) {
    const UtilityPedestrian& guardian = *_guardian;
    // Runs from 0 at 1.2 m to 1 at 4 m. At 3.2 m it is 2.0 / 2.8 = 0.71, which gives 0.8 + 0.5 =
    // 1.3 times the guardian's speed; from 4 m on it stays at 1.5.
    const float lag = engine::Clamp01((distance - followGap) / (catchUpGap - followGap));
    _speedMul = (0.8f + 0.7f * lag) * guardian.GetMaxSpeed() / (_walkSpeed * _ageSpeedScale);
    _repathTimer -= deltaTime;
    if (_repathTimer > 0) {
        return;
    }
    _repathTimer = repathInterval;
    if (guardian.HasActivePath()) {
        _pedestrianContextElement->ClearGaze();
        CopyPath(guardian);
    } else {
        CatchUpWithStanding(distance);
    }
}

// Only for a guardian with an active path, which FollowGuardian checks: back() on an empty one is
// undefined.
void UtilityPedestrian::CopyPath(const UtilityPedestrian& guardian) {
    const std::vector<int>& path = guardian.GetCurrentPath();
    if (path.back() == _followGoal && path.size() == _followLength && HasActivePath()) {
        return;
    }
    SetPath({path.begin() + guardian.GetCurrentWaypointIndex(), path.end()});
    _followGoal = path.back();
    // The guardian's whole length, not that of the copy: of 12 waypoints with the index at 5 he
    // takes 7 but remembers 12, so that the next comparison fits.
    _followLength = path.size();
}

void UtilityPedestrian::CatchUpWithStanding(float distance) {
    // If he was on a copied path, it is replaced at once, since it may lead past the guardian who
    // has stopped. Otherwise he gets a new route only when he has none, not every 0.3 s.
    const bool wasFollowing = std::exchange(_followGoal, noRoute) != noRoute;
    _pedestrianContextElement->LookAt(_guardian->GetCurrentPosition());
    if (distance <= followGap) {
        ClearPath();
    } else if (wasFollowing || (distance > standRegap && !HasActivePath())) {
        GetContext()->TryGet<PedestrianMovementElement>()->TrySetDestinationWorld(_guardian->GetCurrentPosition());
    }
}

// --- Side by side ---

void UtilityPedestrian::AppearBeside(const UtilityPedestrian& other) {
    _besideGuardian.x = engine::Random::Shared().Chance(0.5f) ? 1.0f : -1.0f;
    ChoosePlaceBeside(other);
    GetObject().SetPose(MoverManager::GetGround(GetPlaceBeside(other)), other.GetObject().GetRotation());
}

// The offset is kept in the other one's own frame, x aside and z ahead, so the place turns with
// him.
Vector3 UtilityPedestrian::GetPlaceBeside(const UtilityPedestrian& other) const {
    return other.GetObject().TransformPoint(_besideGuardian);
}

// Others stand there, or come from ahead and want to pass.
bool UtilityPedestrian::IsInTheWay(Vector3 place, const engine::SceneObject& leader) const {
    constexpr float width = 0.45f, sight = 2.0f, comes = 0.3f; // metres, and m/s
    const Vector3 forward = leader.GetForward();
    return std::ranges::any_of(engine::OnFoot::GetAll(), [&](const engine::OnFoot::Person& person) {
        const Vector3 way = Flat(person.place - place);
        const float ahead = Dot(way, forward);
        // A strip from 0.45 m behind the place to 2 m ahead, 0.45 m to either side. Somebody 1 m
        // ahead who goes the leader's way at 1 m/s isn't in the way; standing there or coming
        // towards them he is.
        return ahead > -width && ahead < sight && (way - forward * ahead).SquareLength() < width * width &&
               person.who != &GetObject() && person.who != &leader && Dot(person.velocity, forward) < comes;
    });
}

// On the side on which he is, if there is room; else on the other one, or behind. In a crowd at the kerb he stands
// before the other one rather than on the road.
void UtilityPedestrian::ChoosePlaceBeside(const UtilityPedestrian& other) {
    constexpr float clearly = 0.25f, onesWay = 1.0f, width = 0.2f; // metres
    constexpr Vector3 behind{0, 0, -besideSeat}, before{0, 0, besideSeat};
    const engine::SceneObject& leader = other.GetObject();
    const float aside = leader.InverseTransformPoint(GetCurrentPosition()).x;
    // Close to the middle line he keeps the side he had, so that he doesn't hop across: aside -0.4
    // gives -0.6, but -0.1 with a stored 0.6 gives 0.6.
    const float side = std::copysign(sideOffset, std::fabs(aside) > clearly ? aside : _besideGuardian.x);
    const bool isSeated = other._pedestrianContextElement->State == PedState::Sitting; // others stand before him
    const float ahead = isSeated ? besideSeat : 0.0f;
    const auto isSafe = [&](Vector3 seen) {
        return other.IsOnRoad() || !MoverManager::IsCarriageway(leader.TransformPoint(seen));
    };
    const auto hasRoom = [&](Vector3 seen) {
        const Vector3 place = leader.TransformPoint(seen);
        // Two stretches must be clear: from the leader to the place, so that nothing stands
        // between them, and 1 m onwards from it, so that he doesn't walk into something at once.
        return !IsInTheWay(place, leader) && isSafe(seen) &&
               !WayRound::IsBlocked(leader.GetPosition(), leader.GetRotation() * seen.Normalized(), seen.Length(),
                                    width) &&
               !WayRound::IsBlocked(place, leader.GetForward(), onesWay, width);
    };
    for (const Vector3 place : {Vector3{side, 0, ahead}, Vector3{-side, 0, ahead}, behind}) {
        if (hasRoom(place)) {
            _besideGuardian = place;
            return;
        }
    }
    _besideGuardian = isSafe(behind) ? behind : before;
}

// Beside somebody who stands, or is held up in a crowd, he doesn't step about with each of the other's turns.
bool UtilityPedestrian::MayStay(Vector3 way) const {
    constexpr float heldUp = 0.4f, there = 0.1f, together = 1.2f; // m/s and metres
    if (_guardian->GetPace() > heldUp) {
        return false;
    }
    const bool isSeated = _guardian->_pedestrianContextElement->State == PedState::Sitting;
    // If the guardian turns about, the place beside him moves 1.2 m to the other side, yet he is
    // still 0.6 m from the guardian and stays. Before a seated one this doesn't hold: there he
    // must reach the place itself.
    const bool stands = !isSeated && !StandsOnCarriageway() && GetVelocity() == Vector3{};
    return way.Length() < there ||
           (stands && Flat(_guardian->GetCurrentPosition() - GetCurrentPosition()).Length() < together);
}

void UtilityPedestrian::WalkBeside(float deltaTime, Vector3& velocity) {
    constexpr float catchUp = 1.6f, nearEnough = 0.5f; // metres, from which he doesn't hurry
    constexpr float lookInterval = 0.3f;               // seconds
    const UtilityPedestrian& guardian = *_guardian;
    _nextLookForPlace -= deltaTime;
    if (_nextLookForPlace <= 0) {
        _nextLookForPlace = lookInterval;
        ChoosePlaceBeside(guardian);
    }
    const Vector3 way = Flat(GetPlaceBeside(guardian) - GetCurrentPosition());
    if (MayStay(way)) {
        velocity = {};
        return;
    }
    const float pace = std::max(guardian.GetMaxSpeed(), _walkSpeed * _ageSpeedScale);
    const float limit = way.Length() > nearEnough ? pace * catchUp : pace;
    // Onto the place in this frame when it is so near, with the guardian's own step.
    velocity = Flat(guardian.GetMovement()) + way * std::min(1 / std::max(deltaTime, 0.001f), 4.0f);
    // The way counts at most fourfold: 0.3 m adds 1.2 m/s. In frames longer than 0.25 s it counts
    // 1 / deltaTime, so that he doesn't overshoot. The limit then shortens the sum and keeps its
    // direction.
    if (velocity.Length() > limit) {
        velocity = velocity * (limit / velocity.Length());
    }
    // MayStay asks for a velocity of exactly zero, which a small remainder wouldn't give.
    if (velocity.Length() < 0.05f) {
        velocity = {};
    }
}

} // namespace people
