#include "game/country/CountryLand.h"

#include "engine/core/Workers.h"
#include "engine/maths/Noise.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <span>

using namespace engine;
using world::StateID;

namespace country {

namespace {

// How far distances are measured, in units of what is drawn. The shaders know these.
constexpr float shoreReach = 19.0f;
constexpr float wayReach = 4.0f;
constexpr float riverReach = 9.0f;
constexpr float borderReach = 6.0f;

// Around the cities, as shares of what they take up: the sea to the south, foreign land to the north.
constexpr float sideMargin = 0.42f;
constexpr float southMargin = 0.30f;
constexpr float northMargin = 0.85f;

Rect GetDrawnArea(const Rect& cities) {
    const Vector2 size = cities.GetSize();
    const float length = std::max(size.x, size.y);
    return {cities.min - Vector2{sideMargin, southMargin} * length,
            cities.max + Vector2{sideMargin, northMargin} * length};
}

std::uint16_t ToHalf(float value) {
    const auto bits = std::bit_cast<std::uint32_t>(value);
    const int exponent = static_cast<int>(bits >> 23 & 255) - 112;
    const std::uint32_t sign = bits >> 16 & 0x8000;
    return static_cast<std::uint16_t>(
        exponent <= 0 ? sign : sign | static_cast<std::uint32_t>(exponent) << 10 | (bits >> 13 & 0x3FF));
}

std::uint8_t ToByte(float share) { return static_cast<std::uint8_t>(Clamp01(share) * 255.0f + 0.5f); }

// 0 where it rains much, 1 in the desert.
float GetDryness(Vector2 place) {
    const auto near = [place](float x, float y, float reach) {
        return std::exp(-(place - Vector2{x, y}).SquareLength() / (reach * reach));
    };
    return Clamp01(0.28f + 0.95f * near(-75, 485, 120) + 0.5f * near(-90, 385, 70) + 0.30f * near(65, 220, 90) -
                   0.3f * near(395, 400, 150) - 0.3f * near(60, 20, 70) - 0.2f * near(250, 250, 90));
}

} // namespace

CountryLand::CountryLand(const CountryPlan& plan)
    : _area(GetDrawnArea(plan.area)), _unit(0.84f * plan.detail), _cell(0.62f * _unit) {
    _width = CeilToInt(_area.GetSize().x / _cell) + 1;
    _height = CeilToInt(_area.GetSize().y / _cell) + 1;
    _area.max = _area.min + Vector2{static_cast<float>(_width - 1), static_cast<float>(_height - 1)} * _cell;
    FillShore(plan.coasts);
    std::vector<Line> ways;
    for (const CountryRoad& road : plan.roads) {
        ways.push_back(road.way);
    }
    _roads = MeasureFrom(ways, wayReach * _unit);
    _rivers = MeasureFrom(plan.rivers, riverReach * _unit);
    RaiseHills(plan.hills);
    ShapeGround();
    for (const world::MapCity& city : plan.cities) {
        LevelTown(city.place, plan.GetTownRadius(city));
    }
    FindStates(plan.states);
    MeasureBorders();
}

// --- The grid ---

Vector2 CountryLand::GetPlace(int x, int y) const {
    return _area.min + Vector2{static_cast<float>(x), static_cast<float>(y)} * _cell;
}

float CountryLand::Read(const Grid& grid, Vector2 place) const {
    const Vector2 at = (place - _area.min) / _cell;
    const int x = Clamp(FloorToInt(at.x), 0, _width - 2);
    const int y = Clamp(FloorToInt(at.y), 0, _height - 2);
    const float u = Clamp01(at.x - static_cast<float>(x));
    const float v = Clamp01(at.y - static_cast<float>(y));
    const std::size_t i = GetIndex(x, y);
    const auto above = i + static_cast<std::size_t>(_width);
    return LerpUnclamped(LerpUnclamped(grid[i], grid[i + 1], u), LerpUnclamped(grid[above], grid[above + 1], u), v);
}

void CountryLand::ForEachCell(const std::function<void(std::size_t, Vector2)>& fill) const {
    constexpr std::size_t rows = 16;
    ParallelFor(static_cast<std::size_t>(_height), rows, [&](std::size_t first, std::size_t end) {
        for (auto y = static_cast<int>(first); y < static_cast<int>(end); ++y) {
            for (int x = 0; x < _width; ++x) {
                fill(GetIndex(x, y), GetPlace(x, y));
            }
        }
    });
}

void CountryLand::Stamp(Grid& grid, Rows rows, const Line& line, float reach, bool isClosed) const {
    const std::size_t pieces = isClosed ? line.size() : line.size() - 1;
    for (std::size_t piece = 0; piece < pieces; ++piece) {
        const Vector2 a = line[piece];
        const Vector2 b = line[(piece + 1) % line.size()];
        const auto toCell = [this](float value, float origin) { return (value - origin) / _cell; };
        const int left = std::max(0, FloorToInt(toCell(std::min(a.x, b.x) - reach, _area.min.x)));
        const int right = std::min(_width - 1, CeilToInt(toCell(std::max(a.x, b.x) + reach, _area.min.x)));
        const int bottom = std::max(rows.first, FloorToInt(toCell(std::min(a.y, b.y) - reach, _area.min.y)));
        const int top = std::min(rows.end - 1, CeilToInt(toCell(std::max(a.y, b.y) + reach, _area.min.y)));
        const Vector2 way = b - a;
        const float inverse = 1.0f / std::max(way.SquareLength(), 1e-6f);
        for (int y = bottom; y <= top; ++y) {
            for (int x = left; x <= right; ++x) {
                const Vector2 from = GetPlace(x, y) - a;
                const float away = (from - way * Clamp01(Dot(from, way) * inverse)).Length();
                float& cell = grid[GetIndex(x, y)];
                cell = std::min(cell, away);
            }
        }
    }
}

CountryLand::Grid CountryLand::MeasureFrom(const std::vector<Line>& lines, float reach, bool areClosed) const {
    Grid grid(static_cast<std::size_t>(_width * _height), reach);
    ParallelFor(static_cast<std::size_t>(_height), 64, [&](std::size_t first, std::size_t end) {
        for (const Line& line : lines) {
            Stamp(grid, {static_cast<int>(first), static_cast<int>(end)}, line, reach, areClosed);
        }
    });
    return grid;
}

// --- Land and sea ---

void CountryLand::FillShore(const std::vector<Line>& coasts) {
    const float reach = shoreReach * _unit;
    _shore = MeasureFrom(coasts, reach, true);
    std::vector<std::uint8_t> isLand(_shore.size(), 0);
    for (const Line& coast : coasts) {

        std::vector<float> crossings; // of one row with the coast: land lies between each two
        for (int y = 0; y < _height; ++y) {
            const float height = GetPlace(0, y).y + 1e-3f;
            crossings.clear();
            for (std::size_t i = 0; i < coast.size(); ++i) {
                const Vector2 a = coast[i];
                const Vector2 b = coast[(i + 1) % coast.size()];
                if ((a.y > height) != (b.y > height)) {
                    crossings.push_back(a.x + (b.x - a.x) * (height - a.y) / (b.y - a.y));
                }
            }
            std::ranges::sort(crossings);
            for (std::size_t i = 0; i + 1 < crossings.size(); i += 2) {
                const int from = std::max(0, CeilToInt((crossings[i] - _area.min.x) / _cell));
                const int to = std::min(_width - 1, FloorToInt((crossings[i + 1] - _area.min.x) / _cell));
                for (int x = from; x <= to; ++x) {
                    isLand[GetIndex(x, y)] = 1;
                }
            }
        }
    }
    for (std::size_t i = 0; i < _shore.size(); ++i) {
        _shore[i] *= isLand[i] ? 1.0f : -1.0f;
    }
}

// --- Heights and woods ---

void CountryLand::RaiseHills(const std::vector<Ridge>& hills) {
    _heights.assign(_shore.size(), 0.0f);
    _woods.assign(_shore.size(), 0.0f);
    for (const Ridge& ridge : hills) {
        const HillRange& range = ridge.range;
        const float reach = range.width * 2.2f;
        const Grid away = MeasureFrom({ridge.line}, reach);
        ForEachCell([&](std::size_t i, Vector2) {
            if (away[i] < reach) {
                const float share = away[i] / range.width;
                const float rise = std::exp(-share * share * 1.4f);
                const float height = range.height * rise;
                _heights[i] = std::max(_heights[i], height) + 0.25f * std::min(_heights[i], height);
                _woods[i] = std::max(_woods[i], range.woods * rise);
            }
        });
    }
}

// Sharp ridges with valleys between them, rolling land below, groves on it.
void CountryLand::ShapeGround() {
    const auto fold = [](Vector2 place, int octaves, std::uint32_t seed) {
        return 1.0f - std::abs(FractalNoise(place, octaves, seed) * 2.0f - 1.0f) * 1.9f;
    };
    ForEachCell([&](std::size_t i, Vector2 place) {
        if (_shore[i] <= 0.0f) {
            _heights[i] = -0.35f * std::min(1.0f, -_shore[i]);
            _woods[i] = 0.0f;
            return;
        }
        const float hills =
            _heights[i] > 0.02f
                ? _heights[i] * (0.55f + 0.55f * fold(place * 0.13f, 3, 11) + 0.16f * fold(place * 0.37f, 2, 17))
                : 0.0f;
        const float rolling = 0.55f * FractalNoise(place * 0.05f, 3, 23) + 0.12f * FractalNoise(place * 0.4f, 2, 29);
        const float coast = std::min(1.0f, _shore[i] / 5.0f);
        _heights[i] = 0.06f + coast * (rolling + std::max(0.0f, hills));
        const float groves =
            SmoothStep(0.0f, 0.75f, (FractalNoise(place * 0.085f, 3, 37) - 0.60f) / 0.12f) * (1.0f - GetDryness(place));
        _woods[i] =
            Clamp01(groves * coast + _woods[i] * 1.5f - 0.25f + 0.7f * (FractalNoise(place * 0.16f, 3, 31) - 0.5f));
    });
}

// Towns stand on even ground.
void CountryLand::LevelTown(Vector2 middle, float radius) {
    const float level = GetHeight(middle);
    const float reach = radius * 1.9f;
    const int steps = CeilToInt(reach / _cell);
    const int middleX = RoundToInt((middle.x - _area.min.x) / _cell);
    const int middleY = RoundToInt((middle.y - _area.min.y) / _cell);
    for (int y = std::max(0, middleY - steps); y <= std::min(_height - 1, middleY + steps); ++y) {
        for (int x = std::max(0, middleX - steps); x <= std::min(_width - 1, middleX + steps); ++x) {
            const std::size_t i = GetIndex(x, y);
            if (_shore[i] > 0.0f) {
                const float away = (Distance(GetPlace(x, y), middle) - radius) / (reach - radius);
                const float share = SmoothStep(1.0f, 0.0f, away);
                _heights[i] = LerpUnclamped(_heights[i], level, share);
                _woods[i] *= 1.0f - share;
            }
        }
    }
}

// --- States ---

void CountryLand::FindStates(const std::vector<StatePlace>& places) {
    _states.assign(_shore.size(), 0);
    ForEachCell([&](std::size_t i, Vector2 place) {
        constexpr float winding = 13.0f;
        const Vector2 drawn =
            place +
            Vector2{FractalNoise(place * 0.11f, 3, 41) - 0.5f, FractalNoise(place * 0.11f, 3, 43) - 0.5f} * winding;
        float nearest = 1e9f;
        for (const StatePlace& state : places) {
            const float away = (state.place - drawn).SquareLength();
            if (away < nearest) {
                nearest = away;
                _states[i] = static_cast<std::uint8_t>(state.state);
            }
        }
    });
}

// Two passes over the grid carry the distance from the nearest border, and what lies beyond it, from cell to cell.
void CountryLand::MeasureBorders() {
    _neighbours = _states;
    _borders.assign(_shore.size(), borderReach * _unit);
    const auto take = [this](std::size_t i, int x, int y, float way) {
        if (x < 0 || y < 0 || x >= _width || y >= _height) {
            return;
        }
        const std::size_t from = GetIndex(x, y);
        const bool isOther = _states[from] != _states[i];
        const float away = isOther ? way * 0.5f : _borders[from] + way;
        if (away < _borders[i]) {
            _borders[i] = away;
            _neighbours[i] = isOther ? _states[from] : _neighbours[from];
        }
    };
    const float slant = _cell * 1.41f;
    for (int y = 0; y < _height; ++y) {
        for (int x = 0; x < _width; ++x) {
            const std::size_t i = GetIndex(x, y);
            take(i, x - 1, y, _cell);
            take(i, x, y - 1, _cell);
            take(i, x - 1, y - 1, slant);
            take(i, x + 1, y - 1, slant);
        }
    }
    for (int y = _height - 1; y >= 0; --y) {
        for (int x = _width - 1; x >= 0; --x) {
            const std::size_t i = GetIndex(x, y);
            take(i, x + 1, y, _cell);
            take(i, x, y + 1, _cell);
            take(i, x + 1, y + 1, slant);
            take(i, x - 1, y + 1, slant);
        }
    }
}

StateID CountryLand::GetState(Vector2 place) const {
    const int x = Clamp(RoundToInt((place.x - _area.min.x) / _cell), 0, _width - 1);
    const int y = Clamp(RoundToInt((place.y - _area.min.y) / _cell), 0, _height - 1);
    return static_cast<StateID>(_states[GetIndex(x, y)]);
}

// --- What is drawn ---

// How much of the sun the hills leave, which stands on the left of the map.
float CountryLand::GetSunShare(Vector2 place) const {
    const Vector2 towardsSun = Vector2{-0.956f, -0.292f} * (1.95f * _cell);
    const float rise = 0.74f * 1.95f * _cell;
    const float start = std::max(0.0f, GetHeight(place)) + 0.12f;
    float share = 1.0f;
    for (int step = 1; step <= 14; ++step) {
        const auto far = static_cast<float>(step);
        const float over = std::max(0.0f, GetHeight(place + towardsSun * far)) - start - rise * far;
        share = std::min(share, 1.0f - over / (0.25f + 0.12f * far));
    }
    return Clamp01(share);
}

MeshData CountryLand::MakeMesh() const {
    constexpr int pieces = 255; // each way
    constexpr auto row = static_cast<std::uint32_t>(pieces + 1);
    MeshData mesh;
    mesh.vertices.resize(static_cast<std::size_t>(row) * row);
    const Vector2 step = _area.GetSize() / static_cast<float>(pieces);
    ParallelFor(row, 16, [&](std::size_t first, std::size_t end) {
        for (auto y = static_cast<int>(first); y < static_cast<int>(end); ++y) {
            for (int x = 0; x <= pieces; ++x) {
                const Vector2 place = _area.min + Vector2{static_cast<float>(x), static_cast<float>(y)} * step;
                const float sun = GetSunShare(place);
                // The outermost cells reach far beyond the picture.
                const auto stretch = [](int i) { return i == 0 ? -1.0f : i == pieces ? 1.0f : 0.0f; };
                const Vector2 far = Vector2{stretch(x), stretch(y)} * (4000.0f * _cell);
                mesh.vertices[static_cast<std::size_t>(y) * row + static_cast<std::size_t>(x)] = {
                    .position = {place.x + far.x, GetHeight(place), place.y + far.y},
                    .color = {sun, GetDryness(place), sun, 1.0f}};
            }
        }
    });
    for (std::uint32_t y = 0; y < pieces; ++y) {
        for (std::uint32_t x = 0; x < pieces; ++x) {
            const std::uint32_t corner = y * row + x;
            mesh.AddTriangle(corner, corner + row, corner + row + 1);
            mesh.AddTriangle(corner, corner + row + 1, corner + 1);
        }
    }
    mesh.RecalculateNormals();
    return mesh;
}

std::shared_ptr<Texture> CountryLand::PaintLand() const {
    std::vector<std::uint16_t> pixels(_shore.size() * 4); // half floats: coasts stay smooth from near
    ForEachCell([&](std::size_t i, Vector2 place) {
        const Vector3 normal =
            Vector3{GetHeight(place - Vector2{_cell, 0}) - GetHeight(place + Vector2{_cell, 0}), 2.0f * _cell,
                    GetHeight(place - Vector2{0, _cell}) - GetHeight(place + Vector2{0, _cell})}
                .Normalized();
        pixels[i * 4] = ToHalf(normal.x);
        pixels[i * 4 + 1] = ToHalf(normal.z);
        pixels[i * 4 + 2] = ToHalf(_woods[i]);
        pixels[i * 4 + 3] = ToHalf(_shore[i] / _unit);
    });
    std::shared_ptr<Texture> texture = Texture::Create(
        _width, _height,
        {.format = TextureFormat::Rgba16F, .isSrgb = false, .hasMips = false, .wrap = TextureWrap::Clamp});
    texture->UploadRaw(std::as_bytes(std::span(pixels)));
    return texture;
}

std::shared_ptr<Texture> CountryLand::PaintWays() const {
    Picture picture{_width, _height, std::vector<std::uint8_t>(_shore.size() * 4)};
    ForEachCell([&](std::size_t i, Vector2) {
        picture.rgba[i * 4] = ToByte(_roads[i] / (wayReach * _unit));
        picture.rgba[i * 4 + 1] = ToByte(std::sqrt(_rivers[i] / (riverReach * _unit)));
        picture.rgba[i * 4 + 2] = ToByte(_borders[i] / (borderReach * _unit));
        picture.rgba[i * 4 + 3] = 255;
    });
    return Texture::FromPicture(picture, {.isSrgb = false, .hasMips = false, .wrap = TextureWrap::Clamp});
}

std::shared_ptr<Texture> CountryLand::PaintStates() const {
    std::vector<std::uint8_t> pixels(_shore.size() * 2);
    for (std::size_t i = 0; i < _shore.size(); ++i) {
        pixels[i * 2] = _states[i];
        pixels[i * 2 + 1] = _neighbours[i];
    }
    std::shared_ptr<Texture> texture = Texture::Create(_width, _height,
                                                       {.format = TextureFormat::Rg8,
                                                        .isSrgb = false,
                                                        .hasMips = false,
                                                        .filter = TextureFilter::Nearest,
                                                        .wrap = TextureWrap::Clamp});
    texture->UploadRaw(std::as_bytes(std::span(pixels)));
    return texture;
}

} // namespace country
