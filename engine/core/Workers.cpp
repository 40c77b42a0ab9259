#include "engine/core/Workers.h"

#include "engine/core/Guarded.h"

#include <algorithm>
#include <atomic>
#include <condition_variable>
#include <deque>
#include <exception>
#include <memory>
#include <mutex>
#include <stdexcept>
#include <string>
#include <thread>
#include <vector>

namespace engine {

namespace {

// One call of ParallelFor. Whoever is free takes the next piece; the caller waits for finished items, never for
// workers.
struct Loop {
    const std::function<void(std::size_t, std::size_t)>* work;
    std::size_t count;
    std::size_t batch;
    std::atomic<std::size_t> next{0};
    std::atomic<std::size_t> finished{0};
    std::mutex errorMutex;
    std::exception_ptr error;

    void WorkUntilTaken() {
        for (;;) {
            const std::size_t first = next.fetch_add(batch);
            if (first >= count) {
                return;
            }
            const std::size_t end = std::min(first + batch, count);
            try {
                (*work)(first, end);
            } catch (...) {
                const std::scoped_lock lock(errorMutex);
                error = error ? error : std::current_exception();
            }
            finished.fetch_add(end - first, std::memory_order_release);
        }
    }
};

class Pool {
public:
    Pool() {
        SetCount(std::max(2u, std::thread::hardware_concurrency()) - 1); // the caller works, too
    }

    ~Pool() { End(); }

    void End() {
        std::deque<std::function<void()>> forgotten;
        {
            const std::scoped_lock lock(_mutex);
            _isEnding = true;
            forgotten.swap(_jobs);
        }
        _wake.notify_all();
        for (std::thread& thread : _threads) {
            thread.join();
        }
        _threads.clear();
    }

    std::size_t GetCount() {
        const std::scoped_lock lock(_mutex);
        return _wanted;
    }

    void SetCount(std::size_t count) {
        {
            const std::scoped_lock lock(_mutex);
            _wanted = count;
        }
        _wake.notify_all();
        for (; _threads.size() > count; _threads.pop_back()) {
            _threads.back().join();
        }
        while (_threads.size() < count) {
            _threads.emplace_back([this, number = _threads.size()] { Run(number); });
        }
        _wake.notify_all(); // the wake-up for a new job may have reached a thread that left
    }

    void Share(const std::shared_ptr<Loop>& loop, std::size_t pieces) {
        {
            const std::scoped_lock lock(_mutex);
            const std::size_t helpers = std::min(_wanted, pieces - 1);
            for (std::size_t i = 0; i < helpers; ++i) {
                _jobs.push_front([loop] { loop->WorkUntilTaken(); });
            }
        }
        _wake.notify_all();
    }

    void Add(std::function<void()> job) {
        {
            const std::scoped_lock lock(_mutex);
            _jobs.push_back(std::move(job));
        }
        _wake.notify_one();
    }

    void WaitUntilIdle() {
        std::unique_lock lock(_mutex);
        _idle.wait(lock, [this] { return _jobs.empty() && _busy == 0; });
    }

private:
    void Run(std::size_t number) {
        std::unique_lock lock(_mutex);
        for (;;) {
            _wake.wait(lock, [&] { return _isEnding || number >= _wanted || !_jobs.empty(); });
            if (_jobs.empty() || number >= _wanted) {
                return;
            }
            const std::function<void()> job = std::move(_jobs.front());
            _jobs.pop_front();
            ++_busy;
            lock.unlock();
            job();
            lock.lock();
            --_busy;
            _idle.notify_all();
        }
    }

    std::vector<std::thread> _threads; // the main thread's; workers that share work go by _wanted
    std::mutex _mutex;                 // of all below
    std::size_t _wanted = 0;
    int _busy = 0; // workers that have a job
    std::condition_variable _wake;
    std::condition_variable _idle;
    std::deque<std::function<void()>> _jobs;
    bool _isEnding = false;
};

Pool& GetPool() {
    static Pool pool;
    return pool;
}

std::mutex postedMutex;
std::vector<std::function<void()>> postedCalls;
const std::thread::id mainThread = std::this_thread::get_id();

} // namespace

int GetWorkerCount() { return static_cast<int>(GetPool().GetCount()); }

void SetWorkerCount(int count) { GetPool().SetCount(static_cast<std::size_t>(std::max(count, 1))); }

void ParallelFor(std::size_t count, std::size_t batch, const std::function<void(std::size_t, std::size_t)>& work) {
    batch = std::max<std::size_t>(batch, 1);
    if (count <= batch) {
        if (count > 0) {
            work(0, count);
        }
        return;
    }
    const auto loop = std::make_shared<Loop>();
    loop->work = &work;
    loop->count = count;
    loop->batch = batch;
    GetPool().Share(loop, (count + batch - 1) / batch);
    loop->WorkUntilTaken();
    while (loop->finished.load(std::memory_order_acquire) < count) {
        std::this_thread::yield();
    }
    if (loop->error) {
        std::rethrow_exception(loop->error);
    }
}

void RunInBackground(std::function<void()> work) {
    GetPool().Add([work = std::move(work)] { Guarded("work in the background", work); });
}

void WaitForBackgroundWork() { GetPool().WaitUntilIdle(); }

void EndBackgroundWork() { GetPool().End(); }

void MainThread::Post(std::function<void()> call) {
    const std::scoped_lock lock(postedMutex);
    postedCalls.push_back(std::move(call));
}

bool MainThread::IsCurrent() { return std::this_thread::get_id() == mainThread; }

void MainThread::Need(const char* what) {
    if (!IsCurrent()) {
        throw std::logic_error(std::string(what) + " belongs to the main thread");
    }
}

void MainThread::RunPosted() {
    std::vector<std::function<void()>> calls;
    {
        const std::scoped_lock lock(postedMutex);
        calls.swap(postedCalls);
    }
    for (const std::function<void()>& call : calls) {
        Guarded("a call from another thread", call);
    }
}

void MainThread::ForgetPosted() {
    const std::scoped_lock lock(postedMutex);
    postedCalls.clear();
}

} // namespace engine
