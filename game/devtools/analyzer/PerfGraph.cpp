/*
 * Paints samples into a picture in memory and shows it as a sprite. Begin clears the picture and
 * sets the scale by which AddSeries and AddThreshold find their rows, so it comes first; both
 * blend over what is there, so later ones lie on top. Apply uploads the pixels if they changed,
 * and until then Draw shows the previous upload.
 */
#include "game/devtools/analyzer/PerfGraph.h"

#include "engine/maths/Maths.h"
#include "game/devtools/analyzer/PerfSkin.h"

#include <algorithm>
#include <cmath>

using namespace engine;

namespace devtools {

static std::shared_ptr<Texture> MakeTexture(const Picture& picture) {
    return Texture::FromPicture(picture, {.hasMips = false, .wrap = TextureWrap::Clamp});
}

PerfGraph::PerfGraph(int width, int height)
    : _pixels(Picture::Filled(std::max(width, 16), std::max(height, 8), Color::Clear())),
      _sprite("Graph", MakeTexture(_pixels)) {}

void PerfGraph::Begin(float max) {
    // Kept above zero because GetRow divides by it.
    _max = std::max(max, 0.0001f);
    std::ranges::fill(_pixels.rgba, std::uint8_t{0});
    _dirty = true;
}

float PerfGraph::AutoMax(PerfHistory& history, PerfField field, int count, float floor) {
    const PerfStats stats = history.Aggregate(field, count);
    // The 99th percentile keeps a lone spike from flattening the rest of the curve.
    const float peak = stats.IsValid() ? stats.p99 : floor;
    const float top = std::max(floor, peak * 1.15f);
    // The power of ten at or below the top, which is then rounded up to 1, 2, 5 or 10 times that
    // power. A peak of 20 gives a top of 23, a power of 10 and a result of 50; a top of 70 gives
    // 100.
    const float power = std::pow(10.0f, std::floor(std::log10(std::max(top, 0.0001f))));
    for (const float step : {1.0f, 2.0f, 5.0f}) {
        if (top <= step * power) {
            return step * power;
        }
    }
    return 10.0f * power;
}

// May lie above or below the picture.
int PerfGraph::GetRow(float value) const {
    const float row = value / _max * static_cast<float>(_pixels.height - 1);
    // Clamped before the cast so that a huge value still fits an int. One row beyond either edge
    // is enough for callers to see that the value is outside.
    return static_cast<int>(std::nearbyint(Clamp(row, -1.0f, static_cast<float>(_pixels.height))));
}

void PerfGraph::AddSeries(const PerfHistory& history, PerfField field, Color color, int count, float fillAlpha,
                          int lineThickness) {
    if (history.GetCount() == 0) {
        return;
    }
    count = Clamp(count, 1, history.GetCount());
    const int start = history.GetCount() - count;
    const std::uint32_t line = color.ToBytes(), fill = color.WithAlpha(color.a * fillAlpha).ToBytes();
    for (int x = 0; x < _pixels.width; ++x) {
        const int first = start + x * count / _pixels.width;
        // Each column gets at least one sample. With 100 samples on 400 columns, four neighbours
        // show the same one; with 800, each shows the higher of two.
        const int end = std::max(start + (x + 1) * count / _pixels.width, first + 1);
        float value = PerfSample::Missing;
        for (int i = first; i < end; ++i) {
            value = std::max(value, history.Get(i, field));
        }
        // A column without measurements stays empty, so a gap does not look like a zero.
        if (!PerfSample::Has(value)) {
            continue;
        }
        // Values above the scale are drawn in the top row instead of vanishing, unlike thresholds,
        // which are left out there.
        const int top = std::min(GetRow(value), _pixels.height - 1);
        for (int y = 0; fillAlpha > 0.0f && y < top; ++y) {
            Blend(x, y, fill);
        }
        // The line grows downwards from the value, over the fill, and ends at row 0 however thick
        // it is.
        for (int y = top; y > std::max(top - lineThickness, -1); --y) {
            Blend(x, y, line);
        }
    }
    _dirty = true;
}

void PerfGraph::AddThreshold(float value, Color color, bool isDashed) {
    // A limit that is switched off gets a row outside the picture and is dropped below.
    const int row = value > 0.0f ? GetRow(value) : -1;
    if (row < 0 || row >= _pixels.height) {
        return;
    }
    constexpr int dash = 4; // pixels, and as many without
    for (int x = 0; x < _pixels.width; ++x) {
        if (!isDashed || x / dash % 2 == 0) {
            Blend(x, row, color.ToBytes());
        }
    }
    _dirty = true;
}

// The place must lie inside the picture, as it is not checked here; callers limit their rows
// first. Alpha is the top byte of the ink, and the first colour channel the lowest.
void PerfGraph::Blend(int x, int y, std::uint32_t ink) {
    std::uint8_t* pixel = &_pixels.rgba[static_cast<std::size_t>(x + y * _pixels.width) * 4];
    const std::uint32_t alpha = ink >> 24, rest = 255 - alpha;
    for (int i = 0; i < 3; ++i) {
        pixel[i] = static_cast<std::uint8_t>(((ink >> 8 * i & 255) * alpha + pixel[i] * rest) / 255);
    }
    pixel[3] = static_cast<std::uint8_t>(std::min(255u, alpha + pixel[3] * rest / 255));
}

void PerfGraph::Apply() {
    if (_dirty) {
        _sprite.texture->Upload(_pixels);
        _dirty = false;
    }
}

void PerfGraph::Draw(ImmediateGui& gui, GuiRect rect, std::string_view topLabel, std::string_view bottomLabel) const {
    constexpr float labelHeight = 12.0f, labelRoom = 14.0f;
    // Only a label with text takes room from the picture: a height of 52 with one label leaves 38.
    const float above = topLabel.empty() ? 0.0f : labelRoom;
    const float below = bottomLabel.empty() ? 0.0f : labelRoom;
    const GuiRect body{rect.x, rect.y + above, rect.width, rect.height - above - below};
    if (body.height > 4.0f) {
        gui.Fill(body, PerfSkin::Track, 6);
        gui.Show(body, _sprite, 6);
    }
    gui.Text({rect.x + 2, rect.y, rect.width - 4, labelHeight}, topLabel, PerfSkin::Tiny);
    gui.Text({rect.x + 2, rect.GetBottom() - labelHeight, rect.width - 4, labelHeight}, bottomLabel, PerfSkin::Tiny);
}

} // namespace devtools
