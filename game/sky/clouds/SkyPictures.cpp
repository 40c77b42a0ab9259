/*
 * Starts the painting of the sky's textures in the background when the first camera with a sky is
 * drawn, and sets them as global shader values once they are ready. Until then each such picture
 * asks again and goes on without them.
 */
#include "game/sky/clouds/SkyPictures.h"

#include "engine/core/FrameBudget.h"
#include "engine/core/Workers.h"
#include "engine/render/Camera.h"
#include "engine/render/ShaderValues.h"
#include "game/sky/clouds/CloudBands.h"
#include "game/sky/clouds/HighSky.h"

#include <chrono>
#include <future>

namespace sky {

namespace {

// The initialisers do the painting, one after the other, so making one of these is the whole job.
struct Pictures {
    CloudBands bands = CloudBands::Paint();
    std::shared_ptr<engine::Texture> veil = PaintHighClouds();
    std::shared_ptr<engine::Texture> stars = PaintStars();
};

std::shared_future<std::shared_ptr<Pictures>> BeginPainting() {
    return engine::BeginInBackground([] { return std::make_shared<Pictures>(); });
}

void Show(const engine::Camera& camera) {
    if (camera.clear != engine::CameraClear::Sky) {
        return;
    }
    static const auto painting = BeginPainting();
    // Without a player the picture waits for it, so that each run shows the same.
    const auto patience = std::chrono::seconds(engine::FrameBudget::HasLimit() ? 0 : 3600);
    engine::ShaderValues& globals = engine::ShaderGlobals::Get();
    // Once the textures are set this returns before it asks the future. With a frame limit the
    // wait is zero seconds and only looks whether it is done.
    if (globals.Has("_HeapTex") || painting.wait_for(patience) != std::future_status::ready) {
        return;
    }
    const Pictures& pictures = *painting.get();
    globals.SetTexture("_HeapTex", pictures.bands.heaps);
    globals.SetTexture("_TowerTex", pictures.bands.towers);
    globals.SetTexture("_VeilTex", pictures.veil);
    globals.SetTexture("_StarTex", pictures.stars);
    globals.SetFloat("_HasClouds", 1.0f);
}

} // namespace

void SkyPictures::ShowInAllPictures() {
    // Being static, the token adds Show only once, however often this is called, and is kept until
    // the program ends.
    [[maybe_unused]] static const engine::Token token = engine::Camera::OnBeforeAny.Add(Show);
}

} // namespace sky
