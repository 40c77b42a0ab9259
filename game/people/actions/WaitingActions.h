#pragma once
// How people wait for their bus: on a bench or on their feet; people beside the road wave to it.

#include "game/people/actions/PassengerAction.h"
#include "game/people/places/SitPoint.h"

namespace people {

// On his feet. Some have a phone, or look down the road: that is how they stand.
class IdleAIAction : public PassengerAction {
    COMPONENT(IdleAIAction, PassengerAction)

public:
    void UpdateAction(foundation::AIContext& /*context*/) override {}
};

// On the nearest free place of a bench, until the bus lets people in.
class SitingAIAction : public PassengerAction {
    COMPONENT(SitingAIAction, PassengerAction)

public:
    CLASS_ENUM(BenchPhase, int, Walk, TurnRound, SitDown, Sit, GetUp)

    bool StartAction(foundation::AIContext& context) override;
    void UpdateAction(foundation::AIContext& context) override;
    void StopAction(foundation::AIContext& context) override;

    bool IsSitting() const { return _sitPoint && _phase == BenchPhase::Sit; }

protected:
    void WhenDestroyed();

private:
    void Enter(BenchPhase phase) {
        _phase = phase;
        _inPhase = 0.0f;
    }
    bool IsBusBoarding(const foundation::AIContext& context) const;
    void WalkThere(foundation::AIContext& context);
    bool IsBeforeSeat() const;
    void TurnRound(foundation::AIContext& context);
    void SitDown(foundation::AIContext& context);
    void GetUp(foundation::AIContext& context);
    void SetSitting(bool isOn);
    void PutFeet(bool areBeforeBench);

    engine::Ref<SitPoint> _sitPoint;
    engine::Ref<engine::SceneObject> _feet; // before the bench, so that others walk round them; made when he first sits
    BenchPhase _phase = BenchPhase::Walk;
    float _inPhase = 0.0f;   // seconds
    engine::Vector3 _before; // where he stood before he sat down
};

class WaveHandAIAction : public PassengerAction {
    COMPONENT(WaveHandAIAction, PassengerAction)

public:
    float _waveHandDis = 65.0f; // metres to the bus; some begin later
    FIELDS(_waveHandDis)

    bool StartAction(foundation::AIContext& context) override;
    void UpdateAction(foundation::AIContext& context) override;
    void StopAction(foundation::AIContext& context) override;

private:
    void Wave(bool isOn);
    void ShowMarker(bool isShown);
    void TurnMarker();

    engine::Ref<engine::SceneObject> _mapItem; // the mark above his head; made when he first waves
    float _reach = 0.0f;                       // metres
    bool _waveHand = false;
};

} // namespace people
