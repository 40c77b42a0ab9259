#pragma once
// MoreShade: lets a list fade out at the edge where there is more to scroll to, above and below, or to its sides. It
// grows over the first units that don't fit, so that nothing blinks while a finger drags.

#include "engine/ui/Image.h"

namespace ui {

class MoreShade : public engine::Component {
    COMPONENT(MoreShade, Component)

public:
    engine::Ref<engine::RectTransform> content; // what scrolls in this object's rectangle
    engine::Ref<engine::Image> above;           // or to the left
    engine::Ref<engine::Image> below;           // or to the right
    bool isSideways = false;
    FIELDS(content, above, below, isSideways)

    // For a list that lies on something else than paper.
    void SetGround(engine::Color atTop, engine::Color atBottom);

private:
    void EachLateFrame();
    void ShowSides(engine::Rect view, engine::Rect items);
};

// For a view whose content is there already.
MoreShade& AddMoreShade(engine::SceneObject& view, engine::RectTransform& content, bool isSideways = false);

} // namespace ui
