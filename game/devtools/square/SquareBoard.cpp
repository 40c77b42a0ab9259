#include "game/devtools/square/SquareBoard.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "game/foundation/ai/UtilityAIManager.h"

#include <algorithm>

namespace devtools {

using namespace engine;
using foundation::UtilityAIManager;

COMPONENT_CODE(SquareBoard)

void SquareBoard::EachLateFrame() {
    _decisionCount += UtilityAIManager::GetDecisionCount();
    _mostInFrame = std::max(_mostInFrame, UtilityAIManager::GetDecisionCount());
    if (Time::GetNow() >= _reportTime) {
        _reportTime += interval;
        Report();
    }
}

void SquareBoard::Report() {
    std::string text = "[Square]";
    for (const Row& row : rows) {
        const auto count = std::ranges::count(UtilityAIManager::GetControllers(), row.actionId,
                                              [](const auto& agent) { return agent->GetCurrentActionId(); });
        row.count->SetText(std::to_string(count));
        text += Format(" {0} {1},", row.actionId, count);
    }
    decisions->SetText(Format("{0} decisions a second, at most {1} in a frame", _decisionCount, _mostInFrame));
    Log::Info(text + " " + decisions->GetText());
    _decisionCount = 0;
    _mostInFrame = 0;
}

} // namespace devtools
