#pragma once
// Painting: pictures painted by program, as a poster painter would: soft outlines filled one over the other, each with
// light on the side that faces the lamp and shade on the other one. For what is larger or richer than an icon.
//
//   Painting gem(256, 256);
//   gem.Fill(Smooth({{40, 128}, {128, 30}, {216, 128}, {128, 226}}),
//            {.top = colors::sky, .bottom = Shade(colors::sky, 0.7f), .light = 0.5f, .shade = 0.4f, .reach = 20});
//
// Painting takes many milliseconds, and any thread can do it: PaintedImage.h shows one without a halt.

#include "engine/maths/Color.h"
#include "engine/render/Texture.h"
#include "game/ui/painting/Outline.h"

#include <string>
#include <vector>

namespace ui {

struct Brush {
    engine::Color top;
    engine::Color bottom = engine::Color::Clear(); // as the top unless it is given
    float light = 0.0f;                            // 0..1, along edges that face the lamp at the upper left
    float shade = 0.0f;                            // along the others
    float reach = 12.0f;                           // how far both come in from the edge
    float blur = 0.0f;                             // of the edge, as shadows have it
};

class Painting {
public:
    Painting(int width, int height);

    void Fill(const Outline& outline, const Brush& brush);
    // What lies under it gets darker, softly.
    void Shadow(const Outline& outline, engine::Vector2 by, float blur, float strength = 0.35f);
    // Until the next call, nothing is painted outside; an empty one ends that.
    void Within(const Outline& outline);
    // Clearer and clearer away from the middle, until nothing is left at this distance.
    void Fade(engine::Vector2 middle, float distance);
    // Uneven, as paint on paper.
    void Grain(float strength, float size = 3.0f);

    int GetWidth() const { return _width; }
    int GetHeight() const { return _height; }
    engine::Picture ToPicture() const;

private:
    struct Area {
        int left = 0;
        int bottom = 0;
        int width = 0;
        int height = 0;
        std::vector<float> cover;

        float At(int x, int y) const {
            return x < 0 || y < 0 || x >= width || y >= height ? 0.0f : cover[static_cast<std::size_t>(y * width + x)];
        }
    };

    // A blurred copy, kept small: soft edges need few pixels.
    struct Soft {
        Area area;
        int factor = 1;

        float At(int x, int y) const;
    };

    void PlaceArea(const Outline& outline, int margin);
    void Rasterize(const Outline& outline, int margin);
    static void Soften(const Area& area, float radius, Soft& soft);
    static void Blur(Area& area, float radius);

    int _width;
    int _height;
    std::vector<engine::Color> _pixels; // colours times their alpha
    std::vector<float> _within;         // empty without one
    // What was painted last: kept, as asking for memory takes longer than painting.
    Area _area;
    Soft _form;
    Soft _edge;
};

} // namespace ui
