#include "game/ui/painting/Painting.h"

#include <algorithm>
#include <cmath>

using namespace engine;

namespace ui {

Painting::Painting(int width, int height)
    : _width(width), _height(height), _pixels(static_cast<std::size_t>(width * height), Color::Clear()) {}

// What lies outside of the picture still counts where light and shade reach in.
void Painting::PlaceArea(const Outline& outline, int margin) {
    constexpr float reach = 200.0f; // pixels
    Vector2 min = outline[0];
    Vector2 max = outline[0];
    for (const Vector2 p : outline) {
        min = {std::min(min.x, p.x), std::min(min.y, p.y)};
        max = {std::max(max.x, p.x), std::max(max.y, p.y)};
    }
    const auto getStart = [&](float lowest) { return static_cast<int>(std::floor(std::max(lowest, -reach))) - margin; };
    const auto getLength = [&](int start, float highest, int size) {
        const float end = std::min(highest, static_cast<float>(size) + reach) + 2.0f + static_cast<float>(margin);
        return std::clamp(static_cast<int>(end - static_cast<float>(start)), 0, 8192);
    };
    _area.left = getStart(min.x);
    _area.bottom = getStart(min.y);
    _area.width = getLength(_area.left, max.x, _width);
    _area.height = getLength(_area.bottom, max.y, _height);
}

namespace {

struct Crossing {
    float x = 0.0f;
    int turn = 0; // 1 where the outline goes up, -1 where it goes down

    auto operator<=>(const Crossing&) const = default;
};

// Where the outline meets a line across the picture, from left to right.
void FindCrossings(const Outline& outline, float y, std::vector<Crossing>& crossings) {
    crossings.clear();
    for (std::size_t i = 0; i < outline.size(); ++i) {
        const Vector2 a = outline[i];
        const Vector2 b = outline[(i + 1) % outline.size()];
        if ((a.y <= y) != (b.y <= y)) {
            crossings.push_back({a.x + (b.x - a.x) * (y - a.y) / (b.y - a.y), a.y <= y ? 1 : -1});
        }
    }
    std::ranges::sort(crossings);
}

} // namespace

// How much of each pixel lies inside, on four lines through each row.
void Painting::Rasterize(const Outline& outline, int margin) {
    constexpr int lines = 4;
    _area.cover.clear();
    if (outline.size() < 3) {
        return;
    }
    PlaceArea(outline, margin);
    _area.cover.assign(static_cast<std::size_t>(_area.width * _area.height), 0.0f);
    std::vector<Crossing> crossings;
    std::vector<float> changes(static_cast<std::size_t>(_area.width + 2)); // of the cover, from one pixel to the next
    const auto change = [&](float x, float by) {
        x = Clamp(x - static_cast<float>(_area.left), 0.0f, static_cast<float>(_area.width));
        const auto pixel = static_cast<std::size_t>(x);
        const float share = static_cast<float>(pixel + 1) - x; // of that pixel lies beyond
        changes[pixel] += by * share;
        changes[pixel + 1] += by * (1.0f - share);
    };
    for (int row = 0; row < _area.height; ++row) {
        std::ranges::fill(changes, 0.0f);
        for (int line = 0; line < lines; ++line) {
            const float inRow = (static_cast<float>(line) + 0.5f) / lines;
            FindCrossings(outline, static_cast<float>(_area.bottom + row) + inRow, crossings);
            int winding = 0;
            for (std::size_t i = 0; i + 1 < crossings.size(); ++i) {
                winding += crossings[i].turn;
                if (winding != 0) {
                    change(crossings[i].x, 1.0f / lines);
                    change(crossings[i + 1].x, -1.0f / lines);
                }
            }
        }
        float* cover = &_area.cover[static_cast<std::size_t>(row * _area.width)];
        float sum = 0.0f;
        for (int x = 0; x < _area.width; ++x) {
            sum += changes[static_cast<std::size_t>(x)];
            cover[x] = Clamp01(sum);
        }
    }
}

// Three times the mean of a row and a column: close to a bell. Columns go side by side, as memory does.
void Painting::Blur(Area& area, float radius) {
    const int reach = std::max(1, static_cast<int>(radius / 1.8f));
    const auto width = static_cast<std::size_t>(area.width);
    const float part = 1.0f / static_cast<float>(2 * reach + 1);
    thread_local std::vector<float> old;
    std::vector<float> sums(width);
    for (int pass = 0; pass < 3; ++pass) {
        old = area.cover;
        for (int y = 0; y < area.height; ++y) {
            const float* from = &old[static_cast<std::size_t>(y) * width];
            float* to = &area.cover[static_cast<std::size_t>(y) * width];
            float sum = 0.0f;
            for (int x = 0; x < std::min(reach, area.width); ++x) {
                sum += from[x];
            }
            for (int x = 0; x < area.width; ++x) {
                sum += x + reach < area.width ? from[x + reach] : 0.0f;
                to[x] = sum * part;
                sum -= x >= reach ? from[x - reach] : 0.0f;
            }
        }
        old = area.cover;
        std::ranges::fill(sums, 0.0f);
        const auto add = [&](int y, float sign) {
            if (y >= 0 && y < area.height) {
                const float* from = &old[static_cast<std::size_t>(y) * width];
                for (std::size_t x = 0; x < width; ++x) {
                    sums[x] += sign * from[x];
                }
            }
        };
        for (int y = 0; y < reach; ++y) {
            add(y, 1.0f);
        }
        for (int y = 0; y < area.height; ++y) {
            add(y + reach, 1.0f);
            float* to = &area.cover[static_cast<std::size_t>(y) * width];
            for (std::size_t x = 0; x < width; ++x) {
                to[x] = sums[x] * part;
            }
            add(y - reach, -1.0f);
        }
    }
}

void Painting::Soften(const Area& area, float radius, Soft& soft) {
    soft.factor = std::clamp(static_cast<int>(radius / 4.0f), 1, 8);
    if (soft.factor == 1) {
        soft.area = area;
        Blur(soft.area, radius);
        return;
    }
    const int factor = soft.factor;
    soft.area.width = (area.width + factor - 1) / factor;
    soft.area.height = (area.height + factor - 1) / factor;
    soft.area.cover.assign(static_cast<std::size_t>(soft.area.width * soft.area.height), 0.0f);
    const float part = 1.0f / static_cast<float>(factor * factor);
    for (int y = 0; y < area.height; ++y) {
        const float* from = &area.cover[static_cast<std::size_t>(y * area.width)];
        float* to = &soft.area.cover[static_cast<std::size_t>(y / factor * soft.area.width)];
        for (int start = 0; start < area.width; start += factor) {
            float sum = 0.0f;
            for (int x = start; x < std::min(start + factor, area.width); ++x) {
                sum += from[x];
            }
            *to++ += sum * part;
        }
    }
    Blur(soft.area, radius / static_cast<float>(factor));
}

float Painting::Soft::At(int x, int y) const {
    if (factor == 1) {
        return area.At(x, y);
    }
    const float scale = 1.0f / static_cast<float>(factor);
    const float u = (static_cast<float>(x) + 0.5f) * scale + 0.5f; // moved by one, so that it is never negative
    const float v = (static_cast<float>(y) + 0.5f) * scale + 0.5f;
    if (u < 0.0f || v < 0.0f) {
        return 0.0f;
    }
    const int i = static_cast<int>(u);
    const int j = static_cast<int>(v);
    const float a = u - static_cast<float>(i);
    const float b = v - static_cast<float>(j);
    return (area.At(i - 1, j - 1) * (1 - a) + area.At(i, j - 1) * a) * (1 - b) +
           (area.At(i - 1, j) * (1 - a) + area.At(i, j) * a) * b;
}

void Painting::Fill(const Outline& outline, const Brush& brush) {
    const bool hasForm = brush.light > 0.0f || brush.shade > 0.0f;
    Rasterize(outline, static_cast<int>(2.0f * std::max(brush.blur, hasForm ? brush.reach : 0.0f)) + 1);
    const Area& area = _area;
    if (area.cover.empty()) {
        return;
    }
    if (hasForm) {
        Soften(area, brush.reach, _form);
    }
    if (brush.blur > 0.0f) {
        Soften(area, brush.blur, _edge);
    }
    const Color bottom = brush.bottom == Color::Clear() ? brush.top : brush.bottom;
    const int shift = std::max(1, static_cast<int>(brush.reach * 0.7f));
    for (int y = std::max(0, -area.bottom); y < area.height && area.bottom + y < _height; ++y) {
        const float share = static_cast<float>(y) / static_cast<float>(std::max(1, area.height - 1));
        const Color row = bottom + (brush.top + bottom * -1.0f) * share;
        for (int x = std::max(0, -area.left); x < area.width && area.left + x < _width; ++x) {
            float cover =
                row.a * (brush.blur > 0.0f ? _edge.At(x, y) : area.cover[static_cast<std::size_t>(y * area.width + x)]);
            const auto place = static_cast<std::size_t>((area.bottom + y) * _width + area.left + x);
            if (!_within.empty()) {
                cover *= _within[place];
            }
            if (cover <= 0.0f) {
                continue;
            }
            Color color = row;
            if (hasForm) {
                const float lit = brush.light * (1.0f - _form.At(x - shift, y + shift));
                const float dark = brush.shade * (1.0f - _form.At(x + shift, y - shift));
                const float keep = 1.0f - dark;
                color = {color.r * keep, color.g * keep * (1.0f - 0.06f * dark), color.b * keep, 1.0f};
                color = color + Color{(1.0f - color.r) * lit, (1.0f - color.g) * lit * 0.97f,
                                      (1.0f - color.b) * lit * 0.88f, 0.0f}; // the light is warm
            }
            Color& pixel = _pixels[place];
            pixel = pixel * (1.0f - cover) + Color{color.r * cover, color.g * cover, color.b * cover, cover};
        }
    }
}

void Painting::Shadow(const Outline& outline, Vector2 by, float blur, float strength) {
    Fill(Moved(outline, by), {.top = Color::FromHex(0x2A1836).WithAlpha(strength), .blur = blur});
}

void Painting::Within(const Outline& outline) {
    _within.clear();
    if (outline.empty()) {
        return;
    }
    _within.assign(_pixels.size(), 0.0f);
    Rasterize(outline, 0);
    const Area& area = _area;
    for (int y = std::max(0, -area.bottom); y < area.height && area.bottom + y < _height; ++y) {
        for (int x = std::max(0, -area.left); x < area.width && area.left + x < _width; ++x) {
            _within[static_cast<std::size_t>((area.bottom + y) * _width + area.left + x)] = area.At(x, y);
        }
    }
}

void Painting::Fade(Vector2 middle, float distance) {
    for (int y = 0; y < _height; ++y) {
        for (int x = 0; x < _width; ++x) {
            const Vector2 from = Vector2{static_cast<float>(x), static_cast<float>(y)} - middle;
            const float left = std::max(0.0f, 1.0f - from.Length() / distance);
            Color& pixel = _pixels[static_cast<std::size_t>(y * _width + x)];
            pixel = pixel * (left * (2.0f - left));
        }
    }
}

void Painting::Grain(float strength, float size) {
    const auto hash = [](int x, int y) {
        auto n = static_cast<std::uint32_t>(x) * 374761393u + static_cast<std::uint32_t>(y) * 668265263u;
        n = (n ^ n >> 13) * 1274126177u;
        return static_cast<float>((n ^ n >> 16) & 1023u) / 1023.0f - 0.5f;
    };
    for (int y = 0; y < _height; ++y) {
        for (int x = 0; x < _width; ++x) {
            const float u = static_cast<float>(x) / size;
            const float v = static_cast<float>(y) / size;
            const int i = static_cast<int>(u);
            const int j = static_cast<int>(v);
            const float a = u - static_cast<float>(i);
            const float b = v - static_cast<float>(j);
            const float noise = (hash(i, j) * (1 - a) + hash(i + 1, j) * a) * (1 - b) +
                                (hash(i, j + 1) * (1 - a) + hash(i + 1, j + 1) * a) * b;
            Color& pixel = _pixels[static_cast<std::size_t>(y * _width + x)];
            const float factor = 1.0f + strength * noise;
            pixel = {std::min(pixel.r * factor, pixel.a), std::min(pixel.g * factor, pixel.a),
                     std::min(pixel.b * factor, pixel.a), pixel.a};
        }
    }
}

// Clear pixels take the colour of their neighbours, so that no dark rim shows where the picture is drawn smaller.
Picture Painting::ToPicture() const {
    constexpr float visible = 0.02f;
    Picture picture;
    picture.width = _width;
    picture.height = _height;
    picture.rgba.reserve(_pixels.size() * 4);
    Color last = Color::Clear();
    for (int y = 0; y < _height; ++y) {
        const auto row = _pixels.begin() + static_cast<std::ptrdiff_t>(y) * _width;
        const auto isVisible = [](const Color& pixel) { return pixel.a > visible; };
        if (const auto first = std::find_if(row, row + _width, isVisible); first != row + _width) {
            last = *first * (1.0f / first->a);
        }
        for (auto pixel = row; pixel != row + _width; ++pixel) {
            if (isVisible(*pixel)) {
                last = *pixel * (1.0f / pixel->a);
            }
            for (const float part : {last.r, last.g, last.b, pixel->a}) {
                picture.rgba.push_back(ToByte(part));
            }
        }
    }
    return picture;
}

} // namespace ui
