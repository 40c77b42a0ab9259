#pragma once
// UtilityPedestrian: somebody in the street. He strolls along the footpaths, sits down on a bench, has a tea, waits at
// red lights, and steps aside for others, whatever is worth most to him at the moment. Some lead a child by the hand,
// or go in pairs.
//
// The traffic spawn system lets him come and go; PedestrianTemplates.cpp makes one of each figure.

#include "game/foundation/ai/UtilityAIController.h"
#include "game/foundation/grid/IGridEntity.h"
#include "game/people/figures/Figures.h"
#include "game/people/street/PedElements.h"
#include "game/people/street/PedProfile.h"
#include "game/people/street/PedSensorManager.h"
#include "game/people/street/PedVoice.h"
#include "game/traffic/movers/IMover.h"
#include "game/traffic/spawning/IAgent.h"

namespace people {

class UtilityPedestrian : public foundation::UtilityAIController,
                          public traffic::IMover,
                          public traffic::IAgent,
                          public traffic::IStuckDespawn,
                          public traffic::IDistanceCullExempt,
                          public IPedSensorTarget,
                          public foundation::IGridEntity {
    COMPONENT(UtilityPedestrian, UtilityAIController)

public:
    int _pedType = 0;
    Figure _figure = Figure::Clerk;
    PedGender _gender = PedGender::Unspecified;
    PedAge _age = PedAge::Adult;
    bool _canBeGuardian = false; // may lead a child
    float _walkSpeed = 1.4f;     // m/s, as the figure's feet go when it knows that
    float _runSpeed = 3.5f;
    float _oldWalkScale = 0.75f; // of the speed of old people
    float _radius = 0.3f;        // metres
    bool _enableAvoidance = true;
    bool _obeyCrossings = true;
    engine::Ref<PedProfile> _profile; // where nobody gives out others
    engine::Ref<PedAnimatorBase> _animator;
    engine::Ref<PedVoice> _pedVoice;

    FIELDS(_pedType, _figure, _gender, _age, _canBeGuardian, _walkSpeed, _runSpeed, _oldWalkScale, _radius,
           _enableAvoidance, _obeyCrossings, _profile, _animator, _pedVoice)

    PedGender GetGender() const { return _gender; }
    PedAge GetAge() const { return _age; }
    int GetSpawnWaypointId() const { return SpawnWaypointId; }
    // Where vehicles drive, or about to step there.
    bool IsOnRoad() const;
    // Whoever strolls or idles has time for a chat.
    bool MayTalk() const;

    // --- Whom he leads: UtilityPedestrianWards.cpp ---

    engine::Ref<UtilityPedestrian> GetGuardian() const { return _guardian; }
    engine::Ref<UtilityPedestrian> GetWard() const { return _ward; }
    bool CanBeGuardian() const { return _canBeGuardian && _age != PedAge::Child; }
    // Girls only go with women.
    static bool GenderMayLead(PedGender guardian, PedGender child);
    bool CanGuard(const engine::Ref<UtilityPedestrian>& child) const;
    bool TryTakeWard(const engine::Ref<UtilityPedestrian>& child);
    // Two grown-ups who go together.
    bool TryTakeCompanion(const engine::Ref<UtilityPedestrian>& friendly);
    // Whoever comes with somebody is at his side from the first picture on.
    void AppearBeside(const UtilityPedestrian& other);
    static void ResetGuardianStatics() { s_guardians.clear(); }

    // --- For those who let him come and go ---

    int GetAgentType() const override { return _pedType; }
    void OnSpawned(const traffic::RuntimeWaypoint& spawnWaypoint, engine::Ref<engine::SceneObject> player) override;
    void OnDespawned() override;
    bool WantsDespawn() const override;
    bool ExemptFromDistanceCull() const override { return static_cast<bool>(_guardian); }

    // --- For those who move him ---

    int GetMoverId() const override { return GetInstanceId(); }
    engine::SceneObject& GetTransform() const override { return GetObject(); }
    float GetMaxSpeed() const override { return _walkSpeed * _ageSpeedScale * _speedMul; }
    float GetRadius() const override { return _ghostTime > 0 ? 0.5f * _radius : _radius; }
    bool AvoidanceEnabled() const override { return _enableAvoidance; }
    int GetCompanionId() const override { return _walkingBeside && _guardian ? _guardian->GetMoverId() : 0; }
    bool AvoidanceImmovable() const override;
    bool MindsVehicles() const override { return _isAlive && _pedestrianContextElement->IsOnRoad; }

    // --- For those who look around for him ---

    void SetDistanceToPlayerSqr(float squaredDistance) override { DistanceToPlayerSqr = squaredDistance; }
    engine::Vector3 GetSensorPosition() const override { return GetObject().GetPosition(); }
    engine::SceneObject& GetSensorTransform() const override { return GetObject(); }
    void OnSensorUpdate(const PedSensorResult& result) override;
    void OnThreat(float level, engine::Vector3 position) override;

    int GetEntityId() const override { return GetMoverId(); }
    foundation::GridEntityType GetEntityType() const override { return foundation::GridEntityType::Pedestrian; }
    foundation::GridMobilityType GetMobilityType() const override { return foundation::GridMobilityType::Dynamic; }
    engine::Vector3 GetWorldPosition() const override { return GetObject().GetPosition(); }
    void OnGridPositionChanged(foundation::GridCell /*cell*/) override {}

protected:
    bool IsAISuspended() const override { return _age == PedAge::Child || _guardian; }
    void OnPathComplete() override;
    void PreUpdate(float deltaTime) override;
    void PostUpdate(float deltaTime) override;
    bool Steer(float deltaTime, engine::Vector3& velocity) override;
    std::optional<engine::Vector3> GetGaze() const override;

private:
    void WhenCreated();
    void WhenEnabled();
    void WhenDisabled() override;
    void ChooseSpeeds();
    void CreateElements(int waypoint);
    void MeetBlocker(float deltaTime);
    void CalmDown(float deltaTime);
    void SettleDown(engine::Vector3& velocity);
    void GetUp(float deltaTime, engine::Vector3& velocity);
    void LeaveRoad();
    void ShowOnRoad();
    int FindWaypointToGoOnFrom() const;

    // UtilityPedestrianWards.cpp
    void BeginAlone(int waypoint);
    void PartFromAll();
    void Join(UtilityPedestrian& ward);
    void KeepTogether(float deltaTime);
    void TalkToGuardian();
    void WaitForGuardian(float deltaTime);
    void FollowGuardian(float deltaTime, float distance);
    void CopyPath(const UtilityPedestrian& guardian);
    void CatchUpWithStanding(float distance);
    engine::Vector3 GetPlaceBeside(const UtilityPedestrian& other) const;
    bool IsInTheWay(engine::Vector3 place, const engine::SceneObject& leader) const;
    void ChoosePlaceBeside(const UtilityPedestrian& other);
    bool MayStay(engine::Vector3 way) const;
    void WalkBeside(float deltaTime, engine::Vector3& velocity);

    engine::Ref<PedestrianContextElement> _pedestrianContextElement;
    engine::Ref<PedestrianThreatElement> _pedestrianThreatElement;
    engine::Ref<PedestrianAnimationElement> _pedestrianAnimationElement;
    engine::Ref<PedVoiceElement> _pedVoiceElement;
    engine::Ref<PedProfile> _activeProfile;
    bool _isAlive = false; // between its coming and going
    int SpawnWaypointId = -1;
    float DistanceToPlayerSqr = -1.0f;

    float _speedMul = 1.0f; // in this frame
    float _ageSpeedScale = 1.0f;
    float _runSpeedMultiplier = 2.2f;

    // Seconds.
    float _blockedTime = 0.0f;   // for which somebody has stood in his way
    float _ghostTime = 0.0f;     // for which he still squeezes past others
    float _ghostCooldown = 0.0f; // until he may again
    float _startledTime = 0.0f;  // for which he still shies away

    engine::Ref<UtilityPedestrian> _guardian;
    engine::Ref<UtilityPedestrian> _ward;
    bool _guardianLost = false;
    float _orphanTime = 0.0f;  // seconds
    float _repathTimer = 0.0f; // seconds
    int _followGoal = noRoute; // the end of the path that he copied
    std::size_t _followLength = 0;
    bool _walkingBeside = false;
    engine::Vector3 _besideGuardian; // where he walks, seen from the guardian
    float _nextLookForPlace = 0.0f;  // seconds

    static constexpr int noRoute = std::numeric_limits<int>::min();
    static inline std::vector<engine::Ref<UtilityPedestrian>> s_guardians;
};

} // namespace people
