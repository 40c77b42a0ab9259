#include "game/ui/focus/FocusArea.h"

#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Label.h"
#include "engine/ui/Slider.h"
#include "game/ui/buttons/FirstLook.h"
#include "game/ui/focus/Costs.h"
#include "game/ui/focus/FocusRing.h"
#include "game/ui/focus/FocusSearch.h"
#include "game/ui/popups/CommonPopup.h"
#include "game/ui/ride/KeyCap.h"
#include "game/ui/widgets/ColorPicker.h"

#include <algorithm>
#include <cmath>

using namespace engine;

namespace ui {

COMPONENT_CODE(FocusArea)

namespace {

std::vector<Ref<FocusArea>> areas;
Ref<Selectable> focus;
bool isChosen = false;             // the player has moved it himself
std::vector<Ref<Selectable>> left; // where it was when something covered that, the last one behind
Ref<Selectable> meant;             // what he has pressed last, or gone to since
FirstLook sincePress;
bool isRingThere = false;
FirstLook sinceRing;    // came
bool isAnyOpen = false; // also for fingers, which need no ring
FirstLook sinceOpen;
std::int64_t lastFrame = -1;

bool IsOpen(const FocusArea& area) {
    const GroupState state = GroupState::At(area.GetObject());
    return state.interactable && state.blocksPointers && state.alpha > 0.0f &&
           (!area.isForGamepad || GetHands() == Hands::Gamepad);
}

// Those that lie on top come first.
Areas FindOpenAreas(bool areAside) {
    Areas open;
    for (const Ref<FocusArea>& area : areas) {
        if (area->isAside == areAside && IsOpen(*area)) {
            open.emplace_back(&area->GetObject());
        }
    }
    std::ranges::stable_sort(open, std::greater(), [](const Ref<SceneObject>& area) {
        const Canvas* canvas = Canvas::FindOutermost(*area);
        return canvas ? canvas->order : 0;
    });
    return open;
}

// --- What the player does ---

// The stick goes on steering while the drawer of the HUD is open.
bool IsStickFree() {
    return std::ranges::none_of(areas, [](const Ref<FocusArea>& area) { return area->isForGamepad && IsOpen(*area); });
}

Vector2 GetHeldDirection() {
    constexpr float reach = 0.6f; // of the stick
    const auto isHeld = [](Key key, GamepadButton button) {
        return Input::IsKeyHeld(key) || Input::WasKeyPressed(key) || Input::IsHeld(button) || Input::WasPressed(button);
    };
    const float stick = IsStickFree() ? 1.0f : 0.0f;
    const float x = Input::GetAxis(GamepadAxis::LeftX) * stick;
    const float y = Input::GetAxis(GamepadAxis::LeftY) * stick;
    const bool isLevel = std::abs(x) > std::abs(y);
    if (isHeld(Key::Up, GamepadButton::Up) || (!isLevel && y > reach)) {
        return {0, 1};
    }
    if (isHeld(Key::Down, GamepadButton::Down) || (!isLevel && y < -reach)) {
        return {0, -1};
    }
    if (isHeld(Key::Left, GamepadButton::Left) || (isLevel && x < -reach)) {
        return {-1, 0};
    }
    return isHeld(Key::Right, GamepadButton::Right) || (isLevel && x > reach) ? Vector2{1, 0} : Vector2{};
}

// The direction at its first press, and again and again while it is held. What was held before a menu opened still
// drives the bus.
Vector2 TakeStep(bool isMenuOpen) {
    constexpr double patience = 0.45, interval = 0.11; // seconds
    static Vector2 held;
    static bool isForMenu = false;
    static double next = 0.0;
    const Vector2 direction = GetHeldDirection();
    const bool isNew = std::exchange(held, direction) != direction;
    const double now = Time::GetRealNow();
    isForMenu = isNew ? isMenuOpen : isForMenu;
    if (direction == Vector2{} || !isForMenu || (!isNew && now < next)) {
        return {};
    }
    next = now + (isNew ? patience : interval);
    return direction;
}

bool TryChangeValue(Selectable& control, float step) {
    constexpr float steps = 20.0f; // from one end of a slider to the other
    if (auto* slider = dynamic_cast<Slider*>(&control)) {
        const float range = slider->GetHighest() - slider->GetLowest();
        slider->SetValue(slider->GetValue() + step * range / steps);
        return true;
    }
    if (auto* choice = dynamic_cast<Dropdown*>(&control)) {
        choice->SetValue(std::max(choice->GetValue() + static_cast<int>(step), 0));
        return true;
    }
    if (const Ref<ColorPicker> wheel = control.GetComponent<ColorPicker>()) {
        wheel->TurnHue(step);
        return true;
    }
    return false;
}

// The drawer of the HUD leads on to all that lies over the road; a paper doesn't.
bool LeadsAside(const Selectable& control) {
    const Ref<FocusArea> area = control.GetComponentInParents<FocusArea>();
    return area && (area->isForGamepad || area->isAside);
}

void Move(Areas open, Vector2 direction) {
    if (direction.x != 0.0f && TryChangeValue(*focus, direction.x)) {
        isChosen = true;
        return;
    }
    if (LeadsAside(*focus)) {
        std::ranges::copy(FindOpenAreas(true), std::back_inserter(open));
    }
    if (const Ref<Selectable> next = FindNeighbour(open, *focus, direction)) {
        focus = meant = next;
        isChosen = true;
        ScrollTo(*focus);
    }
}

// It begins on its No each time, whatever was answered to the last one.
bool IsGraveQuestion(const Areas& open) {
    return std::ranges::any_of(
        open, [](const Ref<SceneObject>& area) { return area->GetComponent<FocusArea>()->first != nullptr; });
}

// Follows what is to be done next, until the player goes elsewhere; and returns to where he was, but to no price, and
// not to the cross by which he has closed something.
void FindFocus(const Areas& open) {
    constexpr std::size_t longestWayBack = 4;
    constexpr int interval = 15; // frames between two looks for something better: half a millisecond on long lists
    const bool isLookDue = !isChosen && Time::GetFrameCount() % interval == 0;
    if (focus && !isLookDue && IsWithinReach(*focus)) {
        return;
    }
    if (isChosen && focus && !IsWayOut(*focus) && !TakesSomething(*focus)) {
        left.push_back(focus);
        left.erase(left.begin(), left.end() - static_cast<std::ptrdiff_t>(std::min(left.size(), longestWayBack)));
    }
    const auto again = IsGraveQuestion(open)
                           ? left.end()
                           : std::ranges::find_if(left, [](const auto& each) { return each && IsWithinReach(*each); });
    isChosen = again != left.end();
    focus = isChosen ? *again : FindFirstControl(open);
    left.erase(again, left.end());
}

// --- Pressing ---

// The ring came as something opened beside the road.
bool IsUnasked() {
    const Ref<FocusArea> area = focus->GetComponentInParents<FocusArea>();
    return area && area->opensByItself;
}

// The key that has brought the ring has done its work, and so has the handbrake's button by then.
void BeginFirstLook() {
    constexpr double toSetHandbrake = 1.5; // seconds
    IsUnasked() && GetHands() == Hands::Gamepad ? sinceRing.Begin(toSetHandbrake) : sinceRing.Begin();
}

// Where there is only one way on, the space bar takes it, too.
bool WasYesPressed(const Areas& open) {
    return Input::WasKeyPressed(Key::Enter) || Input::WasPressed(GamepadButton::South) ||
           (Input::WasKeyPressed(Key::Space) && !IsUnasked() && (IsCover(*focus) || HasOneWayOn(open)));
}

bool IsOnSlider() { return dynamic_cast<const Slider*>(focus.Get()) != nullptr; }

// What an amount, or a card that was chosen before, is there for, or the control itself.
Ref<Selectable> FindTarget(const Areas& open) {
    const Ref<Selectable> deed = IsChosen(*focus) || IsOnSlider() ? FindDeed(open) : nullptr;
    return deed ? deed : focus;
}

void AskFor(const Ref<Selectable>& deed) {
    const auto press = [deed] {
        if (deed) {
            EventSystem::Tap(deed->GetObject());
        }
    };
    CommonPopup::GetInstance()->GetConfirmationScreen()->InitializeYesOrNo(GetOffer(*deed) + "?", "", "Yes", "No",
                                                                           press, {});
}

// The second half of a double press isn't for what the ring has gone to by itself, and a tap into the middle of a
// slider or a colour wheel would change it. A price is pressed only by whoever went there, or says Yes; and from there
// the ring goes on, as the next one is often dearer.
void Press(const Areas& open) {
    if (!sinceRing.IsOver() || (focus != meant && !sincePress.IsOver())) {
        return;
    }
    if (const Ref<ColorPicker> wheel = focus->GetComponent<ColorPicker>()) {
        return wheel->TakeNextShade();
    }
    const Ref<Selectable> target = FindTarget(open);
    const bool isPrice = TakesSomething(*target);
    if (IsOnSlider() && !isPrice) {
        return;
    }
    meant = focus;
    sincePress.Begin();
    if (isPrice && target != focus) {
        return AskFor(target);
    }
    focus = isPrice ? FindRest(open, *target) : focus;
    EventSystem::Tap(target->GetObject());
}

// The first key after the mouse takes the only way on, if the player has seen where that leads.
bool IsOnlyWayOn(const Areas& open) { return !IsUnasked() && sinceOpen.IsOver() && HasOneWayOn(open); }

void Step() {
    const Areas there = EventSystem::isEnabled ? FindOpenAreas(false) : Areas();
    if (!std::exchange(isAnyOpen, !there.empty()) && isAnyOpen) {
        sinceOpen.Begin();
    }
    const Areas open = GetHands() == Hands::Fingers ? Areas() : there;
    if (open.empty()) {
        focus = nullptr;
        isChosen = isRingThere = false;
        left.clear();
        TakeStep(false);
        return;
    }
    if (Input::isTyping) {
        return;
    }
    FindFocus(open);
    if (!focus) {
        return;
    }
    FocusRing::Create();
    const Vector2 direction = TakeStep(true);
    const bool isYes = WasYesPressed(open);
    if (!std::exchange(isRingThere, true) && !(isYes && IsOnlyWayOn(open))) {
        BeginFirstLook();
    } else if (direction != Vector2{}) {
        Move(open, direction);
    } else if (isYes) {
        Press(open);
    }
}

} // namespace

Ref<Selectable> FocusArea::GetFocus() { return focus && focus->IsActiveAndEnabled() ? focus : nullptr; }

void FocusArea::Follow(const Selectable& last, Selectable& next) {
    if (focus.Get() == &last) {
        focus = meant = &next;
    }
}

bool FocusArea::IsFirstLook() { return TakesKeys() && !sinceRing.IsOver(); }

void FocusArea::WhenEnabled() { areas.emplace_back(this); }

void FocusArea::WhenDisabled() {
    std::erase(areas, Ref<FocusArea>(this));
    if (areas.empty()) {
        isRingThere = false;
        isAnyOpen = false;
        sincePress = sinceRing = sinceOpen = {}; // the clock may begin anew
    }
}

void FocusArea::EachFrame() {
    if (std::exchange(lastFrame, Time::GetFrameCount()) != Time::GetFrameCount()) {
        Step();
    }
}

} // namespace ui
