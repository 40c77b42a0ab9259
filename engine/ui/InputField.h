#pragma once
// InputField: a line of text that the player writes. A tap begins, and Enter or a tap elsewhere ends it. Escape does,
// too, and brings back what stood there before. Arrows, Home and End move the cursor, Control + V pastes, and a second
// tap or Control + A marks all, which the next letter replaces.
//
// Gamepads have no letters. Whoever offers some on the screen injects what is chosen there as typed text.

#include "engine/ui/Selectable.h"

#include <cstddef>
#include <string>

namespace engine {

class InputField : public Selectable {
    COMPONENT(InputField, Selectable)

public:
    const std::string& GetText() const { return _text; }
    // Cut off at the limit; line breaks and tabs become blanks. Raises the event when it changes.
    void SetText(std::string_view text);
    void SetTextSilently(std::string_view text);

    int characterLimit = 0; // 0 is none
    Ref<Label> label;
    Ref<Label> placeholder; // shown while there is no text

    bool IsEditing() const { return _edited.Get() == this; }
    void BeginEditing();
    void EndEditing();
    void CancelEditing(); // as if he had written nothing
    bool WasCancelled() const { return _wasCancelled; }
    void MarkAll(bool isMarked); // the next letter replaces what is marked
    bool IsAllMarked() const { return _isAllMarked; }
    static Ref<InputField> GetEdited() { return _edited; } // none while nobody writes
    static inline Ref<RectTransform> lettersOnScreen;      // a tap there goes on with the writing
    Event<const std::string&> OnChanged;
    Event<const std::string&> OnEndEdit;
    Event<const std::string&> OnSubmit; // after it, when the player confirmed what he wrote

    FIELDS(_text, characterLimit, label, placeholder, OnChanged, OnEndEdit, OnSubmit)

protected:
    void WhenEnabled() override;
    void WhenDisabled() override;
    virtual void WhenPointerClicked(PointerEvent& event);
    virtual void EachFrame();

private:
    void MoveCursor();
    void Type();
    void Write(std::string& text, char character);
    void ShowText();

    std::string _text;
    std::string _lastText;   // before he began to write
    std::size_t _cursor = 0; // in bytes, before the character that follows it
    bool _isAllMarked = false;
    bool _wasCancelled = false;
    double _tappedAt = 0.0;
    bool _isCursorShown = false;
    static inline Ref<InputField> _edited;
};

} // namespace engine
