#pragma once
// RectTransform: the rectangle of an interface object. Anchors are shares of the parent's rectangle (0, 0 is its bottom
// left); the offsets are added in units of the canvas. y goes up.

#include "engine/maths/Vector.h"
#include "engine/scene/Component.h"

#include <array>

namespace engine {

struct Rect {
    Vector2 min;
    Vector2 max;

    Vector2 GetSize() const { return max - min; }

    Vector2 GetCenter() const { return (min + max) * 0.5f; }

    bool Contains(Vector2 p) const { return p.x >= min.x && p.x <= max.x && p.y >= min.y && p.y <= max.y; }

    RECORD(Rect, min, max)
};

class RectTransform : public Component {
    COMPONENT(RectTransform, Component)
    friend class Canvas;

public:
    static constexpr bool isOnePerObject = true;

    Vector2 GetAnchorMin() const { return _anchorMin; }

    Vector2 GetAnchorMax() const { return _anchorMax; }

    Vector2 GetPivot() const { return _pivot; }

    // Keep offsets and size delta as they are.
    RectTransform& SetAnchors(Vector2 min, Vector2 max);
    RectTransform& SetPivot(Vector2 pivot);
    // Fills the parent but for these margins.
    RectTransform& Stretch(float left = 0, float bottom = 0, float right = 0, float top = 0);
    // Of a fixed size, with pivot and both anchors at one place of the parent: {0.5, 1} hangs from the top's middle.
    RectTransform& Place(Vector2 anchor, Vector2 position, Vector2 size);

    // From the anchors' middle to the pivot.
    Vector2 GetAnchoredPosition() const { return _anchoredPosition; }

    void SetAnchoredPosition(Vector2 position);

    // What the rectangle is larger than the space between the anchors.
    Vector2 GetSizeDelta() const { return _sizeDelta; }

    void SetSizeDelta(Vector2 delta);
    void SetSize(Vector2 size);
    Vector2 GetOffsetMin() const;
    Vector2 GetOffsetMax() const;
    void SetOffsetMin(Vector2 offset);
    void SetOffsetMax(Vector2 offset);

    // About the pivot, as laid out now.
    Rect GetRect() const;

    Vector2 GetSize() const { return GetRect().GetSize(); }

    // Bottom left, top left, top right, bottom right, in the world.
    std::array<Vector3, 4> GetWorldCorners() const;

    // Pixels from the bottom left of the screen.
    bool ContainsScreenPoint(Vector2 pixel) const;
    bool ScreenToLocal(Vector2 pixel, Vector2& local) const;

    FIELDS(_anchorMin, _anchorMax, _pivot, _anchoredPosition, _sizeDelta)

private:
    void WhenCreated();
    void NoticeChanged();

    Vector2 _anchorMin{0.5f, 0.5f};
    Vector2 _anchorMax{0.5f, 0.5f};
    Vector2 _pivot{0.5f, 0.5f};
    Vector2 _anchoredPosition;
    Vector2 _sizeDelta{100.0f, 100.0f};
};

} // namespace engine
