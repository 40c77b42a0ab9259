#pragma once
// NPCBrainController: the mind of a passenger or bystander: a behaviour tree, made anew each time that the character is
// taken from its pool, whose leaves pick one of the actions on its object. NPCBrainManager ticks all minds.
//
// Far from the camera a mind is asked less often, and gets the time that went by.

#include "engine/scene/Component.h"
#include "game/people/mind/ActionRunner.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace people {

class NPCBrainController : public engine::Component {
    COMPONENT(NPCBrainController, Component)

public:
    float lodNearDistance = 30.0f; // metres up to which it thinks every frame
    float lodMidDistance = 70.0f;
    float lodMidInterval = 0.2f; // seconds
    float lodFarInterval = 0.6f;
    bool debugLogging = false;
    FIELDS(lodNearDistance, lodMidDistance, lodMidInterval, lodFarInterval, debugLogging)

    // Makes it at first use.
    virtual foundation::AIContext& CreateContext();
    engine::Ref<foundation::AIContext> GetContext() const { return _context.get(); }

    void InitializeBrain();
    void DeInitialize();
    bool IsInitialized() const { return _isInitialized; }
    ActionRunner* GetRunner() const { return _runner.get(); }
    const std::map<std::string, engine::Ref<foundation::IAIAction>>& GetActions() const { return _actions; }
    // "(none)" while it does nothing.
    std::string GetCurrentActionId() const;

    void Tick();

protected:
    NPCBrainController() = default;
    // Null disables the brain.
    virtual std::unique_ptr<foundation::Node> BuildTree() = 0;
    // The leaf that picks the action with this id; one that always fails when the character can't do that.
    std::unique_ptr<foundation::Node> Act(std::string_view actionId);

    virtual void WhenDisabled();
    virtual void WhenDestroyed();

private:
    std::unique_ptr<foundation::AIContext> _context;
    std::unique_ptr<foundation::RootNode> _root;
    std::unique_ptr<ActionRunner> _runner;
    std::map<std::string, engine::Ref<foundation::IAIAction>> _actions;
    bool _isInitialized = false;
    float _lodAccum = 0.0f; // seconds since it thought last
};

class NPCBrainManager : public engine::Component {
    COMPONENT(NPCBrainManager, Component)

public:
    // The manager is made with the first one.
    static void Register(engine::Ref<NPCBrainController> brain);
    static void Unregister(engine::Ref<NPCBrainController> brain);

private:
    void EachFrame();

    static inline engine::Ref<NPCBrainManager> _instance;
    static inline std::vector<engine::Ref<NPCBrainController>> _controllers;
    std::vector<engine::Ref<NPCBrainController>> _tickBuffer;
    std::size_t _tickStart = 0; // another one begins each frame
};

} // namespace people
