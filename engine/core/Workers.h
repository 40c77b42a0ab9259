#pragma once
// Work on all cores, and work that other threads hand to the main one.
//
// The rule for whatever runs on another thread: plain arrays in, plain results out. It gets copies of what it needs and
// gives back a result that the main thread puts in its place. It touches no scene object, component, event, resource or
// routine: these belong to the main thread, and the operations that would do harm throw elsewhere. Meshes, textures and
// sounds may be made anywhere. In a routine, `co_await InBackground(work)` of engine/scene/Background.h does all of it.

#include <cstddef>
#include <functional>
#include <future>
#include <memory>
#include <type_traits>
#include <utility>

namespace engine {

// Calls `work(first, end)` for pieces of 0..count of up to `batch` items, on all cores, and returns when all are done.
// The caller works too. The first exception is thrown on in the caller.
void ParallelFor(std::size_t count, std::size_t batch, const std::function<void(std::size_t, std::size_t)>& work);

// How many threads help the main one: as many as there are other cores, or as few as a small machine can bear.
int GetWorkerCount();
void SetWorkerCount(int count); // at least 1

// Runs `work` on another thread, with nobody waiting for it.
void RunInBackground(std::function<void()> work);

// Runs `work` on another thread and returns a std::future of its result, for code that is no routine. `run` says where:
// RunInBackground, or RunOnOwnThread of OwnThreads.h.
template <class Work>
auto BeginInBackground(Work work, void (*run)(std::function<void()>) = RunInBackground) {
    const auto task = std::make_shared<std::packaged_task<std::invoke_result_t<Work&>()>>(std::move(work));
    run([task] { (*task)(); });
    return task->get_future();
}

// Waits until no background work runs or waits for its turn: before a folder is emptied that it may write into.
void WaitForBackgroundWork();

// At the end of the program, while everything that such work reads is still there: forgets what hasn't begun, and waits
// for the rest.
void EndBackgroundWork();

class MainThread {
public:
    // From any thread: `call` runs on the main thread at the start of its next frame, in the order of posting.
    static void Post(std::function<void()> call);
    static bool IsCurrent();
    // Throws std::logic_error on any other thread. `what` must not be done there.
    static void Need(const char* what);

private:
    friend class World;
    static void RunPosted();
    static void ForgetPosted();
};

} // namespace engine
