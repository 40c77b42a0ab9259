#pragma once
// PressGuard: nothing is pressed that the player hasn't seen marked. Where the ring has just come or gone by itself,
// Enter does nothing yet, and goes on doing nothing while he presses it again and again: what began on one screen never
// acts on the next.
//
// Whoever moves the ring knows where it is. Where there is only one way on, and it costs nothing, the first key after
// the mouse takes it, and a press that came a moment too soon counts as soon as he has looked. Whoever hasn't used the
// mouse at all presses the yellow button with his first key. What opens by itself as the bus halts leaves him the time
// to set the handbrake, and takes only what he presses after that; what he has answered there once has his attention.

#include "game/ui/buttons/FirstLook.h"
#include "game/ui/focus/FocusSearch.h"

namespace ui {

class FocusArea;

class PressGuard {
public:
    void EachFrame(bool isMenuOpen); // also for fingers
    void WatchRing(bool isThere);    // in each frame of an open menu, but not for them

    // By itself; `isNew` where there was none before.
    void WhenRingCame(const Areas& open, const engine::Selectable& focus, bool isNew);
    // He has answered a question, and knows what lay below it.
    void WhenRingCameBack();
    void WhenMoved(const engine::Selectable& focus);
    void WhenPressed(const Areas& open, const engine::Selectable& focus, bool isPrice);
    // What opens next beside the road needn't wait for his handbrake.
    void Expect() { _request.Begin(); }

    bool HasSkipped() const { return _lastWayOn == WayOn::Cover; }

    // What opens in a menu does so by itself, over what he does there.
    void Interrupt();
    void InterruptByChoice(bool hasOnlyLookedOn);
    // Nobody else hears of presses that were meant for what stood there, the way back included. Arrows already move the
    // ring: whoever has seen where he wants to go would else press what lies beside it.
    void TakeStrayPresses();

    // Enter or the south button, and he has looked.
    bool TakePress(const Areas& open, const engine::Selectable& focus);
    bool IsFirstLook() const { return IsInterrupted() || !_ringLook.IsOver(); }
    // Now, or as soon as he has looked.
    bool TakesEnter() const { return !IsInterrupted() && (_keepsPress || (_ringLook.IsOver() && _streak.IsOver())); }
    bool IsMarked() const { return TakesEnter() || (_isChoice && IsInterrupted() && !_awaitsPress); }
    bool AwaitsPress() const { return _awaitsPress; }

private:
    // How he has left what had no other way on, as a reward or a talk.
    enum class WayOn {
        None,
        Cover, // which only skips
        Button
    };

    bool IsInterrupted() const { return _awaitsPress || !_interruption.IsOver(); }
    bool HasLooked();
    bool MayBeForRoad(const engine::Selectable& focus) const; // what he presses there, as his handbrake
    bool IsMeant(const Areas& open, const engine::Selectable& focus) const;

    FirstLook _ringLook;       // at what it has come to by itself
    FirstLook _menuLook;       // at what is open, also for fingers
    FirstLook _opening;        // of the next screen, once the ring of the last one is gone
    FirstLook _request;        // by the player, for what opens next
    FirstLook _interruption;   // he hasn't paused since
    bool _awaitsPress = false; // which does nothing else, as he has only looked on
    bool _isChoice = false;    // what has interrupted him is marked before he can take it
    FirstLook _streak;         // of presses, which began behind a loading screen, on a reward or in a talk
    FirstLook _pressingOn;     // through what has no other way on, while the ring finds the next button there
    FirstLook _doubleTap;      // with what has brought the ring
    bool _isHeldBack = false;  // a press that came too soon
    bool _keepsPress = false;  // such a press would be, as there is only one way on
    bool _isBack = false;      // he has been there before
    WayOn _lastWayOn = WayOn::None;
    bool _isMenuOpen = false;
    bool _hasRingCome = false; // since the mouse was used
    bool _hasTapped = false;
    engine::Ref<FocusArea> _answered; // where he has pressed something since the menu opened
};

} // namespace ui
