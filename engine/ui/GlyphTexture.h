#pragma once
// GlyphTexture: the glyph atlas on the graphics card, which shaders read as _GlyphAtlas.

namespace engine {

class GlyphTexture {
public:
    // Brings over what was added. To be called after texts were laid out and before they are drawn.
    static void Update();
};

} // namespace engine
