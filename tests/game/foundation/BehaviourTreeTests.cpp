#include "game/foundation/ai/BehaviourTree.h"
#include "game/foundation/ai/Request.h"

#include <gmock/gmock.h>

#include <string>

using namespace foundation;

namespace behaviour_tree_tests {

TEST(BehaviourTreeTest, TicksUntilAChildDecides) {
    std::string ticked;
    const auto leaf = [&ticked](char letter, NodeStatus status) {
        return std::make_unique<TaskNode>([&ticked, letter, status] {
            ticked += letter;
            return status;
        });
    };
    const NodeStatus success = NodeStatus::Success;
    const NodeStatus failure = NodeStatus::Failure;
    const NodeStatus running = NodeStatus::Running;

    Selector selector(leaf('a', failure), leaf('b', running), leaf('c', success));
    EXPECT_EQ(selector.Tick(), running);
    foundation::Sequence sequence(leaf('d', success), leaf('e', failure), leaf('f', running));
    EXPECT_EQ(sequence.Tick(), failure);
    EXPECT_EQ(ticked, "abde");
    EXPECT_EQ(Selector().Tick(), failure);
    EXPECT_EQ(foundation::Sequence().Tick(), success);
}

TEST(BehaviourTreeTest, LetsAnUrgentBranchTakeOver) {
    bool isRaining = false;
    int steps = 0;
    RootNode brain(std::make_unique<Selector>(
        std::make_unique<foundation::Sequence>(
            std::make_unique<TaskNode>([&] { return isRaining ? NodeStatus::Success : NodeStatus::Failure; }),
            std::make_unique<TaskNode>([] { return NodeStatus::Success; })),
        std::make_unique<TaskNode>([&] {
            ++steps;
            return NodeStatus::Running;
        })));
    EXPECT_EQ(brain.Tick(), NodeStatus::Running);
    isRaining = true;
    EXPECT_EQ(brain.Tick(), NodeStatus::Success);
    EXPECT_EQ(steps, 1);
}

TEST(RequestTest, AsksThoseWhoTakePart) {
    RequestReceiver polite;
    RequestReceiver busy([](const Request& request) { return std::any_cast<int>(request.Parameters) > 3; });
    ReceiverContainer crossing;
    crossing.AddReceiver(&polite);
    crossing.AddReceiver(&busy);
    crossing.AddReceiver(&polite);
    crossing.AddReceiver(nullptr);
    ASSERT_EQ(crossing.receivers.size(), 2u);
    EXPECT_TRUE(crossing.receivers[0]->ConfirmRequest({"GiveWay", 1, nullptr}));
    EXPECT_FALSE(crossing.receivers[1]->ConfirmRequest({"GiveWay", 1, nullptr}));
    EXPECT_TRUE(crossing.receivers[1]->ConfirmRequest({"GiveWay", 4, nullptr}));
    crossing.RemoveReceiver(&polite);
    EXPECT_EQ(crossing.receivers.size(), 1u);
}

} // namespace behaviour_tree_tests
