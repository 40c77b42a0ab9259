/*
 * Builds one graph of animation states at the first request and hands the same one out from then
 * on. A table says which switch shows which motion, and BuildController ties those activities to
 * standing and moving through GraphBuilder. An activity can begin from any state and ends in
 * standing, or in getting up if it was seated. Moving breaks off what is done on foot, but not
 * what is done in a seat.
 */
#include "game/people/figures/PeopleController.h"

#include "game/people/figures/Motions.h"

namespace people {

using engine::CreateAsset;
using engine::Ref;

namespace {

constexpr float slowest = 0.04f; // of the walking speed: below it people stand

// What people do while a switch is on. A person who sat for it gets up afterwards, unless he does something else in his
// seat.
struct Activity {
    const char* parameter;
    Motion motion;
    bool isSeated = false;
    float crossfade = 0.35f; // seconds
};

// A row is enough for a new activity: BuildController makes its switch, state and transitions from
// it. Switch and motion may have different names, as WaveHand and Wave do. Rows without a time use
// 0.35 s.
constexpr Activity activities[] = {{"Sleep", Motion::Sleep, true, 0.9f},
                                   {"Lie", Motion::Lie, true, 0.6f},
                                   {"Sit", Motion::Sit, true, 0.45f},
                                   {"SitTalkLeft", Motion::SitTalkLeft, true, 0.6f},
                                   {"SitTalkRight", Motion::SitTalkRight, true, 0.6f},
                                   {"LookOutLeft", Motion::LookOutLeft, true, 0.7f},
                                   {"LookOutRight", Motion::LookOutRight, true, 0.7f},
                                   {"Drive", Motion::Drive, true, 0.6f},
                                   {"SitLow", Motion::SitLow, true, 0.6f},
                                   {"Talk", Motion::Talk},
                                   {"TalkOnMobile", Motion::Phone},
                                   {"ReadPhone", Motion::ReadPhone},
                                   {"WaveHand", Motion::Wave},
                                   {"Eating", Motion::Eat},
                                   {"Bathe", Motion::Bathe},
                                   {"Wash", Motion::Wash},
                                   {"Pick", Motion::Pick},
                                   {"Smoke", Motion::Smoke}};

class GraphBuilder {
public:
    explicit GraphBuilder(GPUAnimatorController& graph) : _graph(graph) {}

    void AddParameter(const char* name, GPUAnimatorParamType type) {
        _graph.parameters.push_back({.name = name, .type = type});
    }

    GPUAClipNode& AddClip(Motion motion, float crossfade) {
        auto& node = AddNode<GPUAClipNode>(std::string(engine::ToText(motion)));
        node.clipName = node.GetName();
        node.crossfadeDuration = crossfade;
        return node;
    }

    template <class Node>
    Node& AddNode(std::string name) {
        auto& node = CreateAsset<Node>(std::move(name));
        _graph.allNodes.push_back(&node);
        return node;
    }

    // No `from` means from any state. The result refers into the graph's growing list, so callers
    // finish with it before they add another transition.
    GPUAStateTransition& AddTransition(GPUANode* from, GPUANode& to, float crossfade) {
        GPUAStateTransition& transition = _graph.transitions.emplace_back();
        transition.from = from;
        transition.to = &to;
        transition.crossfadeDuration = crossfade;
        transition.fromAnyState = !from;
        return transition;
    }

private:
    GPUAnimatorController& _graph;
};

GPUAStateTransitionCondition IsOn(const char* parameter, bool wanted = true) {
    return {.paramName = parameter, .op = wanted ? GPUAConditionOp::IsTrue : GPUAConditionOp::IsFalse};
}

// The two comparisons complement each other: at exactly 0.04 people stand, just above it they
// move, and no speed satisfies both.
GPUAStateTransitionCondition IsMoving(bool wanted) {
    return {.paramName = "Locomotion",
            .paramType = GPUAnimatorParamType::Float,
            .op = wanted ? GPUAConditionOp::GreaterThan : GPUAConditionOp::LessEqual,
            .compareValue = slowest};
}

GPUAnimatorController& BuildController() {
    auto& graph = CreateAsset<GPUAnimatorController>("People");
    GraphBuilder builder(graph);
    builder.AddParameter("Locomotion", GPUAnimatorParamType::Float);
    builder.AddParameter("CustomAction", GPUAnimatorParamType::Bool);
    builder.AddParameter("Greet", GPUAnimatorParamType::Trigger);

    GPUAClipNode& stand = builder.AddClip(Motion::Stand, 0.3f);
    stand.isDefault = true;
    auto& move = builder.AddNode<GPUABlendTree1DNode>("Move");
    move.blendParam = "Locomotion";
    // From 0 to 1 standing turns into walking, from 1 to 2 walking into running; 0.5 lies half way
    // between Still and Walk. The texts are typed by hand and have to match the names of the
    // clips.
    move.samples = {{"Still", 0}, {"Walk", 1}, {"Run", 2}};

    // Whoever has to go somewhere does that first, so that nobody slides.
    GPUAClipNode& greet = builder.AddClip(Motion::Greet, 0.2f);
    GPUAStateTransition& greets = builder.AddTransition(&stand, greet, 0.2f);
    greets.conditions = {
        {.paramName = "Greet", .paramType = GPUAnimatorParamType::Trigger, .op = GPUAConditionOp::IsTrue}};
    GPUAStateTransition& greeted = builder.AddTransition(&greet, stand, 0.3f);
    // A trigger has no switching off to wait for, so the way back has no condition and goes by the
    // exit time alone.
    greeted.hasExitTime = true;

    GPUAClipNode& standUp = builder.AddClip(Motion::StandUp, 0.2f);
    standUp.tag = "SitToStand";
    GPUAStateTransition& stood = builder.AddTransition(&standUp, stand, 0.3f);
    stood.hasExitTime = true;

    for (const Activity& activity : activities) {
        builder.AddParameter(activity.parameter, GPUAnimatorParamType::Bool);
        GPUAClipNode& state = builder.AddClip(activity.motion, activity.crossfade);
        GPUAStateTransition& begins = builder.AddTransition(nullptr, state, activity.crossfade);
        begins.conditions = {IsOn(activity.parameter)};
        if (!activity.isSeated) {
            // A seated activity needs just its own switch. One on foot also needs Sit and Sleep
            // off and a person who stands: with Sit and Talk both on, Talk doesn't begin.
            begins.conditions.insert(begins.conditions.end(),
                                     {IsOn("Sit", false), IsOn("Sleep", false), IsMoving(false)});
            // Walking off breaks the activity even while its switch is on; once he stops, the
            // transition above can start it again. Seated states have no such way out, so a
            // sitter's switch has to go off before he walks.
            builder.AddTransition(&state, move, 0).conditions = {IsMoving(true)};
        }
        builder.AddTransition(&state, activity.isSeated ? standUp : stand, activity.crossfade).conditions = {
            IsOn(activity.parameter, false)};
    }
    builder.AddTransition(&stand, move, 0).conditions = {IsMoving(true)};
    builder.AddTransition(&standUp, move, 0).conditions = {IsMoving(true)};
    builder.AddTransition(&greet, move, 0).conditions = {IsMoving(true)};
    builder.AddTransition(&move, stand, 0.3f).conditions = {IsMoving(false)};
    return graph;
}

} // namespace

Ref<GPUAnimatorController> GetPeopleController() {
    // Shared by all callers, so a change to the graph reaches everybody who is animated by it.
    static const Ref<GPUAnimatorController> controller = &BuildController();
    return controller;
}

} // namespace people
