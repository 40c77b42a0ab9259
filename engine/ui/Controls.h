#pragma once
// What a player can operate on a canvas.

#include "engine/ui/Button.h"
#include "engine/ui/Mask.h"

#include <string>
#include <vector>

namespace engine {

class Slider : public Selectable {
    COMPONENT(Slider, Selectable)

public:
    float GetValue() const { return _value; }
    void SetValue(float value); // raises the event when it changes
    void SetValueSilently(float value);
    void SetRange(float lowest, float highest, bool isWhole = false);
    float GetLowest() const { return _lowest; }
    float GetHighest() const { return _highest; }

    Ref<RectTransform> fill;
    Ref<RectTransform> handle;
    Event<float> OnChanged;

    FIELDS(_value, _lowest, _highest, _isWhole, fill, handle, OnChanged)

private:
    void WhenPointerDown(PointerEvent& event) override;
    void WhenDragged(PointerEvent& event);

    float _value = 0.0f;
    float _lowest = 0.0f;
    float _highest = 1.0f;
    bool _isWhole = false;
};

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

class ScrollView : public Component {
    COMPONENT(ScrollView, Component)

public:
    Ref<RectTransform> content;
    Ref<RectTransform> viewport; // none is its own rectangle
    bool isHorizontal = false;
    bool isVertical = true;
    bool isElastic = true;

    // 0, 0 is the bottom left.
    Vector2 GetNormalizedPosition() const;
    void SetNormalizedPosition(Vector2 position);
    void StopMovement() { _velocity = {}; }

    // As little as needed.
    void BringIntoView(RectTransform& item, float seconds = 0.0f);
    Event<Vector2> OnScrolled;

    FIELDS(content, viewport, isHorizontal, isVertical, isElastic, OnScrolled)

private:
    void WhenDragStarted(PointerEvent& event);
    void WhenDragged(PointerEvent& event);
    void WhenDragEnded(PointerEvent& event);
    void WhenScrolled(PointerEvent& event);
    void EachLateFrame();

    Vector2 _velocity;
    bool _isDragged = false;
};

} // namespace engine
