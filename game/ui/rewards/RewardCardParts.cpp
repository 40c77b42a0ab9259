#include "game/ui/rewards/RewardCardParts.h"

using namespace engine;

namespace ui {

COMPONENT_CODE(PayLoadCard)
COMPONENT_CODE(RewardCardComponent)
COMPONENT_CODE(ClaimAnimationCard)

void PayLoadCard::OnOpenStart() {
    MoveUp(*this, 0.15f, defaultEase);
    CanvasElement::OnOpenStart();
}

void RewardCardComponent::Initialize() {
    cardRectCanvasGroup->alpha = 0.0f;
    cardRewardCoundCanvas->alpha = 0.0f;
    cardRectTransform->GetObject().SetLocalScale({});
    const float screenHeight = Canvas::FindOutermost(GetObject())->GetComponent<RectTransform>()->GetSize().y;
    cardRectTransform->SetAnchoredPosition({cardRectTransform->GetAnchoredPosition().x, -1.5f * screenHeight});
}

} // namespace ui
