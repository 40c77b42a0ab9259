#include "engine/World.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/render/Camera.h"
#include "game/foundation/ai/UtilityAIManager.h"

#include <gmock/gmock.h>

#include <map>

using namespace engine;
using namespace foundation;

namespace utility_ai_tests {

class FixedValue : public Consideration {
    DATA_ASSET(FixedValue, Consideration)

public:
    float value = 0.0f;
    float Evaluate(const AIContext&) const override { return value; }
};
DATA_ASSET_CODE(FixedValue)

Ref<Consideration> Make(Gate gate, float value, float weight = 1.0f, bool invert = false) {
    auto& consideration = CreateAsset<FixedValue>("Value");
    consideration.gate = gate;
    consideration.value = value;
    consideration.weight = weight;
    consideration.invert = invert;
    return &consideration;
}

struct TestAction : Component, IAIAction {
    COMPONENT(TestAction, Component)

public:
    Ref<UtilityActionDefinition> definition;
    bool canStart = true;
    bool holds = false;
    bool fails = false;
    int starts = 0;
    int updates = 0;
    int stops = 0;

    bool IsEnabled() const override { return true; }
    Ref<UtilityActionDefinition> GetActionDefinition() const override { return definition; }
    void Initialize(AIContext&) override {}

    bool StartAction(AIContext& context) override {
        ++starts;
        context.CanSwitchAction = !holds;
        return canStart;
    }

    void UpdateAction(AIContext&) override {
        if (fails) {
            throw std::runtime_error("a broken action");
        }
        ++updates;
    }

    void StopAction(AIContext&) override { ++stops; }
};
COMPONENT_CODE(TestAction)

class UtilityAITest : public testing::Test {
protected:
    UtilityAITest() {
        Random::Shared().Seed(1);
        UtilityAIController::LodFocusOverride = nullptr;
    }

    UtilityAIController& AddAgent() {
        auto& agent = SceneObject::Create("Agent").AddComponent<UtilityAIController>();
        agent.selectionMode = ActionSelectionMode::Argmax;
        return agent;
    }

    static TestAction& AddAction(UtilityAIController& agent, const std::string& id, float baseUtility) {
        auto& action = agent.GetObject().AddComponent<TestAction>();
        action.definition = &CreateAsset<UtilityActionDefinition>(id);
        action.definition->actionId = id;
        action.definition->baseUtility = baseUtility;
        return action;
    }
};

TEST_F(UtilityAITest, ScoresAnAction) {
    struct Case {
        const char* what;
        std::vector<Ref<Consideration>> considerations = {};
        float baseUtility = 0.0f;
        bool hardCounts = true;
        bool isCurrent = false;
        float sinceLastUsed = 10.0f;
        float expected;
    };

    const Gate soft = Gate::Soft;
    const Gate hard = Gate::Hard;
    const Case cases[] = {
        {.what = "nothing but its base", .baseUtility = 0.4f, .expected = 0.4f},
        {.what = "its bonus while it goes on", .baseUtility = 0.4f, .isCurrent = true, .expected = 0.5f},
        {.what = "the average", .considerations = {Make(soft, 0.2f), Make(soft, 0.6f)}, .expected = 0.4f},
        {.what = "weight and inversion", .considerations = {Make(soft, 0.75f, 2.0f, true)}, .expected = 0.5f},
        {.what = "values beyond 0..1", .considerations = {Make(soft, 7.0f), Make(soft, -7.0f)}, .expected = 0.5f},
        {.what = "a veto", .considerations = {Make(soft, 1.0f), Make(hard, 0.0f)}, .baseUtility = 1, .expected = 0},
        {.what = "a hard one counts", .considerations = {Make(soft, 0.5f), Make(hard, 1.0f)}, .expected = 0.75f},
        {.what = "a hard one only gates",
         .considerations = {Make(soft, 0.5f), Make(hard, 1.0f)},
         .hardCounts = false,
         .expected = 0.5f},
        {.what = "its cooldown", .baseUtility = 0.5f, .sinceLastUsed = 1.5f, .expected = 0},
        {.what = "the end of its cooldown", .baseUtility = 0.5f, .sinceLastUsed = 2.0f, .expected = 0.5f},
        {.what = "less than its minimum", .baseUtility = 0.1f, .expected = 0},
        {.what = "a missing consideration", .considerations = {nullptr, Make(soft, 0.5f)}, .expected = 0.5f},
    };
    const AIContext context(SceneObject::Create("Agent"));
    for (const Case& tried : cases) {
        auto& definition = CreateAsset<UtilityActionDefinition>("Action");
        definition.cooldown = 2.0f;
        definition.minimumUtility = 0.2f;
        definition.baseUtility = tried.baseUtility;
        definition.hardGatesContributeToAverage = tried.hardCounts;
        definition.preConsiderations = tried.considerations;
        EXPECT_FLOAT_EQ(definition.CalculatePreUtility(context, tried.isCurrent, tried.sinceLastUsed), tried.expected)
            << tried.what;
    }
}

TEST_F(UtilityAITest, KeepsOneElementOfEachType) {
    struct Counter : AbstractAIElement {
        using AbstractAIElement::AbstractAIElement;
        float time = 0.0f;
        bool wasReset = false;
        void Update(float deltaTime) override { time += deltaTime; }
        std::function<void()> whenReset;
        void Reset() override {
            wasReset = true;
            if (whenReset) {
                whenReset();
            }
        }
    };
    struct Other : Counter {
        using Counter::Counter;
    };

    AIContext context(SceneObject::Create("Agent"));
    const auto first = std::make_shared<Counter>(context);
    const auto second = std::make_shared<Counter>(context);
    context.Set(first);
    context.Set(second);
    context.Set(std::shared_ptr<Counter>());
    context.Update(0.5f);
    EXPECT_EQ(context.TryGet<Counter>().Get(), second.get());
    EXPECT_FALSE(context.TryGet<Other>());
    EXPECT_EQ(first->time, 0.0f);
    EXPECT_EQ(second->time, 0.5f);

    second->whenReset = [&context] { context.Set(std::make_shared<Other>(context)); };
    context.ClearAIElements(false);
    EXPECT_TRUE(context.TryGet<Counter>());
    context.ClearAIElements(true);
    EXPECT_FALSE(context.TryGet<Counter>());
    EXPECT_TRUE(second->wasReset);
}

TEST_F(UtilityAITest, DoesWhatIsWorthMostAndStartsItAnewWhenItWinsAgain) {
    UtilityAIController& agent = AddAgent();
    TestAction& walk = AddAction(agent, "Walk", 0.5f);
    TestAction& sit = AddAction(agent, "Sit", 0.5f);
    agent.InitializeUtilityAIController();
    agent.GetContext()->nextDecisionTime = 0.0;
    agent.GetContext()->decisionInterval = 0.25f;
    World::StepFor(0.2);
    EXPECT_EQ(agent.GetCurrentActionId(), "Walk"); // the first of two equal ones
    World::StepFor(0.2);
    EXPECT_EQ(walk.stops, 1); // it won again and rests, so the other has its turn
    EXPECT_EQ(agent.GetCurrentActionId(), "Sit");
    EXPECT_GT(walk.updates, 5);

    sit.canStart = false;
    EXPECT_FALSE(agent.ForceAction("Sit"));
    EXPECT_FALSE(agent.ForceAction("Swim"));
    EXPECT_EQ(agent.GetCurrentActionId(), "(none)");
    EXPECT_TRUE(agent.ForceAction("Walk"));
    World::StepFor(2.9);
    EXPECT_EQ(walk.stops, 1);

    agent.SetEnabled(false);
    EXPECT_EQ(walk.stops, 2);
    const int updates = walk.updates;
    World::StepFor(1.0);
    EXPECT_EQ(walk.updates, updates);
}

TEST_F(UtilityAITest, DrawsAmongTheBestByTheirScores) {
    UtilityAIController& agent = AddAgent();
    agent.selectionMode = ActionSelectionMode::WeightedTopFraction;
    agent.topActionsFraction = 0.3f; // of five: 1.5, which is two
    for (const auto& [id, utility] :
         std::map<std::string, float>{{"A", 0.3f}, {"B", 0.9f}, {"C", 0.2f}, {"D", 0.1f}, {"E", 0.15f}}) {
        AddAction(agent, id, utility).definition->cooldown = 0.0f;
    }
    agent.InitializeUtilityAIController();
    std::map<std::string, int> choices;
    for (int i = 0; i < 400; ++i) {
        agent.GetContext()->nextDecisionTime = 0.0;
        agent.SetEnabled(false); // forgets what it does
        agent.SetEnabled(true);
        World::Step();
        ++choices[std::string(agent.GetCurrentActionId())];
    }
    EXPECT_EQ(choices.size(), 2u);
    EXPECT_NEAR(choices["B"], 300, 40);
    EXPECT_NEAR(choices["A"], 100, 40);
}

TEST_F(UtilityAITest, GrantsTwelveDecisionsAFrameAndLeavesNobodyOut) {
    std::vector<UtilityAIController*> agents;
    std::vector<TestAction*> actions;
    for (int i = 0; i < 13; ++i) {
        agents.push_back(&AddAgent());
        actions.push_back(&AddAction(*agents.back(), "Walk", 0.5f));
        agents.back()->InitializeUtilityAIController();
        agents.back()->GetContext()->nextDecisionTime = 0.0;
    }
    const auto countStarted = [&] {
        return std::ranges::count_if(actions, [](const TestAction* action) { return action->starts > 0; });
    };
    World::Step();
    EXPECT_EQ(countStarted(), 12);
    World::Step();
    EXPECT_EQ(countStarted(), 13);

    actions[0]->fails = true; // keeps nobody else from going on
    LogRecorder log;
    const int updates = actions[12]->updates;
    World::StepFor(0.1);
    EXPECT_GE(actions[12]->updates, updates + 5);
    EXPECT_TRUE(log.Contains("a broken action"));
}

TEST_F(UtilityAITest, ACrowdThatAppearsFarAwayAtOnceHasItsTurns) {
    UtilityAIController::LodFocusOverride = &SceneObject::Create("Focus");
    std::vector<TestAction*> actions;
    for (int i = 0; i < 72; ++i) { // as many as there are frames between two thoughts, twice
        UtilityAIController& agent = AddAgent();
        agent.GetObject().SetPosition({500, 0, 0});
        actions.push_back(&AddAction(agent, "Walk", 0.5f));
        agent.InitializeUtilityAIController();
    }
    World::StepFor(20.0);
    EXPECT_EQ(std::ranges::count(actions, 0, [](const TestAction* action) { return action->starts; }), 0);
}

TEST_F(UtilityAITest, NoUpdateCoversMoreTimeThanWentBy) {
    for (int i = 0; i < 20; ++i) {
        UtilityAIController& agent = AddAgent();
        AddAction(agent, "Walk", 0.5f);
        agent.InitializeUtilityAIController();
        World::Step(0.02);
        EXPECT_LE(agent.GetContext()->GetDeltaTime(), 0.021f);
    }
}

TEST_F(UtilityAITest, WhoeverAnElementTakesOutOfTheWorldBeginsNothing) {
    struct WayOut : AbstractAIElement {
        using AbstractAIElement::AbstractAIElement;
        void Update(float) override { GetCtx().GetSelf().SetActive(false); }
    };
    UtilityAIController& agent = AddAgent();
    const TestAction& walk = AddAction(agent, "Walk", 0.5f);
    agent.CreateContext().Set(std::make_shared<WayOut>(agent.CreateContext()));
    agent.InitializeUtilityAIController();
    agent.GetContext()->nextDecisionTime = 0.0;
    World::Step();
    EXPECT_FALSE(agent.GetObject().IsActive());
    EXPECT_EQ(walk.starts, 0);
}

TEST_F(UtilityAITest, ReleasesAnActionThatHoldsOnForTooLong) {
    UtilityAIController& agent = AddAgent();
    TestAction& sit = AddAction(agent, "Sit", 0.5f);
    TestAction& walk = AddAction(agent, "Walk", 0.4f);
    sit.holds = walk.holds = true;
    agent.InitializeUtilityAIController();
    LogRecorder log;
    World::StepFor(119.0);
    EXPECT_EQ(sit.stops, 0);
    EXPECT_FALSE(log.Contains("force-releasing"));
    World::StepFor(3.0);
    EXPECT_TRUE(log.Contains("Agent action Sit held the decision for 120s - force-releasing."));
    EXPECT_EQ(sit.stops, 1);
    World::StepFor(110.0);
    EXPECT_EQ(walk.starts, 1);
    EXPECT_EQ(walk.stops, 0) << "the next one has as much time of its own";
}

TEST_F(UtilityAITest, ThinksLessOftenFarAway) {
    SceneObject& focus = SceneObject::Create("Focus");
    UtilityAIController::LodFocusOverride = &focus;
    UtilityAIController& agent = AddAgent();
    TestAction& walk = AddAction(agent, "Walk", 0.5f);
    agent.InitializeUtilityAIController();
    agent.ForceAction("Walk");

    struct Case {
        float distance;
        AILodBand band;
        int updates; // in 2.4 s
    };

    for (const Case& tried :
         {Case{30.0f, AILodBand::Near, 144}, Case{70.0f, AILodBand::Mid, 12}, Case{70.1f, AILodBand::Far, 4}}) {
        agent.GetObject().SetPosition({tried.distance, 0, 0});
        agent.ForceAction("Walk");
        walk.updates = 0;
        World::StepFor(2.4);
        EXPECT_EQ(agent.GetContext()->LodBand, tried.band);
        EXPECT_NEAR(walk.updates, tried.updates, 1) << tried.distance;
    }
}

} // namespace utility_ai_tests
