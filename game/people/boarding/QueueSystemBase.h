#pragma once
// QueueSystemBase: a line in front of a stall, a restroom or a stop. A passenger who finds no spot waits for one, in
// order; one who is nearer to the front than others goes in between.

#include "game/people/boarding/IQueueSystem.h"
#include "game/people/places/DestinationPoint.h"

#include <deque>

namespace people {

class QueueSystemBase : public engine::Component, public IQueueSystem {
    COMPONENT(QueueSystemBase, Component)

public:
    using Member = engine::Ref<IQueueObject>;

    engine::Ref<DestinationPoint> _queueCheckPoint;          // where newcomers go first
    std::vector<engine::Ref<DestinationPoint>> _queuePoints; // the spots; the first is the front
    int _maxWaiters = 15;
    FIELDS(_queueCheckPoint, _queuePoints, _maxWaiters)

    const foundation::IDestination& GetQueueCheckPoint() const override { return *_queueCheckPoint; }
    virtual bool IsAvailable() const { return _activeSlots.size() < _queuePoints.size(); }
    int GetQueueLength() const { return static_cast<int>(_activeSlots.size() + _waiters.size()); }
    engine::Vector3 GetFacePoint() const override;
    bool AddInQueue(Member object) override;
    void RemoveFromQueue(Member object) override;

private:
    void Place(const Member& object);
    void SendFrom(std::size_t first, const Member& newcomer);
    engine::Routine AdmitNextWaiter();

    std::vector<Member> _activeSlots; // by spot
    std::deque<Member> _waiters;
    engine::RoutineRef _admitNextWaiterRoutine;
};

} // namespace people
