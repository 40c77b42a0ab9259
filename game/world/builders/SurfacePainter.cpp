#include "game/world/builders/SurfacePainter.h"

#include "engine/text/GlyphAtlas.h"
#include "engine/text/TextLayout.h"

namespace world {

using engine::Clamp01;
using engine::Color;
using engine::Vector2;

SurfacePainter::SurfacePainter(int width, int height, Color ground, std::uint32_t seed)
    : random(seed), _width(width), _height(height), _seed(seed * 977u),
      _pixels(static_cast<std::size_t>(width * height), ground) {}

float SurfacePainter::Noise(Vector2 place, int cells, int octaves, std::uint32_t layer) const {
    return engine::FractalNoise(place * static_cast<float>(cells), octaves, _seed + layer * 101u, cells);
}

void SurfacePainter::Mottle(float strength, int cells, int octaves) {
    Each([&](Vector2 place, Color color) {
        const float light = 1.0f + (Noise(place, cells, octaves) - 0.5f) * 2.0f * strength;
        return Color{color.r * light, color.g * light, color.b * light, color.a};
    });
}

template <class Paint>
void SurfacePainter::EachNear(Vector2 low, Vector2 high, float edge, Paint&& paint) {
    const auto size = static_cast<float>(_height);
    const auto cut = [this](int value, int end) { return repeats ? value : engine::Clamp(value, 0, end); };
    const int left = cut(engine::FloorToInt((low.x - edge) * size), _width);
    const int bottom = cut(engine::FloorToInt((low.y - edge) * size), _height);
    const int right = cut(engine::CeilToInt((high.x + edge) * size), _width);
    const int top = cut(engine::CeilToInt((high.y + edge) * size), _height);
    for (int y = bottom; y < top; ++y) {
        for (int x = left; x < right; ++x) {
            const Vector2 place{(static_cast<float>(x) + 0.5f) / size, (static_cast<float>(y) + 0.5f) / size};
            const int column = (x + _width) % _width;
            const int row = (y + _height) % _height;
            paint(place, _pixels[static_cast<std::size_t>(row * _width + column)]);
        }
    }
}

template <class Distance>
void SurfacePainter::Blend(Vector2 low, Vector2 high, Color color, float blur, float cover, Distance&& distanceTo) {
    const float edge = std::max(blur, 1.0f / static_cast<float>(_height));
    EachNear(low, high, edge, [&](Vector2 place, Color& below) {
        const float share = cover * Clamp01(0.5f - distanceTo(place) / edge);
        below = below * (1.0f - share) + color * share;
    });
}

void SurfacePainter::Rect(Vector2 low, Vector2 high, Color color, float round, float blur, float cover) {
    const Vector2 center = (low + high) * 0.5f;
    const Vector2 halfSize = (high - low) * 0.5f;
    Blend(low, high, color, blur, cover, [&](Vector2 place) {
        const Vector2 out{std::fabs(place.x - center.x) - halfSize.x + round,
                          std::fabs(place.y - center.y) - halfSize.y + round};
        const Vector2 beyond{std::max(out.x, 0.0f), std::max(out.y, 0.0f)};
        return std::sqrt(beyond.SquareLength()) + std::min(std::max(out.x, out.y), 0.0f) - round;
    });
}

void SurfacePainter::Circle(Vector2 center, float radius, Color color, float blur, float cover) {
    const Vector2 reach{radius, radius};
    Blend(center - reach, center + reach, color, blur, cover,
          [&](Vector2 place) { return (place - center).Length() - radius; });
}

void SurfacePainter::Line(Vector2 from, Vector2 to, float width, Color color, float cover) {
    const Vector2 along = to - from;
    const float square = std::max(along.SquareLength(), 1e-12f);
    const Vector2 reach{width, width};
    const Vector2 low{std::min(from.x, to.x), std::min(from.y, to.y)};
    const Vector2 high{std::max(from.x, to.x), std::max(from.y, to.y)};
    Blend(low - reach, high + reach, color, 0.0f, cover, [&](Vector2 place) {
        const Vector2 offset = place - from;
        const float share = Clamp01((offset.x * along.x + offset.y * along.y) / square);
        return (offset - along * share).Length() - width * 0.5f;
    });
}

void SurfacePainter::Shade(Vector2 low, Vector2 high, float width, float darkness) {
    const Vector2 shift{width * 0.5f, -width};
    Rect(low + shift, high + shift, Color::Black(), 0.0f, width, darkness);
}

template <class Paint>
float SurfacePainter::EachLetter(std::string_view text, Vector2 low, Vector2 high, Paint&& paint) {
    using engine::GlyphAtlas;
    const auto pixels = static_cast<float>(_height);
    engine::TextStyle style;
    style.weight = engine::FontStyle::Bold;
    style.horizontal = engine::HorizontalAlignment::Center;
    style.vertical = engine::VerticalAlignment::Middle;
    style.wraps = false;
    style.hasTags = false;
    style.isAutoSized = true;
    style.smallestSize = 4;
    style.largestSize = 400;
    const engine::TextLayout layout = engine::TextLayout::Make(text, style, (high - low) * pixels);
    for (const engine::PlacedGlyph& glyph : layout.glyphs) {
        const engine::AtlasSign sign = GlyphAtlas::GetGlyph(*glyph.face, glyph.glyph);
        if (sign.isEmpty) {
            continue;
        }
        const auto atlas = GlyphAtlas::GetPixels();
        const Vector2 origin{low.x + glyph.origin.x / pixels, high.y - glyph.origin.y / pixels};
        const float em = glyph.size / pixels;
        const Vector2 corner = origin + sign.min * em;
        const Vector2 size = (sign.max - sign.min) * em;
        const float unitsAPixel = em / GlyphAtlas::fontPixels;
        paint(corner, corner + size, [&](Vector2 place) {
            const Vector2 share{(place.x - corner.x) / size.x, (corner.y + size.y - place.y) / size.y};
            if (share.x < 0 || share.x > 1 || share.y < 0 || share.y > 1) {
                return 1.0f;
            }
            const auto mix = [](float from, float to, float part) { return from + (to - from) * part; };
            const float x = mix(sign.uvMin.x, sign.uvMax.x, share.x) * GlyphAtlas::size - 0.5f;
            const float y = mix(sign.uvMin.y, sign.uvMax.y, share.y) * GlyphAtlas::size - 0.5f;
            const int column = engine::Clamp(static_cast<int>(x), 0, GlyphAtlas::size - 2);
            const int row = engine::Clamp(static_cast<int>(y), 0, GlyphAtlas::size - 2);
            const auto at = [&](int right, int down) {
                const int index = (row + down) * GlyphAtlas::size + column + right;
                return static_cast<float>(atlas[static_cast<std::size_t>(index)]);
            };
            const float across = x - static_cast<float>(column);
            const float value =
                mix(mix(at(0, 0), at(1, 0), across), mix(at(0, 1), at(1, 1), across), y - static_cast<float>(row));
            return (128.0f - value) / 127.0f * GlyphAtlas::spread * unitsAPixel;
        });
    }
    return layout.size.x / pixels;
}

float SurfacePainter::Write(std::string_view text, Vector2 low, Vector2 high, Color color) {
    return EachLetter(text, low, high, [&](Vector2 corner, Vector2 opposite, auto&& distanceTo) {
        Blend(corner, opposite, color, 0.0f, 1.0f, distanceTo);
    });
}

float SurfacePainter::WriteField(std::string_view text, Vector2 low, Vector2 high, float reach) {
    return EachLetter(text, low, high, [&](Vector2 corner, Vector2 opposite, auto&& distanceTo) {
        EachNear(corner, opposite, 0.0f, [&](Vector2 place, Color& below) {
            const float field = Clamp01(0.5f - 0.5f * distanceTo(place) / reach);
            below = field > below.r ? Color{field, field, field, field} : below;
        });
    });
}

engine::Picture SurfacePainter::GetPicture() const {
    engine::Picture picture;
    picture.width = _width;
    picture.height = _height;
    picture.rgba.reserve(_pixels.size() * 4);
    for (const Color& color : _pixels) {
        for (float channel : {color.r, color.g, color.b, color.a}) {
            picture.rgba.push_back(static_cast<std::uint8_t>(Clamp01(channel) * 255.0f + 0.5f));
        }
    }
    return picture;
}

std::shared_ptr<engine::Texture> SurfacePainter::MakeField() const {
    std::vector<std::byte> field;
    field.reserve(_pixels.size());
    for (const Color& color : _pixels) {
        field.push_back(static_cast<std::byte>(Clamp01(color.r) * 255.0f + 0.5f));
    }
    auto texture = engine::Texture::Create(
        _width, _height, {.format = engine::TextureFormat::R8, .isSrgb = false, .wrap = engine::TextureWrap::Clamp});
    texture->UploadRaw(field);
    return texture;
}

} // namespace world
