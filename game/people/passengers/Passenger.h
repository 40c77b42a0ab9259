#pragma once
// Passenger: waits for a bus, gets in, rides, and gets out again. NonPassenger: somebody who is just there.

#include "game/people/passengers/CommonPassengerAgent.h"
#include "game/people/passengers/NPCBase.h"

namespace people {

GAME_ENUM(WaitStyle, int, Sit, Wander, Idle)

class Passenger : public NPCBase {
    COMPONENT(Passenger, NPCBase)

public:
    engine::Ref<engine::SceneObject> _spine2;
    engine::Ref<engine::SceneObject> _rightShoulder;
    std::vector<AnimationOverrideData> _sleepAnimations;
    FIELDS(_spine2, _rightShoulder, _sleepAnimations)

protected:
    std::unique_ptr<foundation::Node> BuildTree() override;
    void InitializeAIElements(foundation::AIContext& context) override;
    std::vector<AnimationOverrideData> DrawAnimations() override;

private:
    std::unique_ptr<foundation::Node> BuildInsideBranch();
    std::unique_ptr<foundation::Node> BuildRestStopBranch();
    std::unique_ptr<foundation::Node> BuildOutsideBranch();
    std::unique_ptr<foundation::Node> BuildWaitingBranch();
    bool WantsStyle(WaitStyle style);
    bool Is(PassengerState wanted) const { return _agent && _agent->Has(wanted); }
    bool IsBusThere(vehicle::BusState wanted) const { return _agent && _agent->IsBusThere(wanted); }

    engine::Ref<CommonPassengerAgent> _agent;
    engine::Ref<NPCBaseElement> _npc;
    engine::Ref<PlayerPassengerAgent> _playerAgent;
    WaitStyle _waitStyle = WaitStyle::Idle;
    bool _waitStarted = false;
};

class NonPassenger : public NPCBase {
    COMPONENT(NonPassenger, NPCBase)

protected:
    std::unique_ptr<foundation::Node> BuildTree() override;
    void InitializeAIElements(foundation::AIContext& context) override;

private:
    // From this much on he does something about it, and then to the end.
    static constexpr float _urgent = 0.2f;

    engine::Ref<NPCBaseElement> _npc;
    engine::Ref<NPCAdvancedElement> _wishes;
};

} // namespace people
