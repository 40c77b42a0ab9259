/*
 * Gives a character its mind and asks it for a decision as often as its distance deserves.
 * InitializeBrain collects the actions, has the tree built from them and registers the brain; from
 * then on the manager calls Tick each frame. Tick saves up time until the interval for the
 * distance is over, then updates the context, ticks the tree and lets the runner switch actions,
 * in this order. DeInitialize, disabling and destruction stop the running action.
 */
#include "game/people/mind/NPCBrainController.h"

#include "engine/core/Time.h"
#include "engine/render/Camera.h"
#include "game/foundation/PersistentService.h"
#include "game/foundation/ai/UtilityAIController.h"
#include "game/foundation/logging/GameDebug.h"

#include <algorithm>
#include <optional>

namespace people {

using engine::Ref;
using foundation::AILodBand;
using foundation::GameDebug;

COMPONENT_CODE(NPCBrainController)
COMPONENT_CODE(NPCBrainManager)

// From where distances count. Looked up once a frame for all.
static const std::optional<engine::Vector3>& GetLodFocus() {
    static std::int64_t frame = -1;
    static std::optional<engine::Vector3> focus;
    if (frame == engine::Time::GetFrameCount()) {
        return focus;
    }
    frame = engine::Time::GetFrameCount();
    // Without this, the focus of an earlier frame would stay when there is neither an override nor
    // a main camera. An empty focus makes every brain count as near.
    focus.reset();
    if (const Ref<engine::SceneObject> chosen = foundation::UtilityAIController::LodFocusOverride) {
        focus = chosen->GetPosition();
    } else if (const Ref<engine::Camera> camera = engine::Camera::GetMain()) {
        focus = camera->GetObject().GetPosition();
    }
    return focus;
}

foundation::AIContext& NPCBrainController::CreateContext() {
    if (!_context) {
        _context = std::make_unique<foundation::AIContext>(GetObject());
    }
    return *_context;
}

void NPCBrainController::InitializeBrain() {
    foundation::AIContext& context = CreateContext();
    context.CanSwitchAction = true;
    // The leaves hold plain pointers to the runner, so the old tree goes before the runner is
    // replaced.
    _root = nullptr;
    _runner = std::make_unique<ActionRunner>(context, *this);
    _runner->debugLogging = debugLogging;
    _actions.clear();
    for (const Ref<foundation::IAIAction>& action : GetObject().GetComponentsInChildren<foundation::IAIAction>(true)) {
        if (const Ref<foundation::UtilityActionDefinition> definition = action->GetActionDefinition()) {
            action->Initialize(context);
            // When two actions share an id, the later one takes the place in the map. Actions
            // without a definition can't be picked by the tree.
            _actions[definition->actionId] = action;
        }
    }
    // The runner and the actions must be there by now, as Act uses both while the tree is built.
    std::unique_ptr<foundation::Node> tree = BuildTree();
    if (!tree) {
        GameDebug::LogError(GetObject().GetName() + ": BuildTree() returned null - brain disabled.");
        SetEnabled(false);
        return;
    }
    _root = std::make_unique<foundation::RootNode>(std::move(tree));
    _isInitialized = true;
    _lodAccum = 0.0f;
    NPCBrainManager::Register(this);
}

void NPCBrainController::DeInitialize() {
    _isInitialized = false;
    if (_runner) {
        _runner->Reset();
    }
    NPCBrainManager::Unregister(this);
}

std::string NPCBrainController::GetCurrentActionId() const {
    const Ref<foundation::IAIAction> action = _runner ? _runner->GetCurrent() : nullptr;
    return action ? action->GetActionDefinition()->actionId : "(none)";
}

std::unique_ptr<foundation::Node> NPCBrainController::Act(std::string_view actionId) {
    const auto found = _actions.find(std::string(actionId));
    if (found != _actions.end()) {
        return std::make_unique<ActionNode>(*_runner, found->second);
    }
    if (debugLogging) {
        GameDebug::LogWarning(GetObject().GetName() + " has no action " + std::string(actionId) +
                              ": this branch is disabled.");
    }
    return std::make_unique<ConditionNode>("missing:" + std::string(actionId), [] { return false; });
}

void NPCBrainController::Tick() {
    if (!_isInitialized) {
        return;
    }
    _lodAccum += engine::Time::GetDelta();
    // Near with an interval of 0 means thinking in every frame, and it also holds when there is no
    // focus to measure from.
    AILodBand band = AILodBand::Near;
    float interval = 0.0f;
    if (const std::optional<engine::Vector3>& focus = GetLodFocus()) {
        // This is in square metres, hence the squared limits. With the defaults, 50 m gives 2500,
        // which is over 900 but not over 4900: Mid, every 0.2s.
        const float distance = (*focus - GetObject().GetPosition()).SquareLength();
        if (distance > lodMidDistance * lodMidDistance) {
            band = AILodBand::Far;
            interval = lodFarInterval;
        } else if (distance > lodNearDistance * lodNearDistance) {
            band = AILodBand::Mid;
            interval = lodMidInterval;
        }
    }
    _context->LodBand = band;
    // The interval is chosen anew each frame, so whoever comes nearer needn't wait out the old
    // one: 0.3s saved up in the Far band is enough at once in the Mid band.
    if (_lodAccum < interval) {
        return;
    }
    const float deltaTime = std::exchange(_lodAccum, 0.0f);
    _context->Update(deltaTime);
    // Without this check the tree could start an action just after DeInitialize or WhenDisabled
    // had stopped the last one.
    if (!_isInitialized || !IsActiveAndEnabled()) {
        return; // one of its elements took it out of the world
    }
    _runner->BeginTick();
    _root->Tick();
    _runner->EndTick(deltaTime);
}

void NPCBrainController::WhenDisabled() {
    if (_runner) {
        _runner->Reset();
    }
}

void NPCBrainController::WhenDestroyed() {
    NPCBrainManager::Unregister(this);
    if (_runner) {
        // The action is stopped while the context still has its elements, since StopAction gets
        // that context.
        _runner->Reset();
    }
    if (_context) {
        _context->ClearAIElements(true);
    }
}

void NPCBrainManager::Register(Ref<NPCBrainController> brain) {
    if (!brain) {
        return;
    }
    if (!_instance) {
        _instance = &foundation::MakePersistentService<NPCBrainManager>("[NPCBrainManager]");
    }
    // A brain that is initialized again without DeInitialize is still listed, and would otherwise
    // tick twice a frame.
    if (std::ranges::find(_controllers, brain) == _controllers.end()) {
        _controllers.push_back(brain);
    }
}

void NPCBrainManager::Unregister(Ref<NPCBrainController> brain) { std::erase(_controllers, brain); }

void NPCBrainManager::EachFrame() {
    std::erase(_controllers, nullptr); // destroyed elsewhere
    _tickBuffer = _controllers;        // a mind may take others out of their pool
    if (_tickBuffer.empty()) {
        return;
    }
    // Moves the first place on by one each frame: of three brains with a start of 1, the order is
    // 1, 2, 0. The remainder also keeps the start in range when the list has shrunk.
    _tickStart = (_tickStart + 1) % _tickBuffer.size();
    for (std::size_t i = 0; i < _tickBuffer.size(); ++i) {
        const Ref<NPCBrainController>& brain = _tickBuffer[(_tickStart + i) % _tickBuffer.size()];
        // The buffer is a copy, so a brain that was disabled or destroyed by an earlier one in
        // this loop is still in it and has to be passed over here.
        if (brain && brain->IsActiveAndEnabled()) {
            brain->Tick();
        }
    }
}

} // namespace people
