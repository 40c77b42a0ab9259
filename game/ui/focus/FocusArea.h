#pragma once
// FocusArea: a menu that can be used without touching it. Arrows, the pad's cross or its left stick move a blue ring
// from control to control, Enter or the south button presses what it lies on, and sliders follow left and right.
//
// It belongs on whatever holds the controls: screens, dialogs and the paper of a ride have one already. The ring shows
// while the player holds keys or a gamepad, and begins on the button that has Enter as its key (AddMenuKey in
// KeyCap.h), else on the first control. It reaches all areas that are open at once, and nothing that something else
// covers.
//
// What takes cash, gems, keys or the time for an advertisement (Price.h) is paid only by whoever means it. Over the
// road, where the same keys drive, it asks, unless it is paid AtOnce, and the ring never begins on it. In menus it asks
// where the ring has come to it by itself, and once it was pressed, until the player has been elsewhere. An
// advertisement begins at once, beside the road for whoever went there. What leads to a question by itself is a control
// like all others.
//
// Nothing is pressed that the player hasn't seen marked: PressGuard.h says when Enter does nothing yet.
//
// Once what covered it is gone, the ring is where it was.
//
// In comments of this folder "he" is the player, "it" the ring, and a page's deed what it is there for: the button that
// answers Enter.

#include "engine/core/Enum.h"
#include "engine/scene/Component.h"
#include "engine/ui/Selectable.h"

#include <vector>

namespace ui {

GAME_ENUM(AreaKind, int,
          Menu,        // he is there, and does nothing else
          Question,    // the ring begins anew each time, whatever was answered to the last one
          Celebration, // of what he has won or bought
          Aside,       // reached only from another one, and not from what opens by itself
          Drawer,      // over the road, for gamepads: keyboards have a key for everything in it, and the stick steers
          OverRoad)    // opens by itself, while he may still drive

class FocusArea : public engine::Component {
    COMPONENT(FocusArea, Component)

public:
    static constexpr bool isOnePerObject = true;
    static constexpr int executionOrder = -200; // before the bus reads its switches

    // The name of a badge on a control's corner, which is seen over the ring.
    static constexpr const char* badgeName = "News";

    AreaKind kind = AreaKind::Menu;
    engine::Ref<engine::Selectable> first; // where the ring begins instead, as on the No of a grave question
    engine::Ref<engine::Selectable> named; // the field that the page is there for: letters go into it from anywhere
    FIELDS(kind, first, named)

    // What opens there does so by itself, so that a press may have been meant for the bus. On a ride so do questions.
    bool IsUnasked() const { return kind == AreaKind::OverRoad || (kind == AreaKind::Question && isOnRide); }
    bool IsOverRoad() const { return kind == AreaKind::Drawer || IsUnasked(); }
    static inline bool isOnRide = false;

    // Those that can be used now, first what lies on top; not those aside.
    static std::vector<engine::Ref<engine::SceneObject>> FindOpen();
    // Where an arrow leads from there; none at the end.
    static engine::Ref<engine::Selectable> FindNext(const engine::Selectable& from, engine::Vector2 direction);
    // The stick goes on steering.
    static bool IsDrawerOpen();
    // Something is asked or celebrated: what else is to be said waits.
    static bool WantsQuiet();

    // What the ring lies on; none while the player uses his fingers, or no area is open. As long as there is something,
    // arrows, cross, Enter and the south button are its own, and whoever else listens to them leaves them alone.
    static engine::Ref<engine::Selectable> GetFocus();
    // What Enter would press: on a chosen card or ticket, the button for which that was chosen.
    static engine::Ref<engine::Selectable> GetTarget();
    // Beside the road the ring waits on the way out where all else takes something: what the first ↓ leads to from
    // there, which says so. None anywhere else.
    static engine::Ref<engine::Selectable> GetFirstStep();
    // A key has chosen the next of several, as a tab: a ring that lies on the last one goes along.
    static void Follow(const engine::Selectable& last, engine::Selectable& next);
    static bool TakesKeys() { return static_cast<bool>(GetFocus()); }
    // The player has just asked for what opens next beside the road: it needn't wait for his handbrake.
    static void Expect();
    // Something opens by itself over what he does in a menu: until he has paused, his keys were meant for that, and do
    // nothing.
    static void Interrupt();
    // So does a choice by which a late press or tap would lose much, as the smaller one of two pays. Who has only
    // looked on so far may hurry much later what is over by now: his first press only brings the ring. It is there
    // before Enter does anything, as arrows already move it, and whoever sees nothing happen presses again.
    static void InterruptByChoice(bool hasOnlyLookedOn);
    static bool AwaitsPress(); // that first one
    // Keys that answer the menu do nothing yet.
    static bool IsFirstLook();
    // The key on the ring's button: not before Enter would do something.
    static bool TakesEnter();
    // The ring: not before that either, but for such a choice.
    static bool IsMarked();

private:
    void WhenEnabled();
    void WhenDisabled();
    void EachFrame();
    bool IsOpen() const;
    static bool IsAnyOpen(AreaKind kind);
    static std::vector<engine::Ref<engine::SceneObject>> FindOpen(bool areAside);

    static inline std::vector<engine::Ref<FocusArea>> _all; // enabled ones
};

} // namespace ui
