#pragma once
// Layout groups place their children in rows, columns and grids; size fitters make a rectangle as large as what it
// holds.
//
// They run before the next picture whenever something that counts has changed: children, sizes, texts, or the settings
// below, which may simply be written. Canvas::RebuildLayout does it at once. Children that are inactive or being
// destroyed don't count.

#include "engine/ui/RectTransform.h"

#include <array>
#include <vector>

namespace engine {

// To be called when something that an object's size goes by has changed, as the text of a label: the groups around it
// are laid out again before the next picture.
void NoticeLayoutChanged(SceneObject& object);

GAME_ENUM(ChildAlignment, int, UpperLeft, UpperCenter, UpperRight, MiddleLeft, MiddleCenter, MiddleRight, LowerLeft,
          LowerCenter, LowerRight)

// How large something wants to be in one direction. `flexible` is its share of what is left over.
struct LayoutWish {
    float smallest = 0.0f;
    float preferred = 0.0f;
    float flexible = 0.0f;
};

// Common to all that have a say in the layout.
class LayoutPart : public Component {
    COMPONENT(LayoutPart, Component)
    friend class LayoutPass;

public:
    using RequiredComponents = ComponentList<RectTransform>;

protected:
    virtual void WhenEnabled();
    virtual void WhenDisabled();

private:
    std::size_t _place = 0;      // in the list of all
    std::uint64_t _settings = 0; // a hash of the fields as they were last seen
};

// What an object wants of the group that it is in. Below 0 leaves the answer to its own group or text; an object that
// has neither keeps the size that it has.
class LayoutElement : public LayoutPart {
    COMPONENT(LayoutElement, LayoutPart)

public:
    static constexpr bool isOnePerObject = true;

    bool isIgnored = false; // stays where it is, outside the row
    Vector2 smallestSize{-1, -1};
    Vector2 preferredSize{-1, -1};
    Vector2 flexibleSize{-1, -1};

    FIELDS(isIgnored, smallestSize, preferredSize, flexibleSize)
};

class LayoutGroup : public LayoutPart {
    COMPONENT(LayoutGroup, LayoutPart)
    friend class LayoutPass;

public:
    static constexpr bool isOnePerObject = true;

    Vector4 padding; // left, bottom, right, top
    ChildAlignment alignment = ChildAlignment::UpperLeft;

    // With its padding, as laid out last.
    Vector2 GetPreferredSize() const { return {_wishes[0].preferred, _wishes[1].preferred}; }
    LayoutWish GetWish(int axis) const { return _wishes[static_cast<std::size_t>(axis)]; }

    FIELDS(padding, alignment)

protected:
    // Axis 0 is the width, 1 the height. All widths are settled before the heights, as texts wrap.
    virtual LayoutWish Measure(int axis) const = 0;
    virtual void Arrange(int axis) = 0;

    // Those that count, in their order.
    std::vector<RectTransform*> GetArranged() const;
    float GetPaddingBefore(int axis) const { return axis == 0 ? padding.x : padding.w; } // left or top
    float GetPadding(int axis) const { return axis == 0 ? padding.x + padding.z : padding.y + padding.w; }
    float GetInnerSize(int axis) const;
    float GetAlignmentShare(int axis) const; // 0 left or top, 1 right or bottom
    static void SetFromEdge(RectTransform& child, int axis, float distance, float size) {
        child.SetFromEdge(axis, distance, size);
    }

private:
    std::array<LayoutWish, 2> _wishes;
};

// In a row or a column.
class LinearLayout : public LayoutGroup {
    COMPONENT(LinearLayout, LayoutGroup)

public:
    bool isVertical = true;
    float spacing = 0.0f;
    // Whether it sets the children's sizes, and whether they then share all there is.
    bool controlsWidth = true;
    bool controlsHeight = true;
    bool expandsWidth = false;
    bool expandsHeight = false;
    bool isReversed = false;

    FIELDS(isVertical, spacing, controlsWidth, controlsHeight, expandsWidth, expandsHeight, isReversed)

protected:
    LayoutWish Measure(int axis) const override;
    void Arrange(int axis) override;

private:
    bool Controls(int axis) const { return axis == 0 ? controlsWidth : controlsHeight; }
    LayoutWish GetChildWish(const RectTransform& child, int axis) const;
    void ArrangeAlong(int axis);
    void ArrangeAcross(int axis);
};

class GridLayout : public LayoutGroup {
    COMPONENT(GridLayout, LayoutGroup)

public:
    Vector2 cellSize{100, 100};
    Vector2 spacing;
    int columns = 0; // 0 is as many as fit

    FIELDS(cellSize, spacing, columns)

protected:
    LayoutWish Measure(int axis) const override;
    void Arrange(int axis) override;

private:
    int CountColumns() const;
    float GetLength(int cells, int axis) const;
};

// Makes its rectangle as large as its content wants.
class SizeFitter : public LayoutPart {
    COMPONENT(SizeFitter, LayoutPart)

public:
    static constexpr bool isOnePerObject = true;

    bool fitsWidth = false;
    bool fitsHeight = true;

    FIELDS(fitsWidth, fitsHeight)
};

} // namespace engine
