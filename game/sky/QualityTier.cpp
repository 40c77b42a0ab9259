#include "game/sky/QualityTier.h"

#include "engine/maths/Maths.h"

#include <bit>

namespace sky {

using engine::Clamp;

DATA_ASSET_CODE(QualityTier)

bool QualityTier::IsSupportedBy(int shaderLevel, int graphicsMemoryMB) const {
    return !excludeFromAutoDetect && shaderLevel >= minShaderLevel && graphicsMemoryMB >= minGraphicsMemoryMB;
}

int QualityTier::ToNearestPowerOfTwo(int value) {
    const int above = static_cast<int>(std::bit_ceil(static_cast<unsigned>(value)));
    return value - above / 2 < above - value ? above / 2 : above;
}

void QualityTier::Validate() {
    gpuBudgetMs = std::max(gpuBudgetMs, 0.1f);
    slowUpdateInterval = Clamp(slowUpdateInterval, 0, 8);
    minGraphicsMemoryMB = std::max(minGraphicsMemoryMB, 0);
    renderScale = Clamp(renderScale, 0.5f, 1.0f);
    cloudSteps = Clamp(cloudSteps, 8, 192);
    cloudResolutionDivisor = Clamp(cloudResolutionDivisor, 1, 8);
    reflectionCubeSize = ToNearestPowerOfTwo(Clamp(reflectionCubeSize, 16, 512));
    starCubeSize = ToNearestPowerOfTwo(Clamp(starCubeSize, 32, 2048));
    precipitationParticleBudget = Clamp(precipitationParticleBudget, 0, 20000);
    precipitationVolumeExtent = Clamp(precipitationVolumeExtent, 2.0f, 60.0f);
}

} // namespace sky
