#pragma once
// CanvasRenderer: turns canvases into triangles. A graphic paints itself again only when it, its place or its colour
// has changed, and a canvas without any change keeps its triangles.

#include "engine/ui/CanvasMesh.h"

namespace engine {

class Canvas;

class CanvasRenderer {
public:
    // What an outermost canvas looks like now, as it was laid out last. The version is another one after each change.
    struct Picture {
        CanvasMesh mesh;
        std::uint64_t version = 0;
    };
    static const Picture& Paint(const Canvas& canvas);
};

} // namespace engine
