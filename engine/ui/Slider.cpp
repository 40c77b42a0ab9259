/*
 * Turns a pointer's place along a track into a number within a range, and shows that number
 * through the anchors of fill and handle. A press and a drag both go through Follow into SetValue.
 * SetValue leaves limiting, rounding and showing to SetValueSilently and adds the event.
 */
#include "engine/ui/Slider.h"

#include "engine/scene/SceneObject.h"
#include "engine/ui/EventSystem.h"

namespace engine {

COMPONENT_CODE(Slider)

void Slider::SetValue(float value) {
    const float before = _value;
    SetValueSilently(value);
    // Compares what was stored, not what was asked for: at 10 in a range of 0 to 10, a request for
    // 12 raises nothing.
    if (_value != before) {
        OnChanged.Raise(_value);
    }
}

void Slider::SetValueSilently(float value) {
    if (std::isnan(value)) {
        value = _lowest; // a share of nothing
    }
    value = Clamp(value, _lowest, _highest);
    _value = _isWhole ? static_cast<float>(RoundToInt(value)) : value;
    const float share = GetShare();
    if (fill) {
        fill->SetAnchors({0.0f, fill->GetAnchorMin().y}, {share, fill->GetAnchorMax().y});
    }
    if (handle) {
        handle->SetAnchors({share, handle->GetAnchorMin().y}, {share, handle->GetAnchorMax().y});
    }
}

float Slider::GetShare() const { return InverseLerp(_lowest, _highest, _value); }

void Slider::SetRange(float lowest, float highest, bool isWhole) {
    _lowest = lowest;
    _highest = highest;
    _isWhole = isWhole;
    // Fits the old value into the new range, which raises the event if it moves: 8 becomes 5 in 0
    // to 5.
    SetValue(_value);
}

void Slider::WhenEnabled() {
    Selectable::WhenEnabled();
    // Brings fill and handle in line with the stored value without telling the listeners.
    SetValueSilently(_value);
}

void Slider::WhenPointerDown(PointerEvent& event) {
    Selectable::WhenPointerDown(event);
    Follow(event);
}

void Slider::WhenDragged(PointerEvent& event) { Follow(event); }

void Slider::Follow(const PointerEvent& event) {
    // The handle's middle moves along what the handle lies in, which may be shorter than the slider.
    const SceneObject& part = handle ? *handle->GetObject().GetParent() : GetObject();
    const Ref<RectTransform> track = part.GetComponent<RectTransform>();
    Vector2 local;
    if (track && IsInteractable() && track->ScreenToLocal(event.position, local)) {
        const Rect rect = track->GetRect();
        SetValue(LerpUnclamped(_lowest, _highest, InverseLerp(rect.min.x, rect.max.x, local.x)));
    }
}

} // namespace engine
