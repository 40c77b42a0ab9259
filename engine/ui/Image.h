#pragma once
// Image: a picture, or a box in one colour with round corners, border and shadow.

#include "engine/ui/Graphic.h"
#include "engine/ui/Sprite.h"

#include <memory>

namespace engine {

// How the rectangle of an image looks, in units of the canvas. Colours are multiplied with the image's own.
struct BoxStyle {
    float radius = 0.0f; // of the corners; at most half of the shorter side, which gives a pill
    // From the image's colour on top down to this.
    Color bottomColor = Color::White();

    float border = 0.0f; // lies inside of the edge
    Color borderTop = Color::White();
    Color borderBottom = Color::White();

    float depth = 0.0f; // looks out below, as if the box were this thick
    Color depthColor = Color::Black();

    float shadowSize = 0.0f; // over which it fades out
    Vector2 shadowOffset;
    Color shadowColor{0.0f, 0.0f, 0.0f, 0.3f}; // only its alpha is multiplied

    RECORD(BoxStyle, radius, bottomColor, border, borderTop, borderBottom, depth, depthColor, shadowSize, shadowOffset,
           shadowColor)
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
