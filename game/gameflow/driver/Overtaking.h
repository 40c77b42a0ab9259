#pragma once
// Overtaking: drives past those who are slower, where another lane runs along beside its own for long enough, and
// nobody comes up in it. It goes back in front of whom it has passed, or behind him before that lane ends.

#include "game/gameflow/driver/WhoIsAhead.h"

namespace gameflow {

class HaltBesideLane;
class RoadBeside;
class WaySearch;
class WhoIsBeside;

class Overtaking {
public:
    Overtaking(const OwnBus& bus, PlaceBesideLane& place, WaySearch& way, const LinesAhead& lines,
               const WhoIsAhead& ahead, const WhoIsBeside& beside, const RoadBeside& road, const HaltBesideLane& halt)
        : _bus(bus), _place(place), _way(way), _lines(lines), _ahead(ahead), _beside(beside), _road(road), _halt(halt) {
    }

    void WatchLead();                                                 // each frame
    void ChooseLane();                                                // the same, but on its way out
    void Forget() { _wantsPastSince = _topSpeed = engine::infinity; } // the bus was put elsewhere
    // In m/s; infinite unless it has to get in behind somebody before the lane beside its own ends.
    float GetTopSpeed() const { return _topSpeed; }

private:
    using Lead = WhoIsAhead::Lead;

    // --- Out of its lane ---

    bool IsHeldUp() const;
    bool MayPullOut() const;
    bool CanOvertakeOn(float aside) const;
    bool WaitsToBeLetIn() const;
    bool HasRoomBehind(const Lead& other) const;
    float GetNotice(float speed) const;
    float GetWayPast(const Lead& other, float pace) const;
    float FindLaneEnd(float aside, float reach) const;

    // --- And back ---

    void ComeBack();
    bool MustStayInLane() const;
    bool IsKeptOut() const;
    void StayBeside();
    bool IsWorthPassing(const Lead& next) const;
    Lead FindNext() const;
    float GetPaceBehind(const Lead& next) const;

    const OwnBus& _bus;
    PlaceBesideLane& _place;
    WaySearch& _way;
    const LinesAhead& _lines;
    const WhoIsAhead& _ahead;
    const WhoIsBeside& _beside;
    const RoadBeside& _road;
    const HaltBesideLane& _halt;
    double _wantsPastSince = engine::infinity; // whoever is ahead hasn't got faster since then; game time
    float _slowestLead = 0.0f;                 // m/s; so slow was he meanwhile
    double _staysUntil = 0.0;                  // in its lane; game time
    double _nextGlance = 0.0;                  // for room
    float _topSpeed = engine::infinity;
};

} // namespace gameflow
