/*
 * Measures and places the children of rows, columns and grids, one axis at a time. Measure sums up
 * what the children want into a LayoutWish, and Arrange then sets places and sizes from the room
 * there really is. A row or column reads its stored wish while arranging, so measuring has to come
 * first on each axis. Heights may depend on widths already set, as a grid's number of rows does.
 * Parts enter and leave LayoutPass as they are enabled and disabled.
 */
#include "engine/ui/Layout.h"

#include "engine/ui/LayoutPass.h"

#include <algorithm>

namespace engine {

COMPONENT_CODE(LayoutPart)
COMPONENT_CODE(LayoutElement)
COMPONENT_CODE(LayoutGroup)
COMPONENT_CODE(LinearLayout)
COMPONENT_CODE(GridLayout)
COMPONENT_CODE(SizeFitter)

void NoticeLayoutChanged(SceneObject& object) {
    if (const Ref<RectTransform> rect = object.GetComponent<RectTransform>()) {
        LayoutPass::Notice(*rect);
    }
}

void LayoutPart::WhenEnabled() { LayoutPass::Add(*this); }

void LayoutPart::WhenDisabled() { LayoutPass::Remove(*this); }

// --- Groups ---

std::vector<RectTransform*> LayoutGroup::GetArranged() const {
    std::vector<RectTransform*> arranged;
    for (const SceneObject* child : GetObject().GetChildren()) {
        const Ref<RectTransform> rect = child->GetComponent<RectTransform>();
        if (rect && child->IsActiveSelf() && !LayoutPass::IsIgnored(*rect)) {
            arranged.push_back(rect.Get());
        }
    }
    return arranged;
}

float LayoutGroup::GetInnerSize(int axis) const {
    // A padding larger than the rectangle leaves no room, rather than a negative one.
    return std::max(GetComponent<RectTransform>()->GetSize()[axis] - GetPadding(axis), 0.0f);
}

float LayoutGroup::GetAlignmentShare(int axis) const {
    // The nine alignments count row by row in threes. MiddleRight is 5: 5 % 3 = 2 gives 1.0
    // across, and 5 / 3 = 1 gives 0.5 down.
    const int place = static_cast<int>(alignment);
    return static_cast<float>(axis == 0 ? place % 3 : place / 3) * 0.5f;
}

// --- Rows and columns ---

LayoutWish LinearLayout::GetChildWish(const RectTransform& child, int axis) const {
    const float size = child.GetSize()[axis];
    // A child whose size isn't controlled can't give way, so its present size is both the least
    // and the preferred. Expanding still gives it a share of the room, in which it is then
    // aligned.
    LayoutWish wish = Controls(axis) ? LayoutPass::GetWish(child, axis) : LayoutWish{size, size, 0.0f};
    if (axis == 0 ? expandsWidth : expandsHeight) {
        wish.flexible = std::max(wish.flexible, 1.0f);
    }
    return wish;
}

LayoutWish LinearLayout::Measure(int axis) const {
    // Along the row or column wishes add up; across it the largest counts. Three children that
    // prefer 40, with spacing 5 and padding of 20 in all, prefer 120 + 10 + 20 = 150 along it.
    const bool isAlong = axis == static_cast<int>(isVertical);
    const std::vector<RectTransform*> children = GetArranged();
    LayoutWish all;
    for (const RectTransform* child : children) {
        const LayoutWish wish = GetChildWish(*child, axis);
        if (isAlong) {
            all = {all.smallest + wish.smallest, all.preferred + wish.preferred, all.flexible + wish.flexible};
        } else {
            all = {std::max(all.smallest, wish.smallest), std::max(all.preferred, wish.preferred),
                   std::max(all.flexible, wish.flexible)};
        }
    }
    const float gaps = isAlong && !children.empty() ? spacing * static_cast<float>(children.size() - 1) : 0.0f;
    all.smallest += GetPadding(axis) + gaps;
    all.preferred += GetPadding(axis) + gaps;
    return all;
}

void LinearLayout::Arrange(int axis) {
    if (axis == static_cast<int>(isVertical)) {
        ArrangeAlong(axis);
    } else {
        ArrangeAcross(axis);
    }
}

void LinearLayout::ArrangeAlong(int axis) {
    std::vector<RectTransform*> children = GetArranged();
    if (isReversed) {
        std::ranges::reverse(children);
    }
    const LayoutWish all = GetWish(axis);
    // With the padding, as the wishes it is compared with contain it, too.
    const float size = GetInnerSize(axis) + GetPadding(axis);
    // Too little room takes from all what they can spare; what is left over goes to those that can grow, if any.
    const float shrunk = InverseLerp(all.smallest, all.preferred, size);
    // With 130 for two children that prefer 50 each and have shares of 1 and 2, 30 is left and a
    // share is worth 10: they get 60 and 70. Alignment moves the whole row only when no child can
    // grow.
    const float left = std::max(size - all.preferred, 0.0f);
    const float growth = all.flexible > 0.0f ? left / all.flexible : 0.0f;
    float place = GetPaddingBefore(axis) + (all.flexible > 0.0f ? 0.0f : left * GetAlignmentShare(axis));
    for (RectTransform* child : children) {
        const LayoutWish wish = GetChildWish(*child, axis);
        // If both could shrink from 50 to 20 and there is room for 70, shrunk is (70 - 40) / (100
        // - 40) = 0.5 and each gets 35.
        const float room = Lerp(wish.smallest, wish.preferred, left > 0.0f ? 1.0f : shrunk) + growth * wish.flexible;
        const float own = Controls(axis) ? room : child->GetSize()[axis];
        SetFromEdge(*child, axis, place + (room - own) * GetAlignmentShare(axis), own);
        place += room + spacing;
    }
}

void LinearLayout::ArrangeAcross(int axis) {
    const float room = GetInnerSize(axis);
    for (RectTransform* child : GetArranged()) {
        float own = child->GetSize()[axis];
        if (Controls(axis)) {
            const LayoutWish wish = GetChildWish(*child, axis);
            // The smallest size wins over the room: a child that needs 120 where there is 100 gets
            // 120, and when centered sticks out by 10 on both sides.
            own = std::max(wish.flexible > 0.0f ? room : std::min(wish.preferred, room), wish.smallest);
        }
        SetFromEdge(*child, axis, GetPaddingBefore(axis) + (room - own) * GetAlignmentShare(axis), own);
    }
}

// --- Grids ---

int GridLayout::CountColumns() const {
    if (columns > 0) {
        return columns;
    }
    const float step = cellSize.x + spacing.x;
    // A row has one gap less than cells, so one spacing is added before dividing: 320 wide with
    // cells of 100 and gaps of 10 gives 330 / 110 = 3. The small extra keeps rounding from losing
    // a column that just fits. At least 1 comes back, as callers divide by it.
    return step > 0.0f ? std::max(FloorToInt((GetInnerSize(0) + spacing.x) / step + 0.001f), 1) : 1;
}

float GridLayout::GetLength(int cells, int axis) const {
    return static_cast<float>(cells) * cellSize[axis] + static_cast<float>(std::max(cells - 1, 0)) * spacing[axis];
}

LayoutWish GridLayout::Measure(int axis) const {
    const int count = static_cast<int>(GetArranged().size());
    if (axis == 0) {
        // Without a set number it is content with one column, and likes to be about as wide as high.
        const int wanted = columns > 0 ? columns : CeilToInt(std::sqrt(static_cast<float>(count)));
        return {GetLength(std::max(columns, 1), 0) + GetPadding(0), GetLength(wanted, 0) + GetPadding(0), 0.0f};
    }
    // Goes by the present width unless the columns are set, so the width must be settled by now.
    // The division rounds up: 7 children in 3 columns take 3 rows.
    const int across = CountColumns();
    const float height = GetLength((count + across - 1) / across, 1) + GetPadding(1);
    return {height, height, 0.0f};
}

void GridLayout::Arrange(int axis) {
    const std::vector<RectTransform*> children = GetArranged();
    const int count = static_cast<int>(children.size());
    const int across = CountColumns();
    // Only columns in use count for the alignment, so 2 children where 5 would fit are centered as
    // a pair. A last row that isn't full still starts at the first column.
    const int cells = axis == 0 ? std::min(across, count) : (count + across - 1) / across;
    const float start =
        GetPaddingBefore(axis) + (GetInnerSize(axis) - GetLength(cells, axis)) * GetAlignmentShare(axis);
    for (int i = 0; i < count; ++i) {
        const int cell = axis == 0 ? i % across : i / across;
        const float place = start + static_cast<float>(cell) * (cellSize[axis] + spacing[axis]);
        SetFromEdge(*children[static_cast<std::size_t>(i)], axis, place, cellSize[axis]);
    }
}

} // namespace engine
