#include "game/people/boarding/QueueSystemBase.h"

#include <algorithm>

namespace people {

COMPONENT_CODE(QueueSystemBase)

static constexpr float shuffleThreshold = 0.25f; // square metres from their spot at which people are sent there again
static constexpr float admissionDelay = 1.0f;    // seconds

engine::Vector3 QueueSystemBase::GetFacePoint() const {
    return _queuePoints.empty() ? GetObject().GetPosition() : _queuePoints.front()->GetTargetPosition();
}

bool QueueSystemBase::AddInQueue(Member object) {
    std::erase(_activeSlots, nullptr); // gone without leaving
    if (std::ranges::find(_activeSlots, object) != _activeSlots.end()) {
        return true;
    }
    if (std::ranges::find(_waiters, object) != _waiters.end()) {
        return false;
    }
    if (IsAvailable()) {
        Place(object);
        return true;
    }
    if (std::ssize(_waiters) < _maxWaiters) {
        _waiters.push_back(object);
        object->SetCurrentQueueSystem(this);
    }
    return false;
}

void QueueSystemBase::Place(const Member& object) {
    const engine::Vector3 front = _queuePoints.front()->GetTargetPosition();
    const auto getDistance = [&](const Member& member) { return (member->GetPosition() - front).SquareLength(); };
    const auto place = std::ranges::find_if(
        _activeSlots, [&](const Member& other) { return other && getDistance(other) > getDistance(object); });
    const auto index = static_cast<std::size_t>(place - _activeSlots.begin());
    _activeSlots.insert(place, object);
    object->SetCurrentQueueSystem(this);
    object->SetQueueState(QueueState::WaitingInQueue);
    SendFrom(index, object);
}

// The front and the newcomer always, others when they are too far from their spot.
void QueueSystemBase::SendFrom(std::size_t first, const Member& newcomer) {
    for (std::size_t i = first; i < _activeSlots.size() && i < _queuePoints.size(); ++i) {
        const Member& member = _activeSlots[i];
        if (!member) {
            continue;
        }
        const DestinationPoint& spot = *_queuePoints[i];
        const float away = (member->GetPosition() - spot.GetTargetPosition()).SquareLength();
        if (i == 0 || member == newcomer || away > shuffleThreshold) {
            member->OnQueuePositionChanged(i == 0, spot);
        }
    }
}

void QueueSystemBase::RemoveFromQueue(Member object) {
    if (!object) {
        return;
    }
    object->SetQueueState(QueueState::None);
    std::erase(_waiters, object);
    const auto found = std::ranges::find(_activeSlots, object);
    if (found == _activeSlots.end()) {
        return;
    }
    const auto index = static_cast<std::size_t>(found - _activeSlots.begin());
    _activeSlots.erase(found);
    if (IsBeingDestroyed()) {
        return;
    }
    SendFrom(index, nullptr);
    if (IsActiveAndEnabled()) {
        StopRoutine(_admitNextWaiterRoutine);
        _admitNextWaiterRoutine = StartRoutine(AdmitNextWaiter());
    }
}

engine::Routine QueueSystemBase::AdmitNextWaiter() {
    co_await engine::Seconds(admissionDelay);
    std::erase(_waiters, nullptr);
    if (!_waiters.empty() && IsAvailable()) {
        const Member next = _waiters.front();
        _waiters.pop_front();
        Place(next);
    }
}

} // namespace people
