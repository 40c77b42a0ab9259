#include "game/ui/focus/Focus.h"

#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Label.h"
#include "game/ui/buttons/Price.h"
#include "game/ui/focus/ChosenByRing.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/focus/FocusRing.h"
#include "game/ui/focus/LetterPanel.h"
#include "game/ui/focus/TurnedControls.h"
#include "game/ui/popups/CommonPopup.h"
#include "game/ui/ride/KeyCap.h"

#include <utility>

using namespace engine;

namespace ui {

COMPONENT_CODE(ChosenByRing)

// --- Each frame ---

void Focus::EachFrame() {
    if (std::exchange(_lastFrame, Time::GetFrameCount()) == Time::GetFrameCount()) {
        return;
    }
    PressAgreed();
    const Areas open = EventSystem::isEnabled ? FocusArea::FindOpen() : Areas();
    guard.EachFrame(!open.empty());
    guard.TakeStrayPresses();
    if (GetHands() == Hands::Fingers) {
        Leave();
        _wayBack = {};
        TakeStep(false);
        return;
    }
    _wayBack.EachFrame(!open.empty());
    if (open.empty()) { // on the road, or between two screens
        if (_isChosen && _control && !IsOverRoad(*_control)) {
            Remember();
        }
        Leave();
        TakeStep(false);
        return;
    }
    FollowWriting(open);
    if (Input::isTyping && !LetterPanel::IsOpen()) {
        return;
    }
    Find(open);
    guard.WatchRing(_control != nullptr);
    if (_control) {
        UseMenu(open);
    }
}

void Focus::UseMenu(const Areas& open) {
    KeepInSight();
    KeepTarget(open);
    FocusRing::Create();
    TakeLetters(open);
    if (const Vector2 direction = TakeStep(true); direction != Vector2{}) {
        Move(direction);
    } else if (guard.TakePress(open, *_control)) {
        Press(open);
        Input::TakePress(GamepadButton::South); // also from what is seen now that this is closed
    }
}

void Focus::Leave() {
    _control = nullptr;
    _isChosen = false;
}

// --- Where he moves it ---

Vector2 Focus::TakeStep(bool isMenuOpen) { return _arrows.TakeStep(isMenuOpen, !FocusArea::IsDrawerOpen()); }

// Beside the road, on the way out, where all else takes something.
bool Focus::IsWaiting() const { return !_isChosen && IsUnasked(*_control) && IsWayOut(*_control); }

// The first arrow is meant for what stands there, also where nothing lies to the left or right of the way out.
Ref<Selectable> Focus::FindFirstStep(Vector2 direction) const {
    const Ref<Selectable> next = FocusArea::FindNext(*_control, direction);
    if (next && direction.y < 0.0f && ShowsFilm(*next)) { // its price is meant, which stands before it
        const Ref<Selectable> price = FocusArea::FindNext(*next, {-1.0f, 0.0f});
        return price ? price : next;
    }
    return next || direction.x == 0.0f
               ? next
               : FindOutermost({&_control->GetComponentInParents<FocusArea>()->GetObject()}, direction);
}

// Whoever has just written a name may go on from its field without a look: an arrow that leads nowhere is meant there.
Ref<Selectable> Focus::FindStep(Vector2 direction) {
    const Ref<Selectable> field = std::exchange(_written, nullptr);
    const Ref<Selectable> next = FocusArea::FindNext(*_control, direction);
    return next || !field ? next : FocusArea::FindNext(*field, direction);
}

void Focus::Move(Vector2 direction) {
    const bool wasWaiting = IsWaiting();
    _isChosen = true;
    _paid = nullptr;
    guard.WhenMoved(*_control);
    if (direction.x != 0.0f && IsTurnedByArrows(*_control)) {
        Turn(*_control, direction.x);
    } else if (const Ref<Selectable> next = wasWaiting ? FindFirstStep(direction) : FindStep(direction)) {
        _control = next;
        ScrollTo(*_control);
        if (_control->GetComponent<ChosenByRing>() && !IsChosen(*_control)) {
            EventSystem::Tap(_control->GetObject());
        }
    }
}

void Focus::Follow(const Selectable& last, Selectable& next) {
    if (_control.Get() == &last) {
        _control = &next;
    }
    _arrival = Time::GetFrameCount();
}

// --- Where it goes by itself ---

// Controls get their places in the first frames.
bool Focus::IsLaidOut() const {
    constexpr int toLayOut = 2; // frames
    return Time::GetFrameCount() >= _arrival + toLayOut;
}

// Also where a list begins in its middle, or is written anew.
void Focus::KeepInSight() const {
    constexpr int toFill = 30; // frames
    if (IsLaidOut() && Time::GetFrameCount() < _arrival + toFill && IsScrolledAway(*_control)) {
        ScrollTo(*_control);
    }
}

// What lies over all pages is still there when another one opens.
bool Focus::IsOfLastPage(const Areas& open) {
    const bool isOther = std::exchange(_page, open.front()) != open.front();
    return isOther && GetControl() && _control->GetComponentInParents<FocusArea>()->kind == AreaKind::Aside;
}

// The button has come that all of its page led to. Where there are others, too, whoever skipped to them looks first.
bool Focus::IsOnSameWay(const Areas& open, const Ref<Selectable>& last) const {
    const auto isOnItsPage = [&] {
        return last->GetComponentInParents<FocusArea>() == _control->GetComponentInParents<FocusArea>();
    };
    return last && IsCover(*last) && (HasOneWayOn(open) || (!guard.HasSkipped() && isOnItsPage()));
}

static bool IsAnswer(const Selectable& control) {
    const Ref<FocusArea> area = control.GetComponentInParents<FocusArea>(true);
    return area && area->kind == AreaKind::Question;
}

// Follows what is to be done next, until he goes elsewhere; and returns to where he was.
void Focus::Find(const Areas& open) {
    constexpr int interval = 15; // frames between two looks for something better: half a millisecond on long lists
    const bool isLookDue =
        IsOfLastPage(open) || (!_isChosen && (Time::GetFrameCount() % interval == 0 || !IsLaidOut()));
    // Whoever goes on pressing a + that is at its end takes nothing back.
    if (_control && ((!isLookDue && IsWithinReach(*_control)) || IsAtItsEnd(*_control))) {
        return;
    }
    if (_isChosen && _control) {
        Remember();
    }
    const Ref<Selectable> last = _control;
    const Ref<Selectable> atWork = FindAtWork(open); // what else is open waits for its end
    const Ref<Selectable> again = atWork ? nullptr : _wayBack.Return(open);
    _isChosen = again != nullptr;
    _paid = again;
    _written = nullptr;
    _control = atWork ? atWork : again ? again : FindFirstControl(open);
    if (_control && _control != last && !IsOnSameWay(open, last)) {
        _arrival = Time::GetFrameCount();
        const bool hasAnswered = again && last && IsAnswer(*last);
        hasAnswered ? guard.WhenRingCameBack() : guard.WhenRingCame(open, *_control, !last);
    }
}

// --- Pressing ---

// What an amount, or a card that was chosen before, is there for, or the control itself.
Ref<Selectable> Focus::FindTarget(const Areas& open) const {
    const Ref<Selectable> deed = IsAmount(*_control) || IsChosen(*_control) ? FindDeedOf(open, *_control) : nullptr;
    return deed ? deed : _control;
}

// Whoever presses on an amount is done with it, and so is who presses on a chosen card beside which there is more to
// choose, as colours for a pattern: the ring goes on to what that is there for.
void Focus::Press(const Areas& open) {
    if (!_control->IsInteractable() || TakeNextValue(*_control)) {
        return;
    }
    const Ref<Selectable> target = FindTarget(open);
    const bool isPrice = GetCost(*target).has_value();
    const bool isPaidAtOnce = IsPaidAtOnce(*target);
    const bool isDone = IsAmount(*_control) || (target != _control && (isPaidAtOnce || !IsOnlyChoice(open, *_control)));
    if (isDone && (!isPrice || isPaidAtOnce)) {
        _control = target;
        _isChosen = true;
        return;
    }
    if (isPrice && !IsMeant(*target)) {
        return AskFor(target);
    }
    RememberDeed(open);
    guard.WhenPressed(open, *_control, isPrice);
    _paid = isPrice ? target : nullptr;
    _watched = ShowsFilm(*target) ? target : nullptr;
    EventSystem::Tap(target->GetObject());
    if (const Ref<InputField> field = InputField::GetEdited(); field.Get() == target.Get()) {
        field->MarkAll(true); // a name is proposed there, or the last one stands there
    }
}

// A price is paid at once only by whoever went there himself, and over the road, where the same keys drive, only where
// it is paid AtOnce: all others are asked. The answer to a question is meant. An advertisement takes no more than some
// seconds.
bool Focus::IsMeant(const Selectable& price) const {
    const bool isThere = _isChosen && _control.Get() == &price;
    if (ShowsFilm(price)) {
        return isThere || !IsOverRoad(price);
    }
    return isThere && _paid != _control && (IsAnswer(price) || !IsOverRoad(price) || IsPaidAtOnce(price));
}

void Focus::AskFor(const Ref<Selectable>& deed) {
    const auto press = [this, deed] {
        constexpr int patience = 10; // frames
        _agreed = {deed, Time::GetFrameCount() + patience};
        PressAgreed();
    };
    guard.Expect();
    const Ref<Label> name = IsChosen(*_control) ? _control->GetComponentInChildren<Label>() : Ref<Label>();
    const std::string terms = ShowsFilm(*deed) ? "An ad comes first." : name ? name->GetText() : "";
    CommonPopup::GetInstance()->GetConfirmationScreen()->AskToPay(deed->GetComponent<Price>()->GetQuestion(), terms,
                                                                  press);
}

void Focus::PressAgreed() {
    if (_agreed.deed && _agreed.deed->IsActiveAndEnabled() && _agreed.deed->IsInteractable()) {
        _wayBack = IsOverRoad(*_agreed.deed) ? WayBack() : _wayBack; // the next card there doesn't begin on its price
        EventSystem::Tap(std::exchange(_agreed.deed, nullptr)->GetObject());
    } else if (Time::GetFrameCount() > _agreed.until) {
        _agreed.deed = nullptr;
    }
}

// The page may change at once.
void Focus::RememberDeed(const Areas& open) {
    const Ref<Selectable> deed = FindDeed(open);
    _pageDeed = deed ? GetWords(*deed) : "";
}

void Focus::KeepTarget(const Areas& open) {
    constexpr int interval = 15; // frames: a long list takes half a millisecond
    if (std::exchange(_shownFor, _control) != _control || Time::GetFrameCount() % interval == 0) {
        const Ref<Selectable> target = IsOnlyChoice(open, *_control) ? FindTarget(open) : _control;
        _shownTarget = IsPaidAtOnce(*target) ? _control : target; // it goes there first
        _firstStep = IsWaiting() ? FindFirstStep({0.0f, -1.0f}) : nullptr;
        RememberDeed(open);
    }
}

// --- Writing ---

// Whoever has confirmed what he wrote is done with it: the ring goes on to what that is there for.
void Focus::FollowWriting(const Areas& open) {
    const Ref<InputField> field = std::exchange(_edited, InputField::GetEdited());
    if (field && !_edited && field->IsActiveAndEnabled() && !field->WasCancelled() && _control) {
        const Ref<Selectable> deed = FindDeed(open);
        if (deed && !GetCost(*deed)) {
            _written = field;
            _control = deed;
            _isChosen = true;
            guard.WhenRingCame(open, *_control, false);
        }
    }
}

Ref<InputField> Focus::FindField(const Areas& open) const {
    Ref<Selectable> field = _control;
    for (const Ref<SceneObject>& area : open) {
        const Ref<Selectable>& named = area->GetComponent<FocusArea>()->named;
        field = !field.As<InputField>() && named && IsWithinReach(*named) ? named : field;
    }
    return field.As<InputField>();
}

// Letters that press no button are meant for the field that the ring is on, or for the one that the page is there for.
// They take the place of what is proposed there.
void Focus::TakeLetters(const Areas& open) {
    const std::string& letters = Input::GetTypedText();
    const bool isWritten = !letters.empty() && static_cast<unsigned char>(letters.back()) > ' ';
    if (!isWritten || ButtonKey::IsAnyPressed()) {
        return;
    }
    if (const Ref<InputField> field = FindField(open)) {
        _control = field;
        _isChosen = true;
        field->BeginEditing();
        field->MarkAll(true);
    }
}

} // namespace ui
