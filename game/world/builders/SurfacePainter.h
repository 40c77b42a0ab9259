#pragma once
// SurfacePainter: paints a picture of a surface by program.
//
// Places go from (0, 0) at the bottom left to 1 at the top; a picture that is twice as wide as high ends at x = 2. The
// alpha of a colour says how dull the surface is: 1 is
// chalk, 0 is glass.

#include "engine/core/Random.h"
#include "engine/maths/Noise.h"
#include "engine/render/Texture.h"

#include <algorithm>
#include <string_view>
#include <vector>

namespace world {

class SurfacePainter {
public:
    SurfacePainter(int width, int height, engine::Color ground, std::uint32_t seed);
    SurfacePainter(int size, engine::Color ground, std::uint32_t seed) : SurfacePainter(size, size, ground, seed) {}

    engine::Random random;
    bool repeats = false; // what leaves on one side comes in on the other

    // Replaces every point by `paint(place, color there)`.
    template <class Paint>
    void Each(Paint&& paint) {
        for (int y = 0; y < _height; ++y) {
            for (int x = 0; x < _width; ++x) {
                const engine::Vector2 place{(static_cast<float>(x) + 0.5f) / static_cast<float>(_height),
                                            (static_cast<float>(y) + 0.5f) / static_cast<float>(_height)};
                engine::Color& color = _pixels[static_cast<std::size_t>(y * _width + x)];
                color = paint(place, color);
            }
        }
    }

    // Noise that fits at the edges, 0..1, with `cells` hills across the picture.
    float Noise(engine::Vector2 place, int cells, int octaves = 4, std::uint32_t layer = 0) const;

    // Makes the surface uneven: lighter and darker by up to `strength`.
    void Mottle(float strength, int cells, int octaves = 5);

    // `round` is the radius of the corners, `blur` the width of the edge, `cover` how much of what is below it hides.
    void Rect(engine::Vector2 low, engine::Vector2 high, engine::Color color, float round = 0.0f, float blur = 0.0f,
              float cover = 1.0f);
    void Circle(engine::Vector2 center, float radius, engine::Color color, float blur = 0.0f, float cover = 1.0f);
    void Line(engine::Vector2 from, engine::Vector2 to, float width, engine::Color color, float cover = 1.0f);
    // The part of a shape's shade that falls to the lower right; draw it first.
    void Shade(engine::Vector2 low, engine::Vector2 high, float width, float darkness);

    // As large as fits between the corners, in the middle; tells how wide it came out. Not on several threads at once.
    float Write(std::string_view text, engine::Vector2 low, engine::Vector2 high, engine::Color color);
    // The same as a distance field in all channels: a half on the edges of the letters, and 0 from `reach` outwards. So
    // a shader can draw them sharply in any size, with a border.
    float WriteField(std::string_view text, engine::Vector2 low, engine::Vector2 high, float reach);

    engine::Color GetPixel(int x, int y) const { return _pixels[static_cast<std::size_t>(y * _width + x)]; }
    engine::Picture GetPicture() const;
    std::shared_ptr<engine::Texture> MakeField() const; // of what WriteField has written

private:
    // Calls `paint(place, color there)` for all points between the corners, and for those within `edge` of them.
    template <class Paint>
    void EachNear(engine::Vector2 low, engine::Vector2 high, float edge, Paint&& paint);
    // Blends `color` in where `distanceTo(place)` is below 0.
    template <class Distance>
    void Blend(engine::Vector2 low, engine::Vector2 high, engine::Color color, float blur, float cover,
               Distance&& distanceTo);
    // Calls `paint(corner, opposite corner, distance to its edge from a place)` for each letter.
    template <class Paint>
    float EachLetter(std::string_view text, engine::Vector2 low, engine::Vector2 high, Paint&& paint);

    int _width;
    int _height;
    std::uint32_t _seed;
    std::vector<engine::Color> _pixels;
};

} // namespace world
