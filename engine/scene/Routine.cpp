/*
 * Runs coroutines on the main thread, as routines with an owner or as tasks without one. Add wraps
 * each in a Run, whose first step follows at once. Resume then drives it until it waits, ends or
 * is stopped, and the Resume functions for the phases of a frame pick up those whose wait is over.
 * Ended runs stay in their list until a pass is done.
 */
#include "engine/scene/Routine.h"

#include "engine/core/FrameBudget.h"
#include "engine/core/Log.h"
#include "engine/core/TakeWhere.h"
#include "engine/core/Time.h"
#include "engine/core/Workers.h"

#include <algorithm>
#include <vector>

namespace engine {

namespace detail {

TaskState::~TaskState() {
    // Nobody has asked for the error, so this is the last chance to report it.
    if (error && !wasErrorSeen) {
        Log::Exception("a task failed", error);
    }
}

// Counts the routines and tasks that have ended: whoever waits for one goes on in the same frame.
static std::uint64_t endedCount = 0;

// Keeps a stack of the routines that await each other and resumes its top. A loop does this and no recursion, so that
// deep or tight nesting costs no stack.
struct Run final : Object {
    struct Level {
        std::coroutine_handle<> frame;
        Promise* promise;
    };

    // The outermost frame, the one that this Run owns and destroys.
    std::coroutine_handle<> root;
    // The outermost routine comes first. The last one is the one to resume.
    std::vector<Level> levels;
    Wait wait;
    std::int64_t waitingSinceFrame = 0;
    ObjectId owner = 0; // 0 for tasks
    bool isRunning = false;
    bool isStopped = false;
    bool isInFirstCall = false; // a task's frame must outlive the call that makes it

    ~Run() override {
        if (root) {
            root.destroy(); // the frames of awaited routines belong to those that await them
        }
    }

    // A waiting run loses its frame here at once. A running one cannot, so Resume calls this again
    // after its loop. In a task's first call the frame is left to the destructor.
    void Finish() {
        isStopped = true;
        ++endedCount;
        MarkGone();
        if (!isRunning && !isInFirstCall && root) {
            // Emptied before the destruction, so that a local whose destructor stops this same run
            // finds no frame to destroy twice.
            std::exchange(root, {}).destroy(); // now: locals may use the owner, which is about to go
        }
    }

    void Resume() {
        isRunning = true;
        FrameBudget::StartWatch();
        while (!isStopped) {
            // Reset before each step, so any other kind afterwards means that this step asked to
            // wait. If A awaits B, A suspends with None and B on top, so the loop goes straight on
            // with B. When B ends it is popped, and A resumes in the same loop.
            wait.kind = WaitKind::None;
            const std::coroutine_handle<> frame = levels.back().frame;
            frame.resume();
            if (frame.done()) {
                // Copied before the level that leads to it is popped.
                const std::exception_ptr error = levels.back().promise->error;
                levels.pop_back();
                if (levels.empty()) {
                    // Errors of tasks are left to TaskState, which logs those that nobody has
                    // seen.
                    if (error && owner != 0) {
                        Log::Exception("a routine failed", error);
                    }
                    isStopped = true;
                }
            } else if (wait.kind != WaitKind::None) {
                break;
            }
        }
        isRunning = false;
        if (isStopped && root) {
            Finish();
        }
    }

    bool IsDue(WaitKind phase) const {
        if (phase != WaitKind::Frame) {
            return wait.kind == phase;
        }
        // A wait begun in frame 7 is not due before frame 8, even one of zero seconds. Conditions
        // and waits for another run may be over in the same frame.
        if (waitingSinceFrame == Time::GetFrameCount() && wait.kind != WaitKind::Condition &&
            wait.kind != WaitKind::Run) {
            return false;
        }
        switch (wait.kind) {
        case WaitKind::Frame:
            return true;
        case WaitKind::ScaledTime:
            return Time::GetNow() >= wait.until;
        case WaitKind::RealTime:
            return Time::GetRealNow() >= wait.until;
        case WaitKind::Condition:
            return wait.isOver(wait.condition);
        case WaitKind::Run:
            return !wait.run;
        default:
            return false;
        }
    }
};

void Promise::BeginWait(Run* run, const Wait& wait) noexcept {
    run->wait = wait;
    run->waitingSinceFrame = Time::GetFrameCount();
    if (wait.kind == WaitKind::ScaledTime) {
        // The wait arrives as a duration and becomes a point in time: 2 seconds begun at 10 end at
        // 12.
        run->wait.until += Time::GetNow();
    } else if (wait.kind == WaitKind::RealTime) {
        run->wait.until += Time::GetRealNow();
    }
}

// Only puts the callee on top. The loop in Resume runs it once the caller has suspended.
void Promise::BeginCall(Run* run, std::coroutine_handle<> callee, Promise& promise) noexcept {
    promise.run = run;
    run->levels.push_back({callee, &promise});
}

} // namespace detail

namespace {

using detail::Run;
using detail::WaitKind;

using RunList = std::vector<std::unique_ptr<Run>>;
RunList routines;
RunList tasks;

Run& Add(RunList& list, ObjectId owner, std::coroutine_handle<> frame, detail::Promise& promise) {
    MainThread::Need("starting a routine");
    // On the heap, so its address holds when the list grows. Promises and references point to it.
    auto run = std::make_unique<Run>();
    run->root = frame;
    run->owner = owner;
    run->levels.push_back({frame, &promise});
    promise.run = run.get();
    list.push_back(std::move(run));
    return *list.back();
}

// A condition is foreign code and may throw. That ends its run, and the others still get their
// turn.
bool IsDueOrFailed(Run& run, WaitKind phase) {
    try {
        return run.IsDue(phase);
    } catch (...) {
        Log::Exception("a routine's condition failed", std::current_exception());
        run.Finish();
        return false;
    }
}

// The first pass resumes all that are due. In the Frame phase more passes follow as long as runs
// end, for those waiting for a run: if A stands before B and waits for it, A is passed over, B
// ends, and the second pass resumes A.
void ResumeDue(RunList& list, WaitKind phase) {
    const std::size_t count = list.size(); // those started meanwhile have had their first step
    std::uint64_t endedBefore = 0;
    bool onlyThoseWaitingForRuns = false;
    do {
        endedBefore = detail::endedCount;
        for (std::size_t i = 0; i < count; ++i) {
            // Looked up by index each time, as a resumed run may start others and make the list
            // grow.
            Run& run = *list[i];
            if (run.isStopped || run.isRunning || (onlyThoseWaitingForRuns && run.wait.kind != WaitKind::Run)) {
                continue;
            }
            if (IsDueOrFailed(run, phase)) {
                run.Resume();
            }
        }
        onlyThoseWaitingForRuns = true;
    } while (phase == WaitKind::Frame && detail::endedCount != endedBefore);
    TakeWhere(list, [](const std::unique_ptr<Run>& run) { return run->isStopped && !run->isRunning; });
}

} // namespace

void detail::BeginTask(std::coroutine_handle<> frame, Promise& promise, TaskState& state) {
    Run& run = Add(tasks, 0, frame, promise);
    // Set before the first step, which may already end the task.
    state.run = &run;
    run.isInFirstCall = true;
    run.Resume();
    run.isInFirstCall = false;
}

RoutineRef Routines::Start(Object* owner, Routine routine) {
    // Ownership of the frame passes from the routine to the Run.
    const auto frame = std::exchange(routine._frame, {});
    Run& run = Add(routines, owner->GetId(), frame, frame.promise());
    // Taken before the first step, which may run to the end, so the result may refer to a routine
    // that is already over.
    const RoutineRef ref(&run);
    run.Resume();
    return ref;
}

void Routines::Stop(RoutineRef routine) {
    if (auto* run = static_cast<Run*>(routine.Get())) {
        run->Finish();
    }
}

void Routines::StopAllOf(ObjectId owner) {
    // The size is read anew each time, so routines that a destructor starts for the same owner are
    // stopped as well.
    for (std::size_t i = 0; i < routines.size(); ++i) { // a destructor may start or stop others
        if (routines[i]->owner == owner && !routines[i]->isStopped) {
            routines[i]->Finish();
        }
    }
}

std::size_t Routines::GetCount() {
    // Ended runs can still be in the list and are left out.
    return static_cast<std::size_t>(std::ranges::count_if(routines, [](const auto& run) { return !run->isStopped; }));
}

void Routines::ResumeAfterPhysicsStep() {
    ResumeDue(routines, WaitKind::PhysicsStep);
    ResumeDue(tasks, WaitKind::PhysicsStep);
}

void Routines::ResumeInFrame() {
    ResumeDue(routines, WaitKind::Frame);
    ResumeDue(tasks, WaitKind::Frame);
}

void Routines::ResumeAtEndOfFrame() {
    ResumeDue(routines, WaitKind::EndOfFrame);
    ResumeDue(tasks, WaitKind::EndOfFrame);
}

void Routines::Clear() {
    for (RunList* list : {&routines, &tasks}) {
        // Moved out first: destructors of locals that reach for the list while the frames go find
        // it empty and valid.
        const RunList gone = std::move(*list);
        list->clear();
    }
}

} // namespace engine
