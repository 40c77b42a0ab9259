#pragma once
// SittingRow: the seats of a bus that one gets to from the same place in the aisle. LuggageContainer: the hold below.

#include "game/people/boarding/QueueSystemBase.h"

#include <map>

namespace people {

struct SeatPoint {
    engine::Ref<engine::SceneObject> point; // on the floor below the seat, looking where one looks
    bool IsAvailable = false;

    RECORD(SeatPoint, point, IsAvailable)
};

class SittingRow : public engine::Component, public foundation::IDestination {
    COMPONENT(SittingRow, Component)

public:
    float _radius = 0.2f; // metres
    std::vector<SeatPoint> _seatPoints;
    bool isSleeper = false; // a berth
    FIELDS(_radius, _seatPoints, isSleeper)

    double talkUntil = 0.0; // game time: until then those awake here talk to their neighbours; made at run time

    float GetRadius() const override { return _radius; }
    engine::Vector3 GetTargetPosition() const override { return GetObject().GetPosition(); }
    int GetSeatCount() const { return static_cast<int>(_seatPoints.size()); }
    bool IsAvailable() const;
    // Takes the first free seat; null when there is none. It belongs to the row, and is free again when it is told so.
    SeatPoint* TryGetSeatPoint();
    // The nearest other seat of the row that is taken; null when he has it for himself.
    const SeatPoint* FindNeighbour(const SeatPoint& seat) const;
};

class LuggageContainer : public QueueSystemBase {
    COMPONENT(LuggageContainer, QueueSystemBase)

public:
    float _radius = 0.5f;
    engine::Ref<DestinationPoint> _point;
    std::vector<engine::Ref<engine::SceneObject>> _luggages; // pieces that can be seen in it
    FIELDS(_radius, _point, _luggages)

    engine::Ref<DestinationPoint> GetPoint() const { return _point; }
    bool HasRoom() const; // for one more piece
    // Shows the next one. When all are shown, nothing changes.
    void EnableLuggaage();
    // The nearest piece that is in the hold, or that isn't yet, and rather one that looks like this bag and that nobody
    // else was sent to. None when there is no such piece at all.
    engine::Ref<engine::SceneObject> FindPiece(const engine::SceneObject& bag, engine::Vector3 place, bool isIn);

private:
    void WhenStarted();

    std::size_t _lunnageIndex = 0;
    std::map<engine::ObjectId, engine::Ref<const engine::SceneObject>> _bags; // by the piece that each was given last
};

} // namespace people
