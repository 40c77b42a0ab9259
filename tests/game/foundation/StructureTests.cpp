/*
 * Tests the containers the game shares: a priority queue, a printed tree, weighted draws and two
 * pools. Icon is the pooled component; it counts how often it is handed out and can run a hook
 * when it is given back. The pool tests compare addresses, because what matters is which object
 * comes out and not just that one does.
 */
#include "engine/core/Log.h"
#include "game/foundation/structures/AnimData.h"
#include "game/foundation/structures/MinMax.h"
#include "game/foundation/structures/ObjectPool.h"
#include "game/foundation/structures/PriorityQueue.h"
#include "game/foundation/structures/SampleCardPool.h"
#include "game/foundation/structures/TreeNode.h"
#include "game/foundation/structures/WeightedRandom.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace foundation;
using testing::ElementsAre;

namespace structure_tests {

struct Icon : Component, IPoolItem {
    COMPONENT(Icon, Component)

public:
    int uses = 0;
    std::function<void()> whenRestored; // made at run time
    MinMax<float> size;
    AnimData<int> animation;
    WeightedItem<int> chance;

    FIELDS(size, animation, chance)

    void InitializePoolItem() override {
        ++uses;
        GetObject().SetActive(true);
    }

    // The object is switched off before the hook runs, so a hook that throws still leaves it
    // inactive.
    void Restore() override {
        GetObject().SetActive(false);
        if (whenRestored) {
            whenRestored();
        }
    }
};
COMPONENT_CODE(Icon)

class StructureTest : public testing::Test {
protected:
    // A fixed seed makes the shared random source give the same numbers in each run.
    StructureTest() { Random::Shared().Seed(1); }

    static Icon& AddIcon() { return SceneObject::Create("Icon").AddComponent<Icon>(); }
};

TEST_F(StructureTest, QueuesByPriority) {
    Random random(5);
    std::vector<int> numbers;
    for (int i = 0; i < 200; ++i) {
        // 200 numbers out of at most 51 values are bound to hold repeats, which the queue must
        // keep.
        numbers.push_back(random.Range(0, 50));
    }
    for (const bool isDescending : {false, true}) {
        PriorityQueue<int> queue;
        queue.IsDescending = isDescending;
        std::vector<int> sorted = numbers;
        std::ranges::sort(sorted);
        if (isDescending) {
            std::ranges::reverse(sorted);
        }
        for (int number : numbers) {
            queue.Enqueue(number);
        }
        std::vector<int> taken;
        while (queue.GetCount() > 0) {
            EXPECT_EQ(queue.Peek(), sorted[taken.size()]);
            taken.push_back(queue.Dequeue());
        }
        EXPECT_EQ(taken, sorted);
        EXPECT_THROW(queue.Dequeue(), std::out_of_range);
    }
}

TEST_F(StructureTest, PrintsATree) {
    LogRecorder log;
    // Children follow their parent, two blanks deeper for each level.
    TreeNode<int>::PrintTree({1, {{2, {{3, {}}}}, {4, {}}}});
    std::vector<std::string> lines;
    for (const LogLine& line : log.GetLines()) {
        lines.push_back(line.text);
    }
    EXPECT_THAT(lines, ElementsAre("1", "  2", "    3", "  4"));
}

TEST_F(StructureTest, DrawsByWeight) {
    const auto weigh = [](float weight) { return weight; };
    float picked = 0.0f;
    EXPECT_FALSE(WeightedRandom::TryPick(std::vector<float>{0, -1}, weigh, picked));
    EXPECT_FALSE(WeightedRandom::TryPick(std::vector<float>{}, weigh, picked));
    int heavy = 0;
    for (int i = 0; i < 4000; ++i) {
        ASSERT_TRUE(WeightedRandom::TryPick(std::vector<float>{-1, 1, 0, 3, 0}, weigh, picked));
        ASSERT_GT(picked, 0.0f);
        heavy += picked == 3.0f;
    }
    // The weight 3 out of a positive total of 4 should win 3000 of 4000 draws; the standard
    // deviation is about 27, so 150 leaves ample room. Negative weights count as none.
    EXPECT_NEAR(heavy, 3000, 150);
}

TEST_F(StructureTest, HandsOutWhatIsFreeBeforeItMakesMore) {
    ObjectPool<Icon> pool(AddIcon());
    SceneObject& panel = SceneObject::Create("Panel");
    Icon& first = pool.GetItem(&panel);
    Icon& second = pool.GetItem(&panel);
    Icon& third = pool.GetItem(&panel);
    EXPECT_TRUE(first.GetObject().IsActive());
    EXPECT_EQ(panel.GetChildCount(), 3);

    pool.RestoreItem(second);
    // Giving it back twice must not make it free twice: the next item is second, the one after is
    // another.
    pool.RestoreItem(second);
    EXPECT_FALSE(second.GetObject().IsActiveSelf());
    EXPECT_EQ(&pool.GetItem(), &second);
    EXPECT_NE(&pool.GetItem(), &second);
    EXPECT_EQ(pool.TryGetItem([](const Ref<Icon>& icon) { return icon->uses == 2; }), Ref<Icon>(&second));

    first.GetObject().DestroyNow();
    // Skips the destroyed first and frees the others in the order they went out; second went out
    // again after third, so third is next.
    pool.RestoreItems();
    EXPECT_EQ(panel.GetChildCount(), 0);
    EXPECT_EQ(&pool.GetItem(), &third); // free for longest
    EXPECT_EQ(&pool.GetItem(), &second);
}

TEST_F(StructureTest, AnItemThatFailsOrDestroysAnotherLosesNoneOfTheRest) {
    ObjectPool<Icon> pool(AddIcon());
    Icon& failing = pool.GetItem();
    Icon& destroyed = pool.GetItem();
    Icon& last = pool.GetItem();
    failing.whenRestored = [&destroyed] {
        destroyed.GetObject().DestroyNow();
        throw std::runtime_error("stuck");
    };
    // The first hook destroys the next item and throws, yet the call returns normally, the failing
    // item is free again and the last one is reached too.
    pool.RestoreItems();
    failing.whenRestored = {};
    EXPECT_EQ(&pool.GetItem(), &failing);
    EXPECT_EQ(&pool.GetItem(), &last);
}

TEST_F(StructureTest, ShowsCardsInTheOrderOfTaking) {
    SceneObject& list = SceneObject::Create("List");
    Icon& sample = list.AddChild("Card").AddComponent<Icon>();
    SampleCardPool<Icon> pool(sample, list);
    EXPECT_FALSE(sample.GetObject().IsActive());
    Icon& first = pool.GetSampleCard();
    pool.GetSampleCard();
    pool.RestoreCards();
    EXPECT_FALSE(first.GetObject().IsActive());
    EXPECT_EQ(&pool.GetSampleCard(), &first);
    Icon& second = pool.GetSampleCard();
    EXPECT_THAT(pool.GetActiveCards(), ElementsAre(Ref<Icon>(&first), Ref<Icon>(&second)));
    EXPECT_LT(first.GetObject().GetSiblingIndex(), second.GetObject().GetSiblingIndex());
    // The hidden sample and two cards: after RestoreCards both were used again.
    EXPECT_EQ(list.GetChildCount(), 3);
}

} // namespace structure_tests
