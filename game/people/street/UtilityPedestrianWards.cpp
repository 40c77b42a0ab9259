// People who walk together: children beside a grown-up, and grown-ups in pairs. Whoever is led has no mind of his own:
// far behind he follows the other one's path, and near by he walks at his side.

#include "engine/core/Random.h"
#include "engine/maths/Flat.h"
#include "game/people/street/UtilityPedestrian.h"

#include <algorithm>

namespace people {

using engine::Ref;
using engine::Vector3;

namespace {

// Metres.
constexpr float sideOffset = 0.6f;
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

void UtilityPedestrian::Join(UtilityPedestrian& ward) {
    _ward = &ward;
    ward._guardian = this;
    ward._orphanTime = ward._repathTimer = 0.0f;
    ward._followGoal = noRoute;
    ward._walkingBeside = false;
    ward._sideSign = engine::Random::Shared().Chance(0.5f) ? 1.0f : -1.0f;
}

// --- Coming and going ---

void UtilityPedestrian::BeginAlone(int waypoint) {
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

void UtilityPedestrian::CopyPath(const UtilityPedestrian& guardian) {
    const std::vector<int>& path = guardian.GetCurrentPath();
    if (path.back() == _followGoal && path.size() == _followLength && HasActivePath()) {
        return;
    }
    SetPath({path.begin() + guardian.GetCurrentWaypointIndex(), path.end()});
    _followGoal = path.back();
    _followLength = path.size();
}

void UtilityPedestrian::CatchUpWithStanding(float distance) {
    const bool wasFollowing = std::exchange(_followGoal, noRoute) != noRoute;
    _pedestrianContextElement->LookAt(_guardian->GetCurrentPosition());
    if (distance <= followGap) {
        ClearPath();
    } else if (wasFollowing || (distance > standRegap && !HasActivePath())) {
        GetContext()->TryGet<PedestrianMovementElement>()->TrySetDestinationWorld(_guardian->GetCurrentPosition());
    }
}

void UtilityPedestrian::WalkBeside(float deltaTime, Vector3& velocity) {
    constexpr float catchUp = 1.6f, nearEnough = 0.5f; // metres, from which he doesn't hurry
    constexpr float strolls = 0.2f;                    // m/s
    const UtilityPedestrian& guardian = *_guardian;
    const Vector3 moving = Flat(guardian.GetVelocity() + guardian.GetAvoidanceVelocity());
    const Vector3 heading = (moving.Length() > strolls ? moving : Flat(guardian.GetObject().GetForward())).Normalized();
    const Vector3 right{heading.z, 0, -heading.x};
    constexpr float clearly = 0.25f; // metres
    const float side = Dot(GetCurrentPosition() - guardian.GetCurrentPosition(), right) * _sideSign;
    const bool isBeyondKerb = StandsOnCarriageway() && side > 0 && !guardian.IsOnRoad();
    const bool hasTurnedRound = !StandsOnCarriageway() && side < -clearly; // the other one: he stays where he is
    if (isBeyondKerb || hasTurnedRound) {
        _sideSign = -_sideSign;
    }
    const bool isSeated = guardian._pedestrianContextElement->State == PedState::Sitting; // others stand before him
    const Vector3 place =
        guardian.GetCurrentPosition() + right * (_sideSign * sideOffset) + heading * (isSeated ? besideSeat : 0.0f);
    const Vector3 way = Flat(place - GetCurrentPosition());
    const float distance = way.Length();
    const float pace = std::max(guardian.GetMaxSpeed(), _walkSpeed * _ageSpeedScale);
    const float limit = distance > nearEnough ? pace * catchUp : pace;
    // Onto the place in this frame when it is so near, with the guardian's own step.
    velocity = moving + way * std::min(1 / std::max(deltaTime, 0.001f), 4.0f);
    if (velocity.Length() > limit) {
        velocity = velocity * (limit / velocity.Length());
    }
    if (velocity.Length() < 0.05f) {
        velocity = {};
    }
}

} // namespace people
