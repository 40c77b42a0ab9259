// Letters and icons, from the distance fields that engine/text/GlyphAtlas.h holds.

#ifdef FRAGMENT
uniform sampler2D _GlyphAtlas;

// How much of a pixel a sign covers.
float GetSignCover(vec2 uv) {
    const float spread = 6.0; // texels from the edge of a sign to where its distances end
    vec2 texels = fwidth(uv) * vec2(textureSize(_GlyphAtlas, 0));
    float inside = (texture(_GlyphAtlas, uv).r * 255.0 - 128.0) / 127.0 * spread;
    return clamp(inside / max(0.5 * (texels.x + texels.y), 1e-5) + 0.5, 0.0, 1.0);
}
#endif
