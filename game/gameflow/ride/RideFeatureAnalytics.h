#pragma once
// RideFeatureAnalytics: what the player used on a ride, of his bus and beside the road: counted while he drives, and
// reported once when the ride is over or given up.

#include "game/analytics/events/RideEvents.h"
#include "game/gameflow/ride/RideQuality.h"
#include "game/gameflow/ride/RideSystem.h"
#include "game/gameflow/ride/TripStepLogger.h"

#include <string>

namespace facilities {
struct BoardingDecision;
struct ExtraIncome;
} // namespace facilities

namespace gameflow {

enum class GameState : int;

class RideFeatureAnalytics : public RideSystem {
    COMPONENT(RideFeatureAnalytics, RideSystem)

public:
    using RequiredComponents = engine::ComponentList<TripStepLogger>;

    // The first one of a ride counts.
    void LogRideSummary(const std::string& outcome);

protected:
    void Bind() override;
    void Unbind() override;
    void Tick() override;
    void Keep(CheckPointSaveDataItem& left) const override;
    void Resume(const CheckPointSaveDataItem& left) override;

private:
    // What is on: each time that it goes on counts.
    struct Switches {
        bool horn = false;
        bool cruise = false;
        bool highBeam = false;
        bool wipers = false;
        bool cinematic = false; // the bus drives by itself meanwhile
    };

    Switches GetSwitches() const;
    analytics::RideFeatureSummaryEventArgs GetCounts() const;
    bool IsDriven() const;
    bool IsDrivenByPlayer() const;
    void HandleStateChanged(GameState previous, GameState current);
    void WhenPaused(bool isPaused);
    void ReportUnfinished(const std::string& reason);
    void CountTaps();
    void HandleTicket(const facilities::BoardingDecision& decision);
    void HandleIncome(const facilities::ExtraIncome& income);
    void CountRepair();
    void HandleSkipped();
    int GetConditionPercent() const;
    void CountRain(float seconds);

    analytics::RideFeatureSummaryEventArgs _counts;
    Switches _switches;
    float _highBeamSeconds = 0.0f;
    float _nightSeconds = 0.0f;
    float _wiperSeconds = 0.0f;
    float _cinematicSeconds = 0.0f;
    float _rainSeconds = 0.0f;
    bool _isRaining = false;
    RideQuality _quality;
    bool _rideLogged = false;
    bool _backgroundLogged = false;
};

} // namespace gameflow
