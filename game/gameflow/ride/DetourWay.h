#pragma once
// DetourWay: the way to a place beside the road, and back to what the driver did before.

#include "game/gameflow/GameState.h"
#include "game/gameflow/ride/DetourPart.h"
#include "game/gameflow/score/RideSoFar.h"

namespace facilities {
class ReRouteUI;
}

namespace gameflow {

class DetourGoal;
class DetourOffers;
class DetourPlaces;
class PumpVisit;

class DetourWay : DetourPart {
public:
    DetourWay(const RideSystem& system, const engine::Ref<facilities::ReRouteUI>& card, const DetourPlaces& places,
              DetourOffers& offers, PumpVisit& pump, DetourGoal& goal)
        : DetourPart(system), _card(card), _places(places), _offers(offers), _pump(pump), _goal(goal) {}

    void Begin(DetourType detour);
    bool End(DetourType detour); // false when he isn't on this one
    void Arrive(DetourType detour);

    // He has chosen a station, but the rest stop came before it: he is led there next. None without one.
    DetourType GetNext() const { return _next; }
    void TellOrder() const; // else his wish would seem forgotten

    // Each frame, in this order. Nobody is led anywhere while his bus is washed: that would be what the ride comes back
    // to later.
    void Follow();
    void Show() const;
    void FollowAtOnce() { _sinceLook = lookInterval; }

    void ShowStop(const char* name, float metres) const; // as the next one
    void ShowChosen() const;                             // with a button that calls it off

    static constexpr float lookInterval = 1.0f; // seconds
    static constexpr int mostMisses = 6;        // looks; a tile that has just come may not be joined to the others yet

private:
    void LeadToLaterStation();

    const engine::Ref<facilities::ReRouteUI>& _card;
    const DetourPlaces& _places;
    DetourOffers& _offers;
    PumpVisit& _pump;
    DetourGoal& _goal;
    GameState _stateBefore{};
    DetourType _next = DetourType::None;
    float _sinceLook = 0.0f; // seconds since the way there was looked at
    int _misses = 0;         // looks in a row that found no station
};

} // namespace gameflow
