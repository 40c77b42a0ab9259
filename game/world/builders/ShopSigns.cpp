#include "game/world/builders/ShopSigns.h"

#include "game/world/builders/StateBoards.h"
#include "game/world/builders/SurfacePaintings.h"
#include "game/world/builders/Surfaces.h"

namespace world {

static SurfacePainter Paint(const StateLook& look, int layer) {
    SurfacePainter painter(surfacePixels, engine::Color::White(), static_cast<std::uint32_t>(layer) + 1);
    PaintSignBoards(painter, look, layer);
    return painter;
}

std::shared_ptr<engine::Texture> GetShopSignTexture() {
    static const std::shared_ptr<engine::Texture> texture =
        MakeStateBoards({.width = surfacePixels,
                         .height = surfacePixels,
                         .layers = signBoards / boardsPerSignSurface,
                         .textsPerLayer = boardsPerSignSurface,
                         .settings = {.isSrgb = false},
                         .paint = Paint,
                         .write = WriteSign,
                         .wear = 0.07f});
    return texture;
}

} // namespace world
