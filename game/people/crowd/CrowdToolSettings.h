#pragma once
// CrowdToolSettings: what authors' tools remember between two uses: which characters to bake with which clips, and
// where to put a crowd for a look at it.

#include "game/people/crowd/GPUAnimationData.h"

namespace people {

class CrowdToolSettings : public engine::DataAsset {
    DATA_ASSET(CrowdToolSettings, DataAsset)

public:
    // --- Baking ---
    std::vector<std::string> bakePrefabs; // paths of character templates
    std::vector<std::string> bakeClips;
    std::vector<HumanBone> socketBones;
    std::vector<std::string> socketClipSelections;
    int bakeFPS = 10;
    std::vector<int> bakeClipFPS;
    std::vector<std::string> bakeClipArchetype;
    std::vector<std::string> bakePrefabArchetype;
    std::string bakeOutputDir = "content/CorvaneGames/GPUAnimator/Baked";
    std::string bakePrefabFolder = "content/People/Common/Characters";
    std::string bakeClipFolder = "content/People/Common/Animations";
    bool pruneFingers = true;
    bool pruneToes = true;
    bool groundClips = true;
    bool shareRotations = true;

    // --- A crowd to look at ---
    std::vector<std::string> populatePrefabs;
    std::string populateAutoFolder = "content/CorvaneGames/GPUAnimator/Baked";
    int populateCount = 160;
    float areaWidth = 20.0f; // metres
    float areaDepth = 10.0f;
    float minSpacing = 1.0f;
    std::string parentName = "CrowdRoot";

    // --- Checks ---
    std::vector<std::string> validateTargets;
    std::string validateFolder = "content/People/Common/Characters";
    std::string genericRootBoneName;

    FIELDS(bakePrefabs, bakeClips, socketBones, socketClipSelections, bakeFPS, bakeClipFPS, bakeClipArchetype,
           bakePrefabArchetype, bakeOutputDir, bakePrefabFolder, bakeClipFolder, pruneFingers, pruneToes, groundClips,
           shareRotations, populatePrefabs, populateAutoFolder, populateCount, areaWidth, areaDepth, minSpacing,
           parentName, validateTargets, validateFolder, genericRootBoneName)
};

} // namespace people
