#pragma once
// DetourSystem: the places beside the road where the driver may halt on his way, and the way there and back. It offers
// one when he needs it; he can go to any of them without having been asked.

#include "game/gameflow/ride/RideSystem.h"

#include <optional>
#include <vector>

namespace facilities {
enum class ReRouteType : int;
class FoldedOffer;
class PetrolBunkController;
class PetrolBunkItem;
class ReRouteUI;
} // namespace facilities

namespace gameflow {

enum class GameState : int;

GAME_ENUM(DetourType, int, None, FuelStation, RestStop)

class DetourSystem : public RideSystem {
    COMPONENT(DetourSystem, RideSystem)

public:
    engine::Ref<facilities::PetrolBunkController> _petrolBunkController;
    engine::Ref<facilities::ReRouteUI> _reRouteUI;
    engine::Ref<facilities::FoldedOffer> foldedOffer; // also of workshops and washes
    FIELDS(_petrolBunkController, _reRouteUI, foldedOffer)

    // The bus is there: from now on stations notice it.
    void WatchBus();

    DetourType GetCurrentDetour() const { return _currentDetour; }
    bool BeginDetour(DetourType detour);
    // As soon as he drives and has nothing else to decide.
    void Offer(DetourType detour);
    // Back to what the driver did before. False when he isn't on this one.
    bool EndDetour(DetourType detour);
    // Where it leads; none without a detour, and until a tile with such a place has come.
    std::optional<engine::Vector3> FindPlace();
    // The same; the way that the driver is shown follows it.
    std::optional<engine::Vector3> UpdatePlace();
    // Back into its lane, as its driver asks for: before the entry that he has just driven past, if there was one.
    void PutBusBack();
    // Metres that the bus has to drive to a place; infinite when it can't get there.
    float MeasureWay(engine::Vector3 place) const;
    // Whoever goes on from there can't get to the rest stop any more that he still has to visit.
    bool IsBeyondRestStop(engine::Vector3 place) const;

    // The driver may want to rest on a ride that doesn't have to: there is a place before him.
    bool CanPlanBreak() const;
    void TellPassengersFirst() const; // nobody is led elsewhere before they are in

protected:
    void Bind() override;
    void Unbind() override;
    void Tick() override;
    void TileReady(world::RoadSetData& roads, world::AssignedTerrainInfo& info) override;
    void TileGone(world::AssignedTerrainInfo& info, world::TerrainRoot& root) override;
    void Keep(CheckPointSaveDataItem& left) const override;
    void Resume(const CheckPointSaveDataItem& left) override;

private:
    void AddToScreen();
    void HandleStateChanged(GameState previous, GameState current);
    void ChoosePlace(std::optional<engine::Vector3>& place) { place = FindPlace(); }
    void HandleLowFuel();
    void SeekFuel();
    bool CanChooseWay() const;
    void AskNext();
    void AskForFuelStation();
    bool IsTimeShort() const;
    void Ask(facilities::ReRouteType type, const std::string& question);
    void PlanBreak();
    bool CanGoBackToMissedPlace() const;
    void TellOrder() const;
    void HandleRerouteRequested(facilities::ReRouteType type);
    void HandleRerouteCancelled();
    void HandleFuelStationReached(facilities::PetrolBunkItem& pump);
    void HandleServing(bool isServing);
    void KeepFuel();
    void ShowWay();
    void ShowStop(const char* name, float way) const;
    void ShowFuelAhead();
    void MeasureNextMark();
    void ShowChosenWay(); // with a button that calls it off
    void LookForRestStop();
    void LeadToRestStop();
    void LookForMissedRestStop();
    void ShowRestStopAhead();
    void HandleBreakEnded();
    std::vector<engine::Vector3> GetPlaces() const;
    bool ArePassed(const std::vector<engine::Vector3>& places) const; // all of them

    std::vector<DetourType> _offers; // not made yet
    DetourType _currentDetour = DetourType::None;
    bool _isFuelNext = false; // a rest stop came before the station that he has chosen
    GameState _stateBeforeDetour{};
    std::optional<engine::Vector3> _place;
    std::optional<engine::Vector3> _missedPlace; // driven past: no way leads back there
    engine::Vector3 _missedFrom;                 // where the bus was when that was noticed
    DetourType _missedDetour = DetourType::None; // that led there
    float _sinceLook = 0.0f;                     // seconds since the way there was looked at
    float _sinceMark = 0.0f;                     // seconds since the way to a mark on the map was measured
    std::size_t _nextMark = 0;
    float _sinceRestLook = 0.0f; // and that to the rest stop that he has to visit
    int _misses = 0;             // times that none could be reached
    int _fuelMisses = 0;         // the same with fuel stations
};

} // namespace gameflow
