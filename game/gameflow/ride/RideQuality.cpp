/*
 * Tallies a ride's mishaps and sends them as one analytics event, at most once between two calls
 * of Begin. The Count methods and TickStuckDetection add to the tallies, and LogRideQuality merges
 * them with figures from the reputation controller and the fuel checker. GetCounts and GoOn are a
 * pair: ages in seconds go out and are turned back into moments, so the tallies can be carried
 * over to another RideQuality.
 */
#include "game/gameflow/ride/RideQuality.h"

#include "engine/core/Time.h"
#include "engine/maths/Maths.h"
#include "engine/vehicle/VehicleController.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/breadcrumbs/RideBreadcrumbs.h"
#include "game/career/player/PlayerData.h"
#include "game/facilities/fuel/FuelChecker.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/gameflow/score/JobRideReputationController.h"
#include "game/gameflow/score/RideScore.h"

#include <cmath>

using analytics::RideBreadcrumbs;
using engine::Time;

namespace gameflow {

static constexpr float STUCK_THROTTLE_MIN = 0.5f;
static constexpr float STUCK_SPEED_MAX_MS = 0.3f;
static constexpr float STUCK_HOLD_SECONDS = 3.0f;

void RideQuality::Count::Add() {
    ++times;
    last = Time::GetNow();
}

// An age becomes a moment again: 40 seconds ago at time 100 gives last = 60. For before = 0 the
// age is -1 and last means nothing, but GetSecondsSince doesn't read it then.
void RideQuality::Count::GoOn(int before, int secondsSince) {
    times = before;
    last = Time::GetNow() - secondsSince;
}

int RideQuality::Count::GetSecondsSince() const { return times == 0 ? -1 : static_cast<int>(Time::GetNow() - last); }

void RideQuality::Begin() {
    *this = {};
    RideBreadcrumbs::Reset();
    OnRideBegun.Raise();
}

void RideQuality::CountReroute() {
    _reroutes.Add();
    RideBreadcrumbs::Push("lost");
}

void RideQuality::CountTowOffer() {
    _towOffers.Add();
    RideBreadcrumbs::Push("tow_offer");
}

void RideQuality::CountTowAccepted() {
    ++_towAccepted;
    RideBreadcrumbs::Push("tow_yes");
}

void RideQuality::TickStuckDetection(const GameManager& ride, float seconds) {
    const engine::VehicleController& bus = *ride.bus->GetVehicleController();
    // Easing the throttle to 0.5 or reaching a speed of 0.3, forward or backward, clears both time
    // and latch, so the next standstill counts anew.
    if (bus.input.values.throttle <= STUCK_THROTTLE_MIN || std::abs(bus.GetSpeed()) >= STUCK_SPEED_MAX_MS) {
        _stuckHeldFor = 0.0f;
        _stuckLatched = false;
        return;
    }
    _stuckHeldFor += seconds;
    // The exchange is reached only after the hold time and returns the old latch: ten seconds of
    // standing count once, at about the third.
    if (_stuckHeldFor >= STUCK_HOLD_SECONDS && !std::exchange(_stuckLatched, true)) {
        _stuckEvents.Add();
        RideBreadcrumbs::Push("stuck");
    }
}

analytics::RideQualityEventArgs RideQuality::GetCounts() const {
    return {.reroutes = _reroutes.times,
            .secSinceReroute = _reroutes.GetSecondsSince(),
            .towOffered = _towOffers.times,
            .towAccepted = _towAccepted,
            .secSinceTow = _towOffers.GetSecondsSince(),
            .secSinceCollision = -1,
            .secSinceLowFuel = -1,
            .stuckEvents = _stuckEvents.times,
            .secSinceStuck = _stuckEvents.GetSecondsSince()};
}

void RideQuality::GoOn(const analytics::RideQualityEventArgs& soFar) {
    _reroutes.GoOn(soFar.reroutes, soFar.secSinceReroute);
    _towOffers.GoOn(soFar.towOffered, soFar.secSinceTow);
    _towAccepted = soFar.towAccepted;
    _stuckEvents.GoOn(soFar.stuckEvents, soFar.secSinceStuck);
}

void RideQuality::LogRideQuality(const GameManager& ride, const std::string& outcome) {
    const int rideNum = career::PlayerData::Instance()->noOfTripFinishCount + 1; // it isn't counted yet
    // Raised before the latch is looked at, so listeners hear of each call.
    OnRideReported.Raise(outcome, rideNum);
    if (_rideQualityLogged) {
        return;
    }
    analytics::RideQualityEventArgs report = GetCounts();
    report.outcome = outcome;
    report.rideNum = rideNum;
    if (const engine::Ref<JobRideReputationController> reputation = ride.score->reputation) {
        reputation->GetRideQualityForAnalytics(report);
    }
    // Needs the reputation's figures, so it follows them. The latch stays open here: a ride that
    // is clean when backgrounded can still be reported later.
    if (report.penaltyCount + report.collisions + report.reroutes + report.towOffered + report.stuckEvents == 0) {
        return;
    }
    if (const auto fuel = ride.bus->TruckTransform->GetComponent<facilities::FuelChecker>()) {
        report.secSinceLowFuel = static_cast<int>(fuel->GetSecondsSinceLowFuelWarning());
        report.fuelPct = engine::RoundToInt(100.0f * engine::Clamp01(fuel->GetNormalizedFuelRemainingPercent()));
    }
    _rideQualityLogged = true;
    analytics::AnalyticsManagerWrapper::GetInstance().LogEvent(report);
}

} // namespace gameflow
