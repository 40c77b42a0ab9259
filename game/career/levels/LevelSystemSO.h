#pragma once
// LevelSystemSO: the master levels: what each takes and brings, and the one way to gain experience. The player's own
// level and experience stand in his record.
//
//   LevelSystemSO::Get().AddExp(20, true, "UsingGem");
//
// It is the data asset "Career/Levels". Gained experience and levels are announced on the channels
// "Events/Career/ExpAdded" and "Events/Career/LevelUp".

#include "engine/assets/DataAsset.h"
#include "engine/ui/Sprite.h"
#include "game/career/levels/ExpAddEventData.h"
#include "game/foundation/events/GameEventChannels.h"
#include "game/ui/badges/NotificationDataSO.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"

#include <memory>
#include <string>
#include <vector>

namespace career {

struct PlayerLevelUpData {
    std::int32_t _level = 1;
    std::int32_t _skillPointsRequired = 100; // experience from this level to the next
    std::int32_t _gemsRequired = 0;          // that buy all of it
    std::int32_t _keysReward = 1;
    std::int32_t _cashReward = 100; // paid when the level is completed
    std::int32_t _skillPointsPerRide = 5;
    RECORD(PlayerLevelUpData, _level, _skillPointsRequired, _gemsRequired, _keysReward, _cashReward,
           _skillPointsPerRide)
};

// What opens at a level.
struct FeatureData {
    std::string featureName;
    std::int32_t unlockLevel = 0;
    engine::Ref<engine::Sprite> featureIcon;
    std::string place; // the button that leads there, as it is named at home
    RECORD(FeatureData, featureName, unlockLevel, featureIcon, place)
};

class LevelSystemSO : public engine::DataAsset {
    DATA_ASSET(LevelSystemSO, DataAsset)

public:
    static LevelSystemSO& Get();

    // --- The player ---

    int GetCurrentGameLevel() const;
    int GetCurrentExp() const;
    int GetCurrentLevelXP() const { return GetLevelExp(GetCurrentGameLevel()); }
    // 0..1, but never so little that nothing of the bar is seen.
    float GetCurrentFillAmount() const;
    int GetNextLevel() const;
    int GetTotalXPSpent() const; // since the first level
    int GetCurrentSPRewardPerRide() const { return Find(GetCurrentGameLevel())._skillPointsPerRide; }

    // --- The table. Levels that it lacks have 0 of everything ---

    const std::vector<PlayerLevelUpData>& GetPlayerLevelUpDatas() const { return _playerLevelUpDatas; }
    int GetMaxLevel() const;
    int GetLevelExp(int level) const { return Find(level)._skillPointsRequired; }
    int GetCashRewardForLevel(int level) const { return Find(level)._cashReward; }
    int GetKeysRewardForLevel(int level) const { return Find(level)._keysReward; }
    int GetRequiredGemsForLevel(int level) const { return Find(level)._gemsRequired; }
    int GetLevelUpgradeCost(int level) const { return level > 0 ? GetLevelExp(level + 1) : 0; }
    int GetCumulativeXPFor(int level) const;
    std::vector<FeatureData> featureData;

    // --- Gaining experience ---

    // Raises the level as often as the experience suffices and pays the cash of each completed one, all in one write of
    // the player's record. Returns whether a level was gained. The level-up screen opens now, or when the menu next
    // asks for it. `source` says in reports where the experience came from.
    bool AddExp(int exp, bool openLevelupScreen, const std::string& source);

    // The two halves of that, for whoever writes more into the record together with it.
    ExpAddEventData GainExp(int exp, const std::string& source);
    void Announce(ExpAddEventData gained, bool openLevelupScreen);

    // After the level has changed in another way, for those who show it.
    void NotifyLevelUIChanged(int previousLevel);

    // With each completed level, whoever shows it and when.
    static inline engine::Event<int /*reached*/> OnLevelCompleted;

    // The level that the player was last told of, so that he hears of each once, also when the game was closed
    // meanwhile. A stored setting of this device.
    static int GetToldLevel();
    static void SetToldLevel(int level);
    // Cash of the levels that he wasn't told of: it is his already.
    int GetUntoldPay() const;

    // Made at run time: the menu's, which opens the level-up screen.
    engine::Ref<ui::CanvasScreenControllerSO> _screenController;

    FIELDS(_playerLevelUpDatas, featureData, _onExpAdded, _onLevelUp, _newCargo, _newTrucks)

protected:
    void WhenLoaded() override;

private:
    const PlayerLevelUpData& Find(int level) const;
    void CompleteLevel(int level, const std::string& source);

    std::vector<PlayerLevelUpData> _playerLevelUpDatas; // in ascending order
    engine::Ref<foundation::GameEvent_XPAddEvent> _onExpAdded;
    engine::Ref<foundation::GameEvent_XPAddEvent> _onLevelUp;
    engine::Ref<ui::NotificationDataSO> _newCargo;  // set with each level
    engine::Ref<ui::NotificationDataSO> _newTrucks; // set when a class of buses opens
};

} // namespace career
