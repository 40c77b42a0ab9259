#include "game/ui/rewards/RewardCollectionScreen.h"

#include "engine/ui/UiTweens.h"
#include "game/foundation/helpers/CanvasGroups.h"
#include "game/foundation/helpers/Utils.h"
#include "game/ui/focus/FocusSearch.h"
#include "game/ui/painting/PaintedImage.h"

#include <algorithm>

using namespace engine;

namespace ui {

COMPONENT_CODE(RewardCollectionScreen)

void RewardCollectionScreen::OnInit() {
    CanvasElement::OnInit();
    _rewardCardHelper->Initialize(*_sampleCardParent);
    ForceClose();
    for (const Ref<Button>& button : {_collectBtn, _tapToClaimButton}) {
        button->OnClicked.Clear();
        button->OnClicked.Add(this, &RewardCollectionScreen::Collected);
    }
    CreateAndPlayRippleEffect();
}

void RewardCollectionScreen::CreateAndPlayRippleEffect() {
    float delay = 1.0f;
    for (const Ref<Image>& ripple : rippleEffectImage) {
        ripple->GetObject().SetLocalScale(Vector3::One() * 0.9f);
        ScaleTo(ripple->GetObject(), Vector3::One() * 1.1f, 1.0f)
            .SetEase(Ease::InOutSine)
            .SetLoops(-1, LoopKind::PingPong)
            .SetDelay(delay)
            .SetUnscaled();
        delay += 0.1f;
    }
}

void RewardCollectionScreen::SetButtonsUsable(bool usable) {
    _collectBtn->SetInteractable(usable);
    _tapToClaimButton->SetInteractable(usable);
}

// --- Showing the cards ---

void RewardCollectionScreen::OpenRewardClaimScreen(const std::vector<RewardData>& rewards) {
    SetButtonsUsable(true);
    _rewardDataList = rewards;
    _collectBtn->GetObject().SetActive(false);
    _rewardCardHelper->RestoreCards();
    if (!rewards.empty()) {
        ShowHeader(rewards.front());
    }
    float delay = 0.0f;
    bool wasHeard = false;
    for (const RewardData& reward : rewards) {
        RewardCardData* cards = _rewardCardHelper->TryGetRewardCardData(reward.rewardType);
        if (!cards) {
            continue;
        }
        ShowCard(reward, *cards);
        delay += _animationDelay;
        if (!wasHeard && reward.animationSound != SoundType::None) {
            SoundManager::Play(reward.animationSound);
            wasHeard = true;
        }
        const bool isToCollect = reward.rewardType != RewardType::HQ && reward.rewardType != RewardType::Driver;
        _btnText->SetText(isToCollect ? "Collect Reward" : "Continue");
    }
    OpenCanvas();
    CallLater(this, delay, [this] { _collectBtn->GetObject().SetActive(true); }).SetUnscaled();
    StopAllRoutines();
    if (std::ranges::all_of(rewards, &RewardData::IsMoney)) {
        StartRoutine(CollectLater(delay + _patience));
    }
    foundation::Utils::CanvasUpdate(_levelupAnimationScreen, 1.0f, 0.25f);
}

void RewardCollectionScreen::ShowHeader(const RewardData& first) {
    if (!first.rewardHeader.empty()) {
        _headerText->SetText(first.rewardHeader);
    }
    _headerSubText->GetObject().SetActive(!first.rewardHeaderSubText.empty());
    _headerSubText->SetText(first.rewardHeaderSubText);
}

void RewardCollectionScreen::ShowCard(const RewardData& reward, RewardCardData& cards) {
    LevelRewardCard& card = cards.GetSampleCard();
    card._rewardIcon->SetSprite(reward.rewardIcon);
    PaintedImage::Show(*card._rewardIcon, reward.rewardPainting);
    if (card._rewardInfo) {
        card._rewardInfo->SetText(reward.rewardName);
    }
    card._newTag->alpha = reward.isNew ? 1.0f : 0.0f;
    foundation::RebuildLayout(card.GetComponent<RectTransform>());
}

// --- Collecting ---

// Not what he has left, or something else lies over.
Routine RewardCollectionScreen::CollectLater(float seconds) {
    co_await RealSeconds(seconds);
    if (IsWithinReach(*_collectBtn)) {
        Collected();
    }
}

void RewardCollectionScreen::Collected() {
    SetButtonsUsable(false);
    const float delay = SendRewards() ? 1.0f : 0.1f;
    const auto sound = std::ranges::find_if(
        _rewardDataList, [](const RewardData& reward) { return reward.collectionSound != SoundType::None; });
    if (sound != _rewardDataList.end()) {
        SoundManager::Play(sound->collectionSound);
    }
    CanvasElementAction& closing = CloseCanvas();
    closing.tween->SetDelay(delay);
    closing.OnComplete(this, [this] { _onRewardsCollected->RaiseEvent(); });
}

bool RewardCollectionScreen::SendRewards() {
    bool isAnySent = false;
    RewardType previous = RewardType::None;
    int cardIndex = 0;
    for (RewardData& reward : _rewardDataList) {
        if (reward.metaData == UIAnimationData()) {
            continue;
        }
        isAnySent = true;
        const RewardCardData* cards = _rewardCardHelper->TryGetRewardCardData(reward.rewardType);
        if (!cards) {
            continue;
        }
        cardIndex = reward.rewardType == previous ? cardIndex + 1 : 0;
        previous = reward.rewardType;
        reward.metaData.orgin = &cards->GetActiveCardTransform(cardIndex);
        _flyAnimationEvent->RaiseEvent(reward.metaData);
    }
    return isAnySent;
}

} // namespace ui
