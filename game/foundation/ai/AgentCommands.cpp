#include "game/foundation/ai/AgentCommands.h"

#include "engine/core/Console.h"
#include "engine/core/Format.h"
#include "game/foundation/ai/UtilityAIManager.h"

#include <map>
#include <stdexcept>

namespace foundation {

using namespace engine;

namespace {

using Arguments = std::vector<std::string>;

std::string CountActions(const Arguments&) {
    std::map<std::string, int, std::less<>> counts;
    for (const Ref<UtilityAIController>& agent : UtilityAIManager::GetControllers()) {
        ++counts[std::string(agent->GetCurrentActionId())];
    }
    std::string text = Format("{0} agents, {1} decisions in this frame", UtilityAIManager::GetControllers().size(),
                              UtilityAIManager::GetDecisionCount());
    for (const auto& [action, count] : counts) {
        text += Format("\n{0,5}  {1}", count, action);
    }
    return text;
}

UtilityAIController& FindAgent(const Arguments& arguments) {
    for (const Ref<UtilityAIController>& agent : UtilityAIManager::GetControllers()) {
        if (!arguments.empty() && agent->GetObject().GetName() == arguments[0]) {
            return *agent;
        }
    }
    throw std::invalid_argument("There is no such agent.");
}

std::string ShowScores(const Arguments& arguments) {
    std::vector<UtilityAIController::ActionScore> scores;
    FindAgent(arguments).GetActionScores(scores);
    std::string text = arguments[0];
    for (const auto& score : scores) {
        text += Format("\n{0:F3}  {1}{2}", score.score, score.actionId, score.isCurrent ? " (now)" : "");
    }
    return text;
}

std::string Force(const Arguments& arguments) {
    UtilityAIController& agent = FindAgent(arguments);
    if (arguments.size() != 2 || !agent.ForceAction(arguments[1])) {
        throw std::invalid_argument("It can't do that now.");
    }
    return "";
}

} // namespace

void AddAgentCommands() {
    Console::Add("agents", "how many agents do what", CountActions);
    Console::Add("agent.scores", "NAME: what each action is worth to an agent", ShowScores);
    Console::Add("agent.force", "NAME ACTION: lets an agent do something now", Force);
}

} // namespace foundation
