/*
 * Steps the world frame by frame and records which objects a TickGroup calls, and in what order.
 * The calls append to story, which StepFrames empties before each frame and joins into one line,
 * so an expected text such as .b.ab reads as four frames. TickManager::Init comes before the
 * stepping, since the manager drives the groups.
 */
#include "engine/World.h"
#include "engine/core/Time.h"
#include "game/foundation/time/TickGroupAsset.h"
#include "game/foundation/time/TickManager.h"

#include <gtest/gtest.h>

using namespace engine;
using namespace foundation;

namespace tick_tests {

std::string story; // who was called, in order

struct Ticked : Object {
    std::string name;
    std::function<void()> whenTicked;

    explicit Ticked(std::string text) : name(std::move(text)) {}

    void Tick() {
        story += name;
        if (whenTicked) {
            whenTicked();
        }
    }
};

class TickTest : public testing::Test {
protected:
    TickTest() { story.clear(); }

    // A sign for each frame: the names of those that ticked, or a dot.
    static std::string StepFrames(int count, double seconds) {
        std::string frames;
        for (int i = 0; i < count; ++i) {
            story.clear();
            World::Step(seconds);
            frames += story.empty() ? "." : story;
        }
        return frames;
    }

    Ticked a{"a"};
    Ticked b{"b"};
    Ticked c{"c"};
};

TEST_F(TickTest, TicksAtMostOnceAFrameAndDropsWhatIsLeft) {
    TickManager::Init();
    TickGroup real({.name = "real", .interval = 0.1f, .realTime = true});
    real.Add(&a, &Ticked::Tick);
    TickGroup scaled({.name = "scaled", .interval = 0.05f});
    scaled.Add(&b, &Ticked::Tick);
    // With frames of 0.03, b is due at 0.06 and a at 0.12. The 0.02 left over is dropped, so a
    // ticks again after four more frames; carried over, it would tick after three, at 0.21.
    EXPECT_EQ(StepFrames(8, 0.03), ".b.ab.b.ab");

    Time::SetScale(0.0f);
    EXPECT_EQ(StepFrames(8, 0.03), "...a...a");

    // An interval of zero or less means every frame, even for the scaled group while time stands
    // still.
    real.Interval = 0.0f;
    scaled.Interval = -1.0f;
    EXPECT_EQ(StepFrames(2, 0.03), "abab");

    real.Enabled = false;
    scaled.Remove(&b, &Ticked::Tick);
    EXPECT_EQ(StepFrames(2, 0.03), "..");
}

TEST_F(TickTest, CallsTheLastOneFirstAndEachOnce) {
    TickManager::Init();
    TickGroup group({.interval = 0.0f});
    for (Ticked* ticked : {&a, &b, &c, &a}) {
        group.Add(ticked, &Ticked::Tick);
    }
    EXPECT_EQ(StepFrames(1, 0.01), "cba");

    b.whenTicked = [&] { group.Remove(&b, &Ticked::Tick); };
    EXPECT_EQ(StepFrames(2, 0.01), "cbaca");

    // The group may end inside its own call.
    auto ending = std::make_unique<TickGroup>(GroupParams{.interval = 0.0f});
    ending->Add(&a, &Ticked::Tick);
    ending->Add(&b, &Ticked::Tick);
    // b was added last and so is called first; the group is gone before a's turn in it, and the a
    // in the result comes from the other group.
    b.whenTicked = [&] { ending.reset(); };
    EXPECT_EQ(StepFrames(2, 0.01), "cabca");
}

TEST_F(TickTest, GroupsMadeBeforeTheManagerAreAnnouncedWhenItStarts) {
    std::string added;
    const Token token = TickManager::OnTickGroupAdded.Add([&](TickGroup& group) { added += group.Name; });
    std::string removed;
    const Token removedToken = TickManager::OnTickGroupRemoved.Add([&](TickGroup& group) { removed += group.Name; });
    {
        TickGroup early({.name = "early "});
        TickGroup gone({.name = "gone "});
        gone.Dispose();
        gone.Dispose();
        TickManager::Init();
        EXPECT_EQ(added, "");
        World::Step();
        EXPECT_EQ(added, "early gone ");
        TickGroup late({.name = "late"});
        EXPECT_EQ(added, "early gone late");

        // Blanks around the name are ignored, but upper and lower case count.
        EXPECT_EQ(TickManager::Find(" early"), Ref<TickGroup>(&early));
        EXPECT_FALSE(TickManager::Contains("Early"));
        EXPECT_EQ(TickManager::IndexOf(late), 1);
    }
    // gone was disposed of twice but is told once; late and early follow as the block ends, last
    // made first.
    EXPECT_EQ(removed, "gone lateearly ");
    // The handlers refer to local strings, so they have to go before those do.
    TickManager::OnTickGroupAdded.Remove(token);
    TickManager::OnTickGroupRemoved.Remove(removedToken);
}

TEST_F(TickTest, AnAssetKeepsItsGroupInStep) {
    TickManager::Init();
    TickGroupAsset& asset = CreateAsset<TickGroupAsset>("Prices");
    asset.Add(&a, &Ticked::Tick);
    EXPECT_TRUE(TickManager::Contains("Prices"));
    asset.SetInterval(-2.0f);
    EXPECT_EQ(asset.interval, 0.0f);
    EXPECT_EQ(StepFrames(2, 0.01), "aa");
    asset.SetEnabled(false);
    EXPECT_EQ(StepFrames(2, 0.01), "..");
    DestroyAsset(asset);
    EXPECT_FALSE(TickManager::Contains("Prices"));
}

} // namespace tick_tests
