#pragma once
// EnvironmentAssetMetadata: what is known of a model of the surroundings: what it is, what it costs to draw, and what
// its makers think of it. The test page "models" measures them; no ride reads one.

#include "engine/assets/DataAsset.h"
#include "engine/core/Enum.h"

#include <cstdint>
#include <string>

namespace devtools {

GAME_ENUM(EnvironmentAssetCategory, int, Prop, Building, Road, Vegetation, Character, Terrain, Common)
// From how near it is meant to be seen.
GAME_ENUM(QualityTier, int, Background, Standard, Hero)
GAME_ENUM(AssetStatus, int, Incoming, Processing, NeedsArtistFix, NeedsTechnicalReview, Approved, Deprecated)

// What a model is, and how it was made.
struct EnvironmentAssetIdentity {
    std::string assetId = {};
    std::string displayName = {};
    EnvironmentAssetCategory category = EnvironmentAssetCategory::Prop;
    QualityTier qualityTier = QualityTier::Standard;
    std::string profileId = {}; // of the tools that made it ready
    std::int32_t profileVersion = 0;
    std::string sourceModelGuid = {};
    std::string prefabGuid = {};
    std::string biome = {};
    std::string region = {};
    RECORD(EnvironmentAssetIdentity, assetId, displayName, category, qualityTier, profileId, profileVersion,
           sourceModelGuid, prefabGuid, biome, region)
};

class EnvironmentAssetMetadata : public engine::DataAsset {
    DATA_ASSET(EnvironmentAssetMetadata, DataAsset)

public:
    void Populate(EnvironmentAssetIdentity is) { identity = std::move(is); }
    void SetMeasurements(int levels, int materials, std::int64_t triangles, std::int64_t textureBytes);
    void SetStatus(AssetStatus newStatus, std::string validatedAt); // a time in UTC

    EnvironmentAssetIdentity identity;
    AssetStatus status = AssetStatus::Incoming;
    std::int32_t lodCount = 0;
    std::int32_t materialCount = 0;
    std::int64_t triangleCountLod0 = 0; // of the level that is seen from near
    std::int64_t estimatedTextureBytes = 0;
    std::string lastValidationUtc;
    FIELDS(identity, status, lodCount, materialCount, triangleCountLod0, estimatedTextureBytes, lastValidationUtc)
};

} // namespace devtools
