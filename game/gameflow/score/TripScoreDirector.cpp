#include "game/gameflow/score/TripScoreDirector.h"

#include "engine/assets/Resources.h"
#include "game/foundation/Layers.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/AutopilotCinematicLink.h"
#include "game/gameflow/ride/DestinationSystem.h"
#include "game/ui/messages/GamePlayNotification.h"
#include "game/vehicle/collisions/PlayerCollisionCounter.h"

#include <algorithm>

using namespace engine;
using foundation::Layer;
using vehicle::BusEvents;
using Type = gameflow::GameplayNotificationType;

namespace gameflow {

DATA_ASSET_CODE(TripScoreSO)
COMPONENT_CODE(TripScoreDirector)

void TripScoreDirector::Initialize(jobs::JobType jobType, vehicle::PlayerCollisionCounter& collisionCounter) {
    _tripScore = Resources::Load<TripScoreSO>("Ride/TripScore");
    _jobType = jobType;
    _bus = &collisionCounter.GetObject();
    if (std::exchange(_initialized, true)) {
        return;
    }
    const auto listen = [this](Event<>& event, Type type, bool isPositive) {
        event.Add(this, [this, type, isPositive] { TriggerInGameNotification(type, isPositive); });
    };
    listen(BusEvents::OnOverspeed, Type::Speed, false);
    listen(BusEvents::OnIndicatorMissed, Type::MissedIndicator, false);
    listen(BusEvents::OnIndicatorWrong, Type::WrongIndicator, false);
    listen(BusEvents::OnIndicatorCorrect, Type::CorrectIndicator, true);
    listen(BusEvents::OnSuddenBrake, Type::Braking, false);
    listen(BusEvents::SignalRuleBraked, Type::Signal, false);
    listen(BusEvents::SignalRuleFollowed, Type::Signal, true);
    BusEvents::OnBusReachedCheckPoint.Add(this, &TripScoreDirector::TriggerPositiveNotificationsAtCheckPoint);
    collisionCounter.OnPlayerCollisionEvent.Add(this, &TripScoreDirector::HandleNotificationOnCollision);
}

void TripScoreDirector::Shutdown() {
    _initialized = false;
    StopAllRoutines();
    ui::GamePlayNotification::OnGamePlayNotification.Raise({}, true);
}

std::vector<Complaints> TripScoreDirector::GetComplaints() const {
    std::vector<Complaints> complaints;
    for (const auto& [type, count] : _violationCounts) {
        complaints.push_back({type, count});
    }
    return complaints;
}

void TripScoreDirector::GoOn(const std::vector<Complaints>& soFar) {
    for (const Complaints& complaint : soFar) {
        _violationCounts[complaint.type] = complaint.count;
    }
}

bool TripScoreDirector::MatchesCurrentJob(Type type) const {
    const bool isOfQuickJobs =
        type == Type::CollisionWithVehicleQuickJob || type == Type::CollisionWithEnvironmentQuickJob;
    const bool isOfContracts =
        type == Type::CollisionWithVehicleContractJob || type == Type::CollisionWithEnvironmentContractJob;
    return _jobType == jobs::JobType::Quick ? !isOfContracts : !isOfQuickJobs;
}

// Nobody praises him for what the bus has done by itself. His passengers like it all the same.
static bool IsHisMerit() {
    const Ref<GameManager> ride = GameManager::GetInstance();
    return !ride || !ride->cinematic || ride->cinematic->IsDrivenByHim();
}

void TripScoreDirector::TriggerInGameNotification(Type type, bool isPositive) {
    const auto row = std::ranges::find(_tripScore->inGameNotifications, type, &InGameNotification::notificationType);
    if (!_initialized || row == _tripScore->inGameNotifications.end()) {
        return;
    }
    _violationCounts[type] += isPositive ? 0 : 1;
    const auto banner = isPositive ? row->positiveNotificationSO : row->negativeNotificationSO;
    if (banner && (!isPositive || IsHisMerit())) {
        ui::GamePlayNotification::OnGamePlayNotification.Raise(banner, isPositive);
    }
    if (const auto event = isPositive ? row->positiveComfortEvent : row->negativeComfortEvent) {
        TripScoreEvents::OnScored.Raise(event);
    }
}

void TripScoreDirector::HandleNotificationOnCollision(int layer) {
    const bool isQuick = _jobType == jobs::JobType::Quick;
    const Type withVehicle = isQuick ? Type::CollisionWithVehicleQuickJob : Type::CollisionWithVehicleContractJob;
    if (layer == static_cast<int>(Layer::AIVehicle)) {
        TriggerInGameNotification(withVehicle, false);
    } else if (foundation::wallLayers >> layer & 1u) {
        TriggerInGameNotification(
            isQuick ? Type::CollisionWithEnvironmentQuickJob : Type::CollisionWithEnvironmentContractJob, false);
        ++_violationCounts[withVehicle]; // trees leave scratches, too
    }
}

// At the first stand he has only rolled up to his passengers.
static bool HasDriven() {
    const Ref<GameManager> ride = GameManager::GetInstance();
    return !ride || !ride->destination || ride->destination->IsUnderWay();
}

// Else he has only closed his door and opened it again.
bool TripScoreDirector::HasDrivenOn() const {
    constexpr float away = 30.0f; // metres
    return !_praisedAt || Distance(*_praisedAt, _bus->GetPosition()) > away;
}

void TripScoreDirector::TriggerPositiveNotificationsAtCheckPoint() {
    if (_initialized && HasDriven() && HasDrivenOn()) {
        _praisedAt = _bus->GetPosition();
        StopAllRoutines();
        StartRoutine(PraiseAtStop());
    }
}

Routine TripScoreDirector::PraiseAtStop() {
    constexpr double betweenBanners = 1.5; // seconds
    co_await NextFrame();                  // until all know that the bus stands there
    for (const InGameNotification& row : _tripScore->inGameNotifications) {
        const bool isFlawless = std::exchange(_violationCounts[row.notificationType], 0) == 0;
        if (isFlawless && row._canTriggerAtCheckPoint && MatchesCurrentJob(row.notificationType)) {
            TriggerInGameNotification(row.notificationType, true);
            co_await Seconds(IsHisMerit() ? betweenBanners : 0.0);
        }
    }
    BusEvents::OnBusNotificationsTriggerComplete.Raise();
}

} // namespace gameflow
