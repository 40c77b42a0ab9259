#include "game/gameflow/score/JobRideReputationController.h"

#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "game/analytics/breadcrumbs/RideBreadcrumbs.h"
#include "game/analytics/events/RideEvents.h"
#include "game/career/player/PlayerData.h"
#include "game/foundation/Layers.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/vehicle/BusController.h"
#include "game/vehicle/BusEvents.h"
#include "game/vehicle/collisions/PlayerCollisionCounter.h"

#include <algorithm>
#include <cmath>

using namespace engine;
using foundation::GameDebug;
using foundation::Layer;
using vehicle::BusEvents;

namespace gameflow {

DATA_ASSET_CODE(ReputationScoreSO)
DATA_ASSET_CODE(TimedDestinationData)
COMPONENT_CODE(JobRideReputationController)

const ReputationScoreData* ReputationScoreSO::TryGetReputationScore(ReputationType type) const {
    const auto row = std::ranges::find(reputationScoreDatas, type, &ReputationScoreData::reputationType);
    return row != reputationScoreDatas.end() ? &*row : nullptr;
}

float TimedDestinationData::GetTime(DestinationType type) {
    const auto& items = Resources::Load<TimedDestinationData>("Ride/Times")->destinationItems;
    const auto item = std::ranges::find(items, type, &TimedDestinationItem::destinationType);
    return item != items.end() ? item->time : 0.0f;
}

// --- During the ride ---

void JobRideReputationController::GoOn(const PassengerOpinion& soFar) {
    _satisfaction = soFar.satisfaction;
    _hitAIVehicleSinceCheckpoint = soFar.hasHitVehicle;
    _hitEnvironmentSinceCheckpoint = soFar.hasHitObject;
    if (soFar.secondsSinceHit >= 0.0f) {
        _lastCollisionTime = engine::Time::GetNow() - soFar.secondsSinceHit;
    }
    _occurrences.clear();
    for (const NoticedEvent& event : soFar.events) {
        _occurrences[event.type] = event.count;
    }
}

void JobRideReputationController::Initialize(vehicle::PlayerCollisionCounter& collisionCounter) {
    reputationScoreSO = Resources::Load<ReputationScoreSO>("Ride/Reputation");
    _busController = collisionCounter.GetComponentInParents<vehicle::BusController>(true);
    const auto listen = [this](Event<>& event, ReputationType type) {
        event.Add(this, [this, type] {
            if (IsNoticed()) {
                ApplyEvent(type);
            }
        });
    };
    listen(BusEvents::OnSuddenBrake, ReputationType::HarshBraking);
    listen(BusEvents::OnOverspeed, ReputationType::OverSpeed);
    listen(BusEvents::OnSpeedMaintained, ReputationType::SpeedMaintained);
    listen(BusEvents::OnIndicatorMissed, ReputationType::IndicatorMissed);
    listen(BusEvents::OnIndicatorWrong, ReputationType::IndicatorWrong);
    listen(BusEvents::OnIndicatorCorrect, ReputationType::IndicatorCorrect);
    listen(BusEvents::SignalRuleBraked, ReputationType::RedSignalCrossed);
    listen(BusEvents::SignalRuleFollowed, ReputationType::TrafficSignalFollowed);
    BusEvents::OnBusParked.Add(this, &JobRideReputationController::OnBusParked);
    collisionCounter.OnPlayerCollisionEvent.Add(this, &JobRideReputationController::OnPlayerCollision);
}

PassengerOpinion JobRideReputationController::GetOpinion() const {
    PassengerOpinion opinion{.satisfaction = _satisfaction,
                             .events = {},
                             .hasHitVehicle = _hitAIVehicleSinceCheckpoint,
                             .hasHitObject = _hitEnvironmentSinceCheckpoint,
                             .secondsSinceHit = static_cast<float>(SecondsSinceLastCollision())};
    for (const auto& [type, count] : _occurrences) {
        opinion.events.push_back({type, count});
    }
    return opinion;
}

static std::string GetBreadcrumbTag(ReputationType type) {
    static const std::map<ReputationType, std::string> tags = {
        {ReputationType::OverSpeed, "speed"},          {ReputationType::HarshBraking, "brake"},
        {ReputationType::HarshDriving, "harsh"},       {ReputationType::RedSignalCrossed, "red"},
        {ReputationType::HitAIVehicle, "hit_ai"},      {ReputationType::HitEnvironmentObject, "hit_env"},
        {ReputationType::IndicatorMissed, "ind_miss"}, {ReputationType::IndicatorWrong, "ind_wrong"}};
    const auto tag = tags.find(type);
    return tag == tags.end() ? std::string(ToText(type)) : tag->second;
}

double JobRideReputationController::SecondsSinceLastCollision() const {
    return _lastCollisionTime ? engine::Time::GetNow() - *_lastCollisionTime : -1.0;
}

void JobRideReputationController::GetRideQualityForAnalytics(analytics::RideQualityEventArgs& report) const {
    for (const auto& [type, count] : _occurrences) {
        const ReputationScoreData* row = reputationScoreSO->TryGetReputationScore(type);
        report.penaltyCount += row && row->score < 0.0f ? count : 0;
        switch (type) {
        case ReputationType::OverSpeed:
        case ReputationType::HarshBraking:
        case ReputationType::HarshDriving:
            report.harshEvents += count;
            break;
        case ReputationType::RedSignalCrossed:
            report.signalsCrossed += count;
            break;
        case ReputationType::HitAIVehicle:
        case ReputationType::HitEnvironmentObject:
            report.collisions += count;
            break;
        case ReputationType::IndicatorMissed:
        case ReputationType::IndicatorWrong:
            report.indicatorErrors += count;
            break;
        default:
            break;
        }
    }
    report.starRating = GetTotalReputation();
    report.secSinceCollision = static_cast<int>(SecondsSinceLastCollision());
}

bool JobRideReputationController::ApplyEvent(ReputationType type) {
    const ReputationScoreData* row = reputationScoreSO->TryGetReputationScore(type);
    if (!row) {
        GameDebug::LogWarning(
            Format("[Reputation] No entry for {0} in ReputationScoreSO — event ignored.", ToText(type)));
        return false;
    }
    int& count = _occurrences[type];
    if (row->maxOccurrences >= 1 && count >= row->maxOccurrences) {
        return false;
    }
    ++count;
    if (row->score < 0.0f) {
        analytics::RideBreadcrumbs::Push(GetBreadcrumbTag(type));
    }
    _satisfaction = std::clamp(_satisfaction + row->score, 0.0f, 100.0f);
    GameDebug::Log(Format("[Reputation] {0} {1:F2} (x{2}) -> satisfaction {3:F0} / {4:F2} stars", ToText(type),
                          row->score, count, _satisfaction, GetTotalReputation()));
    return true;
}

bool JobRideReputationController::IsNoticed() const {
    return !scoreOnlyWithPassengers || _busController->IsThereAnyPassenger();
}

void JobRideReputationController::OnBusParked(float accuracy) {
    if (!IsNoticed()) {
        return;
    }
    ApplyEvent(accuracy >= perfectParkingThreshold ? ReputationType::PerfectParking : ReputationType::NormalParking);
}

void JobRideReputationController::OnPlayerCollision(int layer) {
    const bool isVehicle = layer == static_cast<int>(Layer::AIVehicle);
    _lastCollisionTime = engine::Time::GetNow();
    if (!IsNoticed()) {
        return;
    }
    (isVehicle ? _hitAIVehicleSinceCheckpoint : _hitEnvironmentSinceCheckpoint) = true;
    ApplyEvent(isVehicle ? ReputationType::HitAIVehicle : ReputationType::HitEnvironmentObject);
}

void JobRideReputationController::OnCheckpointReached() {
    if (!std::exchange(_hitAIVehicleSinceCheckpoint, false)) {
        ApplyEvent(ReputationType::NoAICollisionAtCheckpoint);
    }
    if (!std::exchange(_hitEnvironmentSinceCheckpoint, false)) {
        ApplyEvent(ReputationType::NoEnvironmentCollisionAtCheckpoint);
    }
}

void JobRideReputationController::PassengersBoarded(float seconds) {
    ApplyEvent(seconds > TimedDestinationData::GetTime(DestinationType::BusStop)
                   ? ReputationType::LateArrivalToBusStand
                   : ReputationType::EarlyArrivalToBusStand);
}

void JobRideReputationController::RideCompleted(bool isLate) {
    ApplyEvent(isLate ? ReputationType::LateArrivalToDestination : ReputationType::EarlyArrivalToDestination);
    if (!HasAnyPenalty()) {
        ApplyEvent(ReputationType::SmoothDriviing);
    }
}

// --- Its end ---

float JobRideReputationController::GetTotalReputation() const {
    const float stars = _satisfaction / 20.0f;
    return roundToHalfStar ? std::floor(2.0f * stars) / 2.0f : stars;
}

bool JobRideReputationController::HasAnyPenalty() const {
    return std::ranges::any_of(_occurrences, [this](const auto& each) {
        const ReputationScoreData* row = reputationScoreSO->TryGetReputationScore(each.first);
        return row && row->score < 0.0f;
    });
}

namespace {

using Entries = std::vector<RideReviewEntry>;

void AssignCardStars(Entries& group, float weakest, float strongest) {
    float most = 0.0f;
    for (const RideReviewEntry& entry : group) {
        most = std::max(most, std::abs(entry.totalPoints));
    }
    for (RideReviewEntry& entry : group) {
        entry.stars = std::lerp(weakest, strongest, std::abs(entry.totalPoints) / most);
    }
}

bool CompareByPriorityThenImpact(const RideReviewEntry& a, const RideReviewEntry& b) {
    return a.displayPriority != b.displayPriority ? a.displayPriority > b.displayPriority
                                                  : std::abs(a.totalPoints) > std::abs(b.totalPoints);
}

// Another one after each ride, until all have been said.
const std::string& ChooseQuote(const ReputationScoreData& row) {
    const int ride = career::PlayerData::Instance()->noOfTripFinishCount + static_cast<int>(row.reputationType);
    return row.passengerQuotes[static_cast<std::size_t>(ride) % row.passengerQuotes.size()];
}

} // namespace

// Nobody praises what somebody else complains of.
bool JobRideReputationController::IsRefuted(ReputationType praise) const {
    using enum ReputationType;
    static constexpr std::pair<ReputationType, ReputationType> faults[] = {
        {NoAICollisionAtCheckpoint, HitAIVehicle},
        {NoEnvironmentCollisionAtCheckpoint, HitEnvironmentObject},
        {SpeedMaintained, OverSpeed},
        {TrafficSignalFollowed, RedSignalCrossed},
        {IndicatorCorrect, IndicatorMissed},
        {IndicatorCorrect, IndicatorWrong}};
    return std::ranges::any_of(faults, [&](const auto& each) {
        const auto fault = _occurrences.find(each.second);
        return each.first == praise && fault != _occurrences.end() && fault->second > 0;
    });
}

RideReviewReport JobRideReputationController::GenerateReviewReport() const {
    Entries praise;
    Entries complaints;
    for (const auto& [type, count] : _occurrences) {
        const ReputationScoreData* row = reputationScoreSO->TryGetReputationScore(type);
        if (!row || row->passengerQuotes.empty() || row->score == 0.0f || count == 0 || IsRefuted(type)) {
            continue;
        }
        (row->score > 0.0f ? praise : complaints)
            .push_back({.type = type,
                        .occurrenceCount = count,
                        .totalPoints = row->score * static_cast<float>(count),
                        .displayPriority = row->displayPriority,
                        .quote = ChooseQuote(*row),
                        .isPositive = row->score > 0.0f});
    }
    // The strongest praise has five stars, the strongest complaint one. Nobody who praises gives fewer than all
    // together, and nobody who complains more.
    const float stars = GetTotalReputation();
    AssignCardStars(praise, std::max(4.0f, stars), 5.0f);
    AssignCardStars(complaints, std::min(2.0f, stars), std::min(1.0f, stars));
    std::ranges::stable_sort(praise, CompareByPriorityThenImpact);
    std::ranges::stable_sort(complaints, CompareByPriorityThenImpact);

    // The fewer stars, the more complaints; what one group leaves free the other one takes, if it was to be the larger.
    RideReviewReport report = {.satisfaction = _satisfaction, .stars = stars};
    const int wanted = std::clamp(REVIEW_SLOT_COUNT - static_cast<int>(report.stars), 0, REVIEW_SLOT_COUNT);
    int praised = std::min(static_cast<int>(praise.size()), REVIEW_SLOT_COUNT - wanted);
    int complained = std::min(static_cast<int>(complaints.size()), wanted);
    if (REVIEW_SLOT_COUNT - wanted < wanted) {
        complained = std::min(static_cast<int>(complaints.size()), REVIEW_SLOT_COUNT - praised);
    } else {
        praised = std::min(static_cast<int>(praise.size()), REVIEW_SLOT_COUNT - complained);
    }
    report.entries.assign(praise.begin(), praise.begin() + praised);
    report.entries.insert(report.entries.end(), complaints.begin(), complaints.begin() + complained);
    return report;
}

} // namespace gameflow
