#pragma once
// Image: a picture, or a box in one colour with round corners, border and shadow.

#include "engine/ui/Graphic.h"
#include "engine/ui/Sprite.h"

#include <memory>

namespace engine {

// How a box looks, in units of the canvas. The colours are multiplied with the image's own, which is white at first.
struct BoxStyle {
    Color top = Color::White();
    Color bottom = Color::White();
    float radius = 0.0f; // of the corners; at most half of the shorter side, which gives a pill
    float ring = 0.0f;   // leaves only an edge of this width, or 0 for all of it

    float border = 0.0f; // lies inside of the edge
    Color borderTop = Color::White();
    Color borderBottom = Color::White();

    // Looks out below, as if the box were this thick. Pressed by a share of 1 it disappears, and the box moves down.
    float depth = 0.0f;
    Color depthColor = Color::Black();
    float pressed = 0.0f;

    float shadowSize = 0.0f; // over which it fades out
    Vector2 shadowOffset = {};
    Color shadowColor{0.0f, 0.0f, 0.0f, 0.3f}; // only its alpha is multiplied

    RECORD(BoxStyle, top, bottom, radius, ring, border, borderTop, borderBottom, depth, depthColor, pressed, shadowSize,
           shadowOffset, shadowColor)
};

GAME_ENUM(ImageKind, int, Simple, Sliced, Tiled, Filled)
// Horizontal from the left, Vertical from the bottom, Radial clockwise from the top.
GAME_ENUM(FillMethod, int, Horizontal, Vertical, Radial)

class Image : public Graphic {
    COMPONENT(Image, Graphic)

public:
    Ref<Sprite> GetSprite() const { return _sprite; }
    // One that is kept somewhere else, as those of the resources. None is a plain box.
    void SetSprite(Ref<Sprite> sprite);
    // One that was made for this image, or for a few.
    void SetOwnSprite(std::shared_ptr<Sprite> sprite);

    float GetFillAmount() const { return _fillAmount; } // 0..1
    void SetFillAmount(float amount);

    // Written when the image is made; after a later change, call NoticeChanged.
    ImageKind kind = ImageKind::Simple;
    FillMethod fillMethod = FillMethod::Horizontal;
    bool keepsAspect = false;
    BoxStyle box; // of pictures only the radius counts

    FIELDS(_sprite, _ownSprite, _fillAmount, kind, fillMethod, keepsAspect, box)

protected:
    void Paint(CanvasPainter& painter, Color color) const override;

private:
    void PaintWhole(CanvasPainter& painter, Rect rect, Color color) const;
    void PaintFilled(CanvasPainter& painter, Rect rect, Color color) const;
    void PaintRadial(CanvasPainter& painter, Rect rect, Color color) const;
    void PaintSliced(CanvasPainter& painter, Rect rect, Color color) const;
    void PaintTiled(CanvasPainter& painter, Rect rect, Color color) const;

    Ref<Sprite> _sprite;
    std::shared_ptr<Sprite> _ownSprite;
    float _fillAmount = 1.0f;
};

} // namespace engine
