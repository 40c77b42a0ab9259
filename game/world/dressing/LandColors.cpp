#include "game/world/dressing/LandColors.h"

#include "engine/render/ShaderValues.h"
#include "game/world/tiles/TileDescription.h"

#include <algorithm>
#include <limits>

namespace world {

using engine::Color;

namespace {

constexpr int layerCount = 4;

struct Area {
    TerrainCell low{}, high{};
    int GetWidth() const { return high.x - low.x + 1; }
    int GetHeight() const { return high.y - low.y + 1; }
};

Area FindArea(std::span<const LandTile> tiles) {
    constexpr int around = 3; // beyond it nothing is laid
    Area area{tiles.front().cell, tiles.front().cell};
    for (const LandTile& tile : tiles) {
        area.low = {std::min(area.low.x, tile.cell.x), std::min(area.low.y, tile.cell.y)};
        area.high = {std::max(area.high.x, tile.cell.x), std::max(area.high.y, tile.cell.y)};
    }
    return {area.low + TerrainCell{-around, -around}, area.high + TerrainCell{around, around}};
}

// The mean of those around the cell, the nearest ones above all: so land between two stretches of a winding road has
// something of both.
TerrainTextures Blend(std::span<const LandTile> tiles, TerrainCell cell) {
    Color sums[layerCount];
    std::ranges::fill(sums, Color::Clear());
    float weights = 0.0f;
    for (const LandTile& tile : tiles) {
        const auto x = static_cast<float>(tile.cell.x - cell.x), y = static_cast<float>(tile.cell.y - cell.y);
        const float distance = x * x + y * y;
        if (distance == 0) {
            return tile.textures;
        }
        const float weight = 1.0f / (distance * distance * distance);
        weights += weight;
        const Color colors[layerCount]{tile.textures.soil.WithAlpha(tile.textures.bleached),
                                       tile.textures.turf.WithAlpha(tile.textures.grass), tile.textures.crops,
                                       tile.textures.harvest};
        for (int i = 0; i < layerCount; ++i) {
            sums[i] = sums[i] + colors[i] * weight;
        }
    }
    const float share = 1.0f / weights;
    return {sums[0] * share, sums[1] * share, sums[2] * share, sums[3] * share, sums[1].a * share, sums[0].a * share};
}

} // namespace

void ShowLandColors(std::span<const LandTile> tiles) {
    engine::ShaderValues& values = engine::ShaderGlobals::Get();
    if (tiles.empty()) {
        values.SetVector("_LandArea", engine::Vector4{});
        return;
    }
    const Area area = FindArea(tiles);
    const int width = area.GetWidth(), height = area.GetHeight();
    engine::Picture pictures[layerCount];
    std::ranges::fill(pictures, engine::Picture::Filled(width, height, Color::White()));
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            const TerrainTextures textures = Blend(tiles, area.low + TerrainCell{x, y});
            pictures[0].SetPixel(x, y, textures.soil.WithAlpha(textures.bleached));
            pictures[1].SetPixel(x, y, textures.turf.WithAlpha(textures.grass));
            pictures[2].SetPixel(x, y, textures.crops);
            pictures[3].SetPixel(x, y, textures.harvest);
        }
    }
    const auto texture = engine::Texture::Create(
        width, height, {.layers = layerCount, .hasMips = false, .wrap = engine::TextureWrap::Clamp});
    for (int layer = 0; layer < layerCount; ++layer) {
        texture->Upload(pictures[layer], layer);
    }
    // The middle of a pixel lies in the middle of its tile.
    const float across = 1.0f / (tileSize * static_cast<float>(width));
    const float up = 1.0f / (tileSize * static_cast<float>(height));
    values.SetTexture("_LandColors", texture);
    values.SetVector("_LandArea",
                     engine::Vector4{across, up, (0.5f - static_cast<float>(area.low.x)) / static_cast<float>(width),
                                     (0.5f - static_cast<float>(area.low.y)) / static_cast<float>(height)});
}

} // namespace world
