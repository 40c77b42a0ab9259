#pragma once
// CanvasRenderer: turns canvases into triangles and draws them. A graphic paints itself again only when it, its place
// or its colour has changed, and a canvas without any change keeps its triangles on the graphics card.

#include "engine/ui/CanvasMesh.h"

namespace engine {

class Canvas;
class InterfaceDrawing;

class CanvasRenderer {
public:
    // What an outermost canvas looks like, as it was laid out last. The number is another one after each change.
    struct Picture {
        CanvasMesh mesh;
        std::uint64_t number = 0;
    };
    static const Picture& Paint(const Canvas& canvas);

    static void Draw(InterfaceDrawing& drawing, const Canvas& canvas);
};

} // namespace engine
