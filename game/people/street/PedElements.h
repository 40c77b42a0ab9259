#pragma once
// What a pedestrian knows: where he is in what he does, how he feels, and what is around him. Each life has a new set
// of these elements; actions write to them, considerations read them.

#include "game/foundation/ai/AIContext.h"
#include "game/people/street/PedAnimatorBase.h"
#include "game/people/street/PedTypes.h"
#include "game/traffic/movers/IMover.h"

#include <optional>

namespace people {

class PedProfile;
class PedVoice;
struct PedSensorResult;

class PedestrianContextElement : public foundation::AbstractAIElement {
public:
    PedestrianContextElement(foundation::AIContext& context, int moverId, int waypoint)
        : AbstractAIElement(context), CurrentWaypointId(waypoint), _moverId(moverId) {}

    int CurrentWaypointId;           // the last one that he reached
    bool DestinationReached = false; // the end of his last path
    float IdleTimer = 0.0f;          // seconds for which he has only been idle
    PedState State = PedState::Idle;
    bool IsOnRoad = false;      // where vehicles drive, or about to step there
    engine::Vector3 GazeTarget; // what he looks at while he stands
    bool HasGaze = false;
    // Where he sits or stands while he is at a place, beside the footpath.
    struct Rest {
        engine::Vector3 position;
        engine::Quaternion facing;
        float depth = 0.0f; // metres before it, from where he sits down

        engine::Vector3 GetFront() const { return position + facing * engine::Vector3{0, 0, depth}; }
    };
    std::optional<Rest> Resting;
    bool IsThere = false;   // before his seat
    bool IsSettled = false; // and has turned to where he looks
    float GettingUp = 0.0f; // seconds until he stands; nobody walks before that

    int GetMoverId() const { return _moverId; }
    void LookAt(engine::Vector3 place) {
        GazeTarget = place;
        HasGaze = true;
    }
    void ClearGaze() { HasGaze = false; }
    void OnDestinationReached() { DestinationReached = true; }

    void Update(float deltaTime) override { IdleTimer = State == PedState::Idle ? IdleTimer + deltaTime : 0.0f; }
    void Reset() override;

private:
    int _moverId;
};

class PedestrianMovementElement : public foundation::AbstractAIElement {
public:
    PedestrianMovementElement(foundation::AIContext& context, traffic::IMover& mover)
        : AbstractAIElement(context), _mover(&mover) {}

    // Whether the way between two waypoints leads over a road.
    static bool IsCrossing(int from, int to);
    // A walk of so many waypoints. False when nothing leads on from there.
    bool TrySetRandomPath(int fromWaypoint, int minLength, int maxLength);
    // The shortest way to a waypoint; it ends beside it when a place is given.
    bool TrySetDestination(int waypoint, std::optional<engine::Vector3> place = {});
    // To the place itself, by the waypoints in between.
    bool TrySetDestinationWorld(engine::Vector3 place);
    // Straight there, from the middle of a road.
    bool TrySetNearestFootpath();
    void Stop();

    void Reset() override { Stop(); }

private:
    engine::Ref<traffic::IMover> _mover;
};

class PedestrianAnimationElement : public foundation::AbstractAIElement {
public:
    PedestrianAnimationElement(foundation::AIContext& context, engine::Ref<PedAnimatorBase> animator)
        : AbstractAIElement(context), _animator(animator) {}

    void SetLocomotion(float value);
    void SetCustomAction(bool isOn);
    void SetTalk(bool isOn);
    void Greet();
    // What he does while he stands or sits: one of the switches of `animations`; 0 ends it.
    void SetPastime(int parameter);

    void Reset() override { SetPastime(0); }

private:
    engine::Ref<PedAnimatorBase> _animator; // none for whoever can't be seen
    int _pastime = 0;
};

class PedVoiceElement : public foundation::AbstractAIElement {
public:
    PedVoiceElement(foundation::AIContext& context, engine::Ref<PedVoice> voice)
        : AbstractAIElement(context), _voice(voice) {}

    bool Say(PedLineCategory category); // false for whoever has no voice, too

private:
    engine::Ref<PedVoice> _voice;
};

// All levels are 0..1, and all rates so much a second.
class PedestrianNeedsElement : public foundation::AbstractAIElement {
public:
    using AbstractAIElement::AbstractAIElement;

    float Hunger = 0.0f;
    float Thirst = 0.0f;
    float Energy = 1.0f;
    float Stress = 0.0f;
    float Health = 1.0f;
    bool HasMedkit = false;
    bool HasCigarette = false;
    float HungerRate = 0.002f;
    float ThirstRate = 0.003f;
    float EnergyDrainRate = 0.001f;
    float StressRate = 0.0015f;

    void ApplyProfile(const engine::Ref<PedProfile>& profile); // none changes nothing
    void Randomize();

    void Update(float deltaTime) override;
    void Reset() override;
};

// Dangers, company, work, and the places around him: waypoints, or -1.
class PedestrianThreatElement : public foundation::AbstractAIElement {
public:
    using AbstractAIElement::AbstractAIElement;

    float ThreatLevel = 0.0f; // 0..1
    engine::Vector3 ThreatPosition;
    AlertState alertState = AlertState::Calm;
    int HidingSpotWaypointId = -1;
    bool CanFight = false;

    float SocialUrge = 0.0f; // 0..1
    float SocialUrgeRate = 0.0025f;
    engine::Ref<engine::SceneObject> ConversationTarget; // the nearest person
    bool IsInConversation = false;
    bool IsPlayerNearby = false;
    engine::Vector3 PlayerPosition;
    bool HasNearbyNPC = false;

    int NearbyBenchWaypointId = -1;
    int NearbyWallWaypointId = -1;
    int FoodSourceWaypointId = -1;
    int DrinkSourceWaypointId = -1;
    int ShopWaypointId = -1;
    bool NearbyInterestingObject = false;
    engine::Vector3 InterestPoint;

    PedJobType JobType = PedJobType::None;
    bool IsOnDuty = false;
    float DutyLeft = 0.0f; // seconds until he has a break, or until that is over
    std::vector<int> PatrolWaypointIds;
    int CurrentPatrolIndex = 0;
    int DeliveryDestinationId = -1;
    int WorkplaceWaypointId = -1;

    bool NearbyBenchExists() const { return NearbyBenchWaypointId >= 0; }
    bool NearbyWallExists() const { return NearbyWallWaypointId >= 0; }
    bool NearbyShopExists() const { return ShopWaypointId >= 0; }

    void ApplyProfile(const engine::Ref<PedProfile>& profile); // none changes nothing
    void Randomize();
    void TakeOver(const PedSensorResult& sensed);
    // Shops and stalls that he comes by are where he works, brings things, or keeps watch.
    void FindWork();

    void Update(float deltaTime) override;
    void Reset() override;
};

} // namespace people
