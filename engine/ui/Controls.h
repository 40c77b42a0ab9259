#pragma once
// What a player can operate on a canvas.

#include "engine/ui/Button.h"
#include "engine/ui/Mask.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"

#include <string>
#include <vector>

namespace engine {

class InputField : public Selectable {
    COMPONENT(InputField, Selectable)

public:
    const std::string& GetText() const { return _text; }
    void SetText(std::string text); // raises OnChanged when it changes
    void SetTextSilently(std::string text);
    int characterLimit = 0; // 0 is none
    Ref<Label> label;
    Ref<Label> placeholder;

    bool IsEditing() const { return _isEditing; }
    void BeginEditing();
    void EndEditing();
    Event<const std::string&> OnChanged;
    Event<const std::string&> OnEndEdit;

    FIELDS(_text, characterLimit, label, placeholder, OnChanged, OnEndEdit)

private:
    void WhenPointerClicked(PointerEvent& event);
    void EachFrame();

    std::string _text;
    bool _isEditing = false;
};

class Dropdown : public Selectable {
    COMPONENT(Dropdown, Selectable)

public:
    std::vector<std::string> options;

    int GetValue() const { return _value; }
    void SetValue(int value); // raises the event when it changes
    void SetValueSilently(int value);
    void Open();
    void Close();
    bool IsOpen() const { return static_cast<bool>(_list); }

    Ref<Label> label;
    Event<int> OnChanged;

    FIELDS(options, _value, label, OnChanged)

private:
    void WhenPointerClicked(PointerEvent& event);

    int _value = 0;
    Ref<SceneObject> _list;
};

} // namespace engine
