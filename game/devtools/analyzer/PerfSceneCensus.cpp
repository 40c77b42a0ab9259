/*
 * Walks the loaded scenes' renderers, particles, lights and cameras once and turns them into one
 * CensusResult. Analyze builds a Census for a camera, runs its counting steps and then Finish,
 * which moves what was gathered in maps by material, shader and mesh into sorted lists. Counting
 * has to be over by then, since Finish moves the maps' entries out. The functions on CensusResult
 * estimate from these lists how many draws could be saved, and WriteReport puts the report's text
 * into a file.
 */
#include "game/devtools/analyzer/PerfSceneCensus.h"

#include "engine/core/Files.h"
#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/device/Device.h"
#include "engine/render/Light.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Particles.h"
#include "engine/render/SceneLighting.h"
#include "engine/scene/Scene.h"
#include "game/devtools/analyzer/PerfHistory.h"
#include "game/devtools/analyzer/PerfSessionRecorder.h"
#include "game/foundation/Layers.h"
#include "game/foundation/device/DeviceTierManager.h"

#include <algorithm>
#include <array>
#include <chrono>
#include <map>
#include <numeric>
#include <optional>
#include <tuple>

using namespace engine;
using foundation::DeviceTierManager;

namespace devtools {

namespace {

constexpr const char* missingShader = "(missing shader)";

CensusQueue FindQueue(int renderQueue) {
    if (renderQueue < RenderQueue::cutout) {
        return CensusQueue::Opaque;
    }
    return renderQueue < RenderQueue::lastOpaque ? CensusQueue::AlphaTest : CensusQueue::Transparent;
}

// Goes through the scenes once; what it has found is in `result`.
class Census {
public:
    // Without a camera _frustum stays unset, which makes IsSeen accept every box, and the empty
    // cameraName makes IsCulled false in the result.
    explicit Census(const Ref<Camera>& camera) {
        if (camera) {
            _frustum = camera->GetFrustum();
            _eye = camera->GetObject().GetPosition();
            result.cameraFarClip = camera->farClip;
            result.cameraName = camera->GetObject().GetName();
        }
        // The position in _layers is the layer's number, so the counting methods reach a layer by
        // GetLayer() without a search. That needs numbers from 0 to 31 and lasts until
        // FinishLayers moves the used ones out.
        for (int i = 0; i < 32; ++i) {
            const std::string_view name = ToText(static_cast<foundation::Layer>(i));
            _layers[static_cast<std::size_t>(i)].index = i;
            _layers[static_cast<std::size_t>(i)].name = name.empty() ? Format("(unnamed layer {0})", i) : name;
        }
    }

    void CountRenderers();
    void CountParticles();
    void CountLights();
    void CountCameras();
    void Finish();

    CensusResult result;

private:
    using GroupKey = std::tuple<const Mesh*, int, const Material*>;

    bool IsSeen(const Bounds& bounds) const { return !_frustum || IsBoxInside(*_frustum, bounds); }
    void Count(const MeshRenderer& renderer);
    void CountSeen(const MeshRenderer& renderer, const Bounds& bounds, int slots);
    void CountSlot(const MeshRenderer& renderer, int slot, bool isSeen);
    void CountInGroup(const MeshRenderer& renderer, int slot, const Material& material);
    CensusMaterial& FindMaterial(const Material& material);
    void FinishShaders();
    void FinishLayers();

    std::optional<std::array<Plane, 6>> _frustum;
    Vector3 _eye;
    std::array<CensusLayer, 32> _layers;
    std::map<std::string, CensusMaterial> _materials;
    std::map<std::string, CensusShader> _shaders;
    std::map<GroupKey, CensusInstanceGroup> _groups;
};

void Census::CountRenderers() {
    for (const Ref<MeshRenderer>& renderer : Scenes::FindAll<MeshRenderer>()) {
        ++result.totalRenderers;
        if (renderer->IsEnabled()) {
            Count(*renderer);
        }
    }
}

// Counts a renderer for the view first and then for its materials. With the slots {A, none, B} a
// seen renderer adds 3 submeshes but calls CountSlot only for A and B; with no slots at all it
// still adds 1. Outside the view, apart from meshRenderers, only the materials' own submeshes and
// renderers grow.
void Census::Count(const MeshRenderer& renderer) {
    ++result.meshRenderers;
    const Bounds bounds = renderer.GetWorldBounds();
    const bool isSeen = IsSeen(bounds);
    const int slots = std::max(1, static_cast<int>(renderer.materials.size()));
    if (isSeen && renderer.shadowCasting == ShadowCasting::ShadowsOnly) {
        ++result.canCastShadows;
        ++result.shadowOnlyRenderers;
        result.shadowOnlySubmeshes += slots;
        ++_layers[static_cast<std::size_t>(renderer.GetObject().GetLayer())].shadowOnly;
    } else if (isSeen) {
        CountSeen(renderer, bounds, slots);
    }
    for (int slot = 0; slot < static_cast<int>(renderer.materials.size()); ++slot) {
        if (renderer.materials[static_cast<std::size_t>(slot)]) {
            CountSlot(renderer, slot, isSeen);
        }
    }
}

void Census::CountSeen(const MeshRenderer& renderer, const Bounds& bounds, int slots) {
    constexpr int heavy = 5000; // vertices
    const int vertices = renderer.mesh ? renderer.mesh->GetVertexCount() : 0;
    ++result.visibleRenderers;
    result.visibleSubmeshes += slots;
    result.canCastShadows += renderer.shadowCasting != ShadowCasting::Off ? 1 : 0;
    result.propertyBlockUsers += renderer.HasOverrides() ? 1 : 0;
    result.missingLodGroup += renderer.GetObject().GetComponentInParents<LodGroup>(true) ? 0 : 1;
    result.visibleVertices += vertices;
    result.heavyMeshes += vertices > heavy ? 1 : 0;
    CensusLayer& layer = _layers[static_cast<std::size_t>(renderer.GetObject().GetLayer())];
    ++layer.renderers;
    layer.submissions += slots;
    layer.vertices += vertices;
    // Without a camera _eye is no place to measure from, so no distances are kept and FinishLayers
    // leaves the layer's four at 0.
    if (_frustum) {
        layer.distances.push_back((bounds.center - _eye).Length());
    }
}

// Expects a filled slot. FindMaterial has to come before the lookup in _shaders, because it is
// what adds the shader's entry.
void Census::CountSlot(const MeshRenderer& renderer, int slot, bool isSeen) {
    const Material& material = *renderer.materials[static_cast<std::size_t>(slot)];
    const bool isShadow = renderer.shadowCasting == ShadowCasting::ShadowsOnly;
    if (isSeen && !isShadow && renderer.mesh) {
        CountInGroup(renderer, slot, material);
    }
    CensusMaterial& counted = FindMaterial(material);
    ++counted.submeshes;
    // Counted at slot 0 only, so a renderer with the same material in slots 0 and 1 is 1 renderer
    // and 2 submeshes; a material used only in later slots has 0 renderers.
    counted.renderers += slot == 0 ? 1 : 0;
    if (!isSeen) {
        return;
    }
    if (isShadow) {
        ++counted.shadowOnly;
        if (counted.shadowOnly <= CensusMaterial::mostExamples) {
            counted.exampleObjects.push_back(renderer.GetObject().GetPath());
        } else {
            counted.exampleObjects.clear();
        }
        return;
    }
    ++counted.visible;
    counted.propertyBlockRenderers += renderer.HasOverrides() ? 1 : 0;
    ++(counted.queue == CensusQueue::Opaque      ? result.opaqueSubmissions
       : counted.queue == CensusQueue::AlphaTest ? result.alphaTestSubmissions
                                                 : result.transparentSubmissions);
    CensusShader& shader = _shaders.at(counted.shader);
    ++shader.visibleSubmissions;
    if (shader.cannotRender && shader.exampleObjects.size() < CensusMaterial::mostExamples) {
        shader.exampleObjects.push_back(renderer.GetObject().GetPath());
    }
}

// Expects a renderer with a mesh, which CountSlot has checked. The key takes addresses, so equal
// copies of a mesh or material form groups of their own. A visible of 0 marks an entry the lookup
// has just created; it is described once, and vertsEach is the whole mesh's count, not the slot's.
void Census::CountInGroup(const MeshRenderer& renderer, int slot, const Material& material) {
    CensusInstanceGroup& group = _groups[{renderer.mesh.get(), slot, &material}];
    if (group.visible == 0) {
        group.meshName = renderer.mesh->GetName();
        group.materialName = material.name;
        group.shaderName = material.GetShader() ? material.GetShader()->GetName() : missingShader;
        group.submeshIndex = slot;
        group.vertsEach = renderer.mesh->GetVertexCount();
        group.instancingEnabled = material.allowsInstancing;
    }
    ++group.visible;
    group.propertyBlockUsers += renderer.HasOverrides() ? 1 : 0;
}

// Materials that share a name and a shader's name share an entry, and instancing and queue are
// those of the first one met. The broken shader is treated like none, so both end up under
// missingShader. The reference stays valid as more are added, since a std::map doesn't move its
// entries.
CensusMaterial& Census::FindMaterial(const Material& material) {
    const bool hasShader = material.GetShader() && material.GetShader() != Shader::GetBroken();
    const std::string shaderName = hasShader ? material.GetShader()->GetName() : missingShader;
    const auto [found, isNew] = _materials.try_emplace(material.name + "|" + shaderName);
    if (!isNew) {
        return found->second;
    }
    CensusMaterial& counted = found->second;
    counted.name = material.name;
    counted.shader = shaderName;
    counted.instancing = material.allowsInstancing;
    counted.renderQueue = material.renderQueue;
    counted.queue = FindQueue(material.renderQueue);
    const auto [shader, isNewShader] = _shaders.try_emplace(shaderName);
    if (isNewShader) {
        shader->second.name = shaderName;
        if (hasShader) { // all that can be loaded have these two
            PerfSceneCensus::ClassifyShader(shader->second, {"PipelineForward", "ShadowCaster"});
        } else {
            // Set by hand, because ClassifyShader with an empty list would find no legacy tag and
            // leave cannotRender false.
            shader->second.lightModes = "no shader";
            shader->second.cannotRender = true;
        }
    }
    return counted;
}

// Each object with particles draws them by itself: that is its renderer, too.
void Census::CountParticles() {
    for (const Ref<Particles>& particles : Scenes::FindAll<Particles>()) {
        ++result.totalRenderers;
        ++result.particleSystems;
        result.particleRenderers += particles->IsEnabled() ? 1 : 0;
        // An estimate of how many are alive at once, rounded to the nearest: a rate of 25 with a
        // lifetime of 0.5 gives 12.5 and counts as 13. Disabled ones are included, unlike in
        // particleRenderers.
        result.particleMaxTotal += static_cast<int>(particles->rate * particles->lifetime + 0.5f);
    }
}

void Census::CountLights() {
    for (const Ref<Light>& light : Light::GetAll()) {
        ++(light->kind == LightKind::Spot ? result.spotLights : result.pointLights);
        const Bounds reach{light->GetObject().GetPosition(), Vector3{light->range, light->range, light->range}};
        result.lightsAffectingView += IsSeen(reach) ? 1 : 0;
    }
    // The sun comes from SceneLighting rather than from the list of lights. It has no range to
    // test, so it counts as reaching the view whenever its intensity is above 0, and it is the
    // only light here that can raise shadowCastingLights.
    if (SceneLighting::Get().sunIntensity > 0.0f) {
        ++result.dirLights;
        ++result.lightsAffectingView;
        result.shadowCastingLights += SceneLighting::Get().sunShadows != SunShadows::None ? 1 : 0;
    }
    result.lightsEnabled = result.realtimeLights = result.dirLights + result.spotLights + result.pointLights;
}

void Census::CountCameras() {
    for (const Ref<Camera>& camera : Camera::GetAll()) {
        ++result.camerasEnabled;
        result.cameraNames.push_back(Format("{0}  depth={1}", camera->GetObject().GetName(), camera->order) +
                                     (camera->target ? "  -> RenderTexture" : ""));
    }
}

// The materials are sorted before FinishShaders runs, so that each shader's limited list of names
// begins with its most visible materials. Groups with a single draw are dropped, since nothing can
// be saved there. Stable sorting leaves equals in map order: by name for the materials, but by
// address for the groups, so ties there can fall differently in another run.
void Census::Finish() {
    for (auto& [key, material] : _materials) {
        result.materials.push_back(std::move(material));
    }
    std::ranges::stable_sort(result.materials, std::greater(), &CensusMaterial::visible);
    FinishShaders();
    for (auto& [key, group] : _groups) {
        if (group.visible >= 2) {
            result.instanceGroups.push_back(std::move(group));
        }
    }
    std::ranges::stable_sort(result.instanceGroups, std::greater(), &CensusInstanceGroup::Collapsible);
    FinishLayers();
}

void Census::FinishShaders() {
    constexpr std::size_t mostNames = 32;
    for (const CensusMaterial& material : result.materials) {
        CensusShader& shader = _shaders.at(material.shader);
        ++shader.materials;
        shader.visibleMaterials += material.visible > 0 ? 1 : 0;
        if (shader.materialNames.size() < mostNames) {
            shader.materialNames.push_back(material.name);
        }
    }
    for (auto& [name, shader] : _shaders) {
        result.shaders.push_back(std::move(shader));
    }
    std::ranges::stable_sort(result.shaders, std::greater(), &CensusShader::visibleSubmissions);
}

void Census::FinishLayers() {
    for (CensusLayer& layer : _layers) {
        if (!layer.HasAnything()) {
            continue;
        }
        // A layer with nothing but shadow casters has no distances. Sorting is needed because the
        // first and last entry are taken as nearest and farthest; the list is emptied so that it
        // doesn't travel with the result.
        if (!layer.distances.empty()) {
            std::ranges::sort(layer.distances);
            layer.nearest = layer.distances.front();
            layer.p50 = PerfHistory::Percentile(layer.distances, 0.5f);
            layer.p90 = PerfHistory::Percentile(layer.distances, 0.9f);
            layer.farthest = layer.distances.back();
            layer.distances = {};
        }
        result.layers.push_back(std::move(layer));
    }
    std::ranges::stable_sort(result.layers, std::greater(), &CensusLayer::submissions);
}

} // namespace

// --- What follows from the counts ---

int CensusInstanceGroup::CallsWhenInstanced() const {
    // Rounds up: 1048575 draws fit in 1 call and 1048576 need 2. Collapsible therefore gives 11
    // for an instanceable group of 12.
    constexpr int mostInOneCall = 1048575;
    return std::max(1, (visible + mostInOneCall - 1) / mostInOneCall);
}

int CensusResult::CollapsibleByMeshAndMaterial() const {
    return std::accumulate(instanceGroups.begin(), instanceGroups.end(), 0,
                           [](int sum, const CensusInstanceGroup& group) { return sum + group.Collapsible(); });
}

int CensusResult::RepeatedByMaterialOnly() const {
    // The first draw of a material is the one that stays, so materials with 5, 1 and 0 visible
    // draws give 4 + 0 + 0 = 4, whatever their meshes are.
    return std::accumulate(materials.begin(), materials.end(), 0, [](int sum, const CensusMaterial& material) {
        return sum + std::max(material.visible - 1, 0);
    });
}

int CensusResult::InstancedVisibleMaterials() const {
    return static_cast<int>(std::ranges::count_if(
        materials, [](const CensusMaterial& material) { return material.visible > 0 && material.instancing; }));
}

int CensusResult::DistinctVisibleMaterials() const {
    return static_cast<int>(
        std::ranges::count_if(materials, [](const CensusMaterial& material) { return material.visible > 0; }));
}

// Relies on the materials being sorted by visible. Those with instancing take one of the topN
// places but add nothing: with 10 (instanced), 6 and 3 visible and a topN of 2 the result is 0 + 5
// = 5. A material with a single draw takes no place, as && stops before topN is lowered.
int CensusResult::RepeatedDraws(int topN) const {
    int repeated = 0;
    for (const CensusMaterial& material : materials) {
        if (material.visible > 1 && topN-- > 0) {
            repeated += material.instancing ? 0 : material.visible - 1;
        }
    }
    return repeated;
}

// --- Counting ---

void PerfSceneCensus::ClassifyShader(CensusShader& shader, const std::vector<std::string>& lightModes) {
    static constexpr std::string_view legacy[] = {"always",   "forwardbase",  "forwardadd",
                                                  "deferred", "prepassbase",  "prepassfinal",
                                                  "vertex",   "vertexlmrgbm", "vertexlm"};
    static constexpr std::string_view current[] = {"pipelineforward", "pipelineforwardonly", "pipelinegbuffer",
                                                   "pipeline2d",      "defaultunlit",        "lightforward"};
    bool hasLegacy = false;
    bool hasCurrent = false;
    std::vector<std::string> shown;
    for (const std::string& mode : lightModes) {
        shown.push_back(mode.empty() ? "<none>" : mode);
        hasLegacy |= std::ranges::find(legacy, ToLower(mode)) != std::end(legacy);
        hasCurrent |= mode.empty() || std::ranges::find(current, ToLower(mode)) != std::end(current);
    }
    shader.lightModes = shown.empty() ? "<no passes>" : Join(shown, ",");
    // One usable pass is enough. ForwardBase alone gives true, ForwardBase with an untagged pass
    // gives false, and so does ShadowCaster alone, as a tag in neither list says nothing against
    // the shader.
    shader.cannotRender = hasLegacy && !hasCurrent;
}

std::string PerfSceneCensus::GetQualityName() {
    return Format("{0} {1}", DeviceTierManager::GetCurrentCategory(), DeviceTierManager::GetCurrentPreset());
}

CensusResult PerfSceneCensus::Analyze(Ref<Camera> camera) {
    const auto start = std::chrono::steady_clock::now();
    Census census(camera ? camera : Camera::GetMain());
    census.CountRenderers();
    census.CountParticles();
    census.CountLights();
    census.CountCameras();
    census.Finish();
    CensusResult& result = census.result;
    result.sceneName = Scenes::GetActive().GetName();
    result.loadedScenes = static_cast<int>(Scenes::GetLoaded().size());
    result.qualityIndex = DeviceTierManager::GetCurrentQualityLevelIndex();
    result.qualityName = GetQualityName();
    result.deviceModel = Device::Get().model;
    result.graphicsApi = Device::Get().graphicsApi;
    result.captured = WallClock::GetNow();
    result.captureMs = std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
    // The result is a reference into census, so a plain return would copy all the lists; the move
    // hands them over, and census isn't used afterwards.
    return std::move(result);
}

std::filesystem::path PerfSceneCensus::WriteReport(Ref<Camera> camera) {
    // A slash in the scene's name would otherwise be taken as a folder in the path.
    const std::string scene = ReplaceAll(Scenes::GetActive().GetName(), "/", "-");
    const std::string time = FormatDate(WallClock::GetNow(), "yyyyMMdd-HHmmss");
    const std::filesystem::path file =
        PerfSessionRecorder::GetSessionFolder() / ("census-" + scene + "-" + time + ".txt");
    std::string error;
    std::error_code ignored; // writing says what is wrong
    std::filesystem::create_directories(file.parent_path(), ignored);
    if (!Files::WriteSafely(file, Capture(camera), error)) {
        Log::Warning("[Corvane Performance Analyzer] Census failed: " + error);
        return {};
    }
    return file;
}

} // namespace devtools
