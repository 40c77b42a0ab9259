#pragma once
// RewardData: one reward to be shown. It has been granted already: the screens only show it.

#include "game/foundation/events/GameEventChannels.h"
#include "game/ui/rewards/RewardCards.h"
#include "game/ui/rewards/UIAnimationData.h"
#include "game/ui/sounds/SoundManager.h"

#include <vector>

namespace ui {

struct RewardData {
    // Over the cards; those of the first reward count.
    std::string rewardHeader = {};
    std::string rewardHeaderSubText = {};
    RewardType rewardType = RewardType::None;
    std::string rewardName = {};        // on its card
    std::string rewardDescription = {}; // where it is unlocked
    engine::Ref<engine::Sprite> rewardIcon = {};
    std::string rewardPainting = {}; // in its place, by the name that PaintedImage.h knows
    bool isNew = false;
    bool is2x = false;
    UIAnimationData metaData = {};   // what flies when it is collected; nothing when left out
    bool isCollectionScreen = false; // goes straight to the cards, with all others of its list
    SoundType animationSound = SoundType::None;
    SoundType collectionSound = SoundType::None;

    // All else is unlocked, and somebody has to read what.
    bool IsMoney() const { return rewardType == RewardType::Cash || rewardType == RewardType::Gem; }
};

GAME_EVENT_CHANNEL(RewardCollectionEventSO, RewardCollectionEventListener, std::vector<RewardData>)

} // namespace ui
