#pragma once
// UtilityAIController: lets an agent choose what to do by what is worth most to it at the moment.
//
//   agent.CreateContext().Set(std::make_shared<NeedsElement>(...));
//   agent.InitializeUtilityAIController();       // its actions are components on its object and below
//
// It decides at intervals, when the manager grants it one of the frame's few decisions. Far from the player it thinks
// less often. What it does must not depend on how often it thinks: elements and actions get the time that went by.

#include "game/foundation/ai/IAIAction.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace foundation {

// A draw among the best, by their scores, or always the best one.
GAME_ENUM(ActionSelectionMode, int, WeightedTopFraction, Argmax)

class UtilityAIController : public engine::Component {
    COMPONENT(UtilityAIController, Component)

public:
    using Definition = engine::Ref<UtilityActionDefinition>;

    static constexpr float MaxHoldSeconds = 120.0f; // for which an action may forbid others

    std::vector<Definition> actions; // those of the action components, once it is initialized
    float decisionInterval = 0.25f;  // seconds
    ActionSelectionMode selectionMode = ActionSelectionMode::WeightedTopFraction;
    float topActionsFraction = 0.3f; // the share of the actions that enter the draw
    bool debugLogging = false;       // scores and choices

    float lodNearDistance = 30.0f; // metres up to which it thinks every frame
    float lodMidDistance = 70.0f;
    float lodMidInterval = 0.2f; // seconds
    float lodFarInterval = 0.6f;

    FIELDS(actions, decisionInterval, selectionMode, topActionsFraction, debugLogging, lodNearDistance, lodMidDistance,
           lodMidInterval, lodFarInterval)

    // From where the distance counts; none is the main camera.
    static inline engine::Ref<engine::SceneObject> LodFocusOverride;

    // Makes the context at first use.
    virtual AIContext& CreateContext();
    // None before that.
    engine::Ref<AIContext> GetContext() const { return _context.get(); }

    // Without any action it disables itself.
    void InitializeUtilityAIController();
    void DeInitialize();
    bool IsInitialized() const { return _isInitialized; }

    std::string_view GetCurrentActionId() const;

    // Does this now, whatever else would be worth more, and keeps to it for a few seconds at least. False when there is
    // no such action or it can't be done.
    bool ForceAction(std::string_view actionId);

    struct ActionScore {
        std::string actionId;
        float score;
        bool isCurrent;
    };

    // To be looked at.
    void GetActionScores(std::vector<ActionScore>& output) const;

    // Called by the manager: once a frame for all agents together, and for each.
    static void RefreshLodFocus();
    void Tick();

protected:
    virtual void WhenDestroyed();
    virtual void WhenDisabled();
    // While it does nothing at all.
    virtual bool IsAISuspended() const { return false; }

private:
    struct Scored {
        Definition definition;
        float score;
        std::size_t index; // among the actions
    };

    float ChooseLodInterval();
    void WatchHold(float deltaTime);
    bool IsDecisionDue() const;
    void MakeDecision();
    Definition Decide(double time);
    Definition DrawFromTop() const;
    void SwitchAction(Definition newAction);
    void StartNewAction(Definition newAction);
    void StopCurrentAction();
    float GetScore(const Definition& definition, double time) const;
    void LogScores() const;

    std::unique_ptr<AIContext> _context;
    std::map<std::string, engine::Ref<IAIAction>, std::less<>> _aiActionDict; // by id
    std::map<Definition, double> _lastUsedTime; // when each ended, was refused or ruled out
    Definition _currentAction;
    engine::Ref<IAIAction> _currentAIAction;
    std::vector<Scored> _scored;
    float _lodAccum = 0.0f;  // seconds since it thought
    float _headStart = 0.0f; // seconds by which its first thought comes sooner
    float _heldFor = 0.0f;   // seconds for which the current action has forbidden others
    bool _isInitialized = false;
};

} // namespace foundation
