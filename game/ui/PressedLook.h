#pragma once
// PressedLook: sinks the face of a thick button, with what stands on it, while a finger holds it down.

#include "engine/ui/Button.h"
#include "engine/ui/Layout.h"

namespace ui {

class PressedLook : public engine::Component {
    COMPONENT(PressedLook, Component)

public:
    using RequiredComponents = engine::ComponentList<engine::Image, engine::Button, engine::LinearLayout>;

private:
    void WhenEnabled();
    void EachFrame();
    void Show(float pressed);

    float _pressed = 0.0f; // 0..1
};

} // namespace ui
