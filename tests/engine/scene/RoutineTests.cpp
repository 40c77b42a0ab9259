#include "engine/World.h"
#include "engine/core/FrameBudget.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/scene/Background.h"
#include "engine/scene/Scene.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

using namespace engine;

namespace routine_tests {

std::string story;

struct Marker { // says when it goes
    std::string text;
    ~Marker() { story += text; }
};

class Worker : public Component {
    COMPONENT(Worker, Component)

public:
    using Component::StartRoutine;
    using Component::StopRoutine;

    Routine Count(int times) {
        const Marker marker{"|"};
        for (int i = 0; i < times; ++i) {
            story += std::to_string(i);
            co_await NextFrame();
        }
    }
    Routine Nest(int depth) {
        if (depth > 0) {
            co_await Nest(depth - 1);
        }
    }
    Routine Fail() {
        co_await NextFrame();
        throw std::runtime_error("no fuel");
    }
    Routine Catch() {
        try {
            co_await Fail();
        } catch (const std::exception& error) {
            story += error.what();
        }
    }
    Routine DestroyItself() {
        const Marker marker{"|"};
        GetObject().DestroyNow();
        co_await NextFrame();
        story += "must not happen";
    }
    Routine WaitForAll() {
        co_await Seconds(0.5);
        story += "scaled ";
        co_await RealSeconds(0.5);
        story += "real ";
        const int step = static_cast<int>(Time::GetPhysicsNow() / Time::physicsStep + 0.5);
        co_await NextPhysicsStep();
        story += std::to_string(static_cast<int>(Time::GetPhysicsNow() / Time::physicsStep + 0.5) - step) + " step ";
        co_await Until([this] { return isReady; });
        story += "ready";
    }

    Routine WorkInBackground() {
        BackgroundWork<std::string> slow = InBackground([] {
            double sum = 0.0;
            for (int i = 1; i < 1000000; ++i) { // some milliseconds
                sum += std::sin(i) / i;
            }
            return std::string(sum > 1.0 ? "slow " : "wrong ");
        });
        BackgroundWork<void> elsewhere = InBackground([] { EXPECT_FALSE(MainThread::IsCurrent()); });
        story += co_await slow;
        co_await elsewhere;
        try {
            co_await InBackground([]() -> int { throw std::runtime_error("no road"); });
        } catch (const std::exception& error) {
            story += error.what();
        }
    }
    Routine BuildPieces(int count) {
        for (int i = 0; i < count; ++i) {
            story += std::to_string(i);
            co_await TimeLeft();
        }
    }

    bool isReady = false;
};
COMPONENT_CODE(Worker)

Task<int> Add(int a, int b) {
    co_await NextFrame();
    if (a < 0) {
        throw std::invalid_argument("negative");
    }
    co_return a + b;
}

Task<> Sum() { story += std::to_string(co_await Add(1, co_await Add(2, 3))); }

class Routines_ : public testing::Test {
protected:
    void SetUp() override {
        story.clear();
        worker = &SceneObject::Create("Worker").AddComponent<Worker>();
    }
    void TearDown() override {
        World::Clear();
        FrameBudget::SetLimit(noLimit);
    }

    static constexpr double noLimit = std::numeric_limits<double>::infinity();

    static void Step(int frames) {
        for (int i = 0; i < frames; ++i) {
            World::Step();
        }
    }

    Ref<Worker> worker;
};

TEST_F(Routines_, RunAtOnceThenEachFrameUntilTheirEnd) {
    const RoutineRef routine = worker->StartRoutine(worker->Count(3));
    EXPECT_EQ(story, "0");
    worker->SetEnabled(false); // only the object's activity counts
    Step(2);
    EXPECT_EQ(story, "012");
    EXPECT_TRUE(routine);
    Step(1);
    EXPECT_EQ(story, "012|");
    EXPECT_FALSE(routine);
}

TEST_F(Routines_, EndWithTheirObjectAndGiveBackWhatTheyHold) {
    worker->StartRoutine(worker->Count(9));
    worker->GetObject().SetActive(false);
    EXPECT_EQ(story, "0|");
    {
        LogRecorder log;
        EXPECT_FALSE(worker->StartRoutine(worker->Count(9)));
        EXPECT_EQ(log.CountErrors(), 1);
    }
    worker->GetObject().SetActive(true);
    story.clear();
    const RoutineRef routine = worker->StartRoutine(worker->Count(9));
    worker->StopRoutine(routine);
    worker->StopRoutine(routine);
    EXPECT_EQ(story, "0|");
    story.clear();
    worker->StartRoutine(worker->DestroyItself());
    EXPECT_EQ(story, "|");
    Step(2);
    EXPECT_EQ(story, "|");
}

TEST_F(Routines_, NestDeeplyAndPassErrorsUp) {
    worker->StartRoutine(worker->Nest(100'000));
    worker->StartRoutine(worker->Catch());
    LogRecorder log;
    Step(1);
    EXPECT_EQ(story, "no fuel");
    worker->StartRoutine(worker->Fail());
    Step(1);
    EXPECT_TRUE(log.Contains("no fuel"));
}

TEST_F(Routines_, KnowEveryWait) {
    worker->StartRoutine(worker->WaitForAll());
    Time::SetScale(0);
    Step(60);
    EXPECT_EQ(story, "");
    Time::SetScale(1);
    Step(31);
    EXPECT_EQ(story, "scaled ");
    Step(32);
    EXPECT_EQ(story, "scaled real 1 step ");
    worker->isReady = true;
    Step(1);
    EXPECT_EQ(story, "scaled real 1 step ready");
}

TEST_F(Routines_, TasksBelongToNobodyAndGiveResults) {
    Sum();
    Step(3);
    EXPECT_EQ(story, "6");
    LogRecorder log;
    Add(-1, 0); // nobody asks for the result
    Step(2);
    EXPECT_TRUE(log.Contains("negative"));
}

TEST_F(Routines_, GetResultsAndErrorsFromOtherThreadsInTheSameFrameEachTime) {
    for (int run = 0; run < 3; ++run) {
        worker->StartRoutine(worker->WorkInBackground());
        EXPECT_EQ(story, "");
        Step(1);
        EXPECT_EQ(std::exchange(story, ""), "slow ");
        Step(2);
        EXPECT_EQ(std::exchange(story, ""), "no road");
    }
}

TEST_F(Routines_, BuildAheadOnlyInTheFramesBudget) {
    worker->StartRoutine(worker->BuildPieces(5));
    EXPECT_EQ(std::exchange(story, ""), "01234"); // without a limit
    FrameBudget::SetLimit(0.0);
    worker->StartRoutine(worker->BuildPieces(5));
    const std::size_t before = story.size();
    Step(1);
    EXPECT_EQ(story.size(), before + 1); // at least one piece a frame, and no more than fits
    Step(5);
    EXPECT_EQ(story, "01234");
}

} // namespace routine_tests
