#pragma once
// SplineBuildScheduler: builds the meshes along the roads of a new tile on other threads, those nearest to the main
// camera first, so that no frame has to wait for them.

#include "game/world/roads/splines/CustomSplineMesh.h"

#include <vector>

namespace world {

class SplineBuildScheduler {
public:
    static inline bool Enabled = true;          // else each is built at once
    static inline bool UseWorkerThreads = true; // else on the main thread, within the budget
    static constexpr std::size_t MaxWorkerBuilds = 4;
    static inline float MainThreadBudgetMs = 6.0f; // a frame

    static void Enqueue(CustomSplineMesh& mesh);
    static std::size_t GetPending(); // queued or being built
    static void ResetStatics();      // an earlier world's meshes are waited for no more

private:
    struct Task;
    class Ticker;

    static void Tick();
    static void Collect();
    static engine::Ref<CustomSplineMesh> TakeNext();
    static void Start(CustomSplineMesh& mesh);
    static void Finish(Task& task);

    static inline std::vector<engine::Ref<CustomSplineMesh>> s_pending;
    static inline std::vector<std::shared_ptr<Task>> s_running;
};

} // namespace world
