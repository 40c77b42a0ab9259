/*
 * Makes distance fields in two ways. From a picture, it fills two grids of squared distances, one
 * to the shape and one to what lies outside it, runs both through DistanceTransform and subtracts
 * their roots. From a formula, it asks for the distance at the middle of each pixel. Both ways end
 * in ToByte, so their bytes mean the same.
 */
#include "engine/text/DistanceField.h"

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

// Stands for "nothing near". It is finite because FindBorder subtracts such values from each
// other, and infinity less infinity would be no number.
constexpr float far = 1e20f;

// With a spread of 8, the edge gives 128, 4 pixels inside give 192 and 4 outside give 65. Clamping
// is needed before the cast, as distances may be huge; `spread` must be above 0.
std::uint8_t ToByte(float distanceInside, int spread) {
    return static_cast<std::uint8_t>(
        Clamp(128.5f + distanceInside * 127.0f / static_cast<float>(spread), 0.0f, 255.0f));
}

// The exact distance transform of Felzenszwalb and Huttenlocher: every pixel of a line gets the lowest value that any
// parabola standing on a pixel reaches there. Done for all columns and then for all rows, squared distances become
// those in the plane.
class DistanceTransform {
public:
    // _roots and _borders take their size from _line, so _line must stay declared before them.
    // _borders has one more, for the right end of the last parabola.
    DistanceTransform(int width, int height)
        : _width(width), _height(height), _line(std::max(width, height)), _roots(_line.size()),
          _borders(_line.size() + 1) {}

    // For a pixel 3 columns and 4 rows from the nearest zero, the columns leave 16 in its row, and
    // the rows make it 16 + 9 = 25.
    void Apply(std::vector<float>& squares) {
        for (int x = 0; x < _width; ++x) {
            ApplyToLine(squares.data() + x, _height, _width);
        }
        for (int y = 0; y < _height; ++y) {
            ApplyToLine(squares.data() + y * _width, _width, 1);
        }
    }

private:
    void ApplyToLine(float* values, int count, int stride) {
        // Copied, because the last loop writes over `values` while it still needs the old heights.
        for (int i = 0; i < count; ++i) {
            _line[i] = values[i * stride];
        }
        int last = 0; // of the parabolas that are the lowest somewhere
        _roots[0] = 0;
        _borders[0] = -far;
        _borders[1] = far;
        for (int i = 1; i < count; ++i) {
            float border = FindBorder(_roots[last], i);
            // A parabola that is undercut before its own stretch begins is the lowest nowhere and
            // goes. With heights 0, 9, 0 the middle one begins at 5, but the third undercuts it
            // from -3 on; the third then meets the first at 1, and the line becomes 0, 1, 0.
            while (last > 0 && border <= _borders[last]) {
                --last;
                border = FindBorder(_roots[last], i);
            }
            ++last;
            _roots[last] = i;
            _borders[last] = border;
            _borders[last + 1] = far;
        }
        int lowest = 0;
        for (int i = 0; i < count; ++i) {
            // Borders rise from left to right, so `lowest` never has to go back; the last border,
            // `far`, ends the search.
            while (_borders[lowest + 1] < static_cast<float>(i)) {
                ++lowest;
            }
            const int away = i - _roots[lowest];
            values[i * stride] = _line[_roots[lowest]] + static_cast<float>(away * away);
        }
    }

    // Where the parabola on pixel `b` becomes lower than that on `a`.
    float FindBorder(int a, int b) const {
        // Needs a < b. Equal heights on pixels 2 and 6 give (36 - 4) / 8 = 4, the middle.
        const float rise = _line[b] - _line[a] + static_cast<float>(b * b - a * a);
        return rise / static_cast<float>(2 * (b - a));
    }

    int _width;
    int _height;
    std::vector<float> _line;
    std::vector<int> _roots;
    std::vector<float> _borders;
};

} // namespace

GrayPicture MakeDistanceField(const GrayPicture& coverage, int spread) {
    GrayPicture field{coverage.width + 2 * spread, coverage.height + 2 * spread, {}};
    const auto count = static_cast<std::size_t>(field.width) * field.height;
    // Both grids begin as if nothing were covered, so the margin needs no pass of its own.
    std::vector<float> toInside(count, far); // squared distances
    std::vector<float> toOutside(count, 0.0f);
    for (int y = 0; y < coverage.height; ++y) {
        for (int x = 0; x < coverage.width; ++x) {
            const int covered = coverage.pixels[static_cast<std::size_t>(y) * coverage.width + x];
            const std::size_t i = static_cast<std::size_t>(y + spread) * field.width + x + spread;
            if (covered == 255) {
                toInside[i] = 0.0f;
                toOutside[i] = far;
            } else if (covered > 0) { // the edge goes through this pixel, about this far from its middle
                // A coverage of 51 is a fifth, so the middle lies 0.3 outside and toInside gets
                // 0.09; 204 puts it 0.3 inside, and toOutside gets the 0.09.
                const float outside = 0.5f - static_cast<float>(covered) / 255.0f;
                toInside[i] = outside > 0.0f ? outside * outside : 0.0f;
                toOutside[i] = outside < 0.0f ? outside * outside : 0.0f;
            }
        }
    }
    DistanceTransform transform(field.width, field.height);
    transform.Apply(toInside);
    transform.Apply(toOutside);

    field.pixels.resize(count);
    for (std::size_t i = 0; i < count; ++i) {
        field.pixels[i] = ToByte(std::sqrt(toOutside[i]) - std::sqrt(toInside[i]), spread);
    }
    return field;
}

GrayPicture MakeDistanceField(const DistanceFormula& formula, int pixels, int spread) {
    const int size = pixels + 2 * spread;
    GrayPicture field{size, size, std::vector<std::uint8_t>(static_cast<std::size_t>(size) * size)};
    const float pixel = 1.0f / static_cast<float>(pixels);
    for (int y = 0; y < size; ++y) {
        for (int x = 0; x < size; ++x) {
            // Samples the pixel's middle. Rows go down while the formula's y goes up, hence the
            // turned sign.
            const Vector2 place{(static_cast<float>(x - spread) + 0.5f) * pixel - 0.5f,
                                0.5f - (static_cast<float>(y - spread) + 0.5f) * pixel};
            // Dividing by `pixel` turns shares of the shape into pixels: -0.125 in a shape of 64
            // pixels is 8 pixels inside.
            field.pixels[static_cast<std::size_t>(y) * size + x] = ToByte(-formula(place) / pixel, spread);
        }
    }
    return field;
}

} // namespace engine
