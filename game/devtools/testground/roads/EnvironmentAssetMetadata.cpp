/*
 * Two setters store values as they are given, and each overwrites its own group of fields, so new
 * measurements leave the status and the time of the last validation as they were.
 */
#include "game/devtools/testground/roads/EnvironmentAssetMetadata.h"

namespace devtools {

DATA_ASSET_CODE(EnvironmentAssetMetadata)

void EnvironmentAssetMetadata::SetMeasurements(int levels, int materials, std::int64_t triangles,
                                               std::int64_t textureBytes) {
    lodCount = levels;
    materialCount = materials;
    triangleCountLod0 = triangles;
    estimatedTextureBytes = textureBytes;
}

void EnvironmentAssetMetadata::SetStatus(AssetStatus newStatus, std::string validatedAt) {
    lastValidationUtc = std::move(validatedAt);
    status = newStatus;
}

} // namespace devtools
