#include "game/rendering/RideQuality.h"

#include "game/foundation/device/PostFxTierController.h"
#include "game/rendering/AdaptivePerformanceController.h"
#include "game/rendering/MobileSSAOFeature.h"

using engine::Ref;
using engine::SceneObject;
using foundation::PipelineFx;
using foundation::PostFxTier;

namespace rendering {

// The best quality shows the light of lamps and of the low sun as an eye would see it.
static void AddPostEffects(SceneObject& parent) {
    SceneObject& lens = parent.AddChild("Lens");
    auto& volume = lens.AddComponent<foundation::PostFxVolume>();
    volume.profile = std::make_shared<foundation::PostFxProfile>();
    volume.profile->effects = {{PipelineFx::Bloom, {.strength = 0.25f}}, {PipelineFx::Vignette, {.strength = 0.12f}}};
    auto& controller = lens.AddComponent<foundation::PostFxTierController>();
    controller.pipelineVolume = &volume;
    controller.pipelineGates = {{PipelineFx::Bloom, PostFxTier::UltraHigh},
                                {PipelineFx::Vignette, PostFxTier::UltraHigh}};
}

void AddRideQuality(SceneObject& scene, Ref<traffic::TrafficSpawnSystem> vehicles,
                    Ref<traffic::TrafficSpawnSystem> people) {
    SceneObject& quality = scene.AddChild("Quality");
    auto& controller = quality.AddComponent<AdaptivePerformanceController>();
    controller._vehicleSpawnSystem = vehicles;
    controller._pedSpawnSystem = people;
    quality.AddComponent<MobileSSAOFeature>();
    AddPostEffects(quality);
}

} // namespace rendering
