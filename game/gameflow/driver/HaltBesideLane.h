#pragma once
// HaltBesideLane: a place beside its lane where the bus shall halt on the way, as at a shelter, and how it gets there.

#include "game/gameflow/driver/PlaceBesideLane.h"

#include <optional>

namespace gameflow {

class HaltBesideLane {
public:
    HaltBesideLane(const OwnBus& bus, PlaceBesideLane& place) : _bus(bus), _place(place) {}

    // Without a place it drives on. False when it is too late to halt there gently.
    bool SetPlace(std::optional<engine::Vector3> place);
    void PullOver();                                      // each frame
    float GetDistance() const { return _distance; }       // along the way; infinite without a halt
    bool IsPullingOver() const { return _isPullingOver; } // or it stands there
    bool HasHalted() const;                               // there

    void DriveOnUnlessItPullsOver(); // in his lane, short of the box, nobody could get in
    void Forget();                   // the bus was put elsewhere

private:
    bool Stands() const; // perhaps still in its lane

    const OwnBus& _bus;
    PlaceBesideLane& _place;
    std::optional<engine::Vector3> _halt;
    std::optional<engine::Vector3> _missedHalt; // nobody has let it in
    float _distance = engine::infinity;
    bool _isPullingOver = false;
    float _aside = 0.0f; // metres to the right of its lane, to which it pulls over
};

} // namespace gameflow
