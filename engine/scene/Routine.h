#pragma once
// Routines and tasks: work that spans many frames, written as one function.
//
//   Routine Door::Open() {                         Task<bool> FetchPrices(int city) {
//       for (float t = 0; t < 1; t += Time::GetDelta()) {        co_await RealSeconds(0.5);
//           Turn(t);                                             co_return true;
//           co_await NextFrame();                            }
//       }
//       co_await Seconds(2);
//       co_await Close();                          // another routine, on the same stack
//   }
//   RoutineRef opening = StartRoutine(Open());     // true while it runs
//
// A routine belongs to a component: it goes on while only the component is disabled, and ends when the object is
// deactivated or destroyed. A task belongs to nobody, starts in the call, and may be ignored or awaited. Both run to
// their first wait at once. An exception reaches whoever awaits, else the log.
//
// They outlive the call that made them, so parameters are taken by value, and a lambda that is one captures nothing.
// Stopping destroys what the function holds: locals with destructors are the way to give things back on every path.

#include "engine/core/Object.h"

#include <coroutine>
#include <exception>
#include <memory>
#include <optional>
#include <string_view>
#include <type_traits>
#include <utility>

namespace engine {

class Component;

namespace detail {

struct Run; // one running routine or task, with those that it awaits

enum class WaitKind : std::uint8_t {
    None,
    Frame,
    PhysicsStep,
    EndOfFrame,
    ScaledTime,
    RealTime,
    Condition,
    Run, // another routine or task
};

struct Wait {
    WaitKind kind = WaitKind::None;
    double until = 0.0; // seconds to wait; the clock's reading once the wait has begun
    bool (*isOver)(const void* condition) = nullptr;
    const void* condition = nullptr;
    Ref<Object> run = {}; // read as none once it has ended
};

struct Promise {
    Run* run = nullptr;
    std::exception_ptr error;

    void unhandled_exception() noexcept { error = std::current_exception(); }
    static void BeginWait(Run* run, const Wait& wait) noexcept;
    static void BeginCall(Run* run, std::coroutine_handle<> callee, Promise& promise) noexcept;
};

// What co_await gets for the simple waits.
struct Waiter {
    Wait wait;

    bool await_ready() const noexcept { return false; }
    void await_resume() const noexcept {}

    template <class P>
    void await_suspend(std::coroutine_handle<P> caller) const noexcept {
        Promise::BeginWait(caller.promise().run, wait);
    }
};

template <class T>
constexpr bool isOwnValue = !std::is_reference_v<T> && !std::is_same_v<T, std::string_view>;

// The first parameter may be the object or captureless lambda that the function belongs to.
template <class T>
constexpr bool isOwnValueOrSelf =
    isOwnValue<T> || std::is_base_of_v<Object, std::remove_cvref_t<T>> || std::is_empty_v<std::remove_cvref_t<T>>;

template <class... Parameters>
constexpr bool areParametersSafe = true;
template <class First, class... Others>
constexpr bool areParametersSafe<First, Others...> = isOwnValueOrSelf<First> && (isOwnValue<Others> && ...);

} // namespace detail

class [[nodiscard]] Routine {
public:
    struct promise_type : detail::Promise {
        Routine get_return_object() noexcept {
            return Routine(std::coroutine_handle<promise_type>::from_promise(*this));
        }

        std::suspend_always initial_suspend() noexcept { return {}; }
        std::suspend_always final_suspend() noexcept { return {}; }
        void return_void() noexcept {}
    };

    Routine(Routine&& other) noexcept : _frame(std::exchange(other._frame, {})) {}

    ~Routine() {
        if (_frame) {
            _frame.destroy();
        }
    }

    struct Call {
        std::coroutine_handle<promise_type> callee;

        bool await_ready() const noexcept { return false; }

        template <class P>
        void await_suspend(std::coroutine_handle<P> caller) const noexcept {
            detail::Promise::BeginCall(caller.promise().run, callee, callee.promise());
        }

        void await_resume() const {
            if (callee.promise().error) {
                std::rethrow_exception(callee.promise().error);
            }
        }
    };

    Call operator co_await() const noexcept { return {_frame}; }

private:
    friend class Routines;

    explicit Routine(std::coroutine_handle<promise_type> frame) noexcept : _frame(frame) {}

    std::coroutine_handle<promise_type> _frame;
};

// True while the routine runs.
using RoutineRef = Ref<Object>;

inline detail::Waiter NextFrame() { return {{.kind = detail::WaitKind::Frame}}; }
inline detail::Waiter NextPhysicsStep() { return {{.kind = detail::WaitKind::PhysicsStep}}; }

// After drawing.
inline detail::Waiter EndOfFrame() { return {{.kind = detail::WaitKind::EndOfFrame}}; }

// Of scaled time: stands still while the world is held.
inline detail::Waiter Seconds(double seconds) { return {{.kind = detail::WaitKind::ScaledTime, .until = seconds}}; }
inline detail::Waiter RealSeconds(double seconds) { return {{.kind = detail::WaitKind::RealTime, .until = seconds}}; }

// Until another routine has ended, for whatever reason.
inline detail::Waiter Ended(RoutineRef routine) { return {{.kind = detail::WaitKind::Run, .run = routine}}; }

// Asked at once and then each frame.
template <class Condition>
struct Until {
    Condition condition;

    explicit Until(Condition c) : condition(std::move(c)) {}
    bool await_ready() const { return condition(); }
    void await_resume() const noexcept {}

    template <class P>
    void await_suspend(std::coroutine_handle<P> caller) const noexcept {
        const auto isOver = [](const void* c) -> bool { return (*static_cast<const Condition*>(c))(); };
        detail::Promise::BeginWait(caller.promise().run,
                                   {.kind = detail::WaitKind::Condition, .isOver = isOver, .condition = &condition});
    }
};

// Keeps the running routines. Components start and stop theirs through their own operations.
class Routines {
public:
    static RoutineRef Start(Object* owner, Routine routine);
    static void Stop(RoutineRef routine);
    static void StopAllOf(ObjectId owner);
    static std::size_t GetCount();

private:
    friend class World;
    static void ResumeAfterPhysicsStep();
    static void ResumeInFrame(); // routines first, then tasks
    static void ResumeAtEndOfFrame();
    static void Clear();
};

namespace detail {

struct TaskState {
    Ref<Object> run; // true while it runs
    std::exception_ptr error;
    bool isDone = false;
    bool wasErrorSeen = false;

    ~TaskState(); // logs an error that nobody asked for
};

void BeginTask(std::coroutine_handle<> frame, Promise& promise, TaskState& state);

template <class T>
struct TaskResult : TaskState {
    std::optional<T> value;
};

template <>
struct TaskResult<void> : TaskState {};

template <class T>
struct TaskPromise : Promise {
    std::shared_ptr<TaskResult<T>> result = std::make_shared<TaskResult<T>>();
    void return_value(T value) { result->value.emplace(std::move(value)); }
};

template <>
struct TaskPromise<void> : Promise {
    std::shared_ptr<TaskResult<void>> result = std::make_shared<TaskResult<void>>();
    void return_void() noexcept {}
};

} // namespace detail

template <class T = void>
class Task {
    using Result = detail::TaskResult<T>;

public:
    struct promise_type : detail::TaskPromise<T> {
        struct Begin {
            bool await_ready() const noexcept { return false; }

            void await_suspend(std::coroutine_handle<promise_type> frame) const {
                detail::BeginTask(frame, frame.promise(), *frame.promise().result);
            }

            void await_resume() const noexcept {}
        };

        struct End {
            bool await_ready() const noexcept { return false; }

            void await_suspend(std::coroutine_handle<promise_type> frame) const noexcept {
                frame.promise().result->error = frame.promise().error;
                frame.promise().result->isDone = true;
            }

            void await_resume() const noexcept {}
        };

        Task get_return_object() { return Task(this->result); }
        Begin initial_suspend() noexcept { return {}; }
        End final_suspend() noexcept { return {}; }
    };

    bool IsDone() const noexcept { return _result->isDone; }

    // The value of a task that is done; throws what ended it.
    T GetResult() const {
        if (_result->error) {
            _result->wasErrorSeen = true;
            std::rethrow_exception(_result->error);
        }
        if constexpr (!std::is_void_v<T>) {
            return *_result->value;
        }
    }

    struct Join {
        std::shared_ptr<Result> result;

        bool await_ready() const noexcept { return result->isDone; }

        template <class P>
        void await_suspend(std::coroutine_handle<P> caller) const noexcept {
            detail::Promise::BeginWait(caller.promise().run, {.kind = detail::WaitKind::Run, .run = result->run});
        }

        T await_resume() const { return Task(result).GetResult(); }
    };

    Join operator co_await() const noexcept { return {_result}; }

private:
    explicit Task(std::shared_ptr<Result> result) : _result(std::move(result)) {}

    std::shared_ptr<Result> _result;
};

} // namespace engine

template <class... Parameters>
struct std::coroutine_traits<engine::Routine, Parameters...> {
    static_assert(engine::detail::areParametersSafe<Parameters...>,
                  "a routine outlives its call: it takes its parameters by value (no &, no string_view, no captures)");
    using promise_type = engine::Routine::promise_type;
};

template <class T, class... Parameters>
struct std::coroutine_traits<engine::Task<T>, Parameters...> {
    static_assert(engine::detail::areParametersSafe<Parameters...>,
                  "a task outlives its call: it takes its parameters by value (no &, no string_view, no captures)");
    using promise_type = typename engine::Task<T>::promise_type;
};
