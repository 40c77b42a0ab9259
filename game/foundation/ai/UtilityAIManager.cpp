#include "game/foundation/ai/UtilityAIManager.h"

#include "engine/core/Log.h"
#include "game/foundation/PersistentService.h"

#include <algorithm>

namespace foundation {

using engine::Ref;

COMPONENT_CODE(UtilityAIManager)

void UtilityAIManager::Register(Ref<UtilityAIController> controller) {
    if (!controller) {
        return;
    }
    if (!_instance) {
        _instance = &MakePersistentService<UtilityAIManager>("[UtilityAIManager]");
    }
    if (std::ranges::find(_controllers, controller) == _controllers.end()) {
        _controllers.push_back(controller);
    }
}

void UtilityAIManager::Unregister(Ref<UtilityAIController> controller) { std::erase(_controllers, controller); }

bool UtilityAIManager::TryConsumeDecision() {
    if (_decisionCount >= MaxDecisionsPerFrame) {
        return false;
    }
    ++_decisionCount;
    return true;
}

void UtilityAIManager::EachFrame() {
    _decisionCount = 0;
    _tickBuffer = _controllers; // agents that join or leave do so from the next frame on
    const std::size_t count = _tickBuffer.size();
    if (count == 0) {
        return;
    }
    UtilityAIController::RefreshLodFocus();
    const std::size_t first = _tickStart < count ? _tickStart : 0;
    _tickStart = first + 1;
    for (std::size_t i = 0; i < count; ++i) {
        const Ref<UtilityAIController>& controller = _tickBuffer[(first + i) % count];
        if (!controller || !controller->IsActiveAndEnabled()) {
            continue;
        }
        try {
            controller->Tick();
        } catch (...) { // one broken agent mustn't keep those behind it from thinking
            engine::Log::Exception(controller ? controller->Describe() : "an agent", std::current_exception());
        }
    }
}

} // namespace foundation
