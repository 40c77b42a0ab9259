#pragma once
// PedActionBase: something that people of the street do. Most of it is an errand: they go somewhere, do something there
// for a while, and feel different afterwards. An errand says where and what:
//
//   class DrinkPedAction : public PedErrand {
//       Departure SetOut() override { return GoToPlace(_threat->DrinkSourceWaypointId, PedPoiType::DrinkSource); }
//       Doing GetDoing() const override { return {.seconds = {8, 8}, .pastime = animations::eating}; }
//       void Finish() override { Relieve(_needs->Thirst, 0.8f); }
//   };
//
// When each is done, and how much it is worth, stands in content/People/StreetActions.json.

#include "game/foundation/ai/IAIAction.h"
#include "game/people/street/PedElements.h"
#include "game/people/street/PedPoiMarker.h"

namespace people {

class PedActionBase : public engine::Component, public foundation::IAIAction {
    COMPONENT(PedActionBase, Component)

public:
    engine::Ref<foundation::UtilityActionDefinition> _actionDefinition;
    FIELDS(_actionDefinition)

    bool IsEnabled() const override { return GetObject().IsActive(); }
    engine::Ref<foundation::UtilityActionDefinition> GetActionDefinition() const override { return _actionDefinition; }
    void Initialize(foundation::AIContext& context) override;
    void UpdateAction(foundation::AIContext& /*context*/) override {}
    void StopAction(foundation::AIContext& context) override;

protected:
    // Somebody whom he holds up has asked him to step aside.
    bool SomeoneIsWaiting() const;
    // Nothing else is decided until it is released.
    static void Hold(foundation::AIContext& context) { context.CanSwitchAction = false; }
    static void Release(foundation::AIContext& context) { context.CanSwitchAction = true; }

    engine::Ref<PedestrianContextElement> _pedCtx;
    engine::Ref<PedestrianMovementElement> _pedMove;
    engine::Ref<PedestrianNeedsElement> _needs;
    engine::Ref<PedestrianThreatElement> _threat;
    engine::Ref<PedestrianAnimationElement> _anim;
    engine::Ref<PedVoiceElement> _voice;
};

class PedErrand : public PedActionBase {
    COMPONENT(PedErrand, PedActionBase)

public:
    bool StartAction(foundation::AIContext& context) override;
    void UpdateAction(foundation::AIContext& context) override;
    void StopAction(foundation::AIContext& context) override;

protected:
    enum class Departure {
        Declined,
        OnTheWay,
        IsThere
    };

    // What he does when he is there.
    struct Doing {
        engine::Vector2 seconds = {}; // from and to; drawn
        PedState state = PedState::Idle;
        int pastime = 0;       // one of `animations`
        bool isPolite = false; // ends when he stands in somebody's way
    };

    virtual Departure SetOut() { return Departure::IsThere; }
    virtual Doing GetDoing() const = 0;
    virtual void Arrive() {}
    virtual void DoMore(float /*deltaTime*/) {}
    virtual bool IsDone() const { return _left <= 0; }
    // He has done it to the end.
    virtual void Finish() {}

    Departure GoTo(int waypoint); // -1 is nowhere
    Departure GoToPoint(engine::Vector3 place);
    Departure GoToPlace(int waypoint, PedPoiType type); // takes a seat or a place there
    static void Relieve(float& need, float amount);

private:
    void BeginDoing(foundation::AIContext& context);
    bool IsKeptOut(float deltaTime);
    void LeavePlace();

    Doing _doing;
    engine::Ref<PedPoiMarker> _place;
    PedestrianContextElement::Rest _rest; // there
    float _left = 0.0f;                   // seconds
    float _away = engine::infinity;       // metres from there, when he last came nearer
    float _heldUp = 0.0f;                 // seconds since then
    bool _isThere = false;
    bool _isBusy = false; // with what he came for
};

} // namespace people
