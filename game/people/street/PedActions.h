/*
 * Offers the actions that a pedestrian can carry out, in two shapes. Those built on PedActionBase
 * alone bring their own StartAction and UpdateAction. Those built on PedErrand leave the running
 * to it and fill in steps such as SetOut, GetDoing, Arrive, DoMore, IsDone and Finish. Both work
 * on elements that belong to the pedestrian, such as `_needs` and `_threat`, so what an action
 * writes there changes what the considerations read afterwards. Talking goes through
 * TalkingPedAction, which holds what starting a conversation and gossiping have in common.
 */
#pragma once
// All that people of the street do of their own accord. What each is worth stands in content/People/StreetActions.json.

#include "game/foundation/events/EventBus.h"
#include "game/people/street/PedActionBase.h"
#include "game/people/street/PedConversationBoard.h"

namespace people {

// What others may listen to; with the pedestrian's MoverId.
struct PedEventKeys {
    using Key = foundation::EventKey<int>;
    // The text makes the key, so a listener that builds the same key by name has to spell it the
    // same way.
    static inline const Key Fight = Key::FromName("Ped.Fight");
    static inline const Key Alert = Key::FromName("Ped.Alert");
    static inline const Key Trade = Key::FromName("Ped.Trade");
    static inline const Key HelpRequest = Key::FromName("Ped.HelpRequest");
    static inline const Key Delivered = Key::FromName("Ped.Delivered");
};

// --- On the way: Walks.cpp ---

// Strolls along the footpaths. Ends early when he passes something that he wants.
class WanderPedAction : public PedActionBase {
    COMPONENT(WanderPedAction, PedActionBase)

public:
    bool StartAction(foundation::AIContext& context) override;
    void UpdateAction(foundation::AIContext& context) override;

private:
    // A moment and not a span. In double it still tells small steps apart after the clock has run
    // for long, where a float gets coarse.
    double _nextTemptation = 0.0; // on the game's clock
    double _longEnough = 0.0;
};

class FleePedAction : public PedActionBase {
    COMPONENT(FleePedAction, PedActionBase)

public:
    // Lower than the 0.3 at which HidePedAction is done: at a threat of 0.25 somebody in hiding is
    // through, while this limit isn't reached yet.
    static constexpr float SafeThreatLevel = 0.2f;

    bool StartAction(foundation::AIContext& context) override;
    void UpdateAction(foundation::AIContext& context) override;

private:
    bool RunOn();
};

// Steps aside for whoever asks for it.
class GiveWayPedAction : public PedActionBase {
    COMPONENT(GiveWayPedAction, PedActionBase)

public:
    static constexpr float SidestepDistance = 1.5f; // metres
    // Twice as long as PedBlackboard keeps a request, which is 3 seconds, so the request may be
    // forgotten while this time still runs.
    static constexpr float GiveWayTimeout = 6.0f;   // seconds

    bool StartAction(foundation::AIContext& context) override;
    void UpdateAction(foundation::AIContext& context) override;
    void StopAction(foundation::AIContext& context) override;

private:
    engine::Vector3 ChooseSide(engine::Vector3 asker) const;

    float _timer = 0.0f; // seconds
};

class PatrolPedAction : public PedActionBase {
    COMPONENT(PatrolPedAction, PedActionBase)

public:
    bool StartAction(foundation::AIContext& context) override;
    void UpdateAction(foundation::AIContext& context) override;

private:
    bool GoOn();
};

// --- Where he stands: Pastimes.cpp ---

class IdlePedAction : public PedErrand {
    COMPONENT(IdlePedAction, PedErrand)

protected:
    Doing GetDoing() const override;
};

class LookAroundPedAction : public PedErrand {
    COMPONENT(LookAroundPedAction, PedErrand)

protected:
    Doing GetDoing() const override { return {.seconds = {3, 8}, .isPolite = true}; }
    // No time left over from a look at an earlier place carries over into this one.
    void Arrive() override { _nextLook = 0.0f; }
    void DoMore(float deltaTime) override;

public:
    void StopAction(foundation::AIContext& context) override;

private:
    float _nextLook = 0.0f; // seconds
};

class SmokePedAction : public PedErrand {
    COMPONENT(SmokePedAction, PedErrand)

protected:
    Departure SetOut() override;
    Doing GetDoing() const override;
    void Finish() override;
};

class GreetPlayerPedAction : public PedErrand {
    COMPONENT(GreetPlayerPedAction, PedErrand)

public:
    // Between two directions of unit length, a dot product of 0.1 is an angle of about 84 degrees,
    // so nearly the whole half in front counts.
    static constexpr float FrontDot = 0.1f;

    void StopAction(foundation::AIContext& context) override;

protected:
    Departure SetOut() override;
    // Both ends of the range are equal, so the greeting has a fixed length, unlike the 3 to 8
    // seconds of looking around.
    Doing GetDoing() const override { return {.seconds = {3, 3}}; }
    void Arrive() override;
    void DoMore(float deltaTime) override;
};

class HealPedAction : public PedErrand {
    COMPONENT(HealPedAction, PedErrand)

protected:
    Departure SetOut() override;
    Doing GetDoing() const override { return {.seconds = {5, 5}}; }
    void Finish() override;
};

class SleepPedAction : public PedErrand {
    COMPONENT(SleepPedAction, PedErrand)

public:
    int _shelterWaypointId = -1; // -1 takes a bench
    FIELDS(_shelterWaypointId)

protected:
    Departure SetOut() override;
    Doing GetDoing() const override;
    void DoMore(float deltaTime) override;
    // Either part is enough. Somebody whose energy sticks at 0.99 would sleep on for good without
    // the second one, which lets PedErrand end it too.
    bool IsDone() const override { return _needs->Energy >= 1.0f || PedErrand::IsDone(); }
};

// --- Places: Errands.cpp ---

class SitPedAction : public PedErrand {
    COMPONENT(SitPedAction, PedErrand)

protected:
    Departure SetOut() override;
    Doing GetDoing() const override;
};

class RestPedAction : public PedErrand {
    COMPONENT(RestPedAction, PedErrand)

protected:
    Departure SetOut() override;
    Doing GetDoing() const override;
    void DoMore(float deltaTime) override;
    // Doesn't ask PedErrand, so energy alone decides. What DoMore gives back has to outdo the
    // drain in PedestrianNeedsElement::Update, or 0.9 is never reached.
    bool IsDone() const override { return _needs->Energy >= 0.9f; }
};

class LeanOnWallPedAction : public PedErrand {
    COMPONENT(LeanOnWallPedAction, PedErrand)

protected:
    Departure SetOut() override;
    Doing GetDoing() const override { return {.seconds = {10, 30}}; }
};

class InspectObjectPedAction : public PedErrand {
    COMPONENT(InspectObjectPedAction, PedErrand)

public:
    void StopAction(foundation::AIContext& context) override;

protected:
    Departure SetOut() override;
    Doing GetDoing() const override { return {.seconds = {5, 12}}; }
    // Takes the point that PedestrianThreatElement::TakeOver wrote last, which may be another one
    // than when he set out.
    void Arrive() override { _pedCtx->LookAt(_threat->InterestPoint); }
};

class EatPedAction : public PedErrand {
    COMPONENT(EatPedAction, PedErrand)

protected:
    Departure SetOut() override;
    Doing GetDoing() const override;
    // Hunger runs from 0, sated, to 1, and the 0.8 is on that scale. Thirst and stress are
    // relieved through the same call, stress by the smaller 0.5.
    void Finish() override { Relieve(_needs->Hunger, 0.8f); }
};

class DrinkPedAction : public PedErrand {
    COMPONENT(DrinkPedAction, PedErrand)

protected:
    Departure SetOut() override;
    Doing GetDoing() const override;
    void Finish() override { Relieve(_needs->Thirst, 0.8f); }
};

class RelieveStressPedAction : public PedErrand {
    COMPONENT(RelieveStressPedAction, PedErrand)

protected:
    Departure SetOut() override;
    Doing GetDoing() const override;
    void Finish() override { Relieve(_needs->Stress, 0.5f); }
};

// Looks at what there is to buy.
class TradePedAction : public PedErrand {
    COMPONENT(TradePedAction, PedErrand)

protected:
    Departure SetOut() override;
    Doing GetDoing() const override { return {.seconds = {8, 25}}; }
    void Finish() override;
};

class WorkTaskPedAction : public PedErrand {
    COMPONENT(WorkTaskPedAction, PedErrand)

protected:
    Departure SetOut() override;
    Doing GetDoing() const override;
    // Duty ends the work, not the time in GetDoing. PedestrianThreatElement::Update turns duty on
    // and off after 30 to 100 seconds.
    bool IsDone() const override { return !_threat->IsOnDuty; }
};

class DeliverItemPedAction : public PedErrand {
    COMPONENT(DeliverItemPedAction, PedErrand)

protected:
    Departure SetOut() override;
    Doing GetDoing() const override { return {}; }
    void Finish() override;
};

// --- Company: Conversations.cpp ---

class TalkingPedAction : public PedActionBase {
    COMPONENT(TalkingPedAction, PedActionBase)

public:
    void StopAction(foundation::AIContext& context) override;

protected:
    void BeginTalking();
    void EndTalking();
    void Speak(const PedConversation& group, PedLineCategory category);
    bool HasSaidAll(float deltaTime);

    float _left = 0.0f; // seconds that he still talks
    bool _talking = false;

private:
    // PedConversationBoard numbers its groups from 1, so 0 matches none of them.
    int _spokeForSpeakerAt = 0; // the group in whose turn he has spoken
};

// Stops with somebody who comes his way, or joins others.
class StartConversationPedAction : public TalkingPedAction {
    COMPONENT(StartConversationPedAction, TalkingPedAction)

public:
    // Five turns of the 4 seconds that PedConversationBoard gives a speaker.
    static constexpr float ConversationDuration = 20.0f; // seconds
    // TryFindNear on the board measures to the centre of a circle and not to its nearest member,
    // who may stand up to 1.4 metres closer.
    static constexpr float JoinRadius = 4.0f;            // metres

    bool StartAction(foundation::AIContext& context) override;
    void UpdateAction(foundation::AIContext& context) override;

private:
    bool WalkToSlot();

    // A place holds for one count only, as TryGetSlot divides the circle by the members: the
    // second of two stands half way round, the second of three a third of the way.
    int _slotForCount = 0; // members when he was given his place
};

// Goes on when most has been said.
class GossipPedAction : public TalkingPedAction {
    COMPONENT(GossipPedAction, TalkingPedAction)

public:
    static constexpr float GossipDuration = 15.0f; // seconds

    bool StartAction(foundation::AIContext& context) override;
    void UpdateAction(foundation::AIContext& context) override;
};

// --- Trouble: Troubles.cpp ---

class HidePedAction : public PedErrand {
    COMPONENT(HidePedAction, PedErrand)

public:
    static constexpr float SafeThreatLevel = 0.3f;

protected:
    // The id is -1 while no spot is known. HidingSpotAvailableCons is 0 in that case and speaks
    // against hiding.
    Departure SetOut() override { return GoTo(_threat->HidingSpotWaypointId); }
    Doing GetDoing() const override { return {}; }
    // Leaves out the time that PedErrand keeps, so he stays hidden until the threat has sunk.
    // Exactly 0.3 already counts as safe.
    bool IsDone() const override { return _threat->ThreatLevel <= SafeThreatLevel; }
};

class InvestigateNoisePedAction : public PedErrand {
    COMPONENT(InvestigateNoisePedAction, PedErrand)

protected:
    Departure SetOut() override { return GoToPoint(_threat->ThreatPosition); }
    Doing GetDoing() const override { return {.seconds = {5, 5}}; }
    // SuspiciousActivityCons reads this state. Left at Suspicious, it would go on speaking for
    // another look at a noise that he has already looked into.
    void Finish() override { _threat->alertState = AlertState::Calm; }
};

class AskForHelpPedAction : public PedErrand {
    COMPONENT(AskForHelpPedAction, PedErrand)

protected:
    Departure SetOut() override;
    Doing GetDoing() const override { return {}; }
    void Finish() override;
};

class CallForHelpPedAction : public PedErrand {
    COMPONENT(CallForHelpPedAction, PedErrand)

protected:
    Departure SetOut() override;
    Doing GetDoing() const override;
    void Finish() override;
};

class FightPedAction : public PedErrand {
    COMPONENT(FightPedAction, PedErrand)

protected:
    Departure SetOut() override;
    Doing GetDoing() const override { return {.seconds = {3, 3}}; }
    void Finish() override;
};

} // namespace people
