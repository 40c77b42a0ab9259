/*
 * Takes meshes from a queue, nearest to the camera first, has their geometry made on worker
 * threads and hands the results back on the main thread. Enqueue puts a mesh in s_pending and
 * makes sure the Ticker is registered, whose update runs Tick. There Collect first finishes a
 * build that is due; then waiting meshes become Tasks in s_running, or are rebuilt on the spot
 * when threads are off or there is no mesh work. The two lists have no lock, so whatever touches
 * them must stay on the main thread; only Task::Run leaves it.
 */
#include "game/world/roads/splines/SplineBuildScheduler.h"

#include "engine/core/Format.h"
#include "engine/core/Guarded.h"
#include "engine/core/Log.h"
#include "engine/core/Workers.h"
#include "engine/render/Camera.h"
#include "game/foundation/updates/ManagedUpdateHub.h"

#include <algorithm>
#include <atomic>
#include <chrono>

namespace world {

using engine::Ref;

// What a worker gets is a copy: the component may change or go meanwhile.
struct SplineBuildScheduler::Task {
    Ref<CustomSplineMesh> mesh;
    std::shared_ptr<const engine::Spline> spline;
    std::vector<SplineMeshChannel> channels;
    SplineMeshBuild build;
    std::string error;
    std::atomic<bool> isDone = false;
    int age = 0; // ticks since it began

    explicit Task(CustomSplineMesh& owner) : mesh(&owner), spline(owner.spline), channels(owner._channels) {}

    void Run() {
        try {
            build = SplineMeshBuild::Make(spline.get(), channels);
        } catch (const std::exception& reason) {
            error = reason.what();
        }
        // Set last, because Collect reads build and error as soon as it sees this flag.
        isDone = true;
        isDone.notify_one();
    }
};

// Part of the update hub only while there is something to build.
class SplineBuildScheduler::Ticker : public engine::Object, public foundation::IManagedUpdatable {
public:
    static Ticker& Get() {
        static Ticker ticker;
        return ticker;
    }

    void Join() {
        const Ref<foundation::ManagedUpdateHub> hub = foundation::ManagedUpdateHub::GetInstance();
        // Without a hub the mesh just stays queued, until a later Enqueue finds one.
        if (hub && hub != _hub) {
            foundation::ManagedUpdateHub::Register(this);
            _hub = hub;
        }
    }

    void ManagedUpdate(float) override {
        Tick();
        if (GetPending() == 0) {
            // Forgotten so that the next Enqueue registers again, even with the same hub.
            _hub = nullptr;
            foundation::ManagedUpdateHub::Unregister(this);
        }
    }

private:
    Ref<foundation::ManagedUpdateHub> _hub; // another one after the world was cleared
};

// Neither looks for duplicates nor sets the state: Tick drops a mesh that isn't Queued when its
// turn comes.
void SplineBuildScheduler::Enqueue(CustomSplineMesh& mesh) {
    s_pending.emplace_back(&mesh);
    Ticker::Get().Join();
}

void SplineBuildScheduler::ResetStatics() {
    s_pending.clear();
    // A worker that is still busy holds its own share of the Task, so it runs to its end and the
    // result is dropped.
    s_running.clear();
}

std::size_t SplineBuildScheduler::GetPending() { return s_pending.size() + s_running.size(); }

void SplineBuildScheduler::Tick() {
    using Clock = std::chrono::steady_clock;
    Collect();
    // Taken after Collect, so that finishing a worker's build doesn't use up the budget.
    const Clock::time_point begin = Clock::now();
    const auto getMilliseconds = [&] { return std::chrono::duration<float, std::milli>(Clock::now() - begin).count(); };
    bool hasBuilt = false;
    while (!s_pending.empty()) {
        // Without threads, hasBuilt lets one build through however late it is; after that none
        // begins once the budget is spent, though one begun just before runs to its end.
        if (UseWorkerThreads ? s_running.size() >= MaxWorkerBuilds
                             : hasBuilt && getMilliseconds() >= MainThreadBudgetMs) {
            return;
        }
        const Ref<CustomSplineMesh> mesh = TakeNext();
        if (!mesh || mesh->_scheduleState != ScheduleState::Queued) {
            continue;
        }
        if (!UseWorkerThreads || !mesh->HasMeshWork()) {
            hasBuilt |= mesh->HasMeshWork();
            mesh->RebuildImmediate();
        } else {
            Start(*mesh);
        }
    }
}

// Needs a queue that isn't empty. Without a camera the mesh that has waited longest is taken.
Ref<CustomSplineMesh> SplineBuildScheduler::TakeNext() {
    auto next = s_pending.begin();
    if (const Ref<engine::Camera> camera = engine::Camera::GetMain()) {
        const engine::Vector3 origin = camera->GetObject().GetPosition();
        next = std::ranges::min_element(s_pending, {}, [&](const Ref<CustomSplineMesh>& mesh) {
            return mesh ? mesh->SqrDistanceTo(origin) : -1.0f; // a mesh that is gone is dropped first
        });
    }
    const Ref<CustomSplineMesh> mesh = *next;
    s_pending.erase(next);
    return mesh;
}

void SplineBuildScheduler::Start(CustomSplineMesh& mesh) {
    mesh._scheduleState = ScheduleState::InWorker;
    // Cleared before the Task copies the channels: what was asked for until now is in that copy,
    // and a later request is left for Finish.
    mesh._rebuildRequested = false;
    s_running.push_back(std::make_shared<Task>(mesh));
    engine::RunInBackground([task = s_running.back()] { task->Run(); });
}

// One a frame, and always so many frames after it began, so that a ride runs the same on slow and fast machines. A
// build takes less than a frame.
void SplineBuildScheduler::Collect() {
    constexpr int frames = 2;
    for (const std::shared_ptr<Task>& task : s_running) {
        ++task->age;
    }
    // The front one is the oldest, as Start appends. Of four begun in tick 10 the first is
    // finished in tick 12, the others in 13, 14 and 15.
    if (s_running.empty() || s_running.front()->age < frames) {
        return;
    }
    const std::shared_ptr<Task> task = s_running.front();
    // Out of the list before Finish, which may throw or queue the mesh anew.
    s_running.erase(s_running.begin());
    task->isDone.wait(false);
    engine::Guarded("a mesh along a road", [&] { Finish(*task); });
}

void SplineBuildScheduler::Finish(Task& task) {
    if (!task.mesh) {
        return;
    }
    CustomSplineMesh& mesh = *task.mesh;
    mesh._scheduleState = ScheduleState::Idle;
    if (task.error.empty()) {
        mesh.PostBuild(std::move(task.build));
    } else {
        engine::Log::Error("[CustomSplineMesh] Worker build failed, rebuilding on the main thread: " + task.error);
        mesh.RebuildImmediate();
    }
    // Something changed after the copy was made, so the mesh just shown is out of date. The flag
    // is cleared first, as Rebuild may set it again.
    if (std::exchange(mesh._rebuildRequested, false)) {
        mesh.Rebuild();
    }
}

} // namespace world
