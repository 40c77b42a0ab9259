#pragma once
// RideDriver: drives the bus of a ride where its driver is to go, lane by lane, and farther as tiles come: while the
// player watches it, and for tests, pictures and measurements. It keeps to the speed limits, indicates turns, waits
// behind others and at red lights, lets in whose lane ends, looks beside itself before it changes lanes, overtakes who
// is slower, waits before hairpins until another bus is out of them, gets round what stands in its lane, with its
// indicator, and backs off from what it touches. Its headlamps shine when those of others do, and its wipers run in the
// rain.
//
//   RideDriver& driver = RideDriver::TakeWheel();
//   driver.SetResting(true);                     // until people are in

#include "engine/vehicle/VehicleLights.h"
#include "game/gameflow/ride/RouteDriver.h"
#include "game/gameflow/ride/StopLines.h"
#include "game/gameflow/ride/WayOut.h"

#include <functional>
#include <memory>
#include <optional>
#include <string_view>

namespace engine {
class Body;
class Collider;
struct Bounds;
} // namespace engine

namespace people {
class UtilityPedestrian;
}

namespace gameflow {

class RideDriver : public RouteDriver {
    COMPONENT(RideDriver, RouteDriver)

public:
    std::string DescribeWay() const;                            // what it has before it
    std::string_view GetObstacle() const { return _clear.end; } // what it has to wait for next: "a red light"

    // Of the ride's bus; throws without one.
    static RideDriver& TakeWheel();
    // To the player, with the indicator off. A moving bus keeps its lane and brakes for whoever is ahead until he
    // steers anew, has held the wheel for a second, or has had time to look at a straight road. For so long it gets no
    // faster by itself. It doesn't brake against him once he steps on the throttle.
    void GiveBack();
    bool HasWheel() const { return IsActiveAndEnabled() && !_isHandingOver; }
    // Somebody is so close before its nose that one doesn't see him from behind it.
    bool HidesLead() const;

    // What the player himself does with wheel and pedals.
    engine::VehicleInputValues AskPlayer() const;

    static engine::SceneObject& GetBus(); // of the ride; throws without one

    // Drives somewhere else than the ride leads to; without a place it follows the ride again.
    void SetErrand(std::optional<engine::Vector3> place) { _errand = place; }

    // Beside its lane, as at a shelter; without a place it drives on. False when it is too late to do so gently.
    bool HaltAt(std::optional<engine::Vector3> place);
    bool HasHalted() const; // there

    // Feet off the pedals.
    void SetResting(bool isResting) { _isResting = isResting; }

    float GetThrottle() override;
    float GetBrake() override;
    int GetShiftInto() override { return HasWheel() ? RouteDriver::GetShiftInto() : noGear; }
    bool GetEngineStartStop() override { return HasWheel() && RouteDriver::GetEngineStartStop(); }
    bool GetLeftBlinker() override;
    bool GetRightBlinker() override;

protected:
    float GetNextHalt() const override { return std::min(RouteDriver::GetNextHalt(), _clear.until); }
    void HoldWheel() override;
    void WhenWedged() override;
    bool IsFreeBehind() const override;
    engine::Vector3 GetLane(float distance) const override;

private:
    static constexpr float asideWay = 20.0f;  // metres that it takes to get beside its lane
    static constexpr float standstill = 0.3f; // m/s
    static constexpr float besideOwn = 3.5f;  // metres to the next lane

    void EachFrame();
    bool IsHeld() const; // by its driver, or by an open door
    void TakeGears(bool isTaken) const;
    float GetNose() const;
    float GetShift(float ahead) const;
    float FindBoom() const;
    void PayToll();
    void KeepToSpeedLimit();
    bool IsAstray() const;

    // --- Its way ---

    void FindWay(engine::Vector3 destination);
    bool TryFindWay(engine::Vector3 destination);
    void BeginAnew(); // the bus was put elsewhere
    void HandleRoadsChanged();

    int _lastWaypoint = -1; // of the way
    bool _isWayClosed = false;
    double _nextSearch = 0.0; // game time
    engine::Vector3 _destination;
    std::optional<engine::Vector3> _errand;
    bool _isResting = false;
    double _tookWheelAt = -engine::infinity; // game time

    // --- A halt beside its lane: RideDriverHalts.cpp ---

    void PullOver();
    bool StandsAtHalt() const; // perhaps still in its lane

    std::optional<engine::Vector3> _haltPlace;
    std::optional<engine::Vector3> _missedHalt; // nobody has let it in
    float _halt = engine::infinity;             // metres along the way
    bool _isPullingOver = false;                // or it stands there
    float _pullsOverBy = 0.0f;                  // metres to the right of its lane

    // --- Indicators, headlamps and wipers ---

    // Of something that the player may have switched on already.
    struct Need {
        bool isThere = false;
        bool isMetHere = false; // and not by him
    };

    void Indicate();
    void StopIndicating();
    int FindSide() const;
    int FindSideOfRoad() const;
    static void Meet(Need& need, bool isThere, bool isMet, const std::function<void(bool)>& switchIt);
    void SwitchHeadlamps();
    void SwitchWipers();

    int _side = 0; // to which it indicates: -1 left, 1 right
    bool _hasIndicated = false;
    Need _light;
    Need _wipers;

    // --- Others: RideDriverAmongOthers.cpp, and RideDriverInHairpins.cpp ---

    struct Lead {
        float distance = engine::infinity; // metres along the way
        float speed = 0.0f;                // m/s
        bool isFixed = false;              // it will never drive on
        engine::Ref<engine::SceneObject> who;
    };

    struct ClearWay {
        float until = engine::infinity; // metres along the way
        std::string_view end = "nothing";
    };

    ClearWay FindClearWay() const;
    Lead FindLead(float aside, float reach) const;
    engine::Ref<engine::Collider> FindSomebody(engine::Vector3 place, engine::Vector3 way, float length) const;
    bool CutsIn(const engine::Body& other) const;
    bool CanLetIn(float ahead) const;
    bool WalksIntoWay(const people::UtilityPedestrian& person, engine::Vector3 place, engine::Vector3 way) const;
    float FindGap(float aside) const;
    engine::Vector3 FindWayOf(engine::Vector3 other, engine::Vector3 velocity) const;
    float FindTouch(const engine::Bounds& other, engine::Vector3 velocity, float aside) const;
    bool IsCutOff(const engine::Bounds& other, const engine::Body& body) const;
    float FindMerge() const;
    float FindMerge(const engine::Body& other) const;
    float GetTimeTo(float room) const;
    bool HaltsOnItsOwn(const Lead& other) const;
    bool HasGivenUpLead() const;
    void PassObstacles();
    float GetRoomForOncoming(float aside, float ahead) const;
    bool TryPass(float aside, float ahead, float room);
    bool FindWayPast(bool isGivenUp);
    bool StandsSomebodyBeside() const;
    void PassWhoStandsBeside();
    bool IsClearOfLines(float ahead) const;
    float GetAside(float wanted, float ahead) const;
    bool IsRoad(float aside, float length) const;
    float FindMeeting() const;
    static void KeepLeftInHairpins(std::vector<engine::Vector3>& places);

    StopLines _lines;
    Lead _lead;
    ClearWay _clear;
    float _gap = engine::infinity; // metres to where it would touch somebody beside it
    float _waited = 0.0f;          // seconds
    float _heldUpFor = 0.0f;       // seconds since it last drove on, short moves included
    float _haltsFor = 0.0f;        // seconds that somebody stands alone before it
    float _givenUpFor = 0.0f;      // seconds
    double _nextLook = 0.0;        // for a way past whoever has made it wait; game time
    // Metres to the right of the lane, where something stands in it, or while it overtakes.
    float _aside = 0.0f;
    float _wantedAside = 0.0f;
    float _backAt = 0.0f;       // metres along the way
    bool _passesBeside = false; // it drives past whoever stands beside it, up to there
    double _nextTry = 0.0;      // to do so; game time

    // --- Past those who are slower, over the lane beside theirs: RideDriverOvertaking.cpp ---

    void Overtake();
    void WatchLead();
    float GetNotice(float speed) const;
    bool WantsToOvertake() const;
    float GetWayPast(const Lead& other, float pace) const;
    bool IsAwayFromJunctions() const;
    bool WaitsToBeLetIn() const;
    bool CanOvertakeOn(float aside) const;
    bool HasRoomBehind(const Lead& other) const;
    void ComeBack();
    bool ChangesTo(float aside) const;
    void KeepLane();
    bool MustComeBack() const; // the lane beside its own ends there
    bool IsWorthPassing(const Lead& next) const;
    void MoveOver(float aside);
    bool HasLane(float ahead, float aside) const;
    float FindLaneEnd(float aside, float reach) const;
    bool IsFreeBeside(float aside) const;

    bool _isOvertaking = false;
    float _backBefore = engine::infinity;      // metres along the way; the lane beside ends there
    double _movesOverFrom = 0.0;               // game time; until then it only indicates. 0 for what stands in its lane
    double _wantsPastSince = engine::infinity; // whoever is ahead hasn't got faster since then
    float _slowestLead = 0.0f;                 // m/s; so slow was he meanwhile
    double _staysUntil = 0.0;                  // in its lane; game time
    double _nextGlance = 0.0;                  // for room

    // --- Away from what it touches: RideDriverGettingOut.cpp ---

    bool IsAtWall() const;
    void LookForWayOut();
    void SearchWayOut();
    void GetOut();
    void FollowWayOut();
    bool IsPastIt() const;

    std::unique_ptr<WayOut> _wayOut;     // while it looks for one, and follows it
    bool _isOnWayOut = false;            // it has backed up, and drives on
    engine::Ref<engine::Body> _heldUpBy; // whom it waits for meanwhile: he may drive on
    float _atWallFor = 0.0f;             // seconds
    engine::Vector3 _triedAt;
    int _tries = 0; // there

    // --- The player who takes the wheel again: RideDriverHandOver.cpp ---

    bool HasPlayerTakenOver();
    bool DrivesOn() const;
    bool BrakesAnew() const;
    bool TurnsWheel(float hisSteering) const;
    void LetGo();

    bool _isHandingOver = false;
    bool _isFootStillDown = false;  // on the throttle, from before
    bool _isHandStillOn = false;    // the wheel, from before
    bool _isBrakeStillDown = false; // since he took the wheel: it holds the bus
    float _speedThen = 0.0f;        // m/s; it doesn't get faster meanwhile
    engine::IndicatorState _indicatorsThen{};
    double _handOverUntil = 0.0; // game time
    double _steersSince = 0.0;
};

} // namespace gameflow
