#pragma once
// DetourSystem: the places beside the road where the driver may halt on his way, and the way there and back. It offers
// one when he needs it; he can go to any of them without having been asked.

#include "game/gameflow/ride/RideSystem.h"
#include "game/gameflow/score/RideSoFar.h"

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
    bool IsLedToStation() const; // washes lie there, too
    void BeginDetour(DetourType detour);
    // As soon as he drives and has nothing else to decide.
    void Offer(DetourType detour);
    // Back to what the driver did before. False when he isn't on this one.
    bool EndDetour(DetourType detour);
    void Arrive(DetourType detour); // also when he was led elsewhere first: he has what he wanted
    // Where it leads; none without a detour, and until a tile with such a place has come. The way that the driver is
    // shown follows it.
    std::optional<engine::Vector3> UpdatePlace();
    // Back into its lane, as its driver asks for: before the entry that he has just driven past, if there was one.
    void PutBusBack();
    // Metres that the bus has to drive to a place; infinite when it can't get there.
    float MeasureWay(engine::Vector3 place) const;
    std::string DescribeWay(float metres) const; // as on his map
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
    static constexpr float lookInterval = 1.0f; // seconds
    static constexpr int mostMisses = 6;        // looks; a tile that has just come may not be joined to the others yet

    void AddToScreen();
    void HandleStateChanged(GameState previous, GameState current);

    // --- What he is offered, and asks for ---

    void HandleLowFuel();
    void SeekStation(DetourType station);
    bool CanChooseWay() const;
    bool IsAsking() const;
    void AskNext();
    void AskOrTellNoneLeft(DetourType station);
    void AskFor(DetourType detour);
    std::string DescribeWayToWash() const; // "45 km", on a line of its own
    bool IsTimeShort() const;
    void Ask(facilities::ReRouteType type, const std::string& question);
    void HandleRerouteRequested(facilities::ReRouteType type);
    void HandleRerouteCancelled();

    std::vector<DetourType> _offers; // not made yet

    // --- After the ride was left ---

    void TakeUpWay();

    DetourType _leftDetour = DetourType::None; // to a station to which he wanted then, until he drives again
    bool _hadPlannedBreak = false;

    // --- The way there and back ---

    std::vector<engine::Vector3> GetPlaces(DetourType detour) const;
    engine::Vector3 FindUsefulPump(engine::Vector3 nearest);
    float MeasureToNearest(const std::vector<engine::Vector3>& places) const; // infinite when none can be reached
    bool ArePassed(const std::vector<engine::Vector3>& places) const;         // all of them
    bool IsAnyLeft(DetourType station) const;
    void TellNoneLeft(DetourType station) const;
    bool IsPastEntryOf(DetourType station) const;
    float MeasureToLaterStation() const; // on a tile that is still to come
    std::optional<engine::Vector3> FindPlace();
    void ChoosePlace(std::optional<engine::Vector3>& place) { place = FindPlace(); }
    bool CanGoBackToMissedPlace() const;
    void ShowWay();
    void ShowStop(const char* name, float way) const;
    void ShowChosenWay(); // with a button that calls it off
    void LeadToLaterStation();
    void MeasureNextMark();
    void HoldClockInQueue();

    DetourType _currentDetour = DetourType::None;
    GameState _stateBeforeDetour{};
    std::optional<engine::Vector3> _place;
    std::optional<engine::Vector3> _missedPlace; // driven past: no way leads back there
    engine::Vector3 _missedFrom;                 // where the bus was when that was noticed
    DetourType _missedDetour = DetourType::None; // that led there
    float _sinceLook = 0.0f;                     // seconds since the way there was looked at
    int _fuelMisses = 0;                         // looks in a row that found no station
    std::size_t _nextMark = 0;                   // on the map: the way to each is measured in turn
    float _sinceMark = 0.0f;                     // seconds since one was

    // --- To a rest stop: DetourSystemRestStop.cpp ---

    void PlanBreak();
    void LookForRestStop();
    void LeadToRestStop();
    void LookForMissedRestStop();
    void ShowRestStopAhead();
    void HandleBreakEnded();
    void TellOrder() const;

    DetourType _next = DetourType::None; // he has chosen it, but the rest stop came before it
    float _sinceRestLook = 0.0f;         // seconds since the way to the one that he has to visit was looked at
    int _restMisses = 0;                 // looks in a row that found no way to it

    // --- At a pump ---

    void HandleFuelStationReached(facilities::PetrolBunkItem& pump);
    void HandleServing(bool isServing);
    void KeepFuel();
    void TakeLatePress() const;
    bool IsBusClean() const;
    bool IsOwnBusDirty() const;
    bool IsOwnBusWorn() const;

    bool _isWashNext = false; // he stands before it
    bool _hasFilled = false;
    bool _knowsMechanic = false;          // that he comes by him on the way to fuel
    double _servedAt = -engine::infinity; // real time; the screen has closed by itself
};

} // namespace gameflow
