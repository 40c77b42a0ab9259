#include "engine/ui/Graphic.h"

#include "engine/ui/Canvas.h"

namespace engine {

COMPONENT_CODE(Graphic)

void Graphic::SetColor(Color color) {
    _color = color;
    NoticeChanged();
}

void Graphic::SetTint(Color tint) {
    _tint = tint;
    NoticeChanged();
}

Color Graphic::GetShownColor() const {
    const Color color = _color * _tint;
    return color.WithAlpha(color.a * GroupState::At(GetObject()).alpha);
}

} // namespace engine
