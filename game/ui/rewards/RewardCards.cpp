#include "game/ui/rewards/RewardCards.h"

#include <algorithm>

namespace ui {

COMPONENT_CODE(LevelRewardCard)
COMPONENT_CODE(RewardCardCategoryHelper)

engine::SceneObject& RewardCardData::GetActiveCardTransform(int index) const {
    return _sampleCardPool->GetActiveCards().at(static_cast<std::size_t>(index))->GetObject();
}

void RewardCardCategoryHelper::Initialize(engine::SceneObject& parent) {
    for (RewardCardData& data : _rewardCardDatas) {
        data._sampleCardPool = std::make_shared<foundation::SampleCardPool<LevelRewardCard>>(*data._sampleCard, parent);
    }
}

RewardCardData* RewardCardCategoryHelper::TryGetRewardCardData(RewardType rewardType) {
    const auto found = std::find_if(_rewardCardDatas.rbegin(), _rewardCardDatas.rend(),
                                    [&](const RewardCardData& data) { return data.rewardType == rewardType; });
    return found != _rewardCardDatas.rend() ? &*found : nullptr;
}

void RewardCardCategoryHelper::RestoreCards() {
    for (const RewardCardData& data : _rewardCardDatas) {
        data._sampleCardPool->RestoreCards();
    }
}

} // namespace ui
