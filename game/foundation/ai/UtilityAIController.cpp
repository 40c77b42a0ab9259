#include "game/foundation/ai/UtilityAIController.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/render/Camera.h"
#include "game/foundation/ai/UtilityAIManager.h"

#include <algorithm>
#include <optional>

namespace foundation {

using namespace engine;

COMPONENT_CODE(UtilityAIController)

namespace {

constexpr double longAgo = -999.0;    // so that no cooldown holds up the first decisions
constexpr double forcedSeconds = 3.0; // for which a forced action is left alone
std::optional<Vector3> lodFocus;      // in this frame

} // namespace

// --- Life ---

AIContext& UtilityAIController::CreateContext() {
    if (!_context) {
        _context = std::make_unique<AIContext>(GetObject());
    }
    return *_context;
}

void UtilityAIController::InitializeUtilityAIController() {
    // Agents that appear together think and decide in different frames: else some of them would never have a turn.
    _lodAccum = 0.0f;
    _headStart = Random::Shared().Range(0.0f, lodFarInterval);
    AIContext& context = CreateContext();
    context.CanSwitchAction = true;
    context.decisionInterval = decisionInterval * Random::Shared().Range(0.75f, 1.0f);
    context.nextDecisionTime = Time::GetNow() + context.decisionInterval * Random::Shared().Range(0.25f, 1.0f);

    const std::vector<Ref<IAIAction>> found = GetObject().GetComponentsInChildren<IAIAction>();
    if (found.empty()) {
        SetEnabled(false);
        return;
    }
    actions.clear();
    _aiActionDict.clear();
    _lastUsedTime.clear();
    for (const Ref<IAIAction>& action : found) {
        action->Initialize(context);
        const Definition definition = action->GetActionDefinition();
        _aiActionDict[definition->actionId] = action;
        _lastUsedTime[definition] = longAgo;
        actions.push_back(definition);
    }
    _isInitialized = true;
    UtilityAIManager::Register(this);
}

void UtilityAIController::DeInitialize() {
    _isInitialized = false;
    UtilityAIManager::Unregister(this);
}

void UtilityAIController::WhenDisabled() {
    StopCurrentAction();
    if (_context) {
        _context->CanSwitchAction = true;
    }
}

void UtilityAIController::WhenDestroyed() {
    DeInitialize();
    StopCurrentAction();
    if (_context) {
        _context->ClearAIElements(true);
    }
}

// --- A frame ---

void UtilityAIController::RefreshLodFocus() {
    lodFocus.reset();
    if (LodFocusOverride) {
        lodFocus = LodFocusOverride->GetPosition();
    } else if (const Ref<Camera> camera = Camera::GetMain()) {
        lodFocus = camera->GetObject().GetPosition();
    }
}

void UtilityAIController::Tick() {
    if (!_isInitialized) {
        return;
    }
    if (IsAISuspended()) {
        if (_currentAction) {
            _lastUsedTime[_currentAction] = Time::GetNow();
            StopCurrentAction();
            _context->CanSwitchAction = true;
        }
        return;
    }
    _lodAccum += Time::GetDelta();
    if (_lodAccum + _headStart < ChooseLodInterval()) {
        return;
    }
    _headStart = 0.0f;
    const float deltaTime = std::exchange(_lodAccum, 0.0f);
    _context->Update(deltaTime);
    if (!_isInitialized || !IsActiveAndEnabled()) {
        return; // one of its elements took it out of the world
    }
    WatchHold(deltaTime);
    if (IsDecisionDue() && UtilityAIManager::TryConsumeDecision()) {
        MakeDecision();
    }
    if (_currentAIAction) {
        _currentAIAction->UpdateAction(*_context);
    }
}

float UtilityAIController::ChooseLodInterval() {
    const float squareDistance = lodFocus ? (GetObject().GetPosition() - *lodFocus).SquareLength() : 0.0f;
    if (squareDistance > lodMidDistance * lodMidDistance) {
        _context->LodBand = AILodBand::Far;
        return lodFarInterval;
    }
    if (squareDistance > lodNearDistance * lodNearDistance) {
        _context->LodBand = AILodBand::Mid;
        return lodMidInterval;
    }
    _context->LodBand = AILodBand::Near;
    return 0.0f;
}

void UtilityAIController::WatchHold(float deltaTime) {
    if (!_currentAction || _context->CanSwitchAction) {
        _heldFor = 0.0f;
        return;
    }
    _heldFor += deltaTime;
    if (_heldFor >= MaxHoldSeconds) {
        Log::Warning(Format("{0} action {1} held the decision for {2}s - force-releasing.", GetObject().GetName(),
                            GetCurrentActionId(), MaxHoldSeconds));
        _context->CanSwitchAction = true;
        _heldFor = 0.0f; // what comes now may begin within this very update
    }
}

// --- Choosing ---

bool UtilityAIController::IsDecisionDue() const {
    return (!_currentAction || _context->CanSwitchAction) && Time::GetNow() >= _context->nextDecisionTime;
}

void UtilityAIController::MakeDecision() {
    _context->nextDecisionTime = Time::GetNow() + _context->decisionInterval;
    const Definition choice = Decide(Time::GetNow());
    if (choice != _currentAction) {
        SwitchAction(choice);
    } else if (_currentAction) {
        SwitchAction(nullptr); // what wins again starts anew, if its cooldown lets it
        _context->ResetDecisionTime();
    }
}

UtilityAIController::Definition UtilityAIController::Decide(double time) {
    _scored.clear();
    for (std::size_t i = 0; i < actions.size(); ++i) {
        if (!actions[i]) {
            continue;
        }
        const float score = GetScore(actions[i], time);
        if (debugLogging) {
            Log::Info(Format("{0} - {1}", actions[i]->actionId, score));
        }
        if (score > 0.0f) {
            _scored.push_back({actions[i], score, i});
        }
    }
    if (_scored.empty()) {
        return nullptr;
    }
    std::ranges::sort(_scored, [](const Scored& a, const Scored& b) {
        return a.score != b.score ? a.score > b.score : a.index < b.index;
    });
    if (debugLogging) {
        LogScores();
    }
    return selectionMode == ActionSelectionMode::Argmax ? _scored.front().definition : DrawFromTop();
}

float UtilityAIController::GetScore(const Definition& definition, double time) const {
    const auto lastUsed = _lastUsedTime.find(definition);
    const double sinceLastUsed = lastUsed == _lastUsedTime.end() ? 0.0 : time - lastUsed->second;
    const bool isCurrent = _currentAction == definition;
    return definition->CalculatePreUtility(*_context, isCurrent, static_cast<float>(sinceLastUsed));
}

UtilityAIController::Definition UtilityAIController::DrawFromTop() const {
    const int count = static_cast<int>(_scored.size());
    const int topCount = Clamp(RoundToInt(topActionsFraction * static_cast<float>(count)), 1, count);
    float sum = 0.0f;
    for (int i = 0; i < topCount; ++i) {
        sum += _scored[i].score;
    }
    const float drawn = Random::Shared().Value() * sum;
    float passed = 0.0f;
    for (int i = 0; i < topCount; ++i) {
        passed += _scored[i].score;
        if (passed >= drawn) {
            return _scored[i].definition;
        }
    }
    return _scored.front().definition;
}

// --- Doing ---

void UtilityAIController::SwitchAction(Definition newAction) {
    if (_currentAction && !_context->CanSwitchAction) {
        return;
    }
    if (newAction && !newAction->HardGatesOpen(*_context)) {
        _lastUsedTime[newAction] = Time::GetNow();
        _context->ResetDecisionTime();
        return;
    }
    if (_currentAction) {
        if (debugLogging) {
            Log::Info(GetObject().GetName() + " stopping action " + _currentAction->GetName());
        }
        _lastUsedTime[_currentAction] = Time::GetNow();
        StopCurrentAction();
    }
    if (newAction) {
        StartNewAction(newAction);
    }
    if (!_currentAIAction) {
        _context->CanSwitchAction = true;
    }
}

void UtilityAIController::StartNewAction(Definition newAction) {
    if (debugLogging) {
        Log::Info(GetObject().GetName() + " starting action " + newAction->GetName());
    }
    _currentAction = newAction;
    const auto found = _aiActionDict.find(newAction->actionId);
    if (found == _aiActionDict.end()) {
        return; // there is nothing to do for it
    }
    _currentAIAction = found->second;
    if (!_currentAIAction->StartAction(*_context)) {
        _lastUsedTime[newAction] = Time::GetNow();
        _currentAction = nullptr;
        _currentAIAction = nullptr;
        _context->ResetDecisionTime();
    }
}

void UtilityAIController::StopCurrentAction() {
    _currentAction = nullptr;
    if (const Ref<IAIAction> action = std::exchange(_currentAIAction, nullptr)) {
        action->StopAction(*_context);
    }
}

bool UtilityAIController::ForceAction(std::string_view actionId) {
    const auto found = _aiActionDict.find(actionId);
    if (!_isInitialized || actionId.empty() || found == _aiActionDict.end()) {
        return false;
    }
    StopCurrentAction();
    _context->CanSwitchAction = true;
    _currentAIAction = found->second;
    _currentAction = _currentAIAction->GetActionDefinition();
    if (!_currentAIAction->StartAction(*_context)) {
        _currentAction = nullptr;
        _currentAIAction = nullptr;
        _context->CanSwitchAction = true;
        return false;
    }
    _context->nextDecisionTime = Time::GetNow() + forcedSeconds;
    return true;
}

// --- To be looked at ---

std::string_view UtilityAIController::GetCurrentActionId() const {
    return _currentAction ? std::string_view(_currentAction->actionId) : "(none)";
}

void UtilityAIController::GetActionScores(std::vector<ActionScore>& output) const {
    output.clear();
    if (!_isInitialized) {
        return;
    }
    for (const Definition& definition : actions) {
        if (definition) {
            output.push_back(
                {definition->actionId, GetScore(definition, Time::GetNow()), definition == _currentAction});
        }
    }
}

void UtilityAIController::LogScores() const {
    std::string text = GetObject().GetName() + " UtilityAI scores:";
    for (const Scored& scored : _scored) {
        text += Format("\n  {0}: {1:F3}", scored.definition->GetName(), scored.score);
    }
    Log::Info(text);
}

} // namespace foundation
