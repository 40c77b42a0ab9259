/*
 * Packs the drops of all cells into one list of texels, uploads it to a float texture and has one
 * spot drawn per drop into the target. Packing comes first because the number of drops decides how
 * large the texture must be. The texture is replaced when it is too small and otherwise reused
 * from call to call.
 */
#include "game/weatherfx/glass/MobileRainDropRenderer.h"

#include "engine/render/Renderer.h"

#include <algorithm>
#include <bit>

using namespace engine;

namespace weatherfx {

static constexpr int rowLength = 256; // texels

MobileRainDropRenderer::MobileRainDropRenderer() : _material(Material::Create("droplets", "Droplets")) {}

void MobileRainDropRenderer::EnsureCapacity(int required) {
    if (_capacity >= required) {
        return;
    }
    // Rounding up to a power of two spares growing rain a new texture at each step: 300 drops give
    // 512 texels, so 2 rows, and anything from 1 to 256 gives 1 row.
    const int rows = static_cast<int>(std::bit_ceil(static_cast<unsigned>(std::max(required, rowLength)))) / rowLength;
    _dropTexture = Texture::Create(
        rowLength, rows,
        {.format = TextureFormat::Rgba32F, .isSrgb = false, .hasMips = false, .filter = TextureFilter::Nearest});
    _capacity = rowLength * rows;
    _material->values.SetTexture("_DropData", _dropTexture);
}

std::vector<Vector4> MobileRainDropRenderer::PackDrops(const MobileRainSimulation& simulation) {
    std::vector<Vector4> packed;
    const auto places = static_cast<std::size_t>(simulation.GetCapacity());
    for (std::size_t cell = 0; cell < simulation.GetCounts().size(); ++cell) {
        const auto count = static_cast<std::size_t>(simulation.GetCounts()[cell]);
        for (const Droplet& drop : simulation.GetDrops().subspan(cell * places, count)) {
            if (drop.size > 0.0f) {
                packed.push_back({drop.position.x, drop.position.y, drop.size, static_cast<float>(cell)});
            }
        }
    }
    return packed;
}

void MobileRainDropRenderer::Render(const MobileRainSimulation& simulation,
                                    const MobileRainSimulation::Settings& settings, float shapeRandomness,
                                    const std::shared_ptr<Texture>& target) {
    std::vector<Vector4> drops = PackDrops(simulation);
    const int count = static_cast<int>(drops.size());
    EnsureCapacity(count);
    // 257 drops are padded to 512. The count was taken before, so the filler is not drawn.
    drops.resize((drops.size() + rowLength - 1) / rowLength * rowLength); // whole rows
    if (count > 0) {
        _dropTexture->UploadRaw(std::as_bytes(std::span(drops)));
    }
    _material->values.SetVector("_Plane", Vector4{settings.plane.x, settings.plane.y, 0, 0});
    _material->values.SetFloat("_ShapeRandomness", shapeRandomness);
    Renderer::DrawSpotsInto(target, *_material, count);
}

} // namespace weatherfx
