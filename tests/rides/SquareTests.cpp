// Watches the people of the square for a while.

#include "engine/World.h"
#include "engine/core/Log.h"
#include "engine/scene/Scene.h"
#include "game/foundation/ai/UtilityAIManager.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <set>

using namespace engine;
using foundation::UtilityAIController;
using foundation::UtilityAIManager;

TEST(SquareTest, PeopleSeeToAllTheirNeedsWithFewDecisionsAFrame) {
    Scenes::Load("square");
    const int errors = Log::GetErrorCount();
    int mostDecisions = 0;
    std::map<ObjectId, std::set<std::string_view>> done; // by villager
    for (int frame = 0; frame < 90 * 60; ++frame) {
        World::Step();
        mostDecisions = std::max(mostDecisions, UtilityAIManager::GetDecisionCount());
        for (const Ref<UtilityAIController>& villager : UtilityAIManager::GetControllers()) {
            done[villager.GetId()].insert(villager->GetCurrentActionId());
        }
    }
    EXPECT_EQ(mostDecisions, UtilityAIManager::MaxDecisionsPerFrame);
    EXPECT_GT(done.size(), 100u);
    const auto idle = std::ranges::count_if(done, [](const auto& entry) { return entry.second.size() < 3; });
    EXPECT_EQ(idle, 0);
    EXPECT_EQ(Log::GetErrorCount(), errors);
    World::Clear();
}
