#pragma once
// Work that must not stop the game, for routines and tasks: on other threads, or in what time the frames have left.
//
//   Routine Minimap::Draw() {
//       std::vector<Line> lines = co_await InBackground([streets = streets] { return FindOutlines(streets); });
//       for (const Line& line : lines) {
//           AddLine(line);
//           co_await TimeLeft(); // goes on at once while this frame has time left for it, else in a later one
//       }
//   }
//
// What runs in the background keeps to the rule of engine/core/Workers.h: plain arrays in, plain results out.

#include "engine/core/FrameBudget.h"
#include "engine/core/Workers.h"
#include "engine/scene/Routine.h"
#include "engine/scene/SceneObject.h"

#include <chrono>
#include <future>

namespace engine {

// Gives the work's result, or throws what ended it.
template <class T>
struct [[nodiscard]] BackgroundWork {
    std::future<T> result;

    bool await_ready() const noexcept { return false; }
    T await_resume() { return result.get(); }

    template <class P>
    void await_suspend(std::coroutine_handle<P> caller) const noexcept {
        const auto isOver = [](const void* result) -> bool {
            // Without a player the frame waits for it, so that each run gives the same result.
            const auto patience = std::chrono::seconds(FrameBudget::HasLimit() ? 0 : 3600);
            return static_cast<const std::future<T>*>(result)->wait_for(patience) == std::future_status::ready;
        };
        detail::Promise::BeginWait(caller.promise().run,
                                   {.kind = detail::WaitKind::Condition, .isOver = isOver, .condition = &result});
    }
};

// Begins in the call, so that several can run side by side before the first of them is awaited. When the routine ends
// before it, it is done for nothing.
template <class Work>
auto InBackground(Work work, void (*run)(std::function<void()>) = RunInBackground) {
    return BackgroundWork<std::invoke_result_t<Work&>>{BeginInBackground(std::move(work), run)};
}

// Between two pieces of work in the main thread: goes on at once while the frame's budget lasts, else in a later frame.
inline auto TimeLeft() {
    struct Waiter : detail::Waiter {
        bool await_ready() const { return FrameBudget::HasTimeLeft(); }
    };
    const auto isOver = [](const void*) -> bool {
        FrameBudget::StartWatch();
        return FrameBudget::HasTimeLeft();
    };
    return Waiter{{{.kind = detail::WaitKind::Condition, .isOver = isOver}}};
}

// Copies a template as Instantiate does, but spread over the frames' budgets. The copy enters the world once all of it
// is whole, and then wakes piece by piece (engine/scene/Pieces.h). Throws when the template or the parent is destroyed
// before it enters.
//
//   const Ref<SceneObject> tile = co_await InstantiateLater(Resources::LoadTemplate("World/Bend"), place, rotation);
Task<Ref<SceneObject>> InstantiateLater(Ref<SceneObject> original, Vector3 position, Quaternion rotation,
                                        Ref<SceneObject> parent = {});

} // namespace engine
