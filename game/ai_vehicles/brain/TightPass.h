#pragma once
// TightPass: a driver on his way past somebody who stands so that no lane leads by him: slowly, between bumpers and
// trees, and over the verge where that is flat. Several who do so let those through first who have begun earlier.
//
//   pass.Begin(bus);                                    // standing, or nearly
//   pass.Tick();                                        // first it looks for a way, and then drives it
//   if (pass.IsUnderWay()) { pass.GetWish() ... }       // what the driver asks of his wheels

#include "game/ai_vehicles/brain/DriverPart.h"
#include "game/ai_vehicles/brain/TightSpace.h"

#include <memory>
#include <optional>
#include <vector>

namespace ai_vehicles {

class OwnRoute;

class TightPass : public DriverPart {
public:
    struct Wish {
        engine::Vector3 target, next;
        float steer = 0.0f; // of the full angle, to the right
        float speed = 0.0f; // m/s
        bool isBackwards = false;
    };

    TightPass(OwnVehicle& own, OwnRoute& route) : DriverPart(own), _route(route) {}
    ~TightPass() { End(); }

    void Begin(const engine::Ref<engine::Body>& obstacle);
    void Tick();
    void End();
    bool IsOver() const { return !_search && !_isUnderWay; }
    bool IsUnderWay() const { return _isUnderWay; }
    // There was no way past him when it has looked last, and he still stands there.
    bool IsShutBy(const engine::Ref<engine::Body>& obstacle) const;
    const Wish& GetWish() const { return _wish; }
    bool HasPassed(engine::Vector3 place) const; // of its route
    bool IsNearlyThrough() const;

    // Others have just got past somebody there, who still stands.
    static bool IsKnown(const engine::Ref<engine::Body>& obstacle);
    // Metres along the route, while it doesn't pass anybody, until it would come into the way of one who does.
    float FindRoomBefore(float within) const;

private:
    using Box = TightSpace::Box;

    void LookForWay();
    std::vector<engine::Vector3> LayLine() const;
    void LookRound();
    TightWay::View Look(const TightWay::Pose& pose);
    Box GetTrailerBox(const TightWay::Pose& pose, float margin) const;
    engine::LayerMask GetObstacles() const;
    TightWay::Pose GetPose() const;

    void Advance();
    float FindRoomAsSteered(const TightWay::Pose& here, float angle, float farthest) const;
    float FindFreeAngle(const TightWay::Pose& here, float wanted) const;
    float GetWayOff(const TightWay::Pose& here) const;
    TightWay::Pose FindAim(const TightWay::Pose& here, std::size_t next) const;
    float GetAngleTo(engine::Vector3 place, const TightWay::Pose& here) const;
    void Steer(const TightWay::Pose& here, bool isNearlyScraping);
    float FindFreeWay(const TightWay::Pose& here, bool& isHeld) const;
    bool WillTouch(const Box& box) const; // on the rest of its way
    bool IsNearWay(engine::Vector3 place, float reach) const;

    OwnRoute& _route;
    engine::Ref<engine::Body> _obstacle;
    engine::Vector3 _obstaclePlace; // when it began to look
    std::unique_ptr<TightWay> _search;
    engine::Vector3 _lookedFrom; // its rear axle, when it began to look
    float _spare = 0.0f;         // metres that it wants to keep beside it
    std::vector<TightWay::Pose> _way;
    std::size_t _at = 0;      // the pose that lies behind it
    bool _isUnderWay = false; // it has left its place
    bool _isShut = false;
    float _stuckFor = 0.0f; // seconds
    bool _scrapes = false;  // however it turns its wheels: it has to back up
    Wish _wish;

    // Itself and what it tows, metres from the rear axle and from the hitch.
    TightSpace::Size _size;
    float _hitch = 0.0f, _trailerMiddle = 0.0f;
    engine::Vector2 _trailerHalf; // across and along; 0 for none

    std::optional<TightSpace> _space; // since it looked first; its line is the route here
    float _goal = 0.0f;               // metres along that

    static inline std::vector<TightPass*> _underWay; // the earliest first
    static inline engine::Ref<engine::Body> _known;  // whom the last one has passed,
    static inline engine::Vector3 _knownPlace;       // and where he stood
};

} // namespace ai_vehicles
