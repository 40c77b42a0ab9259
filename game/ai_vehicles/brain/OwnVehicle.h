#pragma once
// OwnVehicle: the vehicle as its driver feels it: where it is, how big it is, how it brakes and turns, what its senses
// tell, and who is near.

#include "engine/physics/Physics.h"
#include "game/ai_vehicles/brain/DriverConstants.h"
#include "game/ai_vehicles/brain/DriverSettings.h"
#include "game/ai_vehicles/brain/VehicleBlackboard.h"
#include "game/ai_vehicles/brain/VehicleSituationEvaluator.h"
#include "game/foundation/ai/BehaviourTree.h"
#include "game/foundation/grid/GridQueries.h"

#include <array>
#include <span>

namespace ai_vehicles {

class PhysicsVehicleController;
class VehicleSensor;

using engine::Body;
using engine::Quaternion;
using engine::Ref;
using engine::Vector3;
using foundation::NodeStatus;
using vehicle::DrivingIntent;
using vehicle::IntentPriority;

class OwnVehicle : protected DriverConstants {
public:
    OwnVehicle(const DriverSettings& settings, VehicleBlackboard& blackboard) : _settings(settings), _bb(blackboard) {}
    OwnVehicle(const OwnVehicle&) = delete;
    OwnVehicle& operator=(const OwnVehicle&) = delete;

    const DriverSettings& GetSettings() const { return _settings; }
    VehicleBlackboard& GetBlackboard() const { return _bb; }

    void SetController(Ref<PhysicsVehicleController> controller);
    void SetSensor(Ref<VehicleSensor> sensor);
    bool HasController() const { return _hasController; }
    const Ref<PhysicsVehicleController>& GetController() const { return _controller; }
    bool HasSensor() const { return _hasSensor; }
    const Ref<VehicleSensor>& GetSensor() const { return _sensor; }
    // Looked for when its speed is first needed.
    bool HasBody() const { return _hasBody; }
    const Ref<Body>& GetBody() const { return _body; }
    VehicleId GetVehicleId() const;
    // The same for `traffic`, which knows no vehicles.
    int GetAgentId() const { return static_cast<int>(GetVehicleId()); }

    // --- Where it is ---

    // During a tick the pose stands still, whatever the body does.
    void BeginTickPose();
    void HoldPose(Vector3 position, Quaternion rotation);
    void EndTickPose() { _poseCached = false; }
    Vector3 GetPosition() const; // of the front axle
    Quaternion GetBodyRotation() const;
    Vector3 GetBodyForward() const;
    Vector3 GetBodyRight() const;

    // --- How big it is ---

    float BodyHalfWidth() const;
    float BodyHalfLength() const;
    float OwnLength() const;
    float AxleAheadOfCentre() const;

    // --- How it brakes and turns ---

    float BrakingDeceleration() const;          // m/s² of the full brake
    float BrakeNoticeDistance(float gap) const; // metres in which it stops in comfort, and `gap` before something
    // Metres in which somebody who comes closer so fast gets as slow as the one before him, and keeps a gap.
    float BrakeGap(float closingSpeed, float deceleration) const;
    float MinTurnRadius() const;
    bool UnreachableForward(Vector3 point) const; // within the circles that it can't turn into
    // Whether it gets past a lead who stands `forwardRoom` ahead, with his middle `lateralGap` aside. `turned` is how
    // far it looks away from his line already, in radians.
    bool CanSteerClear(float forwardRoom, float lateralGap, float leadHalfWidth, float turned = 0) const;
    float ForwardRoomToClear(float lateralGap, float leadHalfWidth, float turned = 0) const; // that takes at least

    void WaitAt(Vector3 line, const char* reason);
    // In this tick it stands because it has to, not because it is stuck.
    void NoteControlStop() { _bb.Recovery.StopIsControl = true; }
    float GetStopLineGap() const; // from the front axle

    // --- What it senses ---

    void LookAround();
    void JudgeSituation(); // what the lead means
    bool RearIsClear() const;
    std::span<const foundation::NearbyEntityHit> GetStoredNeighbours() const;
    int GetNeighbourTotal() const { return _neighbourTotal; } // also those not stored; -1 when nobody has counted
    int GetNeighbourStride() const { return _neighbourStride; }
    bool NeighbourNear(Vector3 center, float radius) const;
    // The first vehicle that a thin box as wide as this one meets, but for the one that is being passed.
    bool SweepForVehicle(Vector3 from, Vector3 direction, float length, const Ref<Body>& passed, engine::Hit& hit,
                         bool withPlayer = false) const;

    // --- Others ---

    static bool BodyMoving(const Ref<Body>& body);
    static Vector3 BodyVelocity(const Ref<Body>& body);
    static bool PartOf(const Ref<Body>& body, const Ref<Body>& vehicle); // as its trailer
    static float HalfExtentAlong(const Ref<Body>& body, Vector3 direction, float fallback);
    static bool TryNeighbourBody(int entityId, Ref<Body>& body);
    static bool TryPlayerBody(Ref<Body>& body);
    static bool Indicates(const Ref<Body>& player); // to one side, as one who wants to drive on
    static bool WantsOut(const Ref<Body>& player);  // from the kerb, or from a stand
    // As of the last `TryPlayerBody`.
    static const Ref<engine::SceneObject>& GetPlayer() { return s_playerTf; }
    static engine::Vector2 GetPlayerHalf() { return s_playerHalf; } // half width, half length

private:
    float CurrentSpeed(); // m/s; also takes down the velocity
    int BodyInstanceId();
    bool HeldAtStopLine(Vector3 stopPosition, float gap) const;
    static void CachePlayer(const Ref<engine::SceneObject>& player);

    const DriverSettings& _settings;
    VehicleBlackboard& _bb;
    VehicleSituationEvaluator _situation;

    Ref<PhysicsVehicleController> _controller;
    bool _hasController = false;
    Ref<VehicleSensor> _sensor;
    bool _hasSensor = false;
    Ref<Body> _body;
    bool _hasBody = false;

    bool _poseCached = false;
    Vector3 _posCache;
    Vector3 _fwdCache;
    Vector3 _rightCache;
    Quaternion _rotCache;

    std::array<foundation::NearbyEntityHit, 8> _neighbourBuf{};
    int _neighbourTotal = -1;
    int _neighbourStride = 1; // frames between two scans
    mutable std::array<engine::Hit, 8> _sweepHits{};

    static inline Ref<engine::SceneObject> s_playerTf;
    static inline Ref<Body> s_playerRb;
    static inline engine::Vector2 s_playerHalf;
};

} // namespace ai_vehicles
