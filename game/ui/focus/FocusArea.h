#pragma once
// FocusArea: a menu that can be used without touching it. Arrows, the pad's cross or its left stick move a blue ring
// from control to control, Enter or the south button presses what it lies on, and sliders follow left and right.
//
// It belongs on whatever holds the controls: screens, dialogs and the paper of a ride have one already. The ring shows
// while the player holds keys or a gamepad, and begins on the button that has Enter as its key (AddMenuKey in
// KeyCap.h), else on the first control. It reaches all areas that are open at once, and nothing that something else
// covers.
//
// What takes cash, gems, keys or the time for an advertisement (Costs.h) is paid only by whoever means it. Over the
// road, where the same keys drive, it asks, unless it IsPaidAtOnce, and the ring never begins on it. In menus it
// asks where the ring has come to it by itself, and once it was pressed, until the player has been elsewhere. An
// advertisement begins at once, beside the road for whoever went there. What asks by itself (AsksFirst) is a control
// like all others.
//
// Nothing is pressed that the player hasn't seen marked: PressGuard.h says when Enter does nothing yet.
//
// Once what covered it is gone, the ring is where it was.

#include "engine/scene/Component.h"
#include "engine/ui/Selectable.h"

#include <vector>

namespace ui {

class FocusArea : public engine::Component {
    COMPONENT(FocusArea, Component)

public:
    static constexpr bool isOnePerObject = true;
    static constexpr int executionOrder = -200; // before the bus reads its switches

    // The name of a badge on a control's corner, which is seen over the ring.
    static constexpr const char* badgeName = "News";

    bool isAside = false;      // reached only from another one, and not from what opens by itself
    bool isForGamepad = false; // over the road: keyboards have a key for everything in it, and the stick steers
    bool isForKeys = false;    // for them all the same: it has no such keys, and opens when the player asks for it
    bool opensByItself = false;
    bool isQuestion = false;               // the ring begins anew each time, whatever was answered to the last one
    engine::Ref<engine::Selectable> first; // where the ring begins instead, as on the No of a grave question
    FIELDS(isAside, isForGamepad, isForKeys, opensByItself, isQuestion, first)

    // Those that can be used now, first what lies on top; not those aside.
    static std::vector<engine::Ref<engine::SceneObject>> FindOpen();
    // Where an arrow leads from there; none at the end.
    static engine::Ref<engine::Selectable> FindNext(const engine::Selectable& from, engine::Vector2 direction);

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
    // Something opens by itself over what the player does in a menu: until he has paused, his keys were meant for that,
    // and do nothing. For more seconds where he may press without looking, and would lose much.
    static void Interrupt(double seconds = 0.8);
    // He has only looked on so far, and may be about to hurry what is over by now: the ring comes with his next key,
    // which does nothing else. Arrows move it, too.
    static void AwaitKey();
    static bool AwaitsKey();
    // The ring has only just come: keys that answer the menu do nothing yet.
    static bool IsFirstLook();
    // Enter would do something now. Until then neither the ring nor the key on its button is shown.
    static bool TakesEnter();

private:
    void WhenEnabled();
    void WhenDisabled();
    void EachFrame();
};

} // namespace ui
