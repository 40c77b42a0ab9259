#pragma once
// TightPass: a driver on his way past somebody who stands so that no lane leads by him: slowly, between bumpers and
// trees, and over the verge where that is flat. Several who do so let those through first who have begun earlier.
//
//   pass.Begin(bus);                                    // standing, or nearly
//   pass.Tick();                                        // first it looks for a way, and then drives it
//   if (pass.IsUnderWay()) { pass.GetWish() ... }       // what the driver asks of his wheels

#include "game/ai_vehicles/brain/Beside.h"
#include "game/ai_vehicles/brain/DriverPart.h"
#include "game/ai_vehicles/brain/TightWay.h"

#include <memory>
#include <unordered_map>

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

    // Others have just got past somebody there, who still stands.
    static bool IsKnown(const engine::Ref<engine::Body>& obstacle);
    // Metres along the route, while it doesn't pass anybody, until it would come into the way of one who does.
    float FindRoomBefore(float within) const;

private:
    // A rectangle on the ground.
    struct Box {
        engine::Vector3 middle, forward;
        float halfLength = 0.0f;
        float halfWidth = 0.0f;
        bool Touches(const Box& other) const;
    };

    void LookForWay();
    void LayLine();
    Beside FindBeside(engine::Vector3 place) const { return Beside::Find(_line, place); }
    TightWay::View Look(const TightWay::Pose& pose);
    float GetSpare(const TightWay::Pose& pose, float wanted) const;
    float GetGroundPrice(engine::Vector3 place);
    Box GetBox(const TightWay::Pose& pose, float margin) const;
    Box GetTrailerBox(const TightWay::Pose& pose, float margin) const;
    bool IsTaken(const Box& box, bool withMoving) const;
    TightWay::Pose GetPose() const;

    void Advance();
    float FindRoomAsSteered(const TightWay::Pose& here, float angle) const;
    float FindFreeAngle(const TightWay::Pose& here, float wanted) const;
    float GetWayOff(const TightWay::Pose& here) const;
    void Steer(const TightWay::Pose& here, bool isNearlyScraping);
    float FindFreeWay(const TightWay::Pose& here, bool& isHeld) const;
    bool WillTouch(const Box& box) const; // on the rest of its way

    OwnRoute& _route;
    engine::Ref<engine::Body> _obstacle;
    engine::Vector3 _obstaclePlace; // when it began to look
    std::unique_ptr<TightWay> _search;
    engine::Vector3 _lookedFrom; // its rear axle, when it began to look,
    float _spare = 0.0f;         // metres that it wants to keep beside it,
    float _spareHere = 0.0f;     // and metres that were free beside it
    std::vector<TightWay::Pose> _way;
    std::size_t _at = 0;      // the pose that lies behind it
    bool _isUnderWay = false; // it has left its place
    bool _isShut = false;
    float _stuckFor = 0.0f; // seconds
    Wish _wish;

    // Itself and what it tows, metres from the rear axle and from the hitch.
    float _nose = 0.0f, _tail = 0.0f, _halfWidth = 0.0f, _wheelBase = 0.0f;
    float _hitch = 0.0f, _trailerMiddle = 0.0f;
    engine::Vector2 _trailerHalf; // across and along; 0 for none

    std::vector<engine::Vector3> _line; // its route here
    float _goal = 0.0f;                 // metres along that
    float _left = 0.0f, _right = 0.0f;  // metres of road beside it,
    float _ownRight = 0.0f;             // and without those of the other half
    std::unordered_map<std::int64_t, float> _ground;

    static inline std::vector<TightPass*> _underWay; // the earliest first
    static inline engine::Ref<engine::Body> _known;  // whom the last one has passed,
    static inline engine::Vector3 _knownPlace;       // and where he stood
};

} // namespace ai_vehicles
