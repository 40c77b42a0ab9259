#include "engine/World.h"
#include "engine/core/Log.h"
#include "engine/core/Profiler.h"
#include "engine/scene/Scene.h"
#include "game/foundation/updates/ManagedTick.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace foundation;
using testing::ElementsAre;

namespace managed_update_hub_tests {

std::vector<std::string> calls;

class Updated : public Component, public IManagedUpdatable {
    COMPONENT(Updated, Component)

public:
    std::string name;
    UpdateMode mode = UpdateMode::Update;
    int order = 0;
    std::function<void()> whenUpdated;

    UpdateMode GetUpdateMode() const override {
        return name == "undecided" ? throw std::runtime_error("no mode") : mode;
    }
    int GetUpdateOrder() const override { return order; }

    void ManagedUpdate(float) override {
        calls.push_back(name);
        if (whenUpdated) {
            whenUpdated();
        }
    }
};
COMPONENT_CODE(Updated)

class ManagedUpdateHubTest : public testing::Test {
protected:
    ManagedUpdateHubTest() { calls.clear(); }

    static Updated& Make(std::string name, int order = 0, UpdateMode mode = UpdateMode::Update) {
        Updated& item = SceneObject::Create(name).AddComponent<Updated>();
        item.name = std::move(name);
        item.order = order;
        item.mode = mode;
        return item;
    }

    // What one frame with a single physics step calls.
    static std::vector<std::string> StepFrame() {
        calls.clear();
        World::Step(0.02);
        return calls;
    }
};

TEST_F(ManagedUpdateHubTest, RunsPassesInTheirOrder) {
    ManagedUpdateHub::Register(&Make("late", 0, UpdateMode::LateUpdate));
    ManagedUpdateHub::Register(&Make("last", 5));
    ManagedUpdateHub::Register(&Make("first", -100));
    ManagedUpdateHub::Register(&Make("middle", 0));
    ManagedUpdateHub::Register(&Make("equal", 0));
    ManagedUpdateHub::Register(&Make("physics", 0, UpdateMode::FixedUpdate));

    // The hub joins the lists at its first frame pass, which comes after that frame's physics.
    EXPECT_THAT(StepFrame(), ElementsAre("first", "middle", "equal", "last", "late"));
    EXPECT_THAT(StepFrame(), ElementsAre("physics", "first", "middle", "equal", "last", "late"));
}

TEST_F(ManagedUpdateHubTest, AppliesWhatWasAskedForInOrder) {
    Updated& twice = Make("twice");
    Updated& gone = Make("gone");
    Updated& back = Make("back");
    ManagedUpdateHub::Register(&twice);
    ManagedUpdateHub::Register(&twice);
    ManagedUpdateHub::Register(&gone);
    ManagedUpdateHub::Unregister(&gone);
    ManagedUpdateHub::Unregister(&back);
    ManagedUpdateHub::Register(&back);
    EXPECT_THAT(StepFrame(), ElementsAre("twice", "back"));
}

TEST_F(ManagedUpdateHubTest, ChangesDuringAPassCountFromTheNextFrameOn) {
    Updated& leaving = Make("leaving");
    Updated& joining = Make("joining", 0, UpdateMode::LateUpdate);
    leaving.whenUpdated = [&] {
        ManagedUpdateHub::Unregister(&leaving);
        ManagedUpdateHub::Register(&joining);
    };
    ManagedUpdateHub::Register(&leaving);
    EXPECT_THAT(StepFrame(), ElementsAre("leaving"));
    EXPECT_THAT(StepFrame(), ElementsAre("joining"));
}

TEST_F(ManagedUpdateHubTest, OneThatFailsOrIsGoneDoesNotStopTheOthers) {
    Updated& failing = Make("failing", -1);
    failing.whenUpdated = [] { throw std::runtime_error("no fuel"); };
    Updated& destroyed = Make("destroyed");
    ManagedUpdateHub::Register(&failing);
    ManagedUpdateHub::Register(&destroyed);
    ManagedUpdateHub::Register(&Make("undecided", 0, UpdateMode::LateUpdate));
    ManagedUpdateHub::Register(&Make("after", 1));
    StepFrame();
    destroyed.GetObject().DestroyNow();

    const LogRecorder log;
    EXPECT_THAT(StepFrame(), ElementsAre("failing", "after"));
    EXPECT_THAT(StepFrame(), ElementsAre("failing", "after"));
    EXPECT_EQ(log.CountErrors(), 2);
    EXPECT_TRUE(log.Contains("Updated on failing: no fuel"));
}

TEST_F(ManagedUpdateHubTest, LivesFromTheFirstUseUntilTheApplicationQuits) {
    Updated& item = Make("item");
    ManagedUpdateHub::Unregister(&item);
    EXPECT_FALSE(Scenes::FindFirst<ManagedUpdateHub>());

    ManagedTick tick(UpdateMode::Update, [](float deltaTime) { calls.push_back(std::to_string(deltaTime)); });
    tick.Register();
    EXPECT_EQ(ManagedUpdateHub::GetInstance()->GetObject().GetName(), "ManagedUpdateHub");
    EXPECT_THAT(StepFrame(), ElementsAre("0.020000"));

    World::Quit();
    ManagedUpdateHub::Register(&item);
    EXPECT_THAT(StepFrame(), ElementsAre("0.020000"));
    ManagedUpdateHub::GetInstance()->GetObject().DestroyNow();
    EXPECT_FALSE(ManagedUpdateHub::GetInstance());
}

TEST_F(ManagedUpdateHubTest, TellsTheProfilerWhatEachTypeCosts) {
    ManagedUpdateHub::Register(&Make("item"));
    ManagedUpdateHub::Register(&Make("other"));
    Profiler::SetEnabled(true);
    StepFrame();
    Profiler::SetEnabled(false);
    StepFrame();
    EXPECT_EQ(ManagedUpdateHub::TypeMarker(typeid(Updated)).GetName(), "Managed.Updated");
    EXPECT_EQ(ManagedUpdateHub::TypeMarker(typeid(Updated)).GetCallCount(), 2);
}

} // namespace managed_update_hub_tests
