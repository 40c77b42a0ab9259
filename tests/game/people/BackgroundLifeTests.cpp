// People who only belong to a place: nobody meets them.

#include "engine/World.h"
#include "game/people/figures/Figures.h"
#include "game/people/figures/PedestrianAIController.h"
#include "game/people/figures/RandomAnimationPlayer.h"

#include <gtest/gtest.h>

#include <set>

namespace people {
namespace {

TEST(BackgroundLife, AWalkerDoesWhatHisMarkersSayAndBeginsAnew) {
    engine::World::Clear();
    engine::SceneObject& person = engine::SceneObject::Create("Walker");
    const GPUAnimator& animator = Figures::Add(person, Figure::Clerk);
    auto& walker = person.AddComponent<PedestrianAIController>();
    walker.work = animations::talk;
    walker.waypoints = {{{4, 0, 0}, PedestrianAnimationType::DoingAction}, {{0, 0, 4}, PedestrianAnimationType::None}};
    const auto isWorking = [&] { return animator.GetBool(animations::talk); };
    for (int round = 0; round < 2; ++round) {
        ASSERT_TRUE(engine::World::StepFor(30, isWorking));
        EXPECT_LT(Distance(person.GetPosition(), {4, 0, 0}), 0.51f);
        EXPECT_EQ(animator.GetFloat(animations::locomotion), 0.0f) << "his feet rest";
        EXPECT_TRUE(engine::World::StepFor(13, [&] { return !isWorking(); }));
        engine::World::StepFor(2);
        EXPECT_GT(animator.GetFloat(animations::locomotion), 0.0f);
    }
    engine::World::Clear();
}

TEST(BackgroundLife, AGuestDoesOneThingAfterTheOther) {
    engine::World::Clear();
    engine::SceneObject& person = engine::SceneObject::Create("Guest");
    const GPUAnimator& animator = Figures::Add(person, Figure::Lady);
    const std::vector<int> pastimes{animations::eating, animations::talk, animations::readPhone};
    person.AddComponent<RandomAnimationPlayer>().clipList = pastimes;
    std::set<int> seen;
    for (int i = 0; i < 200; ++i) {
        engine::World::StepFor(1);
        int count = 0;
        for (const int each : pastimes) {
            if (animator.GetBool(each)) {
                seen.insert(each);
                ++count;
            }
        }
        EXPECT_EQ(count, 1);
    }
    EXPECT_EQ(seen.size(), pastimes.size());
    engine::World::Clear();
}

} // namespace
} // namespace people
