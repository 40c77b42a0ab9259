#pragma once
// Layout groups place their children; they run before the next picture, or at once by Canvas::RebuildLayout.

#include "engine/maths/Vector.h"
#include "engine/ui/RectTransform.h"

namespace engine {

// To be called when something that an object's size goes by has changed, as the text of a label: the groups around it
// are laid out again before the next picture.
void NoticeLayoutChanged(SceneObject& object);

GAME_ENUM(ChildAlignment, int, UpperLeft, UpperCenter, UpperRight, MiddleLeft, MiddleCenter, MiddleRight, LowerLeft,
          LowerCenter, LowerRight)

// What an object wants of the group that it is in. Below 0 leaves the answer to its text, picture or own group.
class LayoutElement : public Component {
    COMPONENT(LayoutElement, Component)

public:
    bool isIgnored = false;
    Vector2 smallestSize{-1, -1};
    Vector2 preferredSize{-1, -1};
    Vector2 flexibleSize{-1, -1}; // its share of what is left

    FIELDS(isIgnored, smallestSize, preferredSize, flexibleSize)
};

class LayoutGroup : public Component {
    COMPONENT(LayoutGroup, Component)

public:
    Vector4 padding; // left, bottom, right, top
    ChildAlignment alignment = ChildAlignment::UpperLeft;

    virtual Vector2 GetPreferredSize() const { return {}; }
    virtual void Arrange() {}

    FIELDS(padding, alignment)
};

// In a row or a column.
class LinearLayout : public LayoutGroup {
    COMPONENT(LinearLayout, LayoutGroup)

public:
    bool isVertical = true;
    float spacing = 0.0f;
    bool controlsWidth = true;
    bool controlsHeight = true;
    bool expandsWidth = false;
    bool expandsHeight = false;
    bool isReversed = false;

    Vector2 GetPreferredSize() const override;
    void Arrange() override;

    FIELDS(isVertical, spacing, controlsWidth, controlsHeight, expandsWidth, expandsHeight, isReversed)
};

class GridLayout : public LayoutGroup {
    COMPONENT(GridLayout, LayoutGroup)

public:
    Vector2 cellSize{100, 100};
    Vector2 spacing;
    int columns = 0; // 0 is as many as fit

    Vector2 GetPreferredSize() const override;
    void Arrange() override;

    FIELDS(cellSize, spacing, columns)
};

// Makes its rectangle as large as its content wants.
class SizeFitter : public Component {
    COMPONENT(SizeFitter, Component)

public:
    bool fitsWidth = false;
    bool fitsHeight = true;

    FIELDS(fitsWidth, fitsHeight)
};

} // namespace engine
