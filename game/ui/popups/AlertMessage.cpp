#include "game/ui/popups/AlertMessage.h"

#include "engine/ui/UiTweens.h"

using namespace engine;

namespace ui {

COMPONENT_CODE(AlertMessage)

void AlertMessage::ShowAlert(std::string alertText) {
    _alertText = std::move(alertText);
    if (_alertSeq) {
        _alertSeq->Kill();
    }
    constexpr float growSeconds = 0.1f;
    constexpr float moveSeconds = 0.25f;
    RectTransform& rect = GetAnimateRect();
    Sequence& sequence = Sequence::Create(this);
    sequence.AppendCallback([this] { Rise(); })
        .Append(AnchoredMoveYTo(rect, -150.0f, moveSeconds).SetEase(Ease::OutBack))
        .Join(ScaleTo(rect.GetObject(), Vector3::One(), growSeconds).SetEase(Ease::OutBack))
        .AppendInterval(1.0f)
        .AppendCallback([this] { CloseCanvas(); })
        .Append(AnchoredMoveYTo(rect, -100.0f, moveSeconds).SetEase(Ease::OutBack))
        .Join(ScaleTo(rect.GetObject(), {0, 0, 0}, growSeconds).SetEase(Ease::OutBack))
        .SetUnscaled();
    _alertSeq = &sequence;
}

void AlertMessage::Rise() {
    ForceClose(); // an alert that it interrupts
    GetCanvasGroup().alpha = 0.0f;
    GetAnimateRect().SetAnchoredPosition({GetAnimateRect().GetAnchoredPosition().x, -200.0f});
    GetAnimateRect().GetObject().SetLocalScale({0, 0, 0});
    _alertMessage->SetText(_alertText);
    OpenCanvas();
}

} // namespace ui
