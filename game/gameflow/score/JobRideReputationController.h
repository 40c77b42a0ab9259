#pragma once
// JobRideReputationController: how content the passengers are. They begin with 100 points; all that the driver does
// adds or takes some, and at the end they give stars and say why.
//
//   reputation.Initialize(*bus.playerCollisionCounter);
//   ...
//   reputation.RideCompleted(isLate);
//   const RideReviewReport report = reputation.GenerateReviewReport();

#include "engine/scene/Component.h"
#include "game/gameflow/score/RideSoFar.h"

#include <map>
#include <optional>

namespace vehicle {
class BusController;
class PlayerCollisionCounter;
} // namespace vehicle

namespace analytics {
struct RideQualityEventArgs;
}

namespace gameflow {

struct RideReviewEntry {
    ReputationType type = ReputationType::OverSpeed;
    int occurrenceCount = 0;
    float totalPoints = 0.0f;
    int displayPriority = 0;
    std::string quote;
    bool isPositive = false;
    float stars = 0.0f;
};

struct RideReviewReport {
    float satisfaction = 0.0f;                 // 0..100
    float stars = 0.0f;                        // 0..5
    std::vector<RideReviewEntry> entries = {}; // praise first
};

class JobRideReputationController : public engine::Component {
    COMPONENT(JobRideReputationController, Component)

public:
    static constexpr int REVIEW_SLOT_COUNT = 5;

    engine::Ref<ReputationScoreSO> reputationScoreSO;
    float perfectParkingThreshold = 0.7f; // 0..1
    bool scoreOnlyWithPassengers = true;  // what happens in an empty bus, nobody has noticed
    bool roundToHalfStar = true;          // downwards
    FIELDS(reputationScoreSO, perfectParkingThreshold, scoreOnlyWithPassengers, roundToHalfStar)

    void Initialize(vehicle::PlayerCollisionCounter& collisionCounter);
    void GoOn(const PassengerOpinion& soFar);
    void PassengersBoarded(float seconds); // since the ride's start
    void OnCheckpointReached();            // another tile of the way
    void RideCompleted(bool isLate);

    PassengerOpinion GetOpinion() const;
    float GetCurrentSatisfaction() const { return _satisfaction; }
    float GetTotalReputation() const; // stars
    // What the passengers have noticed, counted for the report of the ride.
    void GetRideQualityForAnalytics(analytics::RideQualityEventArgs& report) const;
    double SecondsSinceLastCollision() const; // -1 without one
    bool HasAnyPenalty() const;
    RideReviewReport GenerateReviewReport() const;

    // False when it doesn't count, or not any more.
    bool ApplyEvent(ReputationType type);

private:
    bool IsNoticed() const;
    bool IsRefuted(ReputationType praise) const;
    void OnBusParked(float accuracy);
    void OnPlayerCollision(int layer);

    engine::Ref<vehicle::BusController> _busController;
    float _satisfaction = 100.0f;
    std::map<ReputationType, int> _occurrences;
    bool _hitAIVehicleSinceCheckpoint = false;
    bool _hitEnvironmentSinceCheckpoint = false;
    std::optional<double> _lastCollisionTime; // seconds of the game
};

} // namespace gameflow
