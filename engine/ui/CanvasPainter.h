#pragma once
// CanvasPainter: what graphics paint themselves with. Rectangles count from the graphic's pivot, in units of the
// canvas, with y going up.

#include "engine/text/TextLayout.h"
#include "engine/ui/CanvasMesh.h"
#include "engine/ui/ClipArea.h"
#include "engine/ui/Image.h"

#include <vector>

namespace engine {

// Where a graphic lies on its canvas.
struct CanvasPlacement {
    Vector2 right{1, 0};
    Vector2 up{0, 1};
    Vector2 origin;

    Vector2 TransformPoint(Vector2 p) const { return right * p.x + up * p.y + origin; }
};

// How a rounded box ends.
struct BoxEdge {
    float radius = 0.0f;
    float softness = 0.0f;  // over which it fades out
    float thickness = 0.0f; // of the border, when only that is drawn
};

class CanvasPainter {
public:
    CanvasPainter(CanvasMesh& mesh, const CanvasPlacement& placement, std::span<const ClipArea> clips);

    // With all that belongs to it: shadow, depth, face and border.
    void AddBox(Rect rect, const BoxStyle& style, Color color);

    void AddPlainBox(Rect rect, BoxEdge edge, Color top, Color bottom);

    // Stretched over the rectangle.
    void AddSprite(Rect rect, const Sprite& sprite, Color color, float radius = 0.0f);
    // A part of the sprite's picture, in pixels from its bottom left.
    void AddPicture(Rect rect, const Sprite& sprite, Rect pixels, Color color);

    // With the layout's top left corner at `topLeft`, up to the character with the number `end`, or all of it.
    void AddText(const TextLayout& layout, Vector2 topLeft, Color color, int end = -1);

    // What follows shows only inside a convex shape of three or four corners, until it is taken back.
    void BeginClip(std::span<const Vector2> corners);
    void EndClip();

private:
    struct Corner {
        Vector2 place;
        Vector2 uv;
        Vector2 edge;
        Color color;
    };

    struct Look {
        CanvasFill fill = CanvasFill::Plain;
        BoxEdge edge = {};
        std::shared_ptr<Texture> picture = nullptr;
    };

    void AddRounded(Rect rect, const Look& look, Rect uv, Color top, Color bottom, Rect hole = {});
    void AddFlat(Rect rect, const Look& look, Rect uv, Color top, Color bottom);
    void AddInlinePicture(const Ref<Sprite>& sprite, float left, float right, float baseline, Color color);
    void AddClipped(std::span<const Corner> polygon, std::size_t firstClip, const Look& look);
    void AddPolygon(std::span<const Corner> polygon, const Look& look);

    CanvasMesh& _mesh;
    const CanvasPlacement& _placement;
    std::vector<ClipArea> _clips;
};

} // namespace engine
