#pragma once
// Work that mostly waits, as for a server or a slow disk: each on a thread of its own, so that what the other cores
// have to do (Workers.h) doesn't wait with it. The same rule holds: plain values in, plain results out.

#include <functional>
#include <future>
#include <memory>
#include <type_traits>
#include <utility>

namespace engine {

void RunOnOwnThread(const std::function<void()>& work);

// Gives a std::future of its result.
template <class Work>
auto BeginOnOwnThread(Work work) {
    const auto task = std::make_shared<std::packaged_task<std::invoke_result_t<Work&>()>>(std::move(work));
    RunOnOwnThread([task] { (*task)(); });
    return task->get_future();
}

// At the end of the program, which waits for it: who may still wait for seconds gives up then.
bool IsEnding();
void EndOwnThreads();

} // namespace engine
