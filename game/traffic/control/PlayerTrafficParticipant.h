#pragma once
// PlayerTrafficParticipant: on the player's bus, so that the rules see him: signals count him among those who wait, and
// at junctions without signals others let him go first.

#include "engine/physics/Body.h"
#include "game/foundation/ai/Request.h"
#include "game/foundation/updates/IManagedUpdatable.h"
#include "game/traffic/control/TrafficRuleSystem.h"

#include <memory>

namespace traffic {

class PlayerTrafficParticipant : public engine::Component, public foundation::IManagedUpdatable {
    COMPONENT(PlayerTrafficParticipant, Component)

public:
    engine::Ref<engine::Body> _body;    // found when it is none; without one he always stands
    float _giveWayRange = 25.0f;        // metres to a junction without signals; 0 lets nobody mind him there
    float _yieldAfterStoppedFor = 4.0f; // seconds after which others may go
    float _signalDemandRange = 45.0f;   // metres; 0 doesn't tell signals
    FIELDS(_body, _giveWayRange, _yieldAfterStoppedFor, _signalDemandRange)

private:
    void WhenCreated();
    void WhenEnabled();
    void WhenDisabled();

    int GetUpdateOrder() const override { return -5; }
    void ManagedUpdate(float deltaTime) override;
    void ReportInBox(TrafficRuleSystem& rules, float speed);
    bool LetsGreenPass(const TrafficSignal& signal, float speed);
    void ReportToSignal(TrafficRuleSystem& rules, float speed);
    void TakePartInContest(TrafficRuleSystem& rules, float speed);
    void LeaveContest();
    void LeaveBox();

    int _participantId = 0;
    engine::Ref<IntersectionCoordinator> _currentBox;
    float _missedGreen = 0.0f;      // seconds of green light in which he has stood
    bool _hasMissedOne = false;     // from its beginning to its end, just before
    double _nextDemandReport = 0.0; // on the game's clock

    engine::Ref<UncontrolledIntersection> _contesting;
    std::unique_ptr<foundation::RequestReceiver> _receiver;
    double _stoppedSince = -1.0; // on the game's clock; -1 while he moves
};

} // namespace traffic
