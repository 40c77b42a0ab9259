/*
 * Keeps the distance fields of glyphs and added shapes side by side in one square picture. A sign
 * is made when it is first asked for and then found in a map. When the picture is full it is wiped
 * and the generation goes up, which makes each remembered sign out of date until it is asked for
 * again. Whoever keeps an AtlasSign must therefore watch GetGeneration, and whoever keeps a copy
 * of the pixels must fetch the rows from TakeChangedRows.
 */
#include "engine/text/GlyphAtlas.h"

#include <algorithm>
#include <ft2build.h>
#include FT_FREETYPE_H
#include <unordered_map>

namespace engine {

namespace {

struct Place {
    int x = 0;
    int y = 0;
};

// Signs stand in rows, side by side, with an empty pixel between them.
class Shelves {
public:
    Place Put(const GrayPicture& picture) {
        // Positions begin at 1 and a pixel is kept free behind each picture, so neighbours and
        // borders don't run into each other when the atlas is sampled between pixels.
        if (_x + picture.width + 1 > GlyphAtlas::size) {
            _x = 1;
            _y += _rowHeight + 1;
            _rowHeight = 0;
        }
        // Tested after the change of row, which may have moved _y too far down. The picture must
        // fit into an empty atlas, since nothing tests it again after the wipe.
        if (_y + picture.height + 1 > GlyphAtlas::size) {
            StartAnew();
        }
        const Place place{_x, _y};
        for (int row = 0; row < picture.height; ++row) {
            std::copy_n(picture.pixels.data() + static_cast<std::size_t>(row) * picture.width, picture.width,
                        pixels.data() + static_cast<std::size_t>(place.y + row) * GlyphAtlas::size + place.x);
        }
        changed.first = std::min(changed.first, place.y);
        changed.end = std::max(changed.end, place.y + picture.height);
        _x += picture.width + 1;
        _rowHeight = std::max(_rowHeight, picture.height);
        return place;
    }

    std::vector<std::uint8_t> pixels =
        std::vector<std::uint8_t>(static_cast<std::size_t>(GlyphAtlas::size) * GlyphAtlas::size);
    // First row beyond the last means that nothing has changed; min and max in Put then need no
    // special case.
    GlyphAtlas::Rows changed{GlyphAtlas::size, 0};
    // Starts above the 0 of a new KnownSign, which so counts as not yet made.
    int generation = 1;

private:
    void StartAnew() {
        std::ranges::fill(pixels, std::uint8_t(0));
        // The whole picture counts as changed, because the wiped rows must reach any copy as well.
        changed = {0, GlyphAtlas::size};
        ++generation;
        _x = 1;
        _y = 1;
        _rowHeight = 0;
    }

    int _x = 1;
    int _y = 1;
    int _rowHeight = 0;
};

struct KnownSign {
    AtlasSign sign;
    int generation = 0;
};

Shelves& GetShelves() {
    static Shelves shelves;
    return shelves;
}

std::vector<DistanceFormula>& GetShapes() {
    static std::vector<DistanceFormula> shapes;
    return shapes;
}

void SetPlace(AtlasSign& sign, Place place, const GrayPicture& field) {
    constexpr float texel = 1.0f / GlyphAtlas::size;
    sign.uvMin = Vector2{static_cast<float>(place.x), static_cast<float>(place.y)} * texel;
    // The rectangle takes in the margin of `spread` pixels around the shape.
    sign.uvMax = sign.uvMin + Vector2{static_cast<float>(field.width), static_cast<float>(field.height)} * texel;
    sign.isEmpty = false;
}

// The glyph as FreeType draws it at the atlas' font size; no pixels for a blank.
GrayPicture DrawGlyph(FT_Face face, std::uint32_t glyph) {
    // A width of 0 means the same as the height.
    FT_Set_Pixel_Sizes(face, 0, GlyphAtlas::fontPixels);
    GrayPicture picture;
    // Hinting would bend the outlines to fit this one pixel size, though the field is drawn at
    // others. Embedded bitmaps are left aside for the same reason.
    if (FT_Load_Glyph(face, glyph, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) != 0 ||
        FT_Render_Glyph(face->glyph, FT_RENDER_MODE_NORMAL) != 0) {
        return picture;
    }
    const FT_Bitmap& bitmap = face->glyph->bitmap;
    picture.width = static_cast<int>(bitmap.width);
    picture.height = static_cast<int>(bitmap.rows);
    for (int row = 0; row < picture.height; ++row) {
        // Copied row by row, as the rows in FreeType's buffer may be longer than the picture is
        // wide.
        const unsigned char* first = bitmap.buffer + static_cast<std::ptrdiff_t>(row) * bitmap.pitch;
        picture.pixels.insert(picture.pixels.end(), first, first + picture.width);
    }
    return picture;
}

AtlasSign MakeGlyph(const FontFace& face, std::uint32_t glyph) {
    AtlasSign sign;
    const GrayPicture picture = DrawGlyph(face.GetOutlines(), glyph);
    // A blank takes no room in the atlas, and neither does a glyph that FreeType couldn't load or
    // draw.
    if (picture.pixels.empty()) {
        return sign;
    }
    const GrayPicture field = MakeDistanceField(picture, GlyphAtlas::spread);
    SetPlace(sign, GetShelves().Put(field), field);

    // The slot still describes this glyph, as nothing has been loaded into the face since
    // DrawGlyph. Another load would overwrite it.
    const FT_GlyphSlot slot = face.GetOutlines()->glyph;
    const auto left = static_cast<float>(slot->bitmap_left - GlyphAtlas::spread);
    const auto top = static_cast<float>(slot->bitmap_top + GlyphAtlas::spread);
    constexpr float em = 1.0f / GlyphAtlas::fontPixels;
    // Up is positive, from the baseline. If the spread were 8, a bitmap of 40 rows with its top at
    // 30 would give a field of 56 rows from 38 down to -18, before the scaling to shares of the
    // font size.
    sign.min = Vector2{left, top - static_cast<float>(field.height)} * em;
    sign.max = Vector2{left + static_cast<float>(field.width), top} * em;
    return sign;
}

AtlasSign MakeShape(int shape) {
    // `shape` must be a number that AddShape gave out; at() throws for any other.
    const GrayPicture field =
        MakeDistanceField(GetShapes().at(static_cast<std::size_t>(shape)), GlyphAtlas::shapePixels, GlyphAtlas::spread);
    AtlasSign sign;
    SetPlace(sign, GetShelves().Put(field), field);
    // Goes beyond 0.5 by the margin: 64 shape pixels with a spread of 8 would give 80 / 128 =
    // 0.625.
    const float half = static_cast<float>(field.width) / (2.0f * GlyphAtlas::shapePixels);
    sign.min = {-half, -half};
    sign.max = {half, half};
    return sign;
}

// From the map, or made when it isn't there or went with an earlier generation.
template <class Make>
AtlasSign FindOrMake(std::unordered_map<std::uint64_t, KnownSign>& signs, std::uint64_t key, const Make& make) {
    // A new key gets generation 0 and is thus made below. If making it throws, the 0 stays and the
    // next call tries again.
    KnownSign& known = signs[key];
    if (known.generation != GetShelves().generation) {
        known.sign = make();
        known.generation = GetShelves().generation; // making it may have begun a new one
    }
    return known.sign;
}

} // namespace

AtlasSign GlyphAtlas::GetGlyph(const FontFace& face, std::uint32_t glyph) {
    static std::unordered_map<std::uint64_t, KnownSign> glyphs;
    // The face's number fills the upper 32 bits and the glyph the lower, so equal glyph numbers of
    // two faces don't meet.
    const std::uint64_t key = static_cast<std::uint64_t>(face.GetNumber()) << 32 | glyph;
    return FindOrMake(glyphs, key, [&] { return MakeGlyph(face, glyph); });
}

AtlasSign GlyphAtlas::GetShape(int shape) {
    static std::unordered_map<std::uint64_t, KnownSign> shapes;
    return FindOrMake(shapes, static_cast<std::uint64_t>(shape), [&] { return MakeShape(shape); });
}

int GlyphAtlas::GetGeneration() { return GetShelves().generation; }

int GlyphAtlas::AddShape(DistanceFormula formula) {
    // Shapes are never taken out, so a number stays good, also after the atlas was wiped.
    GetShapes().push_back(std::move(formula));
    return static_cast<int>(GetShapes().size()) - 1;
}

std::span<const std::uint8_t> GlyphAtlas::GetPixels() { return GetShelves().pixels; }

GlyphAtlas::Rows GlyphAtlas::TakeChangedRows() {
    // Taking the rows resets them, so each change is handed out once and one caller should do the
    // taking.
    const Rows changed = std::exchange(GetShelves().changed, {size, 0});
    return changed.first < changed.end ? changed : Rows{};
}

} // namespace engine
