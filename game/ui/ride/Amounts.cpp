#include "game/ui/ride/Amounts.h"

#include "engine/ui/CanvasPainter.h"
#include "game/ui/ride/RideParts.h"

#include <array>

using namespace engine;

namespace ui {

COMPONENT_CODE(ConditionBar)
COMPONENT_CODE(PreviewBar)
COMPONENT_CODE(StarRow)

namespace {

constexpr int starCount = 5;
constexpr float starStep = 1.08f; // of a star's size
constexpr float conditionHeight = 36.0f;
constexpr float conditionGap = 12.0f;
constexpr float railHeight = 16.0f;

// Round at both ends however short it is.
float GetFilled(Rect rail, float share) {
    return share > 0.0f ? std::max(rail.GetSize().x * share, rail.GetSize().y) : 0.0f;
}

// The left part of a bar.
void AddFill(CanvasPainter& painter, Rect rail, float share, Color top, Color bottom) {
    if (share <= 0.0f) {
        return;
    }
    const float height = rail.GetSize().y;
    rail.max.x = rail.min.x + GetFilled(rail, share);
    painter.AddPlainBox(rail, {.radius = height / 2}, top, bottom);
}

// As far as a fill would reach, where the last one lies, but in sight behind what is `filled`, in units. With a paler
// fill an empty bar would look full.
void AddDots(CanvasPainter& painter, Rect rail, float share, float filled, Color color) {
    const float height = rail.GetSize().y;
    const Vector2 half = Vector2{height, height} * 0.14f;
    const float start = rail.min.x + half.x;
    const int count = height > 0.0f ? CeilToInt(rail.GetSize().x * share / height) : 0;
    const float end = std::max(rail.GetSize().x * share, filled + 4.0f * half.x);
    Vector2 dot{rail.min.x + end - half.x, rail.GetCenter().y};
    for (int i = 0; i < count && dot.x >= start; ++i, dot.x -= height) {
        painter.AddPlainBox({dot - half, dot + half}, {.radius = half.y}, color, color);
    }
}

} // namespace

// --- What is left of something ---

void ConditionBar::SetShare(float share) {
    share = Clamp01(share);
    if (share != _share) {
        _share = share;
        NoticeChanged();
    }
}

void ConditionBar::SetAlarm(float alarm) {
    if (alarm != _alarm) {
        _alarm = alarm;
        NoticeChanged();
    }
}

void ConditionBar::Paint(CanvasPainter& painter, Color color) const {
    const float alarm = _share <= little ? 1.0f : _alarm;
    const Color fill = Lerp(_share < 0.5f ? colors::sun : colors::leaf, colors::berry, alarm);
    const Rect rect = GetRect();
    const float middle = rect.GetCenter().y;
    painter.AddSprite({rect.min, {rect.min.x + rect.GetSize().y, rect.max.y}}, *GetIcon(icon),
                      Lerp(colors::snow, colors::berry, alarm) * color);
    const Rect rail{{rect.min.x + rect.GetSize().y + conditionGap, middle - railHeight / 2},
                    {rect.max.x, middle + railHeight / 2}};
    const Color empty = colors::snow.WithAlpha(0.2f) * color;
    painter.AddPlainBox(rail, {.radius = railHeight / 2}, empty, empty);
    AddFill(painter, rail, _share, fill * color, fill * color);
}

ConditionBar& AddCondition(SceneObject& parent, Icon icon, float share, float width) {
    ConditionBar& bar = parent.AddChild(std::string(ToText(icon))).AddComponent<ConditionBar>();
    bar.takesPointers = false;
    bar.icon = icon;
    bar.SetShare(share);
    FixSize(bar, {conditionHeight + conditionGap + width, conditionHeight});
    return bar;
}

// --- What a job will add ---

void PreviewBar::SetShares(float share, float nextShare) {
    _share = Clamp01(share);
    _nextShare = Clamp01(nextShare);
    NoticeChanged();
}

void PreviewBar::Paint(CanvasPainter& painter, Color color) const {
    const Rect rect = GetRect();
    painter.AddPlainBox(rect, {.radius = rect.GetSize().y / 2}, Shade(colors::track, 0.9f) * color,
                        colors::track * color);
    if (_nextShare > _share) {
        AddDots(painter, rect, _nextShare, GetFilled(rect, _share), fillColor * color);
    }
    AddFill(painter, rect, _share, Shade(fillColor, 1.2f) * color, fillColor * color);
}

Tween& FillUp(PreviewBar& bar, float level) {
    constexpr float longest = 3.0f; // seconds, from nothing
    return TweenValue(
        &bar, [&bar] { return bar.GetShare(); }, [&bar, level](float share) { bar.SetShares(share, level); }, level,
        longest * (1.0f - bar.GetShare()));
}

PreviewBar& AddPreviewBar(SceneObject& parent, float share, float nextShare, Color color, float height) {
    PreviewBar& bar = parent.AddChild("Progress").AddComponent<PreviewBar>();
    bar.takesPointers = false;
    bar.fillColor = color;
    bar.SetShares(share, nextShare);
    FixHeight(bar, height);
    bar.GetComponent<LayoutElement>()->flexibleSize.x = 1.0f;
    return bar;
}

// --- Stars ---

void StarRow::SetStars(float stars) {
    stars = Clamp(stars, 0.0f, static_cast<float>(starCount));
    if (stars != _stars) {
        _stars = stars;
        NoticeChanged();
    }
}

void StarRow::Paint(CanvasPainter& painter, Color color) const {
    const Rect rect = GetRect();
    const float size = rect.GetSize().y;
    const Sprite& star = *GetIcon(Icon::Star);
    for (int i = 0; i < starCount; ++i) {
        const float left = rect.min.x + static_cast<float>(i) * size * starStep;
        const Rect place{{left, rect.min.y}, {left + size, rect.max.y}};
        const float share = Clamp01(_stars - static_cast<float>(i));
        if (share < 1.0f) {
            painter.AddSprite(place, star, emptyColor * color);
        }
        if (share > 0.0f) {
            const float end = left + size * share;
            const std::array filled{place.min, Vector2{end, place.min.y}, Vector2{end, place.max.y},
                                    Vector2{left, place.max.y}};
            painter.BeginClip(filled);
            painter.AddSprite(place, star, colors::sun * color);
            painter.EndClip();
        }
    }
}

StarRow& AddStars(SceneObject& parent, float stars, float size, Color emptyColor) {
    StarRow& row = parent.AddChild("Stars").AddComponent<StarRow>();
    row.takesPointers = false;
    row.emptyColor = emptyColor;
    row.SetStars(stars);
    FixSize(row, {size * (1.0f + starStep * (starCount - 1)), size});
    return row;
}

} // namespace ui
