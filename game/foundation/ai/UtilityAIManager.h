#pragma once
// UtilityAIManager: calls all agents once a frame and hands out the frame's decisions. Another agent comes first in
// each frame, so that nobody goes without for long.

#include "game/foundation/ai/UtilityAIController.h"

#include <vector>

namespace foundation {

class UtilityAIManager : public engine::Component {
    COMPONENT(UtilityAIManager, Component)

public:
    static constexpr int executionOrder = -50; // after the update hub, before the agents' own frame

    static inline int MaxDecisionsPerFrame = 12; // of all agents together

    // Makes the manager at first use. None is ignored, and so is one that is there already.
    static void Register(engine::Ref<UtilityAIController> controller);
    static void Unregister(engine::Ref<UtilityAIController> controller);
    static const std::vector<engine::Ref<UtilityAIController>>& GetControllers() { return _controllers; }

    // False when this frame's decisions are spent.
    static bool TryConsumeDecision();
    // In this frame, so far.
    static int GetDecisionCount() { return _decisionCount; }

private:
    void EachFrame();

    std::vector<engine::Ref<UtilityAIController>> _tickBuffer;
    std::size_t _tickStart = 0; // the index of the one that ticks first

    static inline engine::Ref<UtilityAIManager> _instance;
    static inline std::vector<engine::Ref<UtilityAIController>> _controllers;
    static inline int _decisionCount = 0;
};

} // namespace foundation
