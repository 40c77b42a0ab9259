/*
 * Turns typed letters and keys into edits of a line of text, and shows the line with a cursor in a
 * label. One field at most is edited at a time, held in the shared _edited, and Input::isTyping
 * goes on and off with it. While that lasts, EachFrame moves the cursor, takes in what was typed,
 * and then looks whether the writing ends. Edits pass through SetText, which tidies and cuts the
 * text before it raises the event. ShowText adds the cursor's bar for the label alone; it is no
 * part of _text.
 */
#include "engine/ui/InputField.h"

#include "engine/core/Text.h"
#include "engine/core/Time.h"
#include "engine/device/Device.h"
#include "engine/input/Input.h"
#include "engine/text/TextShaper.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Label.h"

#include <algorithm>
#include <utility>

namespace engine {

COMPONENT_CODE(InputField)

namespace {

constexpr double blinkSeconds = 0.5;
constexpr char cursor[] = "|";
constexpr char cursorToLeft[] = "׀"; // the bar of those who write from the right: it stands on the left of the text

// Only touches that begin now count, not fingers that are held down. Taps on the letters on the
// screen belong to the field, or choosing one there would end the writing.
bool WasTappedElsewhere(const RectTransform& field) {
    const Ref<RectTransform> letters = InputField::lettersOnScreen;
    return std::ranges::any_of(Input::GetTouches(), [&](const Touch& touch) {
        const bool isHere =
            field.ContainsScreenPoint(touch.position) || (letters && letters->ContainsScreenPoint(touch.position));
        return touch.phase == TouchPhase::Began && !isHere;
    });
}

// As its last letter says.
bool IsReadToLeft(std::string_view text) {
    ReadingDirection last = ReadingDirection::ToRight;
    while (!text.empty()) {
        const ReadingDirection its = TextShaper::GetDirection(TakeCharacter(text));
        // Characters with neither direction leave the verdict as it was, so a neutral mark after a
        // Hebrew word doesn't turn the text round.
        last = its == ReadingDirection::ToLeft || its == ReadingDirection::ToRight ? its : last;
    }
    return last == ReadingDirection::ToLeft;
}

bool IsPressedWithControl(Key key) {
    return Input::WasKeyPressed(key) && (Input::IsKeyHeld(Key::LeftControl) || Input::IsKeyHeld(Key::RightControl));
}

// Where the character before this place begins.
std::size_t FindCharacterBefore(std::string_view text, std::size_t place) {
    const std::string_view before = text.substr(0, place);
    // At place 0 the count is 0, and the maximum keeps the subtraction from wrapping round to a
    // huge number. In "abc" with place 2 it counts 2 characters, and the first of them ends at
    // byte 1.
    return FirstCharacters(before, std::max<std::size_t>(CountCharacters(before), 1) - 1).size();
}

} // namespace

void InputField::SetText(std::string_view text) {
    const std::string before = _text;
    SetTextSilently(text);
    if (_text != before) {
        OnChanged.Raise(_text);
    }
}

void InputField::SetTextSilently(std::string_view text) {
    if (characterLimit > 0) {
        text = FirstCharacters(text, static_cast<std::size_t>(characterLimit));
    }
    _text = text;
    // Where char is signed, the bytes of characters beyond ASCII are negative; the test against 0
    // keeps them from becoming blanks.
    std::ranges::replace_if(_text, [](char c) { return c >= 0 && c < ' '; }, ' ');
    _cursor = _text.size();
    ShowText();
}

void InputField::BeginEditing() {
    if (IsInteractable()) {
        if (_edited && !IsEditing()) {
            _edited->EndEditing();
        }
        // Beginning again while editing must not take the half-written text for the one that
        // Escape brings back. This comes before _edited is set, because IsEditing goes by that.
        _lastText = IsEditing() ? _lastText : _text;
        _edited = this;
        _wasCancelled = false;
        _cursor = _text.size();
        Input::isTyping = true;
        Input::TakePress(Key::Enter); // what begins or ends the writing presses no button as well
        ShowText();
    }
}

void InputField::EndEditing() {
    if (IsEditing()) {
        // Cleared first, so that ShowText leaves out the cursor and a listener that calls
        // EndEditing again finds nothing to end.
        _edited = nullptr;
        Input::isTyping = false;
        MarkAll(false);
        ShowText();
        OnEndEdit.Raise(_text);
    }
}

void InputField::CancelEditing() {
    if (IsEditing()) {
        // Set before the text goes back, so that listeners of OnChanged and OnEndEdit can already
        // ask WasCancelled.
        _wasCancelled = true;
        SetText(_lastText);
        EndEditing();
    }
}

void InputField::WhenEnabled() {
    Selectable::WhenEnabled();
    ShowText();
}

void InputField::WhenDisabled() {
    Selectable::WhenDisabled();
    // Else Input::isTyping would stay on for a disabled field.
    EndEditing();
}

void InputField::WhenPointerClicked(PointerEvent& event) {
    constexpr double doubleTap = 0.4; // seconds
    if (event.isUsed) {
        return;
    }
    const double before = std::exchange(_tappedAt, Time::GetUnscaledNow());
    // Taps at 10.0 and 10.3 seconds mark all; one at 10.5 instead would only put the cursor at the
    // end again.
    if (IsEditing() && _tappedAt - before < doubleTap) {
        MarkAll(true);
    } else {
        BeginEditing();
    }
}

void InputField::EachFrame() {
    if (!IsEditing()) {
        return;
    }
    // Letters are taken in before the keys that end the writing, so those that arrive in the same
    // frame as Enter are still submitted.
    MoveCursor();
    Type();
    if (Input::WasKeyPressed(Key::Escape)) {
        Input::TakeRelease(Key::Escape);
        return CancelEditing();
    }
    const bool isConfirmed = Input::WasKeyPressed(Key::Enter);
    if (isConfirmed || WasTappedElsewhere(*GetComponent<RectTransform>()) || !IsInteractable()) {
        Input::TakePress(Key::Enter);
        EndEditing();
        if (isConfirmed) {
            OnSubmit.Raise(std::string(_text)); // a listener may empty the field
        }
        return;
    }
    // At 3.7 seconds the remainder is 0.7, so the cursor is hidden until 4.0. The label is set
    // only when this flips.
    const bool isCursorShown = std::fmod(Time::GetUnscaledNow(), 2.0 * blinkSeconds) < blinkSeconds;
    if (isCursorShown != _isCursorShown) {
        _isCursorShown = isCursorShown;
        ShowText();
    }
}

void InputField::MoveCursor() {
    const std::size_t before = _cursor;
    if (Input::WasKeyPressed(Key::Home)) {
        _cursor = 0;
    } else if (Input::WasKeyPressed(Key::End)) {
        _cursor = _text.size();
    } else if (Input::WasKeyPressed(Key::Left)) {
        _cursor = FindCharacterBefore(_text, _cursor);
    } else if (Input::WasKeyPressed(Key::Right)) {
        // At the end the rest is empty and adds 0, so the cursor can't run past the text.
        _cursor += FirstCharacters(std::string_view(_text).substr(_cursor), 1).size();
    } else if (IsPressedWithControl(Key::A)) {
        return MarkAll(true);
    }
    if (_cursor != before) {
        MarkAll(false);
    }
}

void InputField::Type() {
    // Letters are worked into a copy and set in one go, so OnChanged is raised once for all of
    // them. SetText moves the cursor to the end, so its place is kept and restored within what the
    // limit left: at a limit of 5, an x typed before "hello" gives "xhell" with the cursor at 1.
    std::string text = _text;
    for (const char character :
         Input::GetTypedText() + (IsPressedWithControl(Key::V) ? Device::GetClipboardText() : "")) {
        Write(text, character);
    }
    if (text != _text) {
        const std::size_t cursor = _cursor;
        SetText(text);
        _cursor = std::min(cursor, _text.size());
        ShowText();
    }
}

void InputField::Write(std::string& text, char character) {
    const bool isErased = character == '\b';
    // What is marked goes first, whichever key it was: a backspace then has nothing more to erase,
    // while a letter becomes the new start.
    if (_isAllMarked) {
        text.clear();
        _cursor = 0;
        MarkAll(false);
    } else if (isErased) {
        const std::size_t before = FindCharacterBefore(text, _cursor);
        text.erase(before, _cursor - before);
        _cursor = before;
    }
    if (!isErased) {
        // One byte at a time: a character of several bytes goes in piece by piece, and the cursor
        // moves along with it.
        text.insert(_cursor++, 1, character);
    }
}

// What is marked is pale.
void InputField::MarkAll(bool isMarked) {
    isMarked = isMarked && !_text.empty();
    if (_isAllMarked != isMarked) {
        _isAllMarked = isMarked;
        if (label) {
            label->SetColor(label->GetColor().WithAlpha(isMarked ? 0.45f : 1.0f));
        }
    }
    ShowText();
}

void InputField::ShowText() {
    const bool isToLeft = IsEditing() && IsReadToLeft(_text);
    const bool isSteady = isToLeft || _cursor < _text.size(); // blinking, it would push the text to and fro
    if (label && IsEditing() && (_isCursorShown || isSteady)) {
        std::string text = _text;
        label->SetText(text.insert(_cursor, isToLeft ? cursorToLeft : cursor));
    } else if (label) {
        label->SetText(_text);
    }
    if (placeholder) {
        placeholder->SetEnabled(_text.empty() && !IsEditing());
    }
}

} // namespace engine
