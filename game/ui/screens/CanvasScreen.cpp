#include "game/ui/screens/CanvasScreen.h"

#include "engine/ui/UiTweens.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"

using namespace engine;

namespace ui {

COMPONENT_CODE(CanvasScreen)

void CanvasScreen::OnInit() {
    CanvasElement::OnInit();
    GetObject().GetOrAddComponent<FocusArea>();
    _initialPosition = GetAnimateRect().GetAnchoredPosition();
}

// --- Opening and closing ---

CanvasElementAction& CanvasScreen::OpenCanvas(Appear appear, float seconds) {
    if (GetScreenState() == ScreenState::Open && !IsAboutToClose()) {
        return _action;
    }
    _action.Kill();
    ReturnToPlace();
    if (appear == Appear::None) {
        return OpenCanvas(seconds);
    }
    ForceOpen();
    return BeginOpen(MoveIn(appear, seconds).SetEase(_easeOpen));
}

CanvasElementAction& CanvasScreen::CloseCanvas(Appear appear, float seconds) {
    if (GetScreenState() == ScreenState::Close && !IsAboutToOpen()) {
        return _action;
    }
    _action.Kill();
    if (appear == Appear::None) {
        return CloseCanvas(seconds);
    }
    return BeginClose(MoveOut(appear, seconds).SetEase(_easeClose));
}

Tween& CanvasScreen::MoveIn(Appear appear, float seconds) {
    RectTransform& rect = GetAnimateRect();
    const Vector2 size = rect.GetSize();
    _wasMoved = true;
    switch (appear) {
    case Appear::Bottom:
        rect.SetAnchoredPosition({_initialPosition.x, -size.y});
        return AnchoredMoveYTo(rect, _initialPosition.y, seconds);
    case Appear::Top:
        rect.SetAnchoredPosition({_initialPosition.x, size.y});
        return AnchoredMoveYTo(rect, _initialPosition.y, seconds);
    case Appear::Left:
        rect.SetAnchoredPosition({-size.x, _initialPosition.y});
        return AnchoredMoveXTo(rect, _initialPosition.x, seconds);
    case Appear::Right:
        rect.SetAnchoredPosition({size.x, _initialPosition.y});
        return AnchoredMoveXTo(rect, _initialPosition.x, seconds);
    default:
        rect.GetObject().SetLocalScale({0, 0, 0});
        return ScaleTo(rect.GetObject(), Vector3::One(), seconds);
    }
}

Tween& CanvasScreen::MoveOut(Appear appear, float seconds) {
    RectTransform& rect = GetAnimateRect();
    const Vector2 size = rect.GetSize();
    _wasMoved = true;
    switch (appear) {
    case Appear::Bottom:
        return AnchoredMoveYTo(rect, -size.y, seconds);
    case Appear::Top:
        return AnchoredMoveYTo(rect, size.y, seconds);
    case Appear::Left:
        return AnchoredMoveXTo(rect, -size.x, seconds);
    case Appear::Right:
        return AnchoredMoveXTo(rect, size.x, seconds);
    default:
        return ScaleTo(rect.GetObject(), {0, 0, 0}, seconds);
    }
}

// Otherwise a screen that was stopped on its way, or that left by a side, would come back where it was left.
void CanvasScreen::ReturnToPlace() {
    if (_wasMoved) {
        _wasMoved = false;
        GetAnimateRect().SetAnchoredPosition(_initialPosition);
        GetAnimateRect().GetObject().SetLocalScale(Vector3::One());
    }
}

void CanvasScreen::ForceOpen() {
    CanvasElement::ForceOpen();
    SetScreenState(ScreenState::Open);
}

void CanvasScreen::ForceClose() {
    CanvasElement::ForceClose();
    SetScreenState(ScreenState::Close);
}

void CanvasScreen::Leave() {
    CanvasScreenControllerSO& controller = *GetScreenController();
    const bool isPopUp = controller.GetPopUp() == screenId; // alone in its table it counts as active, too
    if (controller.GetActiveScreen() == screenId && !isPopUp) {
        controller.GoBack();
    } else {
        controller.UpdateScreen(screenId, ScreenParameter::CloseAdditive());
    }
}

void CanvasScreen::OnOpenStart() {
    SetScreenState(ScreenState::Open);
    CanvasElement::OnOpenStart();
}

void CanvasScreen::OnCloseStart() {
    SetScreenState(ScreenState::Close);
    CanvasElement::OnCloseStart();
}

void CanvasScreen::OnCloseCompleted() {
    CanvasElement::OnCloseCompleted();
    ForceClose();
}

// --- State ---

void CanvasScreen::SetScreenState(ScreenState state) {
    const ScreenState before = std::exchange(_screenState, state);
    if (state == ScreenState::Open && before != ScreenState::Open) {
        OnScreenViewed.Raise(screenId);
    }
    ScreenUpdated.Raise(state);
    if (state == ScreenState::Close) {
        _onClose.Raise();
    } else if (state == ScreenState::Open) {
        _onOpen.Raise();
    }
}

void CanvasScreen::SetCurrentSubMenuDepth(int depth) {
    if (depth < _currentSubMenuDepth) {
        OnSubMenuClosed();
    } else if (depth > _currentSubMenuDepth) {
        OnSubMenuOpened();
    }
    _currentSubMenuDepth = depth;
}

} // namespace ui
