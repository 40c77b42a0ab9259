#pragma once
// PerfSceneCensus: counts once what the loaded scenes have to draw: what stands in view, which materials and shaders it
// has, and what could be drawn together. An estimate from the scenes' objects: what code draws each frame by itself, as
// crowds and forests, isn't in it.

#include "engine/core/DateTime.h"
#include "engine/core/Enum.h"
#include "engine/render/Camera.h"

#include <cstdint>
#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

namespace devtools {

GAME_ENUM(CensusQueue, int, Opaque, AlphaTest, Transparent)

struct CensusMaterial {
    static constexpr int mostExamples = 8;

    std::string name;
    std::string shader;
    bool instancing = false;
    int renderQueue = 0;
    CensusQueue queue = CensusQueue::Opaque;
    int renderers = 0; // that have it in their first slot
    int submeshes = 0; // slots
    int visible = 0;   // draws by the camera
    int shadowOnly = 0;
    std::vector<std::string> exampleObjects; // of the shadows; empty when there are more than eight
    int propertyBlockRenderers = 0;          // draws with overrides

    bool AllUsePropertyBlock() const { return visible >= 1 && propertyBlockRenderers >= visible; }
};

struct CensusShader {
    std::string name;
    int materials = 0;
    int visibleSubmissions = 0;
    int visibleMaterials = 0;
    std::vector<std::string> materialNames;  // at most 32
    std::vector<std::string> exampleObjects; // at most 8, of one that can't draw
    bool cannotRender = false;
    std::string lightModes; // tags of its passes

    bool IsPipelineShader() const { return name.find("Pipeline") != std::string::npos; }
};

// Draws of the same thing: what instancing can make one of.
struct CensusInstanceGroup {
    std::string meshName;
    std::string materialName;
    std::string shaderName;
    int submeshIndex = 0;
    int visible = 0;
    int vertsEach = 0;
    bool instancingEnabled = false;
    int propertyBlockUsers = 0;
    bool skinned = false;

    int CallsWhenInstanced() const;
    bool IsInstanceable() const { return !skinned && visible > 1; }
    int Collapsible() const { return IsInstanceable() ? visible - CallsWhenInstanced() : 0; }
};

struct CensusLayer {
    int index = 0;
    std::string name;
    int renderers = 0;
    int submissions = 0;
    int shadowOnly = 0;
    std::int64_t vertices = 0;
    // Metres from the camera.
    float nearest = 0.0f;
    float p50 = 0.0f;
    float p90 = 0.0f;
    float farthest = 0.0f;
    std::vector<float> distances; // while counting

    bool HasAnything() const { return renderers >= 1 || shadowOnly > 0; }
};

struct CensusResult {
    engine::DateTime captured;
    double captureMs = 0.0;
    std::string sceneName;
    int loadedScenes = 0;
    std::string qualityName;
    int qualityIndex = 0;
    std::string cameraName; // empty without one: then everything counts as seen
    std::string deviceModel;
    std::string graphicsApi;

    int totalRenderers = 0;
    int meshRenderers = 0;
    int skinnedRenderers = 0;
    int particleRenderers = 0;
    int otherRenderers = 0;
    int visibleRenderers = 0;
    int visibleSubmeshes = 0;
    int canCastShadows = 0;
    int shadowOnlyRenderers = 0;
    int shadowOnlySubmeshes = 0;
    std::int64_t visibleVertices = 0;
    int propertyBlockUsers = 0;
    int missingLodGroup = 0;
    int markedStatic = 0;
    int heavyMeshes = 0;

    int lightsEnabled = 0;
    int dirLights = 0;
    int pointLights = 0;
    int spotLights = 0;
    int otherLights = 0;
    int realtimeLights = 0;
    int mixedLights = 0;
    int bakedLights = 0;
    int shadowCastingLights = 0;
    int realtimeShadowedAdditional = 0;
    int lightsAffectingView = 0;
    int additionalLightsPerObjectLimit = -1; // unknown

    int camerasEnabled = 0;
    std::vector<std::string> cameraNames;
    float cameraFarClip = 0.0f;
    std::vector<CensusLayer> layers;
    int opaqueSubmissions = 0;
    int alphaTestSubmissions = 0;
    int transparentSubmissions = 0;
    int particleSystems = 0;
    int particleMaxTotal = 0;

    // The costliest first.
    std::vector<CensusMaterial> materials;
    std::vector<CensusShader> shaders;
    std::vector<CensusInstanceGroup> instanceGroups;

    bool IsCulled() const { return !cameraName.empty(); }
    int CollapsibleByMeshAndMaterial() const;
    int RepeatedByMaterialOnly() const;
    int InstancedVisibleMaterials() const;
    int DistinctVisibleMaterials() const;
    int RepeatedDraws(int topN) const;

    std::string ToReport() const;
};

class PerfSceneCensus {
public:
    // Without a camera, by the main one.
    static CensusResult Analyze(engine::Ref<engine::Camera> camera = nullptr);
    static std::string Capture(engine::Ref<engine::Camera> camera = nullptr) { return Analyze(camera).ToReport(); }
    // Beside the recorded tables. An empty path, and a warning in the log, when it can't be written.
    static std::filesystem::path WriteReport(engine::Ref<engine::Camera> camera = nullptr);

    static std::string GetQualityName(); // of the player's level, with what the machine is capable of
    // By the tags of its passes: whether the renderer has a use for any of them.
    static void ClassifyShader(CensusShader& shader, const std::vector<std::string>& lightModes);
};

} // namespace devtools
