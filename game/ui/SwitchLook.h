#pragma once
// SwitchLook: paints a toggle as a switch whose knob slides over.

#include "engine/ui/Graphic.h"

namespace ui {

class SwitchLook : public engine::Graphic {
    COMPONENT(SwitchLook, Graphic)

protected:
    void Paint(engine::CanvasPainter& painter, engine::Color color) const override;

private:
    void WhenStarted();
    void EachFrame();

    float _share = 0.0f; // of the way from off to on
};

} // namespace ui
