// What every frame stands on: handles, events, callbacks, routines and clones.

#include "engine/World.h"
#include "engine/scene/Scene.h"

#include <benchmark/benchmark.h>

using namespace engine;

namespace core_bench {

// Times the basic operations of the engine one by one, with many objects for each so that the cost
// of a single one shows. The same small component serves as listener, as frame callback, as owner
// of routines and as part of a cloned tree. Each benchmark builds its objects in a cleared world
// and clears it when done.
class Idler : public Component {
    COMPONENT(Idler, Component)

public:
    int frames = 0;
    Ref<SceneObject> place;
    std::string label = "idler";
    std::vector<Ref<Idler>> others;
    FIELDS(frames, place, label, others)

    void Hear(int value) { frames += value; }

    Routine WaitForever() {
        // The count starts at 0 and only goes up here, so the condition stays false and the
        // routine is still waiting when the world is cleared.
        co_await Until([this] { return frames < 0; });
    }

private:
    void EachFrame() { ++frames; }
};
COMPONENT_CODE(Idler)

static void HandleCheck(benchmark::State& state) {
    World::Clear();
    std::vector<Ref<SceneObject>> objects;
    for (int i = 0; i < 1024; ++i) {
        objects.emplace_back(&SceneObject::Create("Object"));
    }
    for (auto _ : state) {
        int layers = 0;
        for (const Ref<SceneObject>& object : objects) {
            layers += object->GetLayer();
        }
        // The sum is handed over so that the compiler can't drop the loop.
        benchmark::DoNotOptimize(layers);
    }
    // Lets the report show handles per second, not only the time for all 1,024.
    state.SetItemsProcessed(static_cast<std::int64_t>(state.iterations()) * 1024);
    World::Clear();
}
BENCHMARK(HandleCheck)->Name("1,024 handles checked and used");

static void EventWithTenListeners(benchmark::State& state) {
    World::Clear();
    Event<int> event;
    for (int i = 0; i < 10; ++i) {
        event.Add(&SceneObject::Create("Listener").AddComponent<Idler>(), &Idler::Hear);
    }
    for (auto _ : state) {
        event.Raise(1);
    }
    World::Clear();
}
BENCHMARK(EventWithTenListeners)->Name("an event with 10 listeners");

static void TenThousandFrameCallbacks(benchmark::State& state) {
    World::Clear();
    for (int i = 0; i < 10'000; ++i) {
        SceneObject::Create("Idler").AddComponent<Idler>();
    }
    // The first frame of 10,000 new components is not timed.
    World::Step();
    for (auto _ : state) {
        World::Step();
    }
    World::Clear();
}
BENCHMARK(TenThousandFrameCallbacks)->Name("a frame of 10,000 components")->Unit(benchmark::kMicrosecond);

static void TenThousandWaitingRoutines(benchmark::State& state) {
    World::Clear();
    Idler& owner = SceneObject::Create("Owner").AddComponent<Idler>();
    for (int i = 0; i < 10'000; ++i) {
        owner.StartRoutine(owner.WaitForever());
    }
    World::Step();
    for (auto _ : state) {
        World::Step();
    }
    World::Clear();
}
BENCHMARK(TenThousandWaitingRoutines)->Name("a frame of 10,000 waiting routines")->Unit(benchmark::kMicrosecond);

static void CloneOfTwoHundredObjects(benchmark::State& state) {
    World::Clear();
    // The pattern is owned by this function, and each pass clones it.
    const std::unique_ptr<SceneObject> house = SceneObject::CreateDetached("House");
    Idler& first = house->AddComponent<Idler>();
    // Starts at 1 because the house itself is the first of the 200.
    for (int i = 1; i < 200; ++i) {
        Idler& part = house->AddChild("Part").AddComponent<Idler>();
        // Both references point into the tree that is cloned, so the 199 parts bring 398 of them
        // along.
        part.place = house.get();
        part.others = {&first};
    }
    for (auto _ : state) {
        SceneObject& copy = Instantiate(*house);
        state.PauseTiming();
        // Destroyed at once with the clock stopped: only the cloning counts, and the world does
        // not grow from pass to pass.
        copy.DestroyNow();
        state.ResumeTiming();
    }
    World::Clear();
}
BENCHMARK(CloneOfTwoHundredObjects)->Name("a clone of 200 objects")->Unit(benchmark::kMicrosecond);

} // namespace core_bench
