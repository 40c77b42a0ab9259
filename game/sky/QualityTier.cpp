/*
 * Brings four numbers of a quality within their limits once it is loaded, so that a
 * cloudResolutionDivisor of 0, for example, becomes 1.
 */
#include "game/sky/QualityTier.h"

#include "engine/maths/Maths.h"

namespace sky {

using engine::Clamp;

DATA_ASSET_CODE(QualityTier)

void QualityTier::Validate() {
    slowUpdateInterval = Clamp(slowUpdateInterval, 0, 8);
    cloudResolutionDivisor = Clamp(cloudResolutionDivisor, 1, 8);
    precipitationParticleBudget = Clamp(precipitationParticleBudget, 0, 20000);
    precipitationVolumeExtent = Clamp(precipitationVolumeExtent, 2.0f, 60.0f);
}

} // namespace sky
