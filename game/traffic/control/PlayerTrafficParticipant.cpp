/*
 * Makes the player known to the traffic rules. Each update measures his speed once and passes it
 * to three steps: he reports to the junction box he is in, four times a second to the signal
 * ahead, and he joins the contest of a junction without signals. Box and contest are memberships,
 * which are left when another takes their place or when this is disabled. Without a
 * TrafficRuleSystem an update does nothing.
 */
#include "game/traffic/control/PlayerTrafficParticipant.h"

#include "engine/core/Time.h"
#include "game/foundation/updates/ManagedUpdateHub.h"
#include "game/traffic/control/TrafficSignal.h"
#include "game/traffic/control/UncontrolledIntersection.h"

#include <algorithm>
#include <utility>

namespace traffic {

using engine::Ref;
using engine::Time;

COMPONENT_CODE(PlayerTrafficParticipant)

static constexpr float standing = 0.5f;        // m/s; a slower bus stands
static constexpr float reportInterval = 0.25f; // seconds, between two reports to a signal

void PlayerTrafficParticipant::WhenCreated() {
    if (!_body) {
        _body = GetComponentInChildren<engine::Body>();
    }
    // Fixed once, since Release has to name the same id as the reports before it.
    _participantId = _body ? _body->GetInstanceId() : GetInstanceId();
    // Answers yes only after he has stood for longer than the set time, and never for less than
    // half a second. While he moves, _stoppedSince is -1 and the answer is no.
    _receiver = std::make_unique<foundation::RequestReceiver>([this](const foundation::Request&) {
        const double yieldAfter = std::max(_yieldAfterStoppedFor, 0.5f);
        return _stoppedSince >= 0 && Time::GetNow() - _stoppedSince > yieldAfter;
    });
}

void PlayerTrafficParticipant::WhenEnabled() { foundation::ManagedUpdateHub::Register(this); }

void PlayerTrafficParticipant::WhenDisabled() {
    foundation::ManagedUpdateHub::Unregister(this);
    LeaveBox();
    LeaveContest();
}

void PlayerTrafficParticipant::ManagedUpdate(float /*deltaTime*/) {
    if (const Ref<TrafficRuleSystem> rules = TrafficRuleSystem::TryGetInstance()) {
        const float speed = _body ? _body->GetVelocity().Length() : 0.0f;
        ReportInBox(*rules, speed);
        ReportToSignal(*rules, speed);
        TakePartInContest(*rules, speed);
    }
}

// --- Junctions with signals ---

void PlayerTrafficParticipant::ReportInBox(TrafficRuleSystem& rules, float speed) {
    const engine::Vector3 place = GetObject().GetPosition();
    const Ref<IntersectionCoordinator> box = rules.TryGetIntersectionBoxAt(place);
    // The old box is left first, so that he is never listed in two. Outside of any box this leaves
    // the last one.
    if (box != _currentBox) {
        LeaveBox();
        _currentBox = box;
    }
    if (box) {
        box->Report(_participantId, place, speed, Time::GetNow());
    }
}

void PlayerTrafficParticipant::LeaveBox() {
    if (_currentBox) {
        _currentBox->Release(_participantId);
        _currentBox = nullptr;
    }
}

// A player who has parked before a signal doesn't wait for it: the others would have red again and again. Who has
// missed one green may have been held up by somebody on the road, and still counts.
bool PlayerTrafficParticipant::LetsGreenPass(const TrafficSignal& signal, float speed) {
    constexpr float patience = 8.0f;   // seconds
    constexpr float queueStart = 0.3f; // a metre: those before him start one after the other
    if (speed > standing) {
        _missedGreen = 0.0f;
        _hasMissedOne = false;
    } else if (signal.GetPhase() == SignalPhase::Green) {
        // Adds a whole interval for each call, so this must run once per report, as the check in
        // ReportToSignal sees to.
        _missedGreen += reportInterval;
    } else if (_missedGreen > 0.0f && !std::exchange(_hasMissedOne, true)) {
        // The first green he misses is struck out when it ends. Later ones add up, and red no
        // longer clears them. A red light before any missed green doesn't use up this one pardon,
        // as _missedGreen is still 0 then.
        _missedGreen = 0.0f;
    }
    // At 20 m from the stop line he has 8 + 0.3 * 20 = 14 s of green. Beyond that he isn't
    // reported until he moves.
    return _missedGreen > patience + queueStart * Distance(GetObject().GetPosition(), signal.GetStopPosition());
}

void PlayerTrafficParticipant::ReportToSignal(TrafficRuleSystem& rules, float speed) {
    if (_signalDemandRange <= 0 || Time::GetNow() < _nextDemandReport) {
        return;
    }
    _nextDemandReport = Time::GetNow() + reportInterval;
    const engine::Vector3 place = GetObject().GetPosition();
    const auto signal = rules.TryGetSignalAhead(place, GetObject().GetForward(), _signalDemandRange);
    if (signal && !LetsGreenPass(*signal, speed)) {
        signal->ReportApproach(_participantId, Distance(place, signal->GetStopPosition()), speed < standing, true,
                               Time::GetNow());
    }
}

// --- Junctions without ---

void PlayerTrafficParticipant::TakePartInContest(TrafficRuleSystem& rules, float speed) {
    if (_giveWayRange <= 0) {
        return;
    }
    // Kept up before the return below, so that the time also runs while he stands inside the
    // junction.
    if (speed > standing) {
        _stoppedSince = -1.0;
    } else if (_stoppedSince < 0) {
        _stoppedSince = Time::GetNow();
    }
    const engine::Vector3 place = GetObject().GetPosition();
    // Inside, the junction may no longer count as ahead; looking again could drop him from the
    // contest halfway through.
    if (_contesting && _contesting->GetCoordinator() && _contesting->GetCoordinator()->Contains(place)) {
        return; // until he has left it
    }
    const auto junction = rules.TryGetUncontrolledAhead(place, GetObject().GetForward(), _giveWayRange);
    if (junction != _contesting) {
        LeaveContest();
        _contesting = junction;
        if (junction) {
            junction->Contest.AddReceiver(_receiver.get());
        }
    }
}

void PlayerTrafficParticipant::LeaveContest() {
    if (_contesting) {
        // The contest was given a bare pointer to _receiver, so it has to be taken out before this
        // object goes.
        _contesting->Contest.RemoveReceiver(_receiver.get());
    }
    _contesting = nullptr;
}

} // namespace traffic
