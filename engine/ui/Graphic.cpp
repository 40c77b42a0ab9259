#include "engine/ui/Graphic.h"

#include "engine/ui/Canvas.h"

namespace engine {

COMPONENT_CODE(Graphic)

void Graphic::SetColor(Color color) { _color = color; }

void Graphic::SetTint(Color tint) { _tint = tint; }

Color Graphic::GetShownColor() const {
    const Color color = _color * _tint;
    return color.WithAlpha(color.a * GroupState::At(GetObject()).alpha);
}

Rect Graphic::GetRect() const { return GetComponent<RectTransform>()->GetRect(); }

void Graphic::Paint(CanvasPainter&, Color) const {}

} // namespace engine
