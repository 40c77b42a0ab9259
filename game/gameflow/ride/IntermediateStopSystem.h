#pragma once
// IntermediateStopSystem: on the way of a contract people may wait at up to two shelters. A player who halts there
// sells them tickets.

#include "game/gameflow/ride/RideSystem.h"
#include "game/gameflow/score/RideSoFar.h"

#include <optional>
#include <vector>

namespace facilities {
struct PassengerDoorReach;
class BusPassengerBridge;
class IntermediatePassengerPoint;
class IntermediatePoint;
class IntermediateTicketScreen;
} // namespace facilities

namespace gameflow {

class IntermediateStopSystem : public RideSystem {
    COMPONENT(IntermediateStopSystem, RideSystem)

public:
    float _intermediateStopChance = 0.5f; // of each tile
    int _maxIntermediateStopsPerRide = 2;
    engine::Ref<facilities::IntermediateTicketScreen> _ticketScreen;
    FIELDS(_intermediateStopChance, _maxIntermediateStopsPerRide, _ticketScreen)

    int GetStopsThisRide() const { return _intermediateStopsThisRide; }
    // Where the bus halts for those of whom its driver has been told; none once it has passed them.
    std::optional<engine::Vector3> FindWaiting() const;

protected:
    void Bind() override;
    void Unbind() override;
    void Tick() override;
    void TileReady(world::RoadSetData& roads, world::AssignedTerrainInfo& info) override;
    void Keep(CheckPointSaveDataItem& left) const override;
    void Resume(const CheckPointSaveDataItem& left) override;

private:
    struct Tile {
        std::string id;
        std::vector<engine::Ref<facilities::IntermediatePassengerPoint>> points;
        bool hasRolled = false;
        engine::Ref<facilities::IntermediatePassengerPoint> waiting; // for this bus, and it hasn't passed them
        engine::Ref<engine::SceneObject> mark;                       // on the map, since he was told of them
        bool isAskedToHalt = false;                                  // not while the bus does so by itself
    };

    bool CanUseIntermediatePoints() const;
    void AnswerBus();
    static int CountWaiting(const Tile& tile);
    void TryAddIntermediatePoint(Tile& tile);
    void TellOfWaiting(Tile& tile);
    void AskToHalt(Tile& tile);
    void ForgetMissed();
    static void ForgetWaiting(Tile& tile);
    bool IsNextHalt(engine::Vector3 place, float reach) const;
    int CountFreeSeats() const;
    int DrawPassengerCount() const;
    int GetTotalSeats() const;
    int GetTicketPrice() const;
    void HandleParked(bool isParked);
    void KeepPassengers();
    void HandleOnPassengerReachedDoor(const facilities::PassengerDoorReach& reach);
    void HandleAllResolved();
    facilities::BusPassengerBridge& GetPassengerBridge() const;
    engine::Ref<facilities::IntermediatePoint> GetShelter() const;
    void SkipAll();

    std::vector<Tile> _tiles;
    std::vector<ShelterSoFar> _decided; // before this ride was left
    int _intermediateStopsThisRide = 0;
    float _sinceLook = 0.0f; // seconds
    engine::Ref<facilities::IntermediatePassengerPoint> _answeredAt;
};

} // namespace gameflow
