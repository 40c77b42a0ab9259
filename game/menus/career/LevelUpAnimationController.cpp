#include "game/menus/career/LevelUpAnimationController.h"

#include "engine/ui/UiTweens.h"
#include "game/career/rewards/CreditReward.h"
#include "game/foundation/helpers/Placing.h"
#include "game/menus/career/FestiveParts.h"
#include "game/ui/ShrinkToFit.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/sounds/SoundManager.h"

#include <utility>

using namespace engine;
using namespace ui;

namespace menus {

COMPONENT_CODE(LevelUpAnimationController)

static constexpr Vector2 startPoint{0, -620};
static constexpr Vector2 midPoint{0, 90};
static constexpr Vector2 endPoint{0, -10};
static constexpr Vector2 cardSize{270, 330};

LevelUpAnimationController& LevelUpAnimationController::Add(SceneObject& root) {
    SceneObject& object = root.AddChild("Rewards Overlay");
    object.AddComponent<RectTransform>().Stretch();
    Image& shade = object.AddChild("Shade").AddComponent<Image>();
    shade.GetComponent<RectTransform>()->Stretch();
    shade.SetColor(colors::night.WithAlpha(0.88f));
    LevelUpAnimationController& overlay = object.AddComponent<LevelUpAnimationController>();
    for (const float side : {-1.0f, 1.0f}) {
        for (int i = 0; i < 3; ++i) {
            Image& arrow = AddIcon(object, Icon::Forward, 90, colors::sun.WithAlpha(0.5f));
            arrow.GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {side * 900, 0}, {90, 90});
            arrow.GetObject().SetLocalRotation(Quaternion::Euler(0, 0, side < 0 ? 0.0f : 180.0f)); // to the rewards
            (side < 0 ? overlay._leftSideArrows : overlay._rightSideArrows)
                .emplace_back(arrow.GetComponent<RectTransform>());
        }
    }
    overlay._headingText = &AddLine(object, " ", 84, colors::sun, true, HorizontalAlignment::Center);
    overlay._headingText->GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {0, 300}, {1200, 110});
    LinearLayout& row = AddRow(object, 30);
    row.alignment = ChildAlignment::MiddleCenter;
    overlay._rewardPanelTransform = row.GetComponent<RectTransform>();
    overlay._rewardPanelTransform->Place({0.5f, 0.5f}, endPoint, {1700, cardSize.y + 20});
    overlay._rewardCanvasGroup = &row.GetObject().AddComponent<CanvasGroup>();
    overlay._collectButton = &AddButton(object, "Collect", ButtonKind::Primary, Icon::Gift);
    overlay._collectButton->GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {0, -340}, {420, 104});
    AddMenuKey(*overlay._collectButton, MenuKey::Yes);
    return overlay;
}

void LevelUpAnimationController::OnInit() {
    CanvasElement::OnInit();
    _collectButton->OnClicked.Add(this, &LevelUpAnimationController::RewardClaimButtonListner);
    ForceClose();
}

static void AddCard(SceneObject& row, const RewardData& reward) {
    Image& card = AddPanel(row, reward.rewardName, PanelKind::Card);
    card.takesPointers = false;
    FixSize(card, cardSize);
    Image& icon = card.GetObject().AddChild("Icon").AddComponent<Image>();
    icon.takesPointers = false;
    icon.SetSprite(reward.rewardIcon);
    icon.GetComponent<RectTransform>()->Place({0.5f, 1}, {0, -40}, {150, 150});
    Label& name = AddLine(card.GetObject(), reward.rewardName, 44, colors::ink, true, HorizontalAlignment::Center);
    ShrinkToFit(name, 24);
    name.GetComponent<RectTransform>()->Place({0.5f, 0}, {0, 44}, {cardSize.x - 30, 64});
    if (reward.is2x) {
        PopIn(*AddBadge(card.GetObject(), "2x").GetObject().GetParent(), 0.5f, 0.5f);
    }
}

void LevelUpAnimationController::Animate(std::vector<RewardData> rewards, const std::string& heading) {
    if (rewards.empty()) {
        return;
    }
    _rewards = std::move(rewards);
    _headingText->SetText(heading);
    foundation::DestroyAllChild(_rewardPanelTransform->GetObject());
    for (const RewardData& reward : _rewards) {
        AddCard(_rewardPanelTransform->GetObject(), reward);
    }
    _collectButton->GetObject().SetActive(false);
    StopAllRoutines();
    OpenCanvas();
    SoundManager::Play(SoundType::CityReward);
    StartRoutine(ShowCards());
    StartRoutine(SweepArrows());
}

Routine LevelUpAnimationController::ShowCards() {
    _rewardCanvasGroup->alpha = 1.0f;
    co_await JumpIn(_rewardPanelTransform, startPoint, midPoint, endPoint);
    _collectButton->GetObject().SetActive(true);
}

// From both sides towards the cards, one after the other, until all is collected.
Routine LevelUpAnimationController::SweepArrows() {
    _isAnimating = true;
    while (_isAnimating) {
        for (std::size_t i = 0; i < _leftSideArrows.size(); ++i) {
            for (const auto& [arrow, side] :
                 {std::pair(_leftSideArrows[i], -1.0f), std::pair(_rightSideArrows[i], 1.0f)}) {
                arrow->SetAnchoredPosition({side * 1000, -10});
                AnchoredMoveXTo(*arrow, side * 640, 1.0f).SetEase(Ease::OutQuad).SetUnscaled();
            }
            co_await RealSeconds(0.33f);
        }
    }
}

void LevelUpAnimationController::RewardClaimButtonListner() {
    if (_rewards.empty()) {
        return; // a second tap
    }
    career::FlyReward(std::exchange(_rewards, {}), _collectButton->GetObject());
    StartRoutine(Finish());
}

Routine LevelUpAnimationController::Finish() {
    constexpr float flightSeconds = 1.25f;
    co_await RealSeconds(flightSeconds);
    _isAnimating = false;
    CloseCanvas();
    OnRewardClaimed.Raise();
}

} // namespace menus
