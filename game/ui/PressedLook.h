#pragma once
// PressedLook: sinks the face of a thick button, with what stands on it, while a finger holds it down, and takes its
// colour away while it is switched off. It stays as it is on a screen that only fades out.

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"

#include <optional>

namespace ui {

class PressedLook : public engine::Component {
    COMPONENT(PressedLook, Component)

public:
    using RequiredComponents = engine::ComponentList<engine::Image, engine::Button, engine::LinearLayout>;

    FIELDS(_usableStyle)

private:
    void WhenEnabled();
    void EachFrame();
    void Show(float pressed);
    void ShowUsable(bool isUsable);

    float _pressed = 0.0f;                        // 0..1
    std::optional<engine::BoxStyle> _usableStyle; // while it looks otherwise
};

} // namespace ui
