/*
 * Turns boxes, sprites and texts into quads of a CanvasMesh. The drawing methods make polygons
 * whose corners are already placed on the canvas; AddClipped cuts them by one clip area after
 * another, and AddPolygon writes what is left as vertices and a batch. Round corners and borders
 * aren't modelled with triangles: the vertices carry their place relative to the edge, with its
 * radius, softness and thickness. Clip areas form a stack, so each BeginClip needs its EndClip,
 * and what is added later lies on top.
 */
#include "engine/ui/CanvasPainter.h"

#include "engine/text/GlyphAtlas.h"

#include <algorithm>

namespace engine {

namespace {

constexpr float edgeMargin = 1.5f;      // units around a box, for the smooth edge
constexpr float farInside = -1e4f;      // from any edge
constexpr float underlinePlace = 0.09f; // below the baseline, in shares of the font size
constexpr float underlineThickness = 0.06f;
constexpr float inlinePictureSize = 0.92f;  // in shares of the room that the text leaves for it
constexpr float inlinePictureMiddle = 0.3f; // above the baseline

Rect Grow(Rect rect, float by) { return {rect.min - Vector2{by, by}, rect.max + Vector2{by, by}}; }

// The largest rectangle that the edge of a rounded box, or its border, doesn't touch. Empty where cutting it out would
// cost more than it saves.
Rect GetInside(Rect rect, float radius, float thickness = 0.0f) {
    constexpr float smallest = 40.0f;
    const Vector2 half = rect.GetSize() * 0.5f;
    const float roundness = std::max(std::min({radius, half.x, half.y}) - thickness, 0.0f);
    // Halfway round a corner the arc lies about 0.29 of the radius from both sides, so 0.3 clears
    // it. A box of 200 x 100 with radius 20 is shrunk by 6 + 1.5 on each side, to 185 x 85.
    const Rect inside = Grow(rect, -(thickness + roundness * 0.3f + edgeMargin));
    const bool isWorthIt = inside.GetSize().x > smallest && inside.GetSize().y > smallest;
    return isWorthIt ? inside : Rect();
}

Rect Move(Rect rect, Vector2 by) { return {rect.min + by, rect.max + by}; }

// The atlas has its first row on top.
Rect GetUv(const AtlasSign& sign) { return {{sign.uvMin.x, sign.uvMax.y}, {sign.uvMax.x, sign.uvMin.y}}; }

// Everything is mixed evenly, so a quad looks the same after it was cut. For `edge` that holds
// only within one quarter of a box, which is why AddRounded splits boxes at their middle.
template <class Corner>
Corner Mix(const Corner& a, const Corner& b, float share) {
    return {a.place + (b.place - a.place) * share, a.uv + (b.uv - a.uv) * share, a.edge + (b.edge - a.edge) * share,
            Lerp(a.color, b.color, share)};
}

// The part of a polygon that lies inside an edge.
template <class Corner>
std::vector<Corner> Cut(std::span<const Corner> polygon, Vector3 edge) {
    // 0 on the line, positive inside, negative outside.
    const auto distance = [edge](const Corner& corner) {
        return corner.place.x * edge.x + corner.place.y * edge.y + edge.z;
    };
    std::vector<Corner> inside;
    for (std::size_t i = 0; i < polygon.size(); ++i) {
        const Corner& a = polygon[i];
        const Corner& b = polygon[(i + 1) % polygon.size()];
        const float fromA = distance(a);
        const float fromB = distance(b);
        if (fromA >= 0.0f) {
            inside.push_back(a);
        }
        if ((fromA >= 0.0f) != (fromB >= 0.0f)) {
            // The side crosses the line here: with 3 at one end and -1 at the other the share is 3
            // / 4. The two have different signs, so the divisor isn't 0.
            inside.push_back(Mix(a, b, fromA / (fromA - fromB)));
        }
    }
    return inside;
}

// Testing the corners is enough, as an area bounded by straight edges that all must hold has no
// dents. An area without edges contains everything.
template <class Corner>
bool IsWhollyInside(std::span<const Corner> polygon, const ClipArea& area) {
    for (const Corner& corner : polygon) {
        for (int i = 0; i < area.edgeCount; ++i) {
            const Vector3 edge = area.edges[static_cast<std::size_t>(i)];
            if (corner.place.x * edge.x + corner.place.y * edge.y + edge.z < 0.0f) {
                return false;
            }
        }
    }
    return true;
}

} // namespace

// The areas given here lie at the bottom of the stack, so they cut everything that is painted.
CanvasPainter::CanvasPainter(CanvasMesh& mesh, const CanvasPlacement& placement, std::span<const ClipArea> clips)
    : _mesh(mesh), _placement(placement), _clips(clips.begin(), clips.end()) {}

// --- Boxes ---

// Where a face hides what lies under it, nothing is drawn there: most of a screen is such boxes.
void CanvasPainter::AddBox(Rect rect, const BoxStyle& style, Color color) {
    Rect face = rect;
    // The face is always lower than the box by the depth, and pressing slides it down. With depth
    // 8 and pressed 0.25 it sinks by 2: its bottom lies 6 above that of the box, its top 2 below.
    if (style.depth > 0.0f) {
        const float sunk = style.depth * Clamp01(style.pressed);
        face.min.y += style.depth - sunk;
        face.max.y -= sunk;
    }
    const Color top = color * style.top;
    const Color bottom = color * style.bottom;
    // Through a face that is partly clear, or only a ring, one would see the hole in the shadow
    // and the side.
    const bool isOpaque = top.a >= 1.0f && bottom.a >= 1.0f && style.ring == 0.0f;
    const Rect hidden = isOpaque ? GetInside(face, style.radius) : Rect();

    if (style.shadowSize > 0.0f) {
        const Color shadow = style.shadowColor.WithAlpha(style.shadowColor.a * color.a);
        const Look look{.edge = {.radius = style.radius, .softness = style.shadowSize}};
        // The shadow follows the whole box, not the sinking face, and is moved by its offset. The
        // hole isn't moved, as it has to stay under the face.
        AddRounded(Move(rect, style.shadowOffset), look, {}, shadow, shadow, hidden);
    }
    if (style.depth > 0.0f) {
        const Color side = color * style.depthColor;
        // Reaches up to the top of the face, so that no gap shows at the face's round lower
        // corners.
        AddRounded({rect.min, face.max}, {.edge = {.radius = style.radius}}, {}, side, side, hidden);
    }
    AddPlainBox(face, {.radius = style.radius, .thickness = style.ring}, top, bottom);
    if (style.border > 0.0f) {
        AddPlainBox(face, {.radius = style.radius, .thickness = style.border}, color * style.borderTop,
                    color * style.borderBottom);
    }
}

void CanvasPainter::AddPlainBox(Rect rect, BoxEdge edge, Color top, Color bottom) {
    // A border leaves its middle empty, so that is cut out. A whole box needs its middle and gets
    // no hole.
    const Rect empty = edge.thickness > 0.0f ? GetInside(rect, edge.radius, edge.thickness) : Rect();
    constexpr Rect whole{{0, 0}, {1, 1}}; // materials can tell by it where in the box they are
    AddRounded(rect, {.edge = edge}, whole, top, bottom, empty);
}

// In pieces that lie each in one quarter, and so have one nearest corner. What lies in `hole` is left out.
void CanvasPainter::AddRounded(Rect rect, const Look& look, Rect uv, Color top, Color bottom, Rect hole) {
    const Vector2 half = rect.GetSize() * 0.5f;
    // Refuses empty boxes, by whose size the lines below would divide, and NaN too.
    if (!(half.x > 0.0f) || !(half.y > 0.0f)) {
        return;
    }
    Look rounded = look;
    // A radius can't be more than half the shorter side: a box of 100 x 20 with radius 50 gets 10
    // and has half circles at its ends.
    rounded.edge.radius = Clamp(look.edge.radius, 0.0f, std::min(half.x, half.y));
    const Vector2 center = rect.GetCenter();
    const Vector2 uvPerUnit = uv.GetSize() * Vector2{0.5f / half.x, 0.5f / half.y};
    const auto cornerAt = [&](float x, float y) {
        const Vector2 fromCenter = Vector2{x, y} - center;
        Corner corner;
        corner.place = _placement.TransformPoint({x, y});
        corner.uv = uv.GetCenter() + fromCenter * uvPerUnit;
        // With half a width of 50 and radius 10, a place 45 from the middle gets 45 - 50 + 10 = 5,
        // so it lies in the round part; the middle itself gets -40.
        corner.edge = Vector2{std::abs(fromCenter.x) - half.x, std::abs(fromCenter.y) - half.y} +
                      Vector2{rounded.edge.radius, rounded.edge.radius};
        corner.color = Lerp(bottom, top, 0.5f + 0.5f * fromCenter.y / half.y);
        return corner;
    };

    const bool hasHole = hole.GetSize().x > 0.0f && hole.GetSize().y > 0.0f;
    const Rect cut = hasHole ? hole : Rect{center, center};
    // The quads must reach beyond the box, or its smooth or soft edge would be cut off.
    const Rect outer = Grow(rect, edgeMargin + look.edge.softness);
    std::array x{outer.min.x, cut.min.x, center.x, cut.max.x, outer.max.x};
    std::array y{outer.min.y, cut.min.y, center.y, cut.max.y, outer.max.y};
    // The hole comes from the face, so in a shifted shadow it may lie to one side of the middle or
    // stick out. Sorting keeps the strips in order even then.
    std::ranges::sort(x);
    std::ranges::sort(y);
    for (std::size_t i = 0; i + 1 < x.size(); ++i) {
        for (std::size_t j = 0; j + 1 < y.size(); ++j) {
            const Rect part{{x[i], y[j]}, {x[i + 1], y[j + 1]}};
            // Without a hole three of the five lines fall together and 4 pieces remain; with a
            // hole around the middle it is 16 less the 4 inside it. Pieces beyond the outer
            // rectangle come from a hole that sticks out.
            if (part.min.x == part.max.x || part.min.y == part.max.y || (hasHole && hole.Contains(part.GetCenter())) ||
                !outer.Contains(part.GetCenter())) {
                continue;
            }
            // In order around the piece, as Cut and AddPolygon take neighbours in the list for
            // neighbours on the outline.
            const std::array<Corner, 4> corners{cornerAt(part.min.x, part.min.y), cornerAt(part.max.x, part.min.y),
                                                cornerAt(part.max.x, part.max.y), cornerAt(part.min.x, part.max.y)};
            AddClipped(corners, 0, rounded);
        }
    }
}

void CanvasPainter::AddFlat(Rect rect, const Look& look, Rect uv, Color top, Color bottom) {
    // So far from any edge that nothing fades or is rounded, whatever the size of the rectangle.
    const Vector2 inside{farInside, farInside};
    const auto cornerAt = [&](Vector2 place, Vector2 placeInUv, Color color) {
        return Corner{_placement.TransformPoint(place), placeInUv, inside, color};
    };
    const std::array<Corner, 4> corners{
        cornerAt(rect.min, uv.min, bottom), cornerAt({rect.max.x, rect.min.y}, {uv.max.x, uv.min.y}, bottom),
        cornerAt(rect.max, uv.max, top), cornerAt({rect.min.x, rect.max.y}, {uv.min.x, uv.max.y}, top)};
    AddClipped(corners, 0, look);
}

// --- Sprites ---

void CanvasPainter::AddSprite(Rect rect, const Sprite& sprite, Color color, float radius) {
    if (sprite.texture) {
        const Look look{.fill = CanvasFill::Picture, .edge = {.radius = radius}, .picture = sprite.texture};
        if (radius > 0.0f) {
            AddRounded(rect, look, sprite.area, color, color);
        } else {
            AddFlat(rect, look, sprite.area, color, color);
        }
        return;
    }
    for (const Sprite::Layer& layer : sprite.GetLayers()) {
        const AtlasSign sign = GlyphAtlas::GetShape(layer.shape);
        const Vector2 size = rect.GetSize();
        // The sign's bounds are shares of the rectangle from its middle: -0.5 to 0.5 fills it
        // exactly, and more reaches beyond it.
        const Rect place{rect.GetCenter() + sign.min * size, rect.GetCenter() + sign.max * size};
        AddFlat(place, {.fill = CanvasFill::Sign}, GetUv(sign), color * layer.top, color * layer.bottom);
    }
}

void CanvasPainter::AddPicture(Rect rect, const Sprite& sprite, Rect pixels, Color color) {
    // Turns pixels into shares of the texture, counted from the corner of the sprite's area: 64
    // pixels of 256 are 0.25. The sprite must have a texture here.
    const Vector2 texel{1.0f / static_cast<float>(sprite.texture->GetWidth()),
                        1.0f / static_cast<float>(sprite.texture->GetHeight())};
    const Rect uv{sprite.area.min + pixels.min * texel, sprite.area.min + pixels.max * texel};
    AddFlat(rect, {.fill = CanvasFill::Picture, .picture = sprite.texture}, uv, color, color);
}

// --- Texts ---

void CanvasPainter::AddText(const TextLayout& layout, Vector2 topLeft, Color color, int end) {
    const auto count = static_cast<int>(layout.characters.size());
    // Below 0 means all characters, and too large a number is cut to what there is.
    end = end < 0 ? count : std::min(end, count);
    if (end == 0) {
        return;
    }
    // `end` counts characters, but glyphs know only their cluster. Comparing clusters shows
    // letters that are joined either whole or not at all.
    const int lastCluster = layout.characters[static_cast<std::size_t>(end) - 1].cluster;
    const auto colorOf = [color](const std::optional<Color>& own) {
        // A colour of its own replaces that of the text but still fades with it: alpha 0.5 in a
        // text of 0.5 gives 0.25.
        return own ? own->WithAlpha(own->a * color.a) : color;
    };
    for (const PlacedGlyph& glyph : layout.glyphs) {
        const AtlasSign sign = GlyphAtlas::GetGlyph(*glyph.face, glyph.glyph);
        if (sign.isEmpty || glyph.cluster > lastCluster) {
            continue;
        }
        // The layout counts downwards from its top, the canvas upwards.
        const Vector2 origin{topLeft.x + glyph.origin.x, topLeft.y - glyph.origin.y};
        const Color shown = colorOf(glyph.color);
        AddFlat({origin + sign.min * glyph.size, origin + sign.max * glyph.size}, {.fill = CanvasFill::Sign},
                GetUv(sign), shown, shown);
    }
    for (int i = 0; i < end; ++i) {
        const PlacedCharacter& character = layout.characters[static_cast<std::size_t>(i)];
        const PlacedLine& line = layout.lines[static_cast<std::size_t>(character.line)];
        const float left = topLeft.x + character.min.x;
        const float right = topLeft.x + character.max.x;
        const float baseline = topLeft.y - line.baseline;
        if (character.isUnderlined) {
            // Measured by the size of the whole text and not of the letter, so the line stays
            // level under mixed sizes. At size 50 it begins 4.5 below the baseline and is 3 thick.
            const float top = baseline - underlinePlace * layout.fontSize;
            const Color shown = colorOf(character.color);
            AddFlat({{left, top - underlineThickness * layout.fontSize}, {right, top}}, {}, {}, shown, shown);
        }
        if (character.picture >= 0 && SpriteSet::common) {
            const TextPicture& picture = layout.pictures[static_cast<std::size_t>(character.picture)];
            AddInlinePicture(SpriteSet::common->Find(picture), left, right, baseline, colorOf(character.color));
        }
    }
}

// As high as the line lets it, with its middle where that of the capitals is.
void CanvasPainter::AddInlinePicture(const Ref<Sprite>& sprite, float left, float right, float baseline, Color color) {
    if (!sprite) {
        return;
    }
    const float width = right - left;
    const Vector2 middle{(left + right) / 2, baseline + inlinePictureMiddle * width};
    const Vector2 size = sprite->GetSize();
    // The longer side gets 0.92 of the room: in a room of 40 a sprite of 200 x 100 becomes 36.8 x
    // 18.4. The 1 keeps an empty size from dividing by 0.
    const Vector2 half = size * (0.5f * inlinePictureSize * width / std::max({size.x, size.y, 1.0f}));
    // A plain sprite takes the colour of the letters; others keep their own and only fade with the
    // text.
    AddSprite({middle - half, middle + half}, *sprite, sprite->IsPlain() ? color : Color::White().WithAlpha(color.a));
}

// --- Clipping ---

void CanvasPainter::BeginClip(std::span<const Vector2> corners) {
    // Placed on the canvas right away, as AddClipped compares them with corners that are placed
    // already.
    std::vector<Vector2> onCanvas;
    for (const Vector2 corner : corners) {
        onCanvas.push_back(_placement.TransformPoint(corner));
    }
    _clips.push_back(ClipArea::FromCorners(onCanvas));
}

void CanvasPainter::EndClip() { _clips.pop_back(); }

// Adds what the clip areas from `firstClip` on leave of a polygon.
void CanvasPainter::AddClipped(std::span<const Corner> polygon, std::size_t firstClip, const Look& look) {
    // Cutting may leave nothing, and then the remaining areas needn't be looked at.
    if (polygon.size() < 3) {
        return;
    }
    if (firstClip == _clips.size()) {
        AddPolygon(polygon, look);
        return;
    }
    const ClipArea area = _clips[firstClip];
    if (IsWhollyInside(polygon, area)) {
        // An inverted area hides what lies inside it, so a polygon wholly inside is dropped.
        if (!area.isInverted) {
            AddClipped(polygon, firstClip + 1, look);
        }
        return;
    }
    std::vector<Corner> inside(polygon.begin(), polygon.end());
    for (int i = 0; i < area.edgeCount; ++i) {
        const Vector3 edge = area.edges[static_cast<std::size_t>(i)];
        // What lies beyond this edge is visible and goes on to the next area; only the rest is
        // tried against the next edge. So the pieces never overlap, which would show in clear
        // colours, and what remains after the last edge is hidden.
        if (area.isInverted) {
            AddClipped(Cut<Corner>(inside, -edge), firstClip + 1, look);
        }
        inside = Cut<Corner>(inside, edge);
    }
    if (!area.isInverted) {
        AddClipped(inside, firstClip + 1, look);
    }
}

// As quads that all have its first corner.
void CanvasPainter::AddPolygon(std::span<const Corner> polygon, const Look& look) {
    int quadCount = 0;
    const auto add = [&](const Corner& corner) {
        CanvasVertex vertex;
        vertex.position = corner.place;
        vertex.uv = corner.uv;
        vertex.edge = corner.edge;
        vertex.radius = look.edge.radius;
        vertex.softness = look.edge.softness;
        vertex.thickness = look.edge.thickness;
        vertex.fill = static_cast<float>(look.fill);
        vertex.color = corner.color.ToBytes();
        _mesh.vertices.push_back(vertex);
    };
    // Each quad takes two more corners, which works as the polygons have no dents. Five corners
    // give 0 1 2 3 and 0 3 4 4: the last one is doubled, so half of that quad has no area.
    for (std::size_t i = 1; i + 1 < polygon.size(); i += 2) {
        add(polygon[0]);
        add(polygon[i]);
        add(polygon[i + 1]);
        add(polygon[std::min(i + 2, polygon.size() - 1)]);
        ++quadCount;
    }
    _mesh.AddBatch(quadCount, look.picture, nullptr);
}

} // namespace engine
