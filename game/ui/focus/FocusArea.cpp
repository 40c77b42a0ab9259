#include "game/ui/focus/FocusArea.h"

#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Label.h"
#include "game/ui/focus/Costs.h"
#include "game/ui/focus/FocusRing.h"
#include "game/ui/focus/FocusSearch.h"
#include "game/ui/focus/HeldArrows.h"
#include "game/ui/focus/LetterPanel.h"
#include "game/ui/focus/PressGuard.h"
#include "game/ui/focus/TurnedControls.h"
#include "game/ui/focus/WayBack.h"
#include "game/ui/popups/CommonPopup.h"
#include "game/ui/ride/KeyCap.h"

#include <algorithm>
#include <cctype>
#include <string>

using namespace engine;

namespace ui {

COMPONENT_CODE(FocusArea)

namespace {

std::vector<Ref<FocusArea>> areas;
Ref<Selectable> focus;
Ref<Selectable> shownTarget; // what Enter would press, as key caps show it
Ref<Selectable> firstStep;   // from the way out, as they show it, too
bool isChosen = false;       // the player has moved it himself
std::string pageDeed;        // what the button says that answers Enter; empty where there is none
Ref<Selectable> paid;        // a price on which he has pressed, or to which the ring has returned: it asks from now on
Ref<Selectable> watched;     // the advertisement that he has begun last
Ref<Selectable> written;     // the field that he has just filled in
std::int64_t arrival = 0; // the frame in which it has come or gone elsewhere by itself, or a tab has changed the page
bool awaitsKey = false;
WayBack wayBack;
PressGuard guard;

bool IsOpen(const FocusArea& area) {
    const GroupState state = GroupState::At(area.GetObject());
    return state.interactable && state.blocksPointers && state.alpha > 0.0f &&
           (!area.isForGamepad || area.isForKeys || GetHands() == Hands::Gamepad);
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

// The stick goes on steering while the drawer of the HUD is open.
Vector2 TakeStep(bool isMenuOpen) {
    static HeldArrows arrows;
    const bool isDrawerOpen =
        std::ranges::any_of(areas, [](const Ref<FocusArea>& area) { return area->isForGamepad && IsOpen(*area); });
    return arrows.TakeStep(isMenuOpen, !isDrawerOpen);
}

// Beside the road, on the way out, where all else takes something.
bool IsWaiting() { return !isChosen && IsUnasked(*focus) && IsWayOut(*focus); }

// The first arrow is meant for what stands there, also where nothing lies to the left or right of the way out.
Ref<Selectable> FindFirstStep(Vector2 direction) {
    const Ref<Selectable> next = FocusArea::FindNext(*focus, direction);
    if (next && direction.y < 0.0f && ShowsFilm(*next)) { // its price is meant, which stands before it
        const Ref<Selectable> price = FocusArea::FindNext(*next, {-1.0f, 0.0f});
        return price ? price : next;
    }
    return next || direction.x == 0.0f
               ? next
               : FindOutermost({&focus->GetComponentInParents<FocusArea>()->GetObject()}, direction);
}

// Whoever has just written a name may go on from its field without a look: an arrow that leads nowhere is meant there.
Ref<Selectable> FindStep(Vector2 direction) {
    const Ref<Selectable> field = std::exchange(written, nullptr);
    const Ref<Selectable> next = FocusArea::FindNext(*focus, direction);
    return next || !field ? next : FocusArea::FindNext(*field, direction);
}

void Move(Vector2 direction) {
    const bool wasWaiting = IsWaiting();
    isChosen = true;
    paid = nullptr;
    guard.WhenMoved(*focus);
    if (direction.x != 0.0f && IsTurnedByArrows(*focus)) {
        Turn(*focus, direction.x);
    } else if (const Ref<Selectable> next = wasWaiting ? FindFirstStep(direction) : FindStep(direction)) {
        focus = next;
        ScrollTo(*focus);
    }
}

// --- Where it goes by itself ---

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
    return isOther && FocusArea::GetFocus() && focus->GetComponentInParents<FocusArea>()->isAside;
}

// The button has come that all of its page led to. Where there are others, too, whoever skipped to them looks first.
bool IsOnSameWay(const Areas& open, const Ref<Selectable>& last) {
    const auto isOnItsPage = [&] {
        return last->GetComponentInParents<FocusArea>() == focus->GetComponentInParents<FocusArea>();
    };
    return last && IsCover(*last) && (HasOneWayOn(open) || (!guard.HasSkipped() && isOnItsPage()));
}

// Follows what is to be done next, until the player goes elsewhere; and returns to where he was.
void FindFocus(const Areas& open) {
    constexpr int interval = 15; // frames between two looks for something better: half a millisecond on long lists
    const bool isLookDue = IsOfLastPage(open) || (!isChosen && (Time::GetFrameCount() % interval == 0 || !IsLaidOut()));
    // Whoever goes on pressing a + that is at its end takes nothing back.
    if (focus && ((!isLookDue && IsWithinReach(*focus)) || IsAtItsEnd(*focus))) {
        return;
    }
    if (isChosen && focus) {
        wayBack.Remember(*focus, pageDeed, focus == watched);
    }
    const Ref<Selectable> last = focus;
    const Ref<Selectable> atWork = FindAtWork(open); // what else is open waits for its end
    focus = atWork ? nullptr : wayBack.Return(open);
    isChosen = focus != nullptr;
    paid = focus;
    written = nullptr;
    focus = atWork ? atWork : focus ? focus : FindFirstControl(open);
    if (focus && focus != last && !IsOnSameWay(open, last)) {
        arrival = Time::GetFrameCount();
        guard.WhenRingCame(open, *focus, !last);
    }
}

void Leave() {
    focus = nullptr;
    isChosen = false;
}

void Forget() {
    Leave();
    wayBack = {};
}

// --- Pressing ---

// What an amount, or a card that was chosen before, is there for, or the control itself.
Ref<Selectable> FindTarget(const Areas& open) {
    const Ref<Selectable> deed = IsAmount(*focus) || IsChosen(*focus) ? FindDeedOf(open, *focus) : nullptr;
    return deed ? deed : focus;
}

// A price alone is no question.
std::string GetQuestion(const Selectable& deed) {
    const std::string offer = GetOffer(deed);
    const std::string words = offer.substr(offer.rfind('>') + 1); // after the pictures
    const bool hasWords = std::ranges::any_of(words, [](unsigned char letter) { return std::isalpha(letter) != 0; });
    if (offer.starts_with("Buy <")) { // what it is stands below
        return "Buy for " + offer.substr(offer.find('<')) + "?";
    }
    return (hasWords || !offer.starts_with('<') ? offer : "Pay " + offer) + "?";
}

// He has said yes to it. What the question lay over may be hidden until the next frame.
struct Agreed {
    Ref<Selectable> deed;
    std::int64_t until = 0; // frame
};
Agreed agreed;

void PressAgreed() {
    if (agreed.deed && agreed.deed->IsActiveAndEnabled() && agreed.deed->IsInteractable()) {
        wayBack = IsOverRoad(*agreed.deed) ? WayBack() : wayBack; // the next card there doesn't begin on its price
        EventSystem::Tap(std::exchange(agreed.deed, nullptr)->GetObject());
    } else if (Time::GetFrameCount() > agreed.until) {
        agreed.deed = nullptr;
    }
}

void AskFor(const Ref<Selectable>& deed) {
    const auto press = [deed] {
        constexpr int patience = 10; // frames
        agreed = {deed, Time::GetFrameCount() + patience};
        PressAgreed();
    };
    guard.Expect();
    const Ref<Label> name = IsChosen(*focus) ? focus->GetComponentInChildren<Label>() : Ref<Label>();
    const std::string terms = ShowsFilm(*deed) ? "An advertisement comes first." : name ? name->GetText() : "";
    CommonPopup::GetInstance()->GetConfirmationScreen()->InitializeYesOrNo(GetQuestion(*deed), terms, "Yes", "No",
                                                                           press, {});
}

// A price is paid at once only by whoever went there himself, and over the road, where the same keys drive, only where
// it IsPaidAtOnce: all others are asked. The answer to a question is meant. An advertisement takes no more than some
// seconds.
bool IsMeant(const Selectable& price) {
    const bool isThere = isChosen && focus.Get() == &price;
    if (ShowsFilm(price)) {
        return isThere || !IsOverRoad(price);
    }
    const bool isAnswer = price.GetComponentInParents<FocusArea>()->isQuestion;
    return isThere && paid != focus && (isAnswer || !IsOverRoad(price) || price.GetComponent<IsPaidAtOnce>());
}

// The page may change at once.
void RememberDeed(const Areas& open) {
    const Ref<Selectable> deed = FindDeed(open);
    pageDeed = deed ? GetOffer(*deed) : "";
}

// Whoever presses on an amount is done with it, and so is who presses on a chosen card beside which there is more to
// choose, as colours for a pattern: the ring goes on to what that is there for.
void Press(const Areas& open) {
    if (!focus->IsInteractable() || TakeNextValue(*focus)) {
        return;
    }
    const Ref<Selectable> target = FindTarget(open);
    const bool isPrice = TakesSomething(*target);
    const bool isPaidAtOnce = bool(target->GetComponent<IsPaidAtOnce>());
    const bool isDone = IsAmount(*focus) || (target != focus && (isPaidAtOnce || !IsOnlyChoice(open, *focus)));
    if (isDone && (!isPrice || isPaidAtOnce)) {
        focus = target;
        isChosen = true;
        return;
    }
    if (isPrice && !IsMeant(*target)) {
        return AskFor(target);
    }
    RememberDeed(open);
    guard.WhenPressed(open, *focus, isPrice);
    paid = isPrice ? target : nullptr;
    watched = ShowsFilm(*target) ? target : nullptr;
    EventSystem::Tap(target->GetObject());
    if (const Ref<InputField> field = InputField::GetEdited(); field.Get() == target.Get()) {
        field->MarkAll(true); // a name is proposed there, or the last one stands there
    }
}

// Whoever has confirmed what he wrote is done with it: the ring goes on to what that is there for.
void FollowWriting(const Areas& open) {
    static Ref<InputField> edited;
    const bool isConfirmed =
        Input::IsKeyHeld(Key::Enter) || Input::IsHeld(GamepadButton::South) || Input::IsHeld(GamepadButton::Start);
    const Ref<InputField> field = std::exchange(edited, InputField::GetEdited());
    if (field && !edited && isConfirmed && focus) {
        const Ref<Selectable> deed = FindDeed(open);
        if (deed && !TakesSomething(*deed)) {
            written = field;
            focus = deed;
            isChosen = true;
            guard.WhenRingCame(open, *focus, false);
        }
    }
}

// Letters that press no button are meant for the field that the ring is on. They take the place of what is proposed
// there.
void TakeLetters() {
    const Ref<InputField> field = focus.As<InputField>();
    const std::string& letters = Input::GetTypedText();
    const bool isWritten = !letters.empty() && static_cast<unsigned char>(letters.front()) > ' ';
    if (field && isWritten && !ButtonKey::IsAnyPressed()) {
        field->BeginEditing();
        field->MarkAll(true);
    }
}

// --- Each frame ---

// A quick press is over before it is held.
void TakeAwaitedKey() {
    if (awaitsKey) {
        const bool isYes = Input::WasKeyPressed(Key::Enter) || Input::WasPressed(GamepadButton::South);
        awaitsKey = !isYes && !IsAnythingHeld();
        Input::TakePress(Key::Enter);
        Input::TakePress(GamepadButton::South);
    }
}

void KeepTarget(const Areas& open) {
    constexpr int interval = 15; // frames: a long list takes half a millisecond
    static Ref<Selectable> last;
    if (std::exchange(last, focus) != focus || Time::GetFrameCount() % interval == 0) {
        const Ref<Selectable> target = IsOnlyChoice(open, *focus) ? FindTarget(open) : focus;
        shownTarget = target->GetComponent<IsPaidAtOnce>() ? focus : target; // the ring goes there first
        firstStep = IsWaiting() ? FindFirstStep({0.0f, -1.0f}) : nullptr;
        RememberDeed(open);
    }
}

void UseMenu(const Areas& open) {
    KeepInSight();
    KeepTarget(open);
    FocusRing::Create();
    TakeLetters();
    if (const Vector2 direction = TakeStep(true); direction != Vector2{}) {
        Move(direction);
    } else if (guard.TakePress(open, *focus)) {
        Press(open);
        Input::TakePress(GamepadButton::South); // also from what is seen now that this is closed
    }
}

void Step() {
    PressAgreed();
    const Areas open = EventSystem::isEnabled ? FindOpenAreas(false) : Areas();
    guard.EachFrame(!open.empty());
    TakeAwaitedKey();
    guard.TakeStrayKeys();
    if (GetHands() == Hands::Fingers) {
        awaitsKey = false;
        Forget();
        TakeStep(false);
        return;
    }
    wayBack.EachFrame(!open.empty());
    if (awaitsKey) {
        return Leave();
    }
    if (open.empty()) { // on the road, or between two screens
        if (isChosen && focus && !IsOverRoad(*focus)) {
            wayBack.Remember(*focus, pageDeed, focus == watched);
        }
        Leave();
        TakeStep(false);
        return;
    }
    FollowWriting(open);
    if (Input::isTyping && !LetterPanel::IsOpen()) {
        return;
    }
    FindFocus(open);
    guard.WatchRing(focus != nullptr);
    if (focus) {
        UseMenu(open);
    }
}

} // namespace

Areas FocusArea::FindOpen() { return FindOpenAreas(false); }

// A paper beside the road doesn't lead on to what lies over it.
Ref<Selectable> FocusArea::FindNext(const Selectable& from, Vector2 direction) {
    Areas open = FindOpenAreas(false);
    if (!IsUnasked(from)) {
        std::ranges::copy(FindOpenAreas(true), std::back_inserter(open));
    }
    return FindNeighbour(open, from, direction);
}

Ref<Selectable> FocusArea::GetFocus() { return focus && focus->IsActiveAndEnabled() ? focus : nullptr; }

Ref<Selectable> FocusArea::GetTarget() { return GetFocus() && shownTarget ? shownTarget : GetFocus(); }

Ref<Selectable> FocusArea::GetFirstStep() { return GetFocus() ? firstStep : nullptr; }

void FocusArea::Follow(const Selectable& last, Selectable& next) {
    if (focus.Get() == &last) {
        focus = &next;
    }
    arrival = Time::GetFrameCount();
}

void FocusArea::Expect() { guard.Expect(); }

void FocusArea::Interrupt(double seconds) { guard.Interrupt(seconds); }

void FocusArea::AwaitKey() { awaitsKey = true; }

bool FocusArea::AwaitsKey() { return awaitsKey; }

bool FocusArea::IsFirstLook() { return TakesKeys() && guard.IsFirstLook(); }

bool FocusArea::TakesEnter() { return TakesKeys() && guard.IsOpen(); }

void FocusArea::WhenEnabled() { areas.emplace_back(this); }

void FocusArea::WhenDisabled() {
    std::erase(areas, Ref<FocusArea>(this));
    if (areas.empty()) {
        Forget();
        awaitsKey = false;
        guard = {}; // the clock may begin anew
    }
}

// Once for all areas.
void FocusArea::EachFrame() {
    static std::int64_t lastFrame = -1;
    if (std::exchange(lastFrame, Time::GetFrameCount()) != Time::GetFrameCount()) {
        Step();
    }
}

} // namespace ui
