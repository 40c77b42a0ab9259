#include "engine/ui/Image.h"

#include "engine/ui/CanvasPainter.h"

#include <algorithm>
#include <cmath>

namespace engine {

COMPONENT_CODE(Image)

namespace {

constexpr int mostTiles = 4096; // of a tiled picture; beyond that something is wrong

// The largest rectangle of this shape in the middle of another one.
Rect FitInto(Rect rect, Vector2 shape) {
    const Vector2 size = rect.GetSize();
    if (!(shape.x > 0.0f) || !(shape.y > 0.0f)) {
        return rect;
    }
    const Vector2 half = shape * (0.5f * std::min(size.x / shape.x, size.y / shape.y));
    return {rect.GetCenter() - half, rect.GetCenter() + half};
}

} // namespace

void Image::SetSprite(Ref<Sprite> sprite) {
    _sprite = sprite;
    _ownSprite = nullptr;
    NoticeChanged();
}

void Image::SetOwnSprite(std::shared_ptr<Sprite> sprite) {
    _sprite = sprite.get();
    _ownSprite = std::move(sprite);
    NoticeChanged();
}

void Image::SetFillAmount(float amount) {
    amount = Clamp01(amount);
    if (amount != _fillAmount) {
        _fillAmount = amount;
        NoticeChanged();
    }
}

void Image::Paint(CanvasPainter& painter, Color color) const {
    Rect rect = GetRect();
    if (_sprite && keepsAspect) {
        rect = FitInto(rect, _sprite->GetSize());
    }
    if (kind != ImageKind::Filled || _fillAmount >= 1.0f) {
        PaintWhole(painter, rect, color);
    } else if (_fillAmount > 0.0f) {
        PaintFilled(painter, rect, color);
    }
}

void Image::PaintWhole(CanvasPainter& painter, Rect rect, Color color) const {
    if (!_sprite) {
        painter.AddBox(rect, box, color);
    } else if (kind == ImageKind::Sliced && _sprite->texture) {
        PaintSliced(painter, rect, color);
    } else if (kind == ImageKind::Tiled && _sprite->texture) {
        PaintTiled(painter, rect, color);
    } else {
        painter.AddSprite(rect, *_sprite, color, box.radius);
    }
}

void Image::PaintFilled(CanvasPainter& painter, Rect rect, Color color) const {
    const Vector2 size = rect.GetSize();
    if (fillMethod == FillMethod::Radial) {
        PaintRadial(painter, rect, color);
        return;
    }
    const bool isHorizontal = fillMethod == FillMethod::Horizontal;
    Rect filled = rect;
    (isHorizontal ? filled.max.x : filled.max.y) -= (isHorizontal ? size.x : size.y) * (1.0f - _fillAmount);
    if (!_sprite) { // a box keeps its round ends
        painter.AddBox(filled, box, color);
        return;
    }
    const std::array corners{filled.min, Vector2{filled.max.x, filled.min.y}, filled.max,
                             Vector2{filled.min.x, filled.max.y}};
    painter.BeginClip(corners);
    PaintWhole(painter, rect, color);
    painter.EndClip();
}

// In wedges of a quarter at most.
void Image::PaintRadial(CanvasPainter& painter, Rect rect, Color color) const {
    const Vector2 center = rect.GetCenter();
    const float reach = 2.0f * rect.GetSize().Length() + 2.0f * box.shadowSize;
    const auto at = [&](float turn) {
        const float angle = turn * 2.0f * pi;
        return center + Vector2{std::sin(angle), std::cos(angle)} * reach;
    };
    for (float turn = 0.0f; turn < _fillAmount; turn += 0.25f) {
        const std::array wedge{center, at(turn), at(std::min(turn + 0.25f, _fillAmount))};
        painter.BeginClip(wedge);
        PaintWhole(painter, rect, color);
        painter.EndClip();
    }
}

void Image::PaintSliced(CanvasPainter& painter, Rect rect, Color color) const {
    const Vector4 border = _sprite->border;
    const Vector2 pixels = _sprite->GetSize() * _sprite->pixelsPerUnit;
    // Borders that don't fit side by side shrink.
    const auto shrink = [](float room, float borders) { return borders > room ? room / borders : 1.0f; };
    const float unit = 1.0f / _sprite->pixelsPerUnit;
    const float scaleX = unit * shrink(rect.GetSize().x, (border.x + border.z) * unit);
    const float scaleY = unit * shrink(rect.GetSize().y, (border.y + border.w) * unit);
    const std::array x{rect.min.x, rect.min.x + border.x * scaleX, rect.max.x - border.z * scaleX, rect.max.x};
    const std::array y{rect.min.y, rect.min.y + border.y * scaleY, rect.max.y - border.w * scaleY, rect.max.y};
    const std::array u{0.0f, border.x, pixels.x - border.z, pixels.x};
    const std::array v{0.0f, border.y, pixels.y - border.w, pixels.y};
    for (std::size_t column = 0; column < 3; ++column) {
        for (std::size_t row = 0; row < 3; ++row) {
            if (x[column] < x[column + 1] && y[row] < y[row + 1]) {
                painter.AddPicture({{x[column], y[row]}, {x[column + 1], y[row + 1]}}, *_sprite,
                                   {{u[column], v[row]}, {u[column + 1], v[row + 1]}}, color);
            }
        }
    }
}

void Image::PaintTiled(CanvasPainter& painter, Rect rect, Color color) const {
    const Vector2 tile = _sprite->GetSize();
    const Vector2 size = rect.GetSize();
    if (!(tile.x * tile.y * mostTiles > size.x * size.y)) {
        painter.AddSprite(rect, *_sprite, color);
        return;
    }
    for (float y = 0.0f; y < size.y; y += tile.y) {
        for (float x = 0.0f; x < size.x; x += tile.x) {
            const Vector2 part{std::min(tile.x, size.x - x), std::min(tile.y, size.y - y)};
            const Vector2 min = rect.min + Vector2{x, y};
            painter.AddPicture({min, min + part}, *_sprite, {{0, 0}, part * _sprite->pixelsPerUnit}, color);
        }
    }
}

} // namespace engine
