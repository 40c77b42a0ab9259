/*
 * Paints the land on the horizon into a block of pixels, in the background if asked through a
 * HorizonLandBake, which later turns them into a texture.
 */
#include "game/sky/land/HorizonLandGenerator.h"

#include "engine/core/Workers.h"
#include "game/sky/land/HorizonLandRaster.h"
#include "game/sky/land/LandNoise.h"

namespace sky {

std::vector<std::byte> HorizonLandGenerator::Paint(int seed, bool hasPalms) {
    const HorizonLandPlan plan(seed, hasPalms);
    const HorizonLandRaster raster(plan);
    std::vector<std::byte> pixels(landWidth * landHeight * 4);
    // The threads share one block without a lock, as each column is painted by only one of them.
    engine::ParallelFor(landWidth, 64, [&](std::size_t first, std::size_t end) {
        for (std::size_t x = first; x < end; ++x) {
            raster.PaintColumn(static_cast<int>(x), pixels);
        }
    });
    return pixels;
}

HorizonLandBake::HorizonLandBake(int seed, bool hasPalms)
    : _pixels(engine::BeginInBackground([=] { return HorizonLandGenerator::Paint(seed, hasPalms); })) {}

bool HorizonLandBake::IsCompleted() const {
    // Waiting for zero seconds only asks for the state and doesn't hold up the caller.
    return _pixels.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
}

std::shared_ptr<engine::Texture> HorizonLandBake::CreateTexture() const {
    auto texture = engine::Texture::Create(landWidth, landHeight, {.isSrgb = false, .hasMips = false});
    // If the painting isn't completed, `get` waits for it here, so ask IsCompleted first where a
    // frame must not stall.
    texture->UploadRaw(_pixels.get());
    return texture;
}

} // namespace sky
