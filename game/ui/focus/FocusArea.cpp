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
#include "game/ui/screens/CanvasScreen.h"
#include "game/ui/widgets/ColorPicker.h"

#include <algorithm>
#include <cmath>

using namespace engine;

namespace ui {

COMPONENT_CODE(FocusArea)

namespace {

// Where the ring was when something covered that.
struct Place {
    Ref<Selectable> control;
    Ref<SceneObject> area;
    Vector2 middle;
};

std::vector<Ref<FocusArea>> areas;
Ref<Selectable> focus;
bool hasCollected = false; // by a button of the menu; covers only skip
bool isChosen = false;     // the player has moved it himself
std::vector<Place> left;   // the last one behind
FirstLook sinceRing;       // has come, or gone elsewhere by itself
std::int64_t arrival = 0;  // the frame in which it did, or a tab has changed the page
FirstLook sinceLost;       // was there last
FirstLook sinceVain;       // Enter was pressed behind a loading screen or on a reward, and again and again since
FirstLook sinceAsked;      // for what opens next
bool isRingThere = false;
bool hasGoneOn = false; // from a reward, by the only way that there was
bool isAnyOpen = false; // also for fingers, which need no ring
FirstLook sinceOpen;
double lastOpen = 0.0; // unscaled time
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

bool OpensByItself(const Selectable& control) {
    const Ref<FocusArea> area = control.GetComponentInParents<FocusArea>();
    return area && area->opensByItself;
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

void Turn(Selectable& control, float step) {
    constexpr float steps = 20.0f; // from one end of a slider to the other
    if (auto* slider = dynamic_cast<Slider*>(&control)) {
        const float range = slider->GetHighest() - slider->GetLowest();
        slider->SetValue(slider->GetValue() + step * range / steps);
    } else if (auto* choice = dynamic_cast<Dropdown*>(&control)) {
        choice->SetValue(std::max(choice->GetValue() + static_cast<int>(step), 0));
    } else if (auto* toggle = dynamic_cast<Toggle*>(&control)) {
        toggle->SetOn(step > 0.0f);
    } else {
        control.GetComponent<ColorPicker>()->TurnHue(step);
    }
}

// The ring came as something opened beside the road.
bool IsUnasked() { return OpensByItself(*focus); }

// Whoever moves it knows where it is.
void Move(Vector2 direction) {
    isChosen = true;
    sinceRing = IsUnasked() ? sinceRing : FirstLook();
    if (direction.x != 0.0f && IsTurnedByArrows(*focus)) {
        Turn(*focus, direction.x);
    } else if (const Ref<Selectable> next = FocusArea::FindNext(*focus, direction)) {
        focus = next;
        ScrollTo(*focus);
    }
}

// --- Where it goes by itself ---

// Not the answer to a question, which begins on its No each time, nor a price, nor the cross by which he has closed
// something, nor what lies over all pages.
void Remember(Selectable& control) {
    constexpr std::size_t longestWayBack = 4;
    const Ref<FocusArea> area = control.GetComponentInParents<FocusArea>();
    if (!area || area->isQuestion || area->isAside || IsWayOut(control) || TakesSomething(control)) {
        return;
    }
    left.push_back({&control, &area->GetObject(), GetMiddle(control)});
    if (left.size() > longestWayBack) {
        left.erase(left.begin());
    }
}

// What is gone since, as the row of a list that was written anew, has a neighbour.
Ref<Selectable> FindAgain(const Place& place) {
    if (place.control && place.control->IsActiveAndEnabled()) {
        return IsWithinReach(*place.control) ? place.control : nullptr;
    }
    return place.area ? FindNearest({place.area}, place.middle) : nullptr;
}

Ref<Selectable> ReturnToLast() {
    for (std::size_t i = left.size(); i > 0; --i) {
        if (const Ref<Selectable> again = FindAgain(left[i - 1])) {
            left.resize(i - 1);
            return again;
        }
    }
    return nullptr;
}

// The player must have seen what he presses. The key that has brought the ring has done its work, the handbrake's
// button has, too, by then, and so has what was pressed to get through all rewards.
void BeginFirstLook(const Areas& open, bool isFromRoad) {
    const bool isAfterReward = std::exchange(hasGoneOn, false) && !HasOneWayOn(open);
    const bool isForHandbrake = isFromRoad && IsUnasked() && sinceAsked.IsOver() && GetHands() == Hands::Gamepad;
    sinceRing.Begin(isForHandbrake ? 1.5 : isAfterReward ? 1.0 : 0.4);
    if (isAfterReward && hasCollected) {
        sinceVain.Begin(1.0);
    }
}

// Controls get their places in the first frames.
bool IsLaidOut() {
    constexpr int toLayOut = 2; // frames
    return Time::GetFrameCount() >= arrival + toLayOut;
}

// Also where a list begins in its middle, or is written anew.
void KeepInSight() {
    constexpr int toFill = 30; // frames
    if (IsLaidOut() && Time::GetFrameCount() < arrival + toFill && IsScrolledAway(*focus)) {
        ScrollTo(*focus);
    }
}

// What lies over all pages is still there when another one opens.
bool IsOfLastPage(const Areas& open) {
    static Ref<SceneObject> page;
    const bool isOther = std::exchange(page, open.front()) != open.front();
    return isOther && focus && focus->GetComponentInParents<FocusArea>()->isAside;
}

// Follows what is to be done next, until the player goes elsewhere; and returns to where he was.
void FindFocus(const Areas& open) {
    constexpr int interval = 15; // frames between two looks for something better: half a millisecond on long lists
    const bool isLookDue = IsOfLastPage(open) || (!isChosen && (Time::GetFrameCount() % interval == 0 || !IsLaidOut()));
    if (focus && !isLookDue && IsWithinReach(*focus)) {
        return;
    }
    if (isChosen && focus && focus->IsActiveAndEnabled()) {
        Remember(*focus);
    }
    const Ref<Selectable> last = focus;
    const bool isSameWayOn = last && IsCover(*last) && HasOneWayOn(open); // its button has come
    focus = ReturnToLast();
    isChosen = focus != nullptr;
    focus = focus ? focus : FindFirstControl(open);
    if (focus && focus != last && !isSameWayOn) {
        arrival = Time::GetFrameCount();
        BeginFirstLook(open, !last);
    }
}

// --- Pressing ---

// Whoever presses on so fast hasn't looked yet.
bool HasLooked(const Areas& open) {
    constexpr double betweenPresses = 0.5; // seconds
    if (!sinceVain.IsOver() && !IsUnasked() && !HasOneWayOn(open)) {
        sinceVain.Begin(1.0);
        return false;
    }
    if (sinceRing.IsOver()) {
        return true;
    }
    if (!IsUnasked() && !HasOneWayOn(open)) {
        sinceRing.Prolong(betweenPresses);
    }
    return false;
}

bool IsInQuestion(const Selectable& control) { return control.GetComponentInParents<FocusArea>()->isQuestion; }

bool WasEnterPressed() { return Input::WasKeyPressed(Key::Enter) || Input::WasPressed(GamepadButton::South); }

// Where there is only one way on, the space bar takes it, too.
bool WasYesPressed(const Areas& open) {
    return WasEnterPressed() ||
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

// What the list of the options would show, which needs a finger.
void TakeNextOption(Dropdown& choice) {
    const int count = static_cast<int>(choice.GetOptions().size());
    choice.SetValue((choice.GetValue() + 1) % std::max(count, 1));
}

// A tap into the middle of a slider or a colour wheel would change it. A price is pressed only by whoever went there,
// or says Yes; and from there the ring goes on.
void Press(const Areas& open) {
    if (!HasLooked(open)) {
        return;
    }
    if (const Ref<ColorPicker> wheel = focus->GetComponent<ColorPicker>()) {
        return wheel->TakeNextShade();
    }
    if (auto* choice = dynamic_cast<Dropdown*>(focus.Get())) {
        return TakeNextOption(*choice);
    }
    const Ref<Selectable> target = FindTarget(open);
    const bool isPrice = TakesSomething(*target);
    if (IsOnSlider() && !isPrice) {
        return;
    }
    const bool hasComeByItself = !isChosen && !IsOverRoad(*focus);
    if (isPrice && (target != focus || hasComeByItself)) {
        return AskFor(target);
    }
    hasGoneOn = HasOneWayOn(open) && !IsInQuestion(*focus);
    hasCollected = !IsCover(*focus) && focus->GetComponentInParents<CanvasScreen>();
    if (isPrice) {
        focus = FindNearest(open, GetMiddle(*target));
        sinceRing.Begin();
    }
    EventSystem::Tap(target->GetObject());
}

// The first key after the mouse takes the only way on, if the player has seen where that leads.
bool IsOnlyWayOn(const Areas& open) { return !IsUnasked() && sinceOpen.IsOver() && HasOneWayOn(open); }

void Forget() {
    focus = nullptr;
    isChosen = isRingThere = hasGoneOn = false;
    left.clear();
}

// Whoever has driven on begins anew, as in the pause, and not where he was a minute ago.
void ForgetAfterDriving() {
    constexpr double betweenScreens = 1.0; // seconds, at most
    if (Time::GetUnscaledNow() - lastOpen > betweenScreens) {
        left.clear();
    }
}

void Step() {
    const Areas there = EventSystem::isEnabled ? FindOpenAreas(false) : Areas();
    if (!std::exchange(isAnyOpen, !there.empty()) && isAnyOpen) {
        sinceOpen.Begin();
    }
    if (GetHands() == Hands::Fingers) {
        Forget();
        TakeStep(false);
        return;
    }
    if (there.empty()) { // on the road, or between two screens
        if (isChosen && focus && !IsOverRoad(*focus)) {
            Remember(*focus);
        }
        focus = nullptr;
        isChosen = false;
        TakeStep(false);
        ForgetAfterDriving();
        return;
    }
    lastOpen = Time::GetUnscaledNow();
    if (Input::isTyping) {
        return;
    }
    FindFocus(there);
    if (!focus) {
        if (WasEnterPressed() && sinceLost.IsOver()) {
            sinceVain.Begin(1.0);
        }
        return;
    }
    sinceLost.Begin(1.0); // longer than any screen takes to open
    KeepInSight();
    FocusRing::Create();
    const Vector2 direction = TakeStep(true);
    const bool isYes = WasYesPressed(there);
    if (!std::exchange(isRingThere, true) && isYes && IsOnlyWayOn(there)) {
        sinceRing = {};
    }
    if (direction != Vector2{}) {
        Move(direction);
    } else if (isYes) {
        Press(there);
    }
}

} // namespace

Areas FocusArea::FindOpen() { return FindOpenAreas(false); }

// A paper beside the road doesn't lead on to what lies over it.
Ref<Selectable> FocusArea::FindNext(const Selectable& from, Vector2 direction) {
    Areas open = FindOpenAreas(false);
    if (!OpensByItself(from)) {
        std::ranges::copy(FindOpenAreas(true), std::back_inserter(open));
    }
    return FindNeighbour(open, from, direction);
}

Ref<Selectable> FocusArea::GetFocus() { return focus && focus->IsActiveAndEnabled() ? focus : nullptr; }

void FocusArea::Follow(const Selectable& last, Selectable& next) {
    if (focus.Get() == &last) {
        focus = &next;
    }
    arrival = Time::GetFrameCount();
}

void FocusArea::Expect() { sinceAsked.Begin(); }

bool FocusArea::IsFirstLook() { return TakesKeys() && !sinceRing.IsOver(); }

void FocusArea::WhenEnabled() { areas.emplace_back(this); }

void FocusArea::WhenDisabled() {
    std::erase(areas, Ref<FocusArea>(this));
    if (areas.empty()) {
        Forget();
        isAnyOpen = false;
        lastOpen = 0.0;
        sinceRing = sinceLost = sinceVain = sinceAsked = sinceOpen = {}; // the clock may begin anew
    }
}

void FocusArea::EachFrame() {
    if (std::exchange(lastFrame, Time::GetFrameCount()) != Time::GetFrameCount()) {
        Step();
    }
}

} // namespace ui
