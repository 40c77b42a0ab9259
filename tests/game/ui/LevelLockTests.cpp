#include "engine/World.h"
#include "engine/ui/Label.h"
#include "game/career/player/PlayerData.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/ui/widgets/PlayerLevelLock.h"

#include <gtest/gtest.h>

using namespace engine;
using namespace ui;

namespace {

struct Gearbox : IRequiredPlayerLevel {
    int GetRequiredLevel() const override { return 5; }
};

struct Rival : IPlayerLevelResolver {
    int level = 0;
    int GetPlayerLevel() const override { return level; }
};

class LevelLocks : public testing::Test {
protected:
    LevelLocks() { SetLevels(1); }

    ~LevelLocks() override {
        SetLevels(1);
        World::Clear();
    }

    static void SetLevels(int level) {
        career::PlayerData::Instance()->gameLevel = level;
        company::HeadQuartersSaveData::Instance()->currentLevel = level;
    }
};

} // namespace

TEST_F(LevelLocks, CoverWhatCannotBeHadYet) {
    SceneObject& object = SceneObject::Create("Lock");
    PlayerLevelLockUI& lock = object.AddComponent<PlayerLevelLockUI>();
    lock._container = &object.AddComponent<CanvasGroup>();
    lock._levelText = &object.AddChild("Text").AddComponent<Label>();
    lock._prefix = "Level ";
    const auto isShown = [&] { return lock._container->alpha == 1.0f && lock._container->blocksPointers; };

    SetLevels(3);
    lock.Initialize(Gearbox());
    EXPECT_TRUE(isShown());
    EXPECT_EQ(lock._levelText->GetText(), "Level 5");
    Rival rival;
    rival.level = 5;
    lock.Initialize(Gearbox(), rival);
    EXPECT_FALSE(isShown());
    lock.Initialize(4);
    EXPECT_TRUE(isShown());
    lock.Initialize(3); // a card that is used again
    EXPECT_FALSE(isShown());
}

TEST_F(LevelLocks, TellWhetherTheLevelIsReached) {
    PlayerLevelLockEvent& lock = SceneObject::Create("Lock").AddComponent<PlayerLevelLockEvent>();
    lock._requiredLevel = 2;
    std::vector<bool> answers;
    lock._event.Add([&](bool isReached) { answers.push_back(isReached); });
    lock.OnGameLoaded();
    lock.OnLevelUp(nullptr);
    SetLevels(2);
    lock.OnLevelUp(nullptr);
    EXPECT_EQ(answers, (std::vector<bool>{false, false, true}));
}
