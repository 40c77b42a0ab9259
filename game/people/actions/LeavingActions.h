#pragma once
// How passengers get out: at the end of the trip or at a rest stop, and where they go then.

#include "game/people/actions/PassengerAction.h"
#include "game/people/places/DestinationPoint.h"

namespace people {

// At the terminus: the trip is over.
class FinishTheTripAIAction : public PassengerAction {
    COMPONENT(FinishTheTripAIAction, PassengerAction)

public:
    void UpdateAction(foundation::AIContext& context) override;
};

class GotoRestStopAIAction : public PassengerAction {
    COMPONENT(GotoRestStopAIAction, PassengerAction)

public:
    void UpdateAction(foundation::AIContext& context) override;
};

// Gets up, down the steps, and a little away from the door. The passenger nearest to it goes first.
class ExitBusAIAction : public PassengerAction {
    COMPONENT(ExitBusAIAction, PassengerAction)

public:
    CLASS_ENUM(ExitPhase, int, StandUp, WaitForStair, OnStairs, WalkOut)

    float _standUpDuration = 0.3f; // seconds
    float _walkOutDistance = 1.6f; // metres
    FIELDS(_standUpDuration, _walkOutDistance)

    bool StartAction(foundation::AIContext& context) override;
    void UpdateAction(foundation::AIContext& context) override;
    void StopAction(foundation::AIContext& context) override;

private:
    bool IsAnotherFirst() const;
    void TryGoOut(foundation::AIContext& context);
    void FollowSteps(foundation::AIContext& context);
    engine::Vector3 GetWalkOutPoint() const;
    void TakeLuggage();
    void Finish(foundation::AIContext& context);

    engine::Ref<BusDoor> _busDoor;
    std::vector<engine::Ref<DestinationPoint>> _destinationPoints;
    int _currentIndex = 0;
    float _delayTimer = 0.0f;
    float _waited = 0.0f; // seconds for a clear way
    ExitPhase _phase = ExitPhase::StandUp;
    float _distanceToDoor = 0.0f;
    std::unique_ptr<CustomDestination> _walkOutPoint;
};

// Away from the terminus.
class GotoFinalDestinationAIAction : public PassengerAction {
    COMPONENT(GotoFinalDestinationAIAction, PassengerAction)

public:
    float _wayLength = 25.0f; // metres
    FIELDS(_wayLength)

    bool StartAction(foundation::AIContext& context) override;
    void UpdateAction(foundation::AIContext& context) override;
    void StopAction(foundation::AIContext& context) override;

private:
    bool IsBeyondDoor(engine::Vector3 there) const;

    std::shared_ptr<CustomDestination> _destination;
};

} // namespace people
