#pragma once
// Slider: a number that is chosen by dragging along a track, or shown as the length of a bar.

#include "engine/ui/Selectable.h"

namespace engine {

class Slider : public Selectable {
    COMPONENT(Slider, Selectable)

public:
    float GetValue() const { return _value; }
    // Held within the range. Raises the event when it changes.
    void SetValue(float value);
    void SetValueSilently(float value);
    float GetShare() const; // of the range, 0..1

    void SetRange(float lowest, float highest, bool isWhole = false);
    float GetLowest() const { return _lowest; }
    float GetHighest() const { return _highest; }

    // Reaches from the left edge of what it lies in up to the value.
    Ref<RectTransform> fill;
    // Stands at the value.
    Ref<RectTransform> handle;
    Event<float> OnChanged;

    FIELDS(_value, _lowest, _highest, _isWhole, fill, handle, OnChanged)

protected:
    void WhenEnabled() override;
    void WhenPointerDown(PointerEvent& event) override;
    virtual void WhenDragged(PointerEvent& event);

private:
    void Follow(const PointerEvent& event);

    float _value = 0.0f;
    float _lowest = 0.0f;
    float _highest = 1.0f;
    bool _isWhole = false;
};

} // namespace engine
