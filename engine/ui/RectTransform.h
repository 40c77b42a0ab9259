#pragma once
// RectTransform: the rectangle of an interface object.
//
// Anchors are shares of the parent's rectangle: 0, 0 is its bottom left and 1, 1 its top right. Where both anchors lie
// at one place, the rectangle has a size of its own and keeps its distance from there; where they lie apart, it
// stretches with the parent. Everything else is in units of the canvas, which is about 1920 x 1080 of them large on any
// screen. y goes up.
//
//   title.Place({0.5f, 1}, {0, -40}, {600, 80});     // hangs 40 below the middle of the top edge
//   panel.Stretch(20, 20, 20, 120);                  // fills the parent but for a margin
//
// The rectangle and the pose of its scene object are one thing. The object stands at the pivot, its local position
// counts from the pivot of the parent, and it turns and scales about its own. So whoever moves, turns or scales the
// object, tweens included, does it to the rectangle, and the anchored position follows; what is set here moves the
// object at once. In the world, the canvases on the screen lie at z = 0 and 1 pixel is 1 metre, counted from the
// bottom left of the screen: SetPosition({pixel.x, pixel.y, 0}) puts something under a finger.
//
// SetParent keeps what is seen, place and size, as it is. SetParent(parent, false) and Instantiate(template, parent)
// lay the rectangle into the new parent by its anchors, which is what a card or a row wants.

#include "engine/maths/Shapes.h"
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
    friend class LayoutPass;
    friend class LayoutGroup;

public:
    static constexpr bool isOnePerObject = true;

    Vector2 GetAnchorMin() const { return _anchorMin; }
    Vector2 GetAnchorMax() const { return _anchorMax; }
    Vector2 GetPivot() const { return _pivot; } // a share of its own size

    // Both keep anchored position and size delta as they are.
    RectTransform& SetAnchors(Vector2 min, Vector2 max);
    RectTransform& SetPivot(Vector2 pivot);
    // Fills the parent but for these margins.
    RectTransform& Stretch(float left = 0, float bottom = 0, float right = 0, float top = 0);
    // Of a fixed size, with pivot and both anchors at one place of the parent: {0.5, 1} hangs from the top's middle.
    RectTransform& Place(Vector2 anchor, Vector2 position, Vector2 size);

    // From the place that the pivot has between the anchors to the pivot.
    Vector2 GetAnchoredPosition() const;
    void SetAnchoredPosition(Vector2 position);

    // What the rectangle is larger than the space between the anchors.
    Vector2 GetSizeDelta() const { return _sizeDelta; }

    void SetSizeDelta(Vector2 delta);
    void SetSize(Vector2 size);
    // From the anchors to the corners.
    Vector2 GetOffsetMin() const;
    Vector2 GetOffsetMax() const;
    RectTransform& SetOffsets(Vector2 min, Vector2 max);
    void SetOffsetMin(Vector2 offset);
    void SetOffsetMax(Vector2 offset);

    // About the pivot.
    Rect GetRect() const;
    Vector2 GetSize() const { return _size; }

    // Bottom left, top left, top right, bottom right, in the world.
    std::array<Vector3, 4> GetWorldCorners() const;

    // Pixels from the bottom left of the screen; for canvases in the world, as their camera sees them.
    bool ContainsScreenPoint(Vector2 pixel) const;
    // Where the pixel lies on the plane of the rectangle, from the pivot. False when it lies nowhere there.
    bool ScreenToLocal(Vector2 pixel, Vector2& local) const;
    bool RayToLocal(const Ray& ray, Vector2& local) const;

    // The size that it had before a layout group set another one.
    Vector2 GetOwnSize() const { return _ownSize; }

    FIELDS(_anchorMin, _anchorMax, _pivot, _anchoredPosition, _sizeDelta, _size, _ownSize, _placed)

protected:
    void HandleNewParent(bool keepsPose) override;

private:
    void WhenEnabled();
    void WhenDisabled();
    void WhenChildrenChanged();

    Rect GetAnchorRect() const; // the space between the anchors, from the parent's pivot
    void Apply();
    void ApplyBelow();
    void TakeInMoves();
    void SetFromEdge(int axis, float distance, float size); // from the parent's left or top edge

    Vector2 _anchorMin{0.5f, 0.5f};
    Vector2 _anchorMax{0.5f, 0.5f};
    Vector2 _pivot{0.5f, 0.5f};
    Vector2 _anchoredPosition;
    Vector2 _sizeDelta{100.0f, 100.0f};
    Vector2 _size{100.0f, 100.0f};
    Vector2 _ownSize{100.0f, 100.0f};
    Vector2 _placed; // the object's local position that goes with the anchored position above
    bool _needsLayout = false;
    bool _wasResized = false;
};

} // namespace engine
