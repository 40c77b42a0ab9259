#pragma once
// BusWays: how people get through a bus, from the pavement to each seat and back. A component of the bus.

#include "game/people/boarding/TripWalker.h"

#include <span>

namespace people {

class BusWays : public engine::Component {
    COMPONENT(BusWays, Component)

public:
    // In the bus's own space. From before the door to the beginning of the aisle, and back; a passenger at the window
    // passes `passing` metres beside the aisle's middle. Marks at height 0 are on the pavement, however high that is.
    std::vector<Mark> wayIn;
    std::vector<Mark> wayOut;
    float passing = 0.62f;
    bool leadsToBerths = false;
    FIELDS(wayIn, wayOut, passing, leadsToBerths)

    // The way that begins now; none while others are in it. Seats are given by the floor below them, looking forward,
    // berths by the middle of their mattress.
    std::optional<Trip> TryPlanWayIn(const TripWalker& walker, engine::Vector3 seat) const;
    // `end` is on the pavement, in the world.
    std::optional<Trip> TryPlanWayOut(const TripWalker& walker, engine::Vector3 seat, engine::Vector3 end) const;

private:
    std::vector<Mark> GetWayIn(const TripWalker& walker, const Mark& start, engine::Vector3 seat, float pace) const;
    std::vector<Mark> GetWayToDoor(const TripWalker& walker, const Mark& start, const Mark& before) const;
    void AddSteps(std::vector<Mark>& marks, std::span<const Mark> steps, const Body& body, float ground) const;
    void AddWayToSeat(std::vector<Mark>& marks, engine::Vector3 seat, float row, float floor) const;
    std::vector<Mark> GetWayOut(const TripWalker& walker, engine::Vector3 seat, engine::Vector3 end) const;
    void AddWayFromDoor(std::vector<Mark>& marks, const TripWalker& walker, engine::Vector3 end) const;
    // Of the pavement where it reaches that far, else of the road; seen by whoever stands at this height.
    float GetGround(engine::Vector3 place, float height) const;
    engine::Vector3 GetLastPlace(const Mark& beforeStep, float height) const;
    engine::Vector3 GetFirstPlace(engine::Vector3 usual, const engine::Vector3& step, const Body& body,
                                  float height) const;
};

} // namespace people
