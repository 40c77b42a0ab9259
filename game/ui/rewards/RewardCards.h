#pragma once
// Reward cards: how each kind of reward looks in a row of them, with a pool of cards for each kind.

#include "engine/ui/Controls.h"
#include "game/foundation/structures/SampleCardPool.h"
#include "game/ui/screens/CanvasElement.h"

#include <memory>

namespace ui {

GAME_ENUM(RewardType, int, None, Cash, Gem, Consumable, Driver, Category, Slot, City, Bus, HQ)

class LevelRewardCard : public CanvasElement {
    COMPONENT(LevelRewardCard, CanvasElement)

public:
    engine::Ref<engine::Image> _rewardIcon;
    engine::Ref<engine::Label> _rewardInfo; // optional
    engine::Ref<engine::CanvasGroup> _newTag;
    FIELDS(_rewardIcon, _rewardInfo, _newTag)
};

struct RewardCardData {
    RewardType rewardType = RewardType::None;
    engine::Ref<LevelRewardCard> _sampleCard;
    std::shared_ptr<foundation::SampleCardPool<LevelRewardCard>> _sampleCardPool; // made by the helper below

    LevelRewardCard& GetSampleCard() { return _sampleCardPool->GetSampleCard(); }
    // Of those taken since the last restore.
    engine::SceneObject& GetActiveCardTransform(int index) const;

    RECORD(RewardCardData, rewardType, _sampleCard)
};

class RewardCardCategoryHelper : public engine::Component {
    COMPONENT(RewardCardCategoryHelper, Component)

public:
    std::vector<RewardCardData> _rewardCardDatas;
    FIELDS(_rewardCardDatas)

    // The cards will stand below `parent`.
    void Initialize(engine::SceneObject& parent);
    // Of several for one type the last one counts; null when there is none.
    RewardCardData* TryGetRewardCardData(RewardType rewardType);
    void RestoreCards();
};

} // namespace ui
