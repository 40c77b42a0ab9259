#pragma once
// CanvasScreen: a screen: an element with an identity, which a screen controller opens, closes and goes back to.
// docs/screens.md shows how to write one.

#include "game/ui/screens/CanvasElement.h"
#include "game/ui/screens/CanvasScreenIdSO.h"
#include "game/ui/screens/ScreenParameter.h"

namespace ui {

// None before it was first opened or closed.
GAME_ENUM(ScreenState, int, None, Open, Close)

class CanvasScreen : public CanvasElement {
    COMPONENT(CanvasScreen, CanvasElement)

public:
    // Of all screens: raised each time one opens.
    static inline engine::Event<engine::Ref<CanvasScreenIdSO>> OnScreenViewed;

    engine::Ref<CanvasScreenIdSO> screenId;

    // Lets the screen come in from a side, or go there; None fades. Nothing happens to one that is open or closed.
    using CanvasElement::CloseCanvas;
    using CanvasElement::OpenCanvas;
    CanvasElementAction& OpenCanvas(Appear appear, float seconds = 0.25f);
    CanvasElementAction& CloseCanvas(Appear appear, float seconds = 0.25f);
    void ForceOpen() override;
    void ForceClose() override;

    // What its own way out does: goes back, or only closes it where it lies over the active screen.
    void Leave();

    virtual ScreenState GetScreenState() const { return _screenState; }
    // Raises the events below, also when nothing changes.
    virtual void SetScreenState(ScreenState state);
    virtual engine::Event<>& GetScreenOpend() { return _onOpen; }
    virtual engine::Event<>& GetScreenClosed() { return _onClose; }
    virtual engine::Event<ScreenState>& GetScreenUpdated() { return ScreenUpdated; }

    // How many menus are open inside the screen. Going back closes these first, one at a time.
    int GetCurrentSubMenuDepth() const { return _currentSubMenuDepth; }
    void SetCurrentSubMenuDepth(int depth);

    FIELDS(screenId, _easeOpen, _easeClose, _onOpen, _onClose, ScreenUpdated)

protected:
    void OnInit() override;
    void OnOpenStart() override;
    void OnCloseStart() override;
    void OnCloseCompleted() override;
    // Both before the depth changes.
    virtual void OnSubMenuOpened() {}
    virtual void OnSubMenuClosed() {}

    engine::Ease _easeOpen = engine::Ease::OutBack; // of screens that come in from a side
    engine::Ease _easeClose = engine::Ease::InBack;

private:
    friend class CanvasScreenControllerSO;

    engine::Tween& MoveIn(Appear appear, float seconds);
    engine::Tween& MoveOut(Appear appear, float seconds);
    void ReturnToPlace();

    engine::Event<> _onOpen;
    engine::Event<> _onClose;
    engine::Event<ScreenState> ScreenUpdated;
    ScreenState _screenState = ScreenState::None;
    engine::Vector2 _initialPosition; // of what moves
    int _currentSubMenuDepth = 0;
    bool _wasMoved = false;
};

} // namespace ui
