#pragma once
// Mask: shows of the objects below it only what lies within its rectangle, or only what lies outside. Pointers reach
// only what shows.

#include "engine/ui/RectTransform.h"

namespace engine {

class Mask : public Component {
    COMPONENT(Mask, Component)

public:
    using RequiredComponents = ComponentList<RectTransform>;
    static constexpr bool isOnePerObject = true;

    bool isInverted = false;
    Vector4 padding; // left, bottom, right, top; above 0 makes the area smaller

    // Of its own rectangle.
    Rect GetArea() const;

    FIELDS(isInverted, padding)
};

} // namespace engine
