#include "game/ui/screens/CanvasElement.h"

#include "engine/ui/UiTweens.h"
#include "game/foundation/helpers/CommonExtension.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"

using namespace engine;

namespace ui {

COMPONENT_CODE(CanvasElement)

CanvasElementAction& CanvasElementAction::Kill() {
    if (tween) {
        tween->Kill();
        tween = {};
    }
    onStart = {};
    onComplete = {};
    return *this;
}

// --- Life ---

void CanvasElement::WhenCreated() {
    GetRectTransform();
    GetCanvasGroup();
    ExternalInit();
}

void CanvasElement::WhenEnabled() {
    if (_screenController) {
        _screenController->Add(this);
    }
    Enable();
}

void CanvasElement::WhenDisabled() {
    if (_screenController) {
        _screenController->Remove(this);
    }
    Disable();
}

void CanvasElement::ExternalInit() {
    if (!_initialized) {
        OnInit();
    }
}

// --- What it consists of ---

CanvasGroup& CanvasElement::GetCanvasGroup() {
    if (!_canvasGroup) {
        _canvasGroup = &GetObject().GetOrAddComponent<CanvasGroup>();
    }
    return *_canvasGroup;
}

RectTransform& CanvasElement::GetRectTransform() {
    if (!_rectTransform) {
        _rectTransform = GetComponent<RectTransform>();
    }
    return *_rectTransform;
}

RectTransform& CanvasElement::GetAnimateRect() {
    if (!_animateRect) {
        const SceneObject* tagged = foundation::CommonExtension::GetChildWithTag(GetObject(), "AnimateRect");
        _animateRect = tagged ? tagged->GetComponent<RectTransform>() : Ref<RectTransform>();
    }
    if (!_animateRect) {
        _animateRect = &GetRectTransform();
    }
    return *_animateRect;
}

// --- Opening and closing ---

CanvasElementAction& CanvasElement::OpenCanvas(float seconds) {
    if (IsOpen() && !IsAboutToClose()) {
        return _action;
    }
    _action.Kill();
    Tweens::KillOf(GetCanvasGroup());
    return BeginOpen(FadeTo(GetCanvasGroup(), 1.0f, seconds));
}

CanvasElementAction& CanvasElement::CloseCanvas(float seconds) {
    if (IsClose() && !IsAboutToOpen()) {
        return _action;
    }
    _action.Kill();
    Tweens::KillOf(GetCanvasGroup());
    return BeginClose(FadeTo(GetCanvasGroup(), 0.0f, seconds));
}

void CanvasElement::ForceOpen() {
    if (IsOpen() && !IsAboutToClose()) {
        return;
    }
    SetOpenFlags(true);
    _action.Kill();
    GetCanvasGroup().Show(true);
}

void CanvasElement::ForceClose() {
    if (IsClose() && !IsAboutToOpen()) {
        return;
    }
    SetOpenFlags(false);
    _action.Kill();
    GetCanvasGroup().Show(false);
}

CanvasElementAction& CanvasElement::BeginOpen(Tween& tween) {
    tween.OnStarted.Add(this, &CanvasElement::OnOpenStart);
    tween.OnCompleted.Add(this, &CanvasElement::OnOpenCompleted);
    _next = NextStep::Open;
    return Begin(tween);
}

CanvasElementAction& CanvasElement::BeginClose(Tween& tween) {
    tween.OnStarted.Add(this, &CanvasElement::OnCloseStart);
    tween.OnCompleted.Add(this, &CanvasElement::OnCloseCompleted);
    _next = NextStep::Close;
    GetCanvasGroup().interactable = false; // it keeps fingers from what lies behind until it starts to go
    return Begin(tween);
}

CanvasElementAction& CanvasElement::Begin(Tween& tween) {
    tween.SetUnscaled();
    if (outlivesScenes) {
        tween.SetProtected();
    }
    _action.tween = &tween;
    return _action;
}

void CanvasElement::SetOpenFlags(bool isOpen) {
    _isOpen = isOpen;
    _isClose = !isOpen;
    _next = NextStep::None;
}

float CanvasElement::GetTransitionSeconds() const { return _action.tween ? _action.tween->GetDuration() : 0.0f; }

void CanvasElement::OnOpenStart() {
    SetOpenFlags(true);
    GetCanvasGroup().interactable = true;
    GetCanvasGroup().blocksPointers = true;
    _action.onStart.Raise();
    onOpenStart.Raise(GetTransitionSeconds());
}

void CanvasElement::OnOpenCompleted() {
    _action.onComplete.Raise();
    onOpenComplete.Raise();
}

void CanvasElement::OnCloseStart() {
    SetOpenFlags(false);
    GetCanvasGroup().interactable = false;
    GetCanvasGroup().blocksPointers = false;
    _action.onStart.Raise();
    onCloseStart.Raise(GetTransitionSeconds());
}

void CanvasElement::OnCloseCompleted() {
    _action.onComplete.Raise();
    onCloseComplete.Raise();
}

Tween& MoveUp(CanvasElement& canvasElement, float seconds, Ease ease) {
    RectTransform& rect = canvasElement.GetAnimateRect();
    rect.SetAnchoredPosition({0.0f, -rect.GetSize().y / 2.0f});
    return AnchoredMoveYTo(rect, 0.0f, seconds).SetEase(ease).SetUnscaled();
}

} // namespace ui
