#include "game/ui/rewards/RewardUnlockAnimationScreen.h"

#include "engine/ui/UiTweens.h"
#include "game/foundation/helpers/Utils.h"
#include "game/ui/painting/PaintedImage.h"

using namespace engine;
using foundation::Utils;

namespace ui {

COMPONENT_CODE(RewardUnlockAnimationScreen)

namespace {

// Where things wait beside their places, in units.
constexpr float iconAway = 500.0f;
constexpr float textAway = -1000.0f;

RectTransform& RectOf(const Component& part) { return *part.GetComponent<RectTransform>(); }

// Also while the world is held.
Tween& SlideXTo(RectTransform& rect, float x, float seconds, Ease ease) {
    return AnchoredMoveXTo(rect, x, seconds).SetEase(ease).SetUnscaled();
}

void SetX(RectTransform& rect, float x) { rect.SetAnchoredPosition({x, rect.GetAnchoredPosition().y}); }

} // namespace

void RewardUnlockAnimationScreen::OnInit() {
    CanvasElement::OnInit();
    _congratulationRectInitial = _congratulationRect->GetAnchoredPosition();
    _rewardTypeRectInitial = RectOf(*_rewardTypeTxt).GetAnchoredPosition();
    _commonRewardIconInitial = RectOf(*_commonRewardIcon).GetAnchoredPosition();
    _continueBtn->OnClicked.Add(this, &RewardUnlockAnimationScreen::UpdateScreen);
    ForceClose();
    ResetScreen();
}

void RewardUnlockAnimationScreen::ResetScreen() {
    Utils::CanvasUpdate_(_commonRewardScreen, 0.0f);
    Utils::CanvasUpdate_(_tabAndContinueCanvas, 0.0f);
    _currentShowRewardIndex = -1;
    Tweens::KillOf(*_tapAndContinue);
    _tapAndContinue->SetColor(Color::White());
    FadeTo(*_tapAndContinue, 0.5f, 1.0f).SetEase(Ease::InOutSine).SetLoops(-1, LoopKind::PingPong).SetUnscaled();
    SetX(*_topLine, -_topLine->GetSize().x);
    SetX(RectOf(*_commonRewardIcon), iconAway);
    SetX(*_congratulationRect, textAway);
    SetX(RectOf(*_rewardTypeTxt), textAway);
}

std::size_t RewardUnlockAnimationScreen::FindUnlock(std::size_t index) const {
    const auto isMoney = [this](std::size_t i) {
        const RewardType type = _rewardDataCollection[i].rewardType;
        return type == RewardType::Cash || type == RewardType::Gem;
    };
    while (index < _rewardDataCollection.size() && isMoney(index)) {
        ++index;
    }
    return index;
}

void RewardUnlockAnimationScreen::OpenRewardScreen(const std::vector<RewardData>& rewards) {
    ResetScreen();
    _rewardDataCollection = rewards;
    Utils::CanvasUpdate(_tabAndContinueCanvas, 1.0f, 0.25f);
    const std::size_t first = FindUnlock(0);
    if (first == rewards.size()) {
        _onAllRewardsShown->RaiseEvent();
        return;
    }
    _currentShowRewardIndex = static_cast<int>(first);
    ForceOpen();
    OpenNewReward(_rewardDataCollection[first]);
    SlideXTo(*_topLine, 0.0f, 0.5f, Ease::OutExpo);
    SlideXTo(*_congratulationRect, _congratulationRectInitial.x, 0.65f, Ease::OutBack);
    SlideXTo(RectOf(*_rewardTypeTxt), _rewardTypeRectInitial.x, 0.7f, defaultEase);
}

void RewardUnlockAnimationScreen::OpenNewReward(const RewardData& reward) {
    Utils::CanvasUpdate_(_commonRewardScreen, 0.0f);
    _rewardTypeTxt->SetText(reward.rewardDescription);
    Utils::CanvasUpdate_(_commonRewardScreen, 1.0f);
    SoundManager::Play(reward.animationSound == SoundType::None ? SoundType::Conguratulations : reward.animationSound);
    RectTransform& icon = RectOf(*_commonRewardIcon);
    Tweens::KillOf(icon);
    SlideXTo(icon, iconAway, 0.25f, Ease::OutBack)
        .OnCompleted.Add(this, [this, sprite = reward.rewardIcon, painting = reward.rewardPainting] {
            _commonRewardIcon->SetSprite(sprite);
            PaintedImage::Show(*_commonRewardIcon, painting);
        });
    SlideXTo(icon, _commonRewardIconInitial.x, 0.25f, Ease::OutBack).SetDelay(0.25f);
}

void RewardUnlockAnimationScreen::UpdateScreen() {
    const std::size_t next = FindUnlock(static_cast<std::size_t>(_currentShowRewardIndex + 1));
    _currentShowRewardIndex = static_cast<int>(next);
    if (next < _rewardDataCollection.size()) {
        OpenNewReward(_rewardDataCollection[next]);
    } else {
        CloseCanvas();
        _onAllRewardsShown->RaiseEvent();
    }
}

} // namespace ui
