#include "game/ui/focus/PressGuard.h"

#include "engine/input/Input.h"
#include "engine/ui/EventSystem.h"
#include "game/ui/buttons/Price.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/ride/KeyCap.h"
#include "game/ui/screens/CanvasScreen.h"

#include <utility>

using namespace engine;

namespace ui {

static constexpr double streakPause = 1.0; // seconds without a press, which end it
static constexpr double doubleTap = 0.3;   // seconds in which its second half comes

static bool WasEnterPressed() { return Input::WasKeyPressed(Key::Enter) || Input::WasPressed(GamepadButton::South); }

// Where there is only one way on, the space bar takes it, too.
static bool WasYesPressed(const Areas& open, const Selectable& focus) {
    return WasEnterPressed() ||
           (Input::WasKeyPressed(Key::Space) && !IsUnasked(focus) && (IsCover(focus) || HasOneWayOn(open)));
}

void PressGuard::EachFrame(bool isMenuOpen) {
    if (!std::exchange(_isMenuOpen, isMenuOpen) && isMenuOpen) {
        _menuLook.Begin();
        _answered = nullptr;
    }
    _hasTapped = _hasTapped || !Input::GetTouches().empty();
    if (GetHands() == Hands::Fingers) {
        _hasRingCome = false;
        _awaitsPress = false;
        _lastWayOn = WayOn::None;
    }
}

void PressGuard::Interrupt() {
    _interruption.Begin(0.8);
    _awaitsPress = _isChoice = false;
}

void PressGuard::InterruptByChoice(bool hasOnlyLookedOn) {
    _interruption.Begin(1.5);
    EventSystem::HoldBack(0.8); // fingers look where they tap
    _awaitsPress = hasOnlyLookedOn;
    _isChoice = true;
}

// All but arrows. Whether there was any, arrows included.
static bool TakePresses() {
    using enum GamepadButton;
    bool isAny = false;
    for (const Key key : EnumValues<Key>()) {
        if (Input::WasKeyPressed(key)) {
            isAny = true;
            if (key != Key::Up && key != Key::Down && key != Key::Left && key != Key::Right) {
                Input::TakePress(key);
                Input::TakeRelease(key);
            }
        }
    }
    for (const GamepadButton button : EnumValues<GamepadButton>()) {
        if (Input::WasPressed(button)) {
            isAny = true;
            if (button != Up && button != Down && button != Left && button != Right) {
                Input::TakePress(button);
            }
        }
    }
    return isAny;
}

void PressGuard::TakeStrayPresses() {
    constexpr double pause = 0.6; // seconds
    if (IsInterrupted() && TakePresses()) {
        _awaitsPress = false;
        _interruption.Prolong(pause);
    }
}

void PressGuard::WatchRing(bool isThere) {
    if (isThere) {
        _opening.Begin(1.0); // longer than any screen takes to open
        return;
    }
    if (WasEnterPressed() && _opening.IsOver()) {
        _streak.Begin(streakPause);
    }
    if (!_request.IsOver()) {
        _request.Begin(); // what he expects is still behind the black screen
    }
}

bool PressGuard::MayBeForRoad(const Selectable& focus) const {
    return IsUnasked(focus) && focus.GetComponentInParents<FocusArea>() != _answered;
}

bool PressGuard::IsMeant(const Areas& open, const Selectable& focus) const {
    return HasOneWayOn(open) || (!_hasTapped && FindDeed(open).Get() == &focus && !GetCost(focus));
}

// The key that has brought the ring has done its work, the handbrake's button has, too, by then, and so has what was
// pressed to get through all rewards, or through a talk, up to the first screen on which he has a choice. Where he has
// taken the last one, and can only leave, he goes on.
void PressGuard::WhenRingCame(const Areas& open, const Selectable& focus, bool isNew) {
    const bool hasOneWayOn = HasOneWayOn(open);
    const bool pressesOn = hasOneWayOn && !_pressingOn.IsOver();
    const WayOn lastWayOn = pressesOn ? _lastWayOn : std::exchange(_lastWayOn, WayOn::None);
    const bool isFirstKey = !std::exchange(_hasRingCome, true);
    _doubleTap.Begin(doubleTap);
    _isHeldBack = _isBack = false;
    _keepsPress = hasOneWayOn && !MayBeForRoad(focus);
    if (isFirstKey && IsMeant(open, focus) && !IsUnasked(focus) && _menuLook.IsOver() && WasYesPressed(open, focus)) {
        _ringLook = {}; // he has seen where that leads
        return;
    }
    if (IsOverRoad(focus) && !IsUnasked(focus)) { // he opens it for what it begins on
        _ringLook = _streak = {};
        return;
    }
    const bool isDoneThere = HasOnlyWaysOut(open) && focus.GetComponentInParents<FocusArea>() == _answered;
    const bool hasPressedThrough = lastWayOn != WayOn::None && !hasOneWayOn && !isDoneThere;
    const bool isForHandbrake = isNew && MayBeForRoad(focus) && _request.IsOver() && GetHands() == Hands::Gamepad;
    _ringLook.Begin(isForHandbrake ? 1.5 : hasPressedThrough ? 1.0 : 0.4);
    if (hasPressedThrough) {
        _streak.Begin(streakPause);
    }
}

void PressGuard::WhenRingCameBack() {
    _doubleTap.Begin(doubleTap);
    _ringLook.Begin(doubleTap);
    _isHeldBack = _keepsPress = false;
    _isBack = true;
}

void PressGuard::WhenMoved(const Selectable& focus) {
    _isHeldBack = _awaitsPress = false;
    if (!IsUnasked(focus)) {
        _ringLook = {};
    }
}

// The second half of a double tap pays nothing.
void PressGuard::WhenPressed(const Areas& open, const Selectable& focus, bool isPrice) {
    _isBack = false;
    _answered = focus.GetComponentInParents<FocusArea>();
    const bool isAnswer = _answered->kind == AreaKind::Question;
    const bool isOnScreen = focus.GetComponentInParents<CanvasScreen>() != nullptr;
    _lastWayOn = isAnswer || !HasOneWayOn(open)  ? WayOn::None
                 : isOnScreen && !IsCover(focus) ? WayOn::Button
                                                 : WayOn::Cover;
    _pressingOn.Begin(0.5);
    if (isPrice) {
        _ringLook.Begin();
    }
}

// The only way on is taken as soon as he has had the time to see it. What he pressed beside the road may have been his
// handbrake.
bool PressGuard::TakePress(const Areas& open, const Selectable& focus) {
    const bool isPressed = WasYesPressed(open, focus);
    if (!isPressed && !_isHeldBack) {
        return false;
    }
    if (MayBeForRoad(focus)) {
        return isPressed && _ringLook.IsOver();
    }
    if (!HasOneWayOn(open)) {
        _isHeldBack = false;
        return isPressed && HasLooked();
    }
    _isHeldBack = !_ringLook.IsOver() && (_isHeldBack || _doubleTap.IsOver());
    return _ringLook.IsOver();
}

// Whoever presses on so fast hasn't looked yet, which only matters where he could get into something.
bool PressGuard::HasLooked() {
    const double betweenPresses = _isBack ? doubleTap : 0.5; // seconds
    if (!_streak.IsOver()) {
        _streak.Begin(streakPause);
        return false;
    }
    if (!_ringLook.IsOver()) {
        _ringLook.Prolong(betweenPresses);
        return false;
    }
    return true;
}

} // namespace ui
