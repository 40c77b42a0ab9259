// What agents cost: a frame in which a hundred of them think, and finding who is near.

#include "engine/World.h"
#include "engine/core/Random.h"
#include "game/foundation/ai/UtilityAIManager.h"
#include "game/foundation/grid/EntityBase.h"
#include "game/foundation/grid/GridData.h"

#include <benchmark/benchmark.h>

#include <vector>

using namespace engine;
using namespace foundation;

namespace {

// Times two kinds of agent work: frames in which agents with twelve errands each decide what to
// do, and a batch of 200 queries for the nearest among 1,000 walkers. An agent's context holds a
// mood that changes with time, and the considerations of its errands read that mood, half of them
// inverted. The errand definitions are made once and shared by the agents, while each agent has a
// mood and action components of its own. World and grid are static state, so both are emptied
// before and after they are used.
struct Mood : AbstractAIElement {
    using AbstractAIElement::AbstractAIElement;
    // Stays from 0 up to, but not including, 1.
    float value = 0.0f;

    // Rises by 0.1 a second and wraps, so a round takes ten seconds: 0.95 becomes 1.05 after one
    // more second, which is 0.05.
    void Update(float deltaTime) override { value = Repeat(value + 0.1f * deltaTime, 1.0f); }
};

class MoodValue : public Consideration {
    DATA_ASSET(MoodValue, Consideration)

public:
    // The context must hold a Mood, as the pointer is used unchecked; AgentsDecide sets one before
    // it initialises the controller.
    float Evaluate(const AIContext& context) const override { return context.TryGet<Mood>()->value; }
};
DATA_ASSET_CODE(MoodValue)

struct BusyWork : Component, IAIAction {
    COMPONENT(BusyWork, Component)

public:
    Ref<UtilityActionDefinition> definition;

    bool IsEnabled() const override { return true; }
    Ref<UtilityActionDefinition> GetActionDefinition() const override { return definition; }
    void Initialize(AIContext&) override {}
    bool StartAction(AIContext&) override { return true; }
    // Keeps the compiler from dropping the read of the position, whose result nobody needs.
    void UpdateAction(AIContext& context) override { benchmark::DoNotOptimize(context.GetPosition()); }
    void StopAction(AIContext&) override {}
};
COMPONENT_CODE(BusyWork)

// As many as pedestrians have.
constexpr int errandCount = 12;
constexpr int considerationCount = 4;

std::vector<Ref<UtilityActionDefinition>> MakeErrands() {
    std::vector<Ref<UtilityActionDefinition>> errands;
    for (int i = 0; i < errandCount; ++i) {
        auto& errand = CreateAsset<UtilityActionDefinition>("Errand");
        errand.actionId = "Errand " + std::to_string(i);
        // Runs from 0 to 0.11, so no two errands start from the same utility.
        errand.baseUtility = 0.01f * static_cast<float>(i);
        for (int j = 0; j < considerationCount; ++j) {
            auto& consideration = CreateAsset<MoodValue>("Mood");
            // Errand 0 inverts considerations 0 and 2, errand 1 inverts 1 and 3, so each errand
            // has two of either kind, and neighbours differ.
            consideration.invert = (i + j) % 2 == 0;
            errand.preConsiderations.emplace_back(&consideration);
        }
        errands.emplace_back(&errand);
    }
    return errands;
}

void AgentsDecide(benchmark::State& state) {
    World::Clear();
    const std::vector<Ref<UtilityActionDefinition>> errands = MakeErrands();
    for (int i = 0; i < state.range(0); ++i) {
        auto& agent = SceneObject::Create("Agent").AddComponent<UtilityAIController>();
        agent.CreateContext().Set(std::make_shared<Mood>(agent.CreateContext()));
        for (const Ref<UtilityActionDefinition>& errand : errands) {
            agent.GetObject().AddComponent<BusyWork>().definition = errand;
        }
        // Comes last, when the mood and the twelve actions are on the agent.
        agent.InitializeUtilityAIController();
    }
    // One second of game time passes before the measuring, so that the work of the first frames is
    // not in it.
    World::StepFor(1.0);
    std::int64_t decisions = 0;
    for (auto _ : state) {
        World::Step();
        decisions += UtilityAIManager::GetDecisionCount();
    }
    // The sum is divided by the iterations: the counter shows decisions per frame.
    state.counters["decisions"] =
        benchmark::Counter(static_cast<double>(decisions), benchmark::Counter::kAvgIterations);
    World::Clear();
}
// With 0 agents it shows what the frame costs anyway, to be subtracted from the frame with 100.
BENCHMARK(AgentsDecide)->Arg(0)->Arg(100)->Unit(benchmark::kMicrosecond);

class Walker : public EntityBase {
    COMPONENT(Walker, EntityBase)

public:
    GridEntityType GetEntityType() const override { return GridEntityType::Pedestrian; }
};
COMPONENT_CODE(Walker)

constexpr int askingCount = 200;
// May not be less than askingCount, because the first walkers are those who ask.
constexpr int entityCount = 1000;

// In a town of 600 m, where all have moved since the last frame.
void NearestOfThousand(benchmark::State& state) {
    World::Clear();
    GridData::Dispose();
    // A fixed seed gives the same places in each run.
    Random random(1);
    std::vector<Walker*> walkers;
    for (int i = 0; i < entityCount; ++i) {
        walkers.push_back(&SceneObject::Create("Walker").AddComponent<Walker>());
    }
    std::vector<NearestEntityQueryRequest> requests(askingCount);
    std::vector<NearestEntityQueryResult> results(askingCount);
    for (auto _ : state) {
        // Moving the walkers and writing the requests is not timed, only the queries are.
        state.PauseTiming();
        World::Step(0.0);
        for (Walker* walker : walkers) {
            walker->GetObject().SetPosition({random.Range(-300.0f, 300.0f), 0, random.Range(-300.0f, 300.0f)});
            walker->GetWorldPosition();
        }
        GridData::TickAutoUpdate();
        for (int i = 0; i < askingCount; ++i) {
            // Whoever asks leaves itself out, or it would be its own nearest at distance zero.
            requests[i] = {.RequestEntityId = i,
                           .OriginWorldPosition = walkers[i]->GetWorldPosition(),
                           .OriginGridPosition = walkers[i]->GetWorldGridPosition(),
                           .RequiredTypeMask = GridEntityType::Pedestrian,
                           .MaxRadius = 5,
                           .IgnoreEntityId = walkers[i]->GetEntityId()};
        }
        state.ResumeTiming();
        GridData::ScheduleNearestEntityQueries(requests, results);
        benchmark::DoNotOptimize(results.data());
    }
    World::Clear();
    GridData::Dispose();
}
// Wall time, since the processor time of this thread would leave out work done on others.
BENCHMARK(NearestOfThousand)->Unit(benchmark::kMicrosecond)->UseRealTime();

} // namespace
