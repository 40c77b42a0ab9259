/*
 * Starts a thread for each piece of work and keeps it in one list until it is joined. At the end a
 * flag asks the work to give up, a short wait sees whether it did, and only then are the threads
 * joined.
 */
#include "engine/core/OwnThreads.h"

#include "engine/core/Guarded.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <memory>
#include <mutex>
#include <thread>
#include <utility>
#include <vector>

namespace engine {

namespace {

std::atomic<bool> isEnding = false;

class Threads {
public:
    ~Threads() { End(); }

    // Joins finished threads whenever a new one starts, so that they don't pile up.
    void Add(std::function<void()> work) {
        const std::scoped_lock lock(_mutex);
        std::erase_if(_all, [](One& one) {
            if (!*one.isDone) {
                return false;
            }
            one.thread.join();
            return true;
        });
        const auto isDone = std::make_shared<std::atomic<bool>>(false);
        // The flag is shared because the list moves its entries while the thread runs. It is set
        // last, so joining a thread that is marked done hardly waits.
        _all.push_back({isDone, std::thread([isDone, work = std::move(work)] {
                            Guarded("work on a thread of its own", work);
                            *isDone = true;
                        })});
    }

    bool AreDoneWithin(std::chrono::milliseconds patience) {
        isEnding = true;
        const auto end = std::chrono::steady_clock::now() + patience;
        const std::scoped_lock lock(_mutex);
        const auto areDone = [this] {
            return std::ranges::all_of(_all, [](const One& one) { return one.isDone->load(); });
        };
        while (!areDone() && std::chrono::steady_clock::now() < end) {
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
        }
        // Asked once more, so that work which ended during the last sleep counts.
        return areDone();
    }

    void End() {
        isEnding = true;
        const std::scoped_lock lock(_mutex);
        for (One& one : _all) {
            one.thread.join();
        }
        // A thread can be joined only once, and the destructor calls End again.
        _all.clear();
    }

private:
    struct One {
        std::shared_ptr<std::atomic<bool>> isDone;
        std::thread thread;
    };

    std::mutex _mutex;
    std::vector<One> _all;
};

Threads& GetThreads() {
    static Threads threads;
    return threads;
}

} // namespace

void RunOnOwnThread(std::function<void()> work) { GetThreads().Add(std::move(work)); }

bool IsEnding() { return isEnding; }

// After a false the threads are still unjoined, and the destructor of the static Threads would
// wait for them without a limit.
bool EndOwnThreads() {
    if (!GetThreads().AreDoneWithin(std::chrono::milliseconds(700))) {
        return false;
    }
    GetThreads().End();
    return true;
}

} // namespace engine
