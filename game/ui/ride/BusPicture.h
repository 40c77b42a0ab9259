#pragma once
// BusPicture: a bus from its side, in the colour of its owner.

#include "engine/ui/Graphic.h"

namespace ui {

class BusPicture : public engine::Graphic {
    COMPONENT(BusPicture, Graphic)

public:
    static constexpr engine::Vector2 shape{200.0f, 84.0f}; // its width to its height

    engine::Color GetPaint() const { return _paint; }
    void SetPaint(engine::Color paint);

    FIELDS(_paint)

protected:
    void Paint(engine::CanvasPainter& painter, engine::Color color) const override;

private:
    engine::Color _paint;
};

BusPicture& AddBusPicture(engine::SceneObject& parent, float width, engine::Color paint);

} // namespace ui
