#include "engine/World.h"
#include "game/people/boarding/BusDoor.h"
#include "game/people/boarding/RestStopPoints.h"

#include <gtest/gtest.h>

#include <memory>

using namespace engine;
using namespace people;

namespace {

// Somebody who is at his spot as soon as he is told to go there.
struct Person : Object, IQueueObject {
    explicit Person(float x) : place{x, 0, 0} {}

    void SetQueueState(QueueState newState) override { state = newState; }
    void SetCurrentQueueSystem(Ref<IQueueSystem> newQueue) override { queue = newQueue; }
    Vector3 GetPosition() const override { return place; }
    void OnQueuePositionChanged(bool initialQueuePoint, const foundation::IDestination& destination) override {
        isFirst = initialQueuePoint;
        place = destination.GetTargetPosition();
    }

    Vector3 place;
    QueueState state = QueueState::None;
    Ref<IQueueSystem> queue;
    bool isFirst = false;
};

class QueueTest : public testing::Test {
protected:
    QueueTest() { GridData::Dispose(); }

    // With spots at x = 0, 1, 2 ...
    template <class Queue>
    static Queue& AddQueue(int spots) {
        SceneObject& object = SceneObject::Create("Queue");
        auto& queue = object.AddComponent<Queue>();
        for (int i = 0; i < spots; ++i) {
            SceneObject& spot = object.AddChild("Spot");
            spot.SetPosition({static_cast<float>(i), 0, 0});
            queue._queuePoints.emplace_back(&spot.AddComponent<DestinationPoint>());
        }
        return queue;
    }

    Person& AddPerson(float x) {
        people.push_back(std::make_unique<Person>(x));
        return *people.back();
    }

    static void Wait(float seconds) {
        for (float time = 0; time < seconds; time += 1.0f / 60) {
            World::Step();
        }
    }

    std::vector<std::unique_ptr<Person>> people;
};

TEST_F(QueueTest, LinesMoveUpAndLetWaitersIn) {
    auto& line = AddQueue<Restroom>(2);
    line._maxWaiters = 1;
    Person &first = AddPerson(5), &second = AddPerson(6), &third = AddPerson(7), &fourth = AddPerson(8);
    EXPECT_TRUE(line.AddInQueue(&first));
    EXPECT_TRUE(line.AddInQueue(&second));
    EXPECT_FALSE(line.AddInQueue(&third)); // waits
    EXPECT_FALSE(line.AddInQueue(&third));
    EXPECT_FALSE(line.AddInQueue(&fourth)); // is refused
    EXPECT_FALSE(fourth.queue);
    line.RemoveFromQueue(&first);
    EXPECT_TRUE(second.isFirst);
    EXPECT_EQ(second.place.x, 0);
    Wait(0.8f);
    EXPECT_EQ(third.state, QueueState::None);
    Wait(0.4f);
    EXPECT_EQ(third.state, QueueState::WaitingInQueue);
    EXPECT_EQ(third.place.x, 1);
    EXPECT_TRUE(line.AddInQueue(&third));
}

TEST_F(QueueTest, WhoIsNearerGoesInBetween) {
    auto& line = AddQueue<Restroom>(3);
    Person &first = AddPerson(0), &far = AddPerson(9), &near = AddPerson(0.5f);
    line.AddInQueue(&first);
    line.AddInQueue(&far);
    far.place.x = 8; // still on his way
    line.AddInQueue(&near);
    EXPECT_EQ(near.place.x, 1);
    EXPECT_EQ(far.place.x, 2);
}

TEST_F(QueueTest, TheNearestOfACrowdGoesToTheDoor) {
    auto& door = AddQueue<BusDoor>(2);
    Wait(0.1f);
    ASSERT_EQ(door._queuePoints.size(), 15u); // one at the front, and rows of 2, 3, 4 and 5
    Person &first = AddPerson(3), &far = AddPerson(9), &near = AddPerson(0.7f);
    door.AddInQueue(&first);
    door.AddInQueue(&far);
    door.AddInQueue(&near);
    EXPECT_TRUE(first.isFirst);
    far.place = {2.5f, 0, 0};
    near.place = {0.6f, 0, 0};
    door.RemoveFromQueue(&first);
    EXPECT_TRUE(near.isFirst); // though he came last
    EXPECT_FALSE(far.isFirst);
    EXPECT_TRUE(door.IsAvailable());
}

} // namespace
