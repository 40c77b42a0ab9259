#pragma once
// How passengers get in: to the door, up the steps, to a seat, and sitting there.

#include "game/people/actions/PassengerAction.h"
#include "game/people/actions/SeatPastimes.h"
#include "game/people/boarding/QueueResolver.h"

namespace people {

// Puts his luggage into the hold of the bus before he queues, or takes it out at the end.
class LuggageAIAction : public PassengerAction {
    COMPONENT(LuggageAIAction, PassengerAction)

public:
    bool StartAction(foundation::AIContext& context) override;
    void UpdateAction(foundation::AIContext& context) override;
    void StopAction(foundation::AIContext& context) override;

private:
    bool IsCarrying() const { return !_playerAgent->luggageContainer; }
    void BendAtHold(foundation::AIContext& context);
    void ChangeHands();
    void KeepWithHim();
    void Bend(bool isOn);

    engine::Ref<LuggageContainer> _hold;
    std::unique_ptr<CustomDestination> _place; // before it
    float _onWay = 0.0f;                       // seconds
    float _there = 0.0f;                       // seconds before the hold
};

// Queues at the door, and waits there to be let in.
class GotoDeparturePointAIAction : public PassengerAction {
    COMPONENT(GotoDeparturePointAIAction, PassengerAction)

public:
    float _walkRadius = 10.0f;  // metres within which nobody runs any more
    int _maxFrontHandovers = 1; // so often somebody who can't get to the front gives it up
    float _frontNoProgressSeconds = 4.0f;
    float _boardFromHereRange = 2.5f; // metres from the first step from which he gets in all the same
    FIELDS(_walkRadius, _maxFrontHandovers, _frontNoProgressSeconds, _boardFromHereRange)

    void Initialize(foundation::AIContext& context) override;
    bool StartAction(foundation::AIContext& context) override;
    void UpdateAction(foundation::AIContext& context) override;
    void StopAction(foundation::AIContext& context) override;

private:
    void HandleReachedFirstQueuePoint();
    void HandleDecision(bool isAccepted);
    void TickFrontWatch(float deltaTime);
    void ResetFrontWatch();
    void Disconnect();

    std::unique_ptr<QueueResolver> _queueResolver;
    engine::Ref<BusDoor> _busDoor;
    bool _checkRunning = false;
    bool _isIntermediatePassenger = false;
    float _maxBoardingTime = 0.0f; // seconds after which he runs
    float _boardingTime = 0.0f;
    float _frontStall = 0.0f; // seconds
    float _frontBestDistance = engine::infinity;
    int _frontHandovers = 0;
};

class GoInsideTheBusAIAction : public PassengerAction {
    COMPONENT(GoInsideTheBusAIAction, PassengerAction)

public:
    bool StartAction(foundation::AIContext& context) override;
    void UpdateAction(foundation::AIContext& context) override;
    void StopAction(foundation::AIContext& context) override;

private:
    bool TryBeginBoarding(foundation::AIContext& context);
    void FollowSteps(foundation::AIContext& context);
    void CompleteBoarding(foundation::AIContext& context);

    engine::Ref<BusDoor> _door; // while he is on its steps
    std::vector<engine::Ref<DestinationPoint>> _destinationPoints;
    std::size_t _currentIndex = 0;
    float _waited = 0.0f;   // seconds for a clear way
    float _sinceTry = 0.0f; // seconds
};

class GoAndSitOnSeatAIAction : public PassengerAction {
    COMPONENT(GoAndSitOnSeatAIAction, PassengerAction)

public:
    bool StartAction(foundation::AIContext& context) override;
    void UpdateAction(foundation::AIContext& context) override;
    void StopAction(foundation::AIContext& context) override;
};

class SittingOnBusAIAction : public PassengerAction {
    COMPONENT(SittingOnBusAIAction, PassengerAction)

public:
    bool StartAction(foundation::AIContext& context) override;
    void UpdateAction(foundation::AIContext& context) override;
    void StopAction(foundation::AIContext& context) override;

    SeatPastime GetPastime() const { return _pastimes.GetCurrent(); }

private:
    void WakeUp() { _pastimes.WakeUp(); }

    SeatPastimes _pastimes;
};

} // namespace people
