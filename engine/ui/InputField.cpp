#include "engine/ui/InputField.h"

#include "engine/core/Text.h"
#include "engine/core/Time.h"
#include "engine/device/Device.h"
#include "engine/input/Input.h"
#include "engine/text/TextShaper.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Label.h"

#include <algorithm>

namespace engine {

COMPONENT_CODE(InputField)

namespace {

constexpr double blinkSeconds = 0.5;
constexpr char cursor[] = "|";
constexpr char cursorToLeft[] = "׀"; // the bar of those who write from the right: it stands on the left of the text

bool WasTappedElsewhere(const RectTransform& rect) {
    for (const Touch& touch : Input::GetTouches()) {
        if (touch.phase == TouchPhase::Began && !rect.ContainsScreenPoint(touch.position)) {
            return true;
        }
    }
    return false;
}

// As its last letter says.
bool IsReadToLeft(std::string_view text) {
    ReadingDirection last = ReadingDirection::ToRight;
    while (!text.empty()) {
        const ReadingDirection its = TextShaper::GetDirection(TakeCharacter(text));
        last = its == ReadingDirection::ToLeft || its == ReadingDirection::ToRight ? its : last;
    }
    return last == ReadingDirection::ToLeft;
}

bool IsPasting() {
    return Input::WasKeyPressed(Key::V) && (Input::IsKeyHeld(Key::LeftControl) || Input::IsKeyHeld(Key::RightControl));
}

bool IsConfirmed() { return Input::WasKeyPressed(Key::Enter) || Input::WasPressed(GamepadButton::South); }

// What begins or ends the writing presses no button as well.
void TakeConfirmation() {
    Input::TakePress(Key::Enter);
    Input::TakePress(GamepadButton::South);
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
    std::ranges::replace_if(_text, [](char c) { return c >= 0 && c < ' '; }, ' ');
    ShowText();
}

void InputField::BeginEditing() {
    if (IsInteractable()) {
        _isEditing = true;
        Input::isTyping = true;
        TakeConfirmation();
        ShowText();
    }
}

void InputField::EndEditing() {
    if (_isEditing) {
        _isEditing = false;
        Input::isTyping = false;
        ShowText();
        OnEndEdit.Raise(_text);
    }
}

void InputField::WhenEnabled() {
    Selectable::WhenEnabled();
    ShowText();
}

void InputField::WhenDisabled() {
    Selectable::WhenDisabled();
    EndEditing();
}

void InputField::WhenPointerClicked(PointerEvent& event) {
    if (!event.isUsed) {
        BeginEditing();
    }
}

void InputField::EachFrame() {
    if (!_isEditing) {
        return;
    }
    Type();
    const bool isLeft = Input::WasKeyPressed(Key::Escape);
    if (isLeft) {
        Input::TakeRelease(Key::Escape);
    }
    const bool isConfirmed = IsConfirmed();
    if (isLeft || isConfirmed || WasTappedElsewhere(*GetComponent<RectTransform>()) || !IsInteractable()) {
        TakeConfirmation();
        EndEditing();
        if (isConfirmed) {
            OnSubmit.Raise(std::string(_text)); // who listens may empty the field
        }
        return;
    }
    const bool isCursorShown = std::fmod(Time::GetUnscaledNow(), 2.0 * blinkSeconds) < blinkSeconds;
    if (isCursorShown != _isCursorShown) {
        _isCursorShown = isCursorShown;
        ShowText();
    }
}

void InputField::Type() {
    std::string text = _text;
    for (const char character : Input::GetTypedText() + (IsPasting() ? Device::GetClipboardText() : "")) {
        if (character == '\b') {
            text.resize(FirstCharacters(text, std::max<std::size_t>(CountCharacters(text), 1) - 1).size());
        } else {
            text += character;
        }
    }
    if (text != _text) {
        SetText(text);
    }
}

void InputField::ShowText() {
    if (label && _isEditing && IsReadToLeft(_text)) {
        label->SetText(_text + cursorToLeft); // without blinking, which would push the text to and fro
    } else if (label) {
        label->SetText(_isEditing && _isCursorShown ? _text + cursor : _text);
    }
    if (placeholder) {
        placeholder->SetEnabled(_text.empty() && !_isEditing);
    }
}

} // namespace engine
