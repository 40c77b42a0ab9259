#pragma once
// Graphic: the base of what can be seen on a canvas: images and labels. A graphic of your own paints itself:
//
//   void Gauge::Paint(CanvasPainter& painter, Color color) const {
//       painter.AddBox(GetRect(), {.radius = 8}, color);
//   }

#include "engine/maths/Color.h"
#include "engine/render/Material.h"
#include "engine/ui/RectTransform.h"

#include <memory>

namespace engine {

class CanvasPainter;
class Image;
class Label;

class Graphic : public Component {
    COMPONENT(Graphic, Component)
    friend class CanvasWalk;

public:
    using RequiredComponents = ComponentList<RectTransform>;

    Color GetColor() const { return _color; }
    void SetColor(Color color);
    // What the control that it belongs to colours it with, as while that is pressed.
    Color GetTint() const { return _tint; }
    void SetTint(Color tint);
    // Whether it stops pointers from what lies behind.
    bool takesPointers = true;
    std::shared_ptr<Material> material; // null draws plainly

    // Its colour with its tint and the alpha of all groups above.
    Color GetShownColor() const;

    // About the pivot, in units of the canvas.
    Rect GetRect() const;
    // Whether pointers at this place of the rectangle meet it.
    virtual bool Covers(Vector2 /*place*/) const { return true; }

    // To be called when it would paint itself in another way than before. Changes of size, place and colour are seen
    // anyway.
    void NoticeChanged() { ++_version; }

    FIELDS(_color, takesPointers, material)

protected:
    // `color` is the shown one.
    virtual void Paint(CanvasPainter& painter, Color color) const;

    Color _color = Color::White();
    Color _tint = Color::White();

private:
    std::uint32_t _version = 1;
    std::shared_ptr<struct PaintedGraphic> _painted; // as it was painted last
};

} // namespace engine
