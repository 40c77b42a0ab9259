#pragma once
// DetourSystem: the places beside the road where the driver may halt on his way, and the way there and back. It offers
// one when he needs it; he can go to any of them without having been asked.
//
// Its parts stand in the order in which they know each other.

#include "game/gameflow/ride/DetourGoal.h"
#include "game/gameflow/ride/DetourOffers.h"
#include "game/gameflow/ride/DetourPlaces.h"
#include "game/gameflow/ride/DetourQuestions.h"
#include "game/gameflow/ride/DetourWay.h"
#include "game/gameflow/ride/PumpVisit.h"
#include "game/gameflow/ride/WayToRestStop.h"

namespace facilities {
class PetrolBunkItem;
class ReRouteUI;
} // namespace facilities

namespace gameflow {

class DetourSystem : public RideSystem {
    COMPONENT(DetourSystem, RideSystem)

public:
    engine::Ref<facilities::ReRouteUI> _reRouteUI;
    FIELDS(_reRouteUI)

    // The bus is there: from now on stations notice it.
    void WatchBus();

    DetourType GetCurrentDetour() const { return _goal.GetKind(); }
    bool IsLedToStation() const { return _goal.IsStation(); } // washes lie there, too
    void BeginDetour(DetourType detour) { _way.Begin(detour); }
    // As soon as he drives and has nothing else to decide.
    void Offer(DetourType detour) { _offers.Add(detour); }
    // Back to what the driver did before. False when he isn't on this one.
    bool EndDetour(DetourType detour) { return _way.End(detour); }
    void Arrive(DetourType detour); // also when he was led elsewhere first: he has what he wanted
    // Where it leads; none without a detour, and until a tile with such a place has come. The way that the driver is
    // shown follows it.
    std::optional<engine::Vector3> UpdatePlace() { return _goal.Update(); }
    // Back into its lane, as its driver asks for: before the entry that he has just driven past, if there was one.
    void PutBusBack();
    // Whoever goes on from there can't get to the rest stop any more that he still has to visit.
    bool IsBeyondRestStop(engine::Vector3 place) const { return _places.IsBeyondRestStop(place); }

    // The driver may want to rest on a ride that doesn't have to: there is a place before him.
    bool CanPlanBreak() const { return _places.CanPlanBreak(); }

protected:
    void Bind() override;
    void Unbind() override;
    void Tick() override;
    void TileReady(world::RoadSetData& roads, world::AssignedTerrainInfo& info) override;
    void TileGone(world::AssignedTerrainInfo& info, world::TerrainRoot& root) override;
    void Keep(CheckPointSaveDataItem& left) const override;
    void Resume(const CheckPointSaveDataItem& left) override;

private:
    void BindStations();
    void HandleStateChanged(GameState previous, GameState current);
    void HandleLowFuel() { _questions.WarnOfLowFuel(); }
    void HandlePumpReached(facilities::PetrolBunkItem& pump);
    void HandleBreakEnded() { _toRestStop.EndBreak(); }
    void ChoosePlace(std::optional<engine::Vector3>& place) { place = _goal.Find(); }
    void TakeUpWay();

    DetourOffers _offers;
    DetourPlaces _places{*this};
    PumpVisit _pump{*this, _offers};
    DetourGoal _goal{*this, _places, _pump};
    DetourWay _way{*this, _reRouteUI, _places, _offers, _pump, _goal};
    WayToRestStop _toRestStop{*this, _places, _offers, _goal, _way};
    DetourQuestions _questions{*this, _reRouteUI, _places, _offers, _goal, _way, _toRestStop};

    // What he wanted when the ride was left, until he drives again.
    DetourType _leftDetour = DetourType::None; // to a station
    bool _hadPlannedBreak = false;
};

} // namespace gameflow
