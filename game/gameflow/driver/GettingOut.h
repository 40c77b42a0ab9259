#pragma once
// GettingOut: gets the bus away from what it touches, or stands too close before: it looks round, backs up and drives
// past it at a walking pace. Where there is no way, or none from a little farther back, it is put back onto the road,
// as a player asks for in the pause.

#include "game/gameflow/driver/PlaceBesideLane.h"

#include <memory>
#include <vector>

namespace engine {
class Body;
}

namespace gameflow {

class LinesAhead;
class WayOut;
class WhoIsAhead;

class GettingOut {
public:
    GettingOut(RouteDriver& driver, OwnBus& bus, PlaceBesideLane& place, const LinesAhead& lines,
               const WhoIsAhead& ahead);
    ~GettingOut();

    void LookForWay();
    void LookForWayPast(engine::Ref<engine::SceneObject> who); // unless he drives on meanwhile
    void GetOut();                                             // each frame
    void Forget();                                             // it is led elsewhere
    void Stop();                                               // at once

    bool IsUnderWay() const { return _wayOut != nullptr; } // from when it looks for a way until it is past
    bool IsAtWall() const { return _atWallFor > 0.0f; }    // before that
    float GetTopSpeed() const;                             // m/s; while it is under way
    float FindRoom() const; // metres until it would touch somebody; while it is under way
    bool IsFreeBehind() const;

private:
    bool StandsBeforeWall() const;
    std::vector<engine::Vector3> GetLaneFromBehind() const;
    void Search();
    void FollowWay();
    bool IsPastIt() const;

    RouteDriver& _driver;
    OwnBus& _bus;
    PlaceBesideLane& _place;
    const LinesAhead& _lines;
    const WhoIsAhead& _ahead;
    std::unique_ptr<WayOut> _wayOut;
    bool _isFollowing = false;           // that way; before it looks for it, and backs up
    engine::Ref<engine::Body> _heldUpBy; // whom it waits for meanwhile: he may drive on
    float _atWallFor = 0.0f;             // seconds
    engine::Vector3 _triedAt;
    int _tries = 0; // there
};

} // namespace gameflow
