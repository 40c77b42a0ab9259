/*
 * Cuts the padding off the object's own rectangle; a negative padding widens the area.
 */
#include "engine/ui/Mask.h"

namespace engine {

COMPONENT_CODE(Mask)

Rect Mask::GetArea() const {
    const Rect rect = GetComponent<RectTransform>()->GetRect();
    return {{rect.min.x + padding.x, rect.min.y + padding.y}, {rect.max.x - padding.z, rect.max.y - padding.w}};
}

} // namespace engine
