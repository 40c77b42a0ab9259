// People who only belong to a place: nobody meets them.

#include "engine/World.h"
#include "engine/assets/Resources.h"
#include "engine/core/Log.h"
#include "engine/navigation/WalkArea.h"
#include "engine/scene/Scene.h"
#include "game/people/animals/CowAIController.h"
#include "game/people/boarding/RestStopPoints.h"
#include "game/people/figures/Figures.h"
#include "game/people/figures/PedestrianAIController.h"
#include "game/people/figures/RandomAnimationPlayer.h"
#include "game/people/passengers/Passenger.h"
#include "game/people/passengers/PassengerTemplates.h"
#include "game/people/places/PlayerPositionGrid.h"

#include <gtest/gtest.h>

#include <set>

namespace people {
namespace {

TEST(BackgroundLife, AWalkerDoesWhatHisMarkersSayAndBeginsAnew) {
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

TEST(BackgroundLife, CowsWalkRoundEachOther) {
    engine::SceneObject& pasture = engine::SceneObject::Create("Pasture");
    const auto add = [&pasture](engine::Vector3 place, engine::Vector3 target) -> engine::SceneObject& {
        engine::SceneObject& object = pasture.AddChild("Cow");
        object.SetPosition(place);
        auto& cow = object.AddComponent<CowAIController>();
        cow.parts = AddGrazer(object, Grazer::Cow, 0);
        cow.SetTarget(target);
        return object;
    };
    const engine::SceneObject& standing = add({}, {});
    const engine::SceneObject& walking = add({0, 0, -9}, {0, 0, 9});
    float nearest = engine::infinity;
    EXPECT_TRUE(engine::World::StepFor(40, [&] {
        nearest = std::min(nearest, Distance(standing.GetPosition(), walking.GetPosition()));
        return Distance(walking.GetPosition(), {0, 0, 9}) < 2.6f;
    }));
    EXPECT_GT(nearest, 2.4f);
    engine::World::Clear();
}

struct WayOut : foundation::AbstractAIElement {
    using AbstractAIElement::AbstractAIElement;
    void Update(float /*deltaTime*/) override { GetCtx().TryGet<ObjectPoolElement>()->ReturnToPool(); }
};

TEST(BackgroundLife, BystandersEatAndTalkWhileTheBusIsNear) {
    GridData::Dispose();
    RegisterPassengerTemplates();
    engine::SceneObject& bus = engine::SceneObject::Create("Bus");
    bus.SetActive(false);
    bus.AddComponent<PlayerPositionGrid>()._gridReference = PlayerPositionGrid::GetPlayers();
    bus.SetActive(true);

    engine::SceneObject& place = engine::SceneObject::Create("Place");
    place.AddComponent<engine::WalkArea>().AddRectangle({}, {8, 20});
    engine::SceneObject& stall = place.AddChild("Stall");
    auto& food = stall.AddComponent<FoodPoint>();
    food.requiresQueue = false;
    food._foodDatas = {{engine::Resources::LoadTemplate(teaGlass)}};
    food._queueCheckPoint = &stall.AddChild("Way").AddComponent<DestinationPoint>();
    for (const float x : {-1.5f, 0.0f, 1.5f, 3.0f}) {
        engine::SceneObject& spot = stall.AddChild("Spot");
        spot.SetLocalPosition({x, 0, 1.5f});
        food._queuePoints.push_back(&spot.AddComponent<DestinationPoint>());
    }
    constexpr int count = 8;
    const engine::Vector3 points[] = {{2, 0, 5}, {-2, 0, 7}, {0, 0, -6}, {3, 0, -8}};
    AddBystanders(place, restPool, count, points);

    int eaten = 0, rung = 0;
    for (int second = 0; second < 90; ++second) {
        engine::World::StepFor(1);
        const auto people = engine::Scenes::FindAll<NonPassenger>();
        ASSERT_EQ(people.size(), count);
        for (const auto& each : people) {
            const NPCBaseElement& body = *each->GetContext()->TryGet<NPCBaseElement>();
            const bool holdsGlass = body.rightHandHolder->GetChildCount() > 0;
            EXPECT_EQ(holdsGlass, body.Has(NPCState::Eating));
            eaten += holdsGlass ? 1 : 0;
            rung += each->GetComponent<GPUAnimator>()->GetBool(animations::talkOnMobile) ? 1 : 0;
        }
    }
    EXPECT_GT(eaten, 20) << "seconds, of all together";
    EXPECT_GT(rung, 5);

    const engine::Ref<NonPassenger> leaving = engine::Scenes::FindAll<NonPassenger>().front();
    leaving->GetContext()->Set(std::make_shared<WayOut>(*leaving->GetContext()));
    const engine::LogRecorder log;
    engine::World::StepFor(1);
    EXPECT_FALSE(leaving->GetObject().IsActive());
    EXPECT_EQ(log.CountErrors(), 0) << "he thinks nothing after an element took him out of the world";
    bus.SetPosition({400, 0, 0});
    engine::World::StepFor(1);
    EXPECT_TRUE(engine::Scenes::FindAll<NonPassenger>().empty()) << "nobody is there whom nobody sees";
    engine::World::Clear();
}

} // namespace
} // namespace people
