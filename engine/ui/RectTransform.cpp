/*
 * Turns anchors, pivot, anchored position and size delta into the object's local position and
 * size, and back. Setters change those settings and call Apply, which moves the object, reports a
 * new size to LayoutPass and goes on to the children. Since others may move the object too,
 * _placed remembers where Apply last put it, and the difference is taken in before the next Apply.
 * The second half answers questions about corners, pixels and rays.
 */
#include "engine/ui/RectTransform.h"

#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/LayoutPass.h"

namespace engine {

COMPONENT_CODE(RectTransform)

namespace {

Vector2 ToVector2(Vector3 v) { return {v.x, v.y}; }

} // namespace

// In a parent of 200 x 100 with its pivot in the middle, both anchors at {0.5, 1} give the point
// {0, 50}. Without a parent rectangle the space has no extent, so the size is the size delta
// alone.
Rect RectTransform::GetAnchorRect() const {
    const SceneObject* parent = GetObject().GetParent();
    const Ref<RectTransform> above = parent ? parent->GetComponent<RectTransform>() : nullptr;
    const Rect rect = above ? above->GetRect() : Rect();
    return {rect.min + rect.GetSize() * _anchorMin, rect.min + rect.GetSize() * _anchorMax};
}

// Puts object and size where the anchors and what is added to them say.
void RectTransform::Apply() {
    const Rect anchors = GetAnchorRect();
    // With anchors 0 and 1 in a parent 200 wide, both pivots 0.5 and an anchored position of 10, x
    // becomes -100 + 100 + 10 = 10.
    _placed = anchors.min + anchors.GetSize() * _pivot + _anchoredPosition;
    const Vector3 local = GetObject().GetLocalPosition();
    if (!AreSame(_placed, ToVector2(local))) {
        GetObject().SetLocalPosition({_placed.x, _placed.y, local.z});
    }

    const Vector2 size = anchors.GetSize() + _sizeDelta;
    if (!AreSame(size, _size)) {
        for (const int axis : {0, 1}) {
            // A direction that didn't change keeps its own size. If a group made the width 150
            // instead of 100 and now the height is set to 60, the own size is 100 x 60.
            _ownSize[axis] = size[axis] == _size[axis] ? _ownSize[axis] : size[axis];
        }
        // Has to be set before ApplyBelow, as the children read it through GetRect. The descent
        // ends at rectangles whose size stays the same.
        _size = size;
        LayoutPass::NoticeResized(*this);
        ApplyBelow();
    }
}

void RectTransform::ApplyBelow() {
    for (SceneObject* child : GetObject().GetChildren()) {
        if (const Ref<RectTransform> rect = child->GetComponent<RectTransform>()) {
            // Without this, Apply would put the child back to where it was before others moved it.
            rect->TakeInMoves();
            rect->Apply();
        }
    }
}

// Pins both anchors to the edge. At a pivot of 0.5, distance 10 and size 40 give 30 from the left,
// or -30 from the top, as y goes up. The own size is put back at the end because Apply overwrites
// it.
void RectTransform::SetFromEdge(int axis, float distance, float size) {
    const Vector2 ownSize = _ownSize;
    TakeInMoves();
    const float edge = axis == 0 ? 0.0f : 1.0f;
    _anchorMin[axis] = edge;
    _anchorMax[axis] = edge;
    _sizeDelta[axis] = size;
    _anchoredPosition[axis] = axis == 0 ? distance + size * _pivot.x : -distance - size * (1.0f - _pivot.y);
    Apply();
    _ownSize = ownSize;
}

// What others did to the object's pose since it was applied last counts for the anchored position.
void RectTransform::TakeInMoves() {
    _anchoredPosition = GetAnchoredPosition();
    _placed = ToVector2(GetObject().GetLocalPosition());
}

void RectTransform::HandleNewParent(bool keepsPose) {
    CanvasGroup::NoticeSwitched(); // there may be other groups above
    if (!keepsPose) {
        TakeInMoves();
        Apply();
        return;
    }
    // Solves Apply backwards: place and size stay, and the settings are made to fit. A width of
    // 100 stretched across a new parent of 300 gets a size delta of -200.
    const Rect anchors = GetAnchorRect();
    _placed = ToVector2(GetObject().GetLocalPosition());
    _anchoredPosition = _placed - (anchors.min + anchors.GetSize() * _pivot);
    _sizeDelta = _size - anchors.GetSize();
}

void RectTransform::WhenEnabled() { LayoutPass::Notice(*this); }

// The parent is queued instead of this one, because LayOutAround passes over inactive objects and
// it is the parent's group that has to close the gap.
void RectTransform::WhenDisabled() {
    const SceneObject* parent = GetObject().GetParent();
    if (const Ref<RectTransform> above = parent ? parent->GetComponent<RectTransform>() : nullptr) {
        LayoutPass::Notice(*above);
    }
}

void RectTransform::WhenChildrenChanged() { LayoutPass::Notice(*this); }

// --- What can be set ---

RectTransform& RectTransform::SetAnchors(Vector2 min, Vector2 max) {
    TakeInMoves();
    _anchorMin = min;
    _anchorMax = max;
    Apply();
    return *this;
}

RectTransform& RectTransform::SetPivot(Vector2 pivot) {
    if (AreSame(pivot, _pivot)) {
        return *this;
    }
    TakeInMoves();
    _pivot = pivot;
    // Goes on to the children only when the size changes, which a new pivot doesn't bring about;
    // hence the call after it.
    Apply();
    ApplyBelow(); // what lies below counts from the pivot
    return *this;
}

// Right and top count inwards but offsets count upwards, hence the signs. Margins of 20 left and
// right make a size delta of -40.
RectTransform& RectTransform::Stretch(float left, float bottom, float right, float top) {
    return SetAnchors({0, 0}, {1, 1}).SetOffsets({left, bottom}, {-right, -top});
}

RectTransform& RectTransform::Place(Vector2 anchor, Vector2 position, Vector2 size) {
    SetPivot(anchor);
    // Anchors come before the size, for only where they coincide is the size delta the size
    // itself.
    SetAnchors(anchor, anchor);
    SetSizeDelta(size);
    SetAnchoredPosition(position);
    return *this;
}

Vector2 RectTransform::GetAnchoredPosition() const {
    return _anchoredPosition + (ToVector2(GetObject().GetLocalPosition()) - _placed);
}

// Replaces the position outright, so moves made by others since the last Apply are dropped rather
// than taken in.
void RectTransform::SetAnchoredPosition(Vector2 position) {
    _anchoredPosition = position;
    Apply();
}

void RectTransform::SetSizeDelta(Vector2 delta) {
    TakeInMoves();
    _sizeDelta = delta;
    Apply();
}

void RectTransform::SetSize(Vector2 size) { SetSizeDelta(size - GetAnchorRect().GetSize()); }

Vector2 RectTransform::GetOffsetMin() const { return GetAnchoredPosition() - _sizeDelta * _pivot; }

Vector2 RectTransform::GetOffsetMax() const { return GetAnchoredPosition() + _sizeDelta * (Vector2::One() - _pivot); }

void RectTransform::SetOffsetMin(Vector2 offset) { SetOffsets(offset, GetOffsetMax()); }

void RectTransform::SetOffsetMax(Vector2 offset) { SetOffsets(GetOffsetMin(), offset); }

// The reverse of the two getters: offsets of -40 and 60 at a pivot of 0.5 give a size delta of 100
// and an anchored position of 10.
RectTransform& RectTransform::SetOffsets(Vector2 min, Vector2 max) {
    _sizeDelta = max - min;
    _anchoredPosition = min + _sizeDelta * _pivot;
    Apply();
    return *this;
}

// --- What can be asked ---

Rect RectTransform::GetRect() const {
    const Vector2 min = _size * _pivot * -1.0f;
    return {min, min + _size};
}

std::array<Vector3, 4> RectTransform::GetWorldCorners() const {
    const Rect rect = GetRect();
    const Matrix4x4& toWorld = GetObject().GetLocalToWorld();
    return {toWorld.TransformPoint({rect.min.x, rect.min.y, 0}), toWorld.TransformPoint({rect.min.x, rect.max.y, 0}),
            toWorld.TransformPoint({rect.max.x, rect.max.y, 0}), toWorld.TransformPoint({rect.max.x, rect.min.y, 0})};
}

bool RectTransform::ContainsScreenPoint(Vector2 pixel) const {
    Vector2 local;
    return ScreenToLocal(pixel, local) && GetRect().Contains(local);
}

// Without a canvas, or without a ray through the pixel, this returns false and leaves local as it
// was.
bool RectTransform::ScreenToLocal(Vector2 pixel, Vector2& local) const {
    const Canvas* canvas = Canvas::FindOutermost(GetObject());
    const std::optional<Ray> ray = canvas ? canvas->GetRayThrough(pixel) : std::nullopt;
    return ray && RayToLocal(*ray, local);
}

bool RectTransform::RayToLocal(const Ray& ray, Vector2& local) const {
    // Solved in the plane of the two axes alone: interface objects may well be scaled to 0 in depth.
    const Matrix4x4& toWorld = GetObject().GetLocalToWorld();
    const Vector3 x = toWorld.GetColumn(0);
    const Vector3 y = toWorld.GetColumn(1);
    const Vector3 normal = Cross(x, y);
    const float slope = Dot(normal, ray.direction);
    if (slope == 0.0f) {
        return false; // seen from its edge, or scaled to nothing
    }
    const float distance = Dot(normal, toWorld.GetPosition() - ray.origin) / slope;
    // Written as a negation so that NaN is turned away together with places behind the ray's
    // origin.
    if (!(distance >= 0.0f)) {
        return false;
    }
    const Vector3 hit = ray.GetPoint(distance) - toWorld.GetPosition();
    // Since hit = a * x + b * y, Cross(hit, y) is a * normal and Cross(x, hit) is b * normal.
    // Dividing by the squared length leaves a and b, even where x and y are scaled or not at right
    // angles.
    local = Vector2{Dot(Cross(hit, y), normal), Dot(Cross(x, hit), normal)} / normal.SquareLength();
    return true;
}

} // namespace engine
