#pragma once
// RideQuality: what went wrong on a ride, reported once when it is over, left or given up: penalties, ways lost, tows,
// and a bus that stood still at full throttle. A clean ride has nothing to report.

#include "engine/core/Event.h"
#include "game/analytics/events/RideEvents.h"

#include <string>

namespace gameflow {

class GameManager;

class RideQuality {
public:
    // Whatever has its own report of a ride sends it then: its outcome, and the ride's number.
    static inline engine::Event<const std::string&, int> OnRideReported;
    static inline engine::Event<> OnRideBegun;

    void Begin();
    void TickStuckDetection(const GameManager& ride, float seconds); // while he drives
    void CountReroute();
    void CountTowOffer();
    void CountTowAccepted();
    // "completed", "backgrounded" or "abandoned".
    void LogRideQuality(const GameManager& ride, const std::string& outcome);

    analytics::RideQualityEventArgs GetCounts() const; // what is counted here
    void GoOn(const analytics::RideQualityEventArgs& soFar);

private:
    // How often, and when last: seconds of the game.
    struct Count {
        int times = 0;
        double last = 0.0;

        void Add();
        void GoOn(int before, int secondsSince);
        int GetSecondsSince() const; // -1 for never
    };

    Count _reroutes;
    Count _towOffers;
    Count _stuckEvents;
    int _towAccepted = 0;
    float _stuckHeldFor = 0.0f; // seconds
    bool _stuckLatched = false; // this time was counted
    bool _rideQualityLogged = false;
};

} // namespace gameflow
