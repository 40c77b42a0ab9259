// The text of a census: for each subject its counts, and below them how to read these.

#include "game/devtools/analyzer/PerfSceneCensus.h"

#include "engine/core/Format.h"

#include <algorithm>
#include <span>

using engine::Format;

namespace devtools {

namespace {

// Appends one formatted line and its line break. A line that itself ends in a break therefore
// leaves an empty line after it, which is how several sections close.
template <class... Values>
void Add(std::string& text, std::string_view line, const Values&... values) {
    text += Format(line, values...) + "\n";
}

// The span points into the caller's list, so it must not outlive it; here it is used for loops
// over lists that last as long as the census. The minimum matters because asking a span for more
// items than it has is undefined: 5 names with a limit of 12 give 5.
template <class T>
std::span<const T> FirstOf(const std::vector<T>& list, std::size_t most) {
    return std::span(list).first(std::min(list.size(), most));
}

// The blank after ON makes both words equally wide, so that the columns stay straight.
const char* OnOrOff(bool isOn) { return isOn ? "ON " : "OFF"; }

void AddHeader(std::string& text, const CensusResult& census) {
    text += "# Corvane Performance Analyzer — scene census\n";
    Add(text, "# captured={0:yyyy-MM-dd HH:mm:ss}  in {1:0} ms", census.captured, census.captureMs);
    Add(text, "# scene={0}  loadedScenes={1}", census.sceneName, census.loadedScenes);
    // The camera is named only if the census was culled by its view. Otherwise the header says so,
    // because the counts "in view" must then be read differently.
    Add(text, "# quality={0} (index {1})  camera={2}", census.qualityName, census.qualityIndex,
        census.IsCulled() ? census.cameraName : "none (no frustum cull)");
    Add(text, "# device={0}  api={1}", census.deviceModel, census.graphicsApi);
    text += "# NOTE estimate from the scene graph, not a render capture — see class docs.\n\n";
}

void AddRenderers(std::string& text, const CensusResult& census) {
    text += "## Renderers\n";
    Add(text, "  active total        {0}", census.totalRenderers);
    Add(text, "    MeshRenderer      {0}", census.meshRenderers);
    Add(text, "    skinned mesh      {0}", census.skinnedRenderers);
    Add(text, "    Particles         {0}", census.particleRenderers);
    Add(text, "    other             {0}", census.otherRenderers);
    Add(text, "  in camera frustum   {0}", census.visibleRenderers);
    Add(text, "  submeshes in view   {0}   <- rough floor for draw submissions", census.visibleSubmeshes);
    // The same test guards the note further down, so the line and its explanation appear together
    // or not at all.
    if (census.shadowOnlyRenderers > 0) {
        // The first number counts submeshes and the second the renderers that own them, so 6 on 2
        // means two renderers with six submeshes between them.
        Add(text, "  shadow-only in view {0} on {1} renderer(s)   <- NOT camera draws, excluded from the line above",
            census.shadowOnlySubmeshes, census.shadowOnlyRenderers);
    }
    Add(text, "  can cast shadows    {0}   (upper bound - see note)", census.canCastShadows);
    Add(text, "  visible vertices    {0:N0}", census.visibleVertices);
    text += R"(
  NOTE 'can cast shadows' counts renderers whose shadowCasting is not Off. The
  actual shadow-pass draws are those inside the shadow distance and the light's
  frustum, which is usually far fewer. Compare against the live Shadow Casters
  counter for the real figure; use this to find what you could switch off.
)";
    if (census.shadowOnlyRenderers > 0) {
        text += R"(
  NOTE ShadowsOnly renderers are counted separately everywhere in this report. The
  camera never draws them - they exist to put geometry in the shadow map and
  nothing else - so they are in no render queue and are not submissions. They are
  not free: they still cost shadow-pass draws and vertex work.
)";
    }
    text += '\n';
}

void AddBlockers(std::string& text, const CensusResult& census) {
    text += "## Batching blockers (in view)\n";
    Add(text, "  overrides              {0}   <- breaks draw batcher compatibility", census.propertyBlockUsers);
    Add(text, "  no LodGroup            {0}", census.missingLodGroup);
    Add(text, "  marked static          {0}   (static batching needs this, or MeshData::Append at spawn)",
        census.markedStatic);
    // The extra break closes the section with an empty line.
    Add(text, "  >5000 vert meshes      {0}\n", census.heavyMeshes);
}

// A light has a type and a mode, and the two groups of lines divide the lights by one and by the
// other. Their numbers must not be added together.
void AddLights(std::string& text, const CensusResult& census) {
    text += "## Lights\n";
    Add(text, "  enabled total       {0}", census.lightsEnabled);
    Add(text, "    directional       {0}", census.dirLights);
    Add(text, "    point             {0}", census.pointLights);
    Add(text, "    spot              {0}", census.spotLights);
    Add(text, "    other/area        {0}", census.otherLights);
    Add(text, "  realtime            {0}", census.realtimeLights);
    Add(text, "  mixed               {0}", census.mixedLights);
    Add(text, "  baked               {0}", census.bakedLights);
    Add(text, "  casting shadows     {0}", census.shadowCastingLights);
    Add(text, "  realtime + shadowed + NOT directional : {0}   <- each is an extra shadow pass",
        census.realtimeShadowedAdditional);
    Add(text, "  reaching the view   {0}", census.lightsAffectingView);
    const int limit = census.additionalLightsPerObjectLimit;
    // A negative limit means that it is not known. The number is turned into text first, because
    // both results of the choice need one type.
    Add(text, "  per-object limit    {0}   (lights past this are silently dropped per renderer)\n",
        limit < 0 ? "unknown" : std::to_string(limit));
}

void AddCameras(std::string& text, const CensusResult& census) {
    text += "## Cameras\n";
    Add(text, "  enabled             {0}   <- each one is a full cull + render", census.camerasEnabled);
    // The count above covers all enabled cameras, while the names stop at 12: with 15 cameras the
    // report says 15 and lists 12.
    for (const std::string& name : FirstOf(census.cameraNames, 12)) {
        text += "    " + name + '\n';
    }
    // A far clip of 0 or less leaves the line out, here and under the layers.
    if (census.cameraFarClip > 0.0f) {
        Add(text, "  far clip            {0:F0}m   <- layers with no cull distance use THIS", census.cameraFarClip);
    }
    text += '\n';
}

void AppendLayers(std::string& text, const CensusResult& census) {
    // Leaves out the guide to reading the table along with the table.
    if (census.layers.empty()) {
        return;
    }
    text += "## Layers  (what per-layer cull distances would actually buy)\n"
            "   submis  rendrs  shadow    nearest      p50      p90  farthest  layer\n";
    // Summed from the rows as they are written, so the total below always agrees with the table.
    int submissions = 0;
    for (const CensusLayer& layer : census.layers) {
        submissions += layer.submissions;
        // A layer without counted renderers has no distances to show. The dashes end under the
        // last digit of each column, not under its "m", which is why their widths are 8, 8, 8 and
        // 9.
        const std::string distances = layer.renderers > 0 ? Format("{0,8:F0}m {1,7:F0}m {2,7:F0}m {3,8:F0}m",
                                                                   layer.nearest, layer.p50, layer.p90, layer.farthest)
                                                          : Format("{0,8} {0,8} {0,8} {0,9}", "-");
        Add(text, "   {0,6}  {1,6}  {2,6}  {3}  {4}", layer.submissions, layer.renderers, layer.shadowOnly, distances,
            layer.name);
    }
    Add(text, "\n  visible submissions across all layers: {0}", submissions);
    if (census.cameraFarClip > 0.0f) {
        Add(text, "  camera far clip: {0:F0}m", census.cameraFarClip);
    }
    text += R"(
How to read this for the camera's cull distances:
  - 'farthest' is the ceiling. A cull distance ABOVE it changes nothing at all, so a
    layer whose geometry stops at 180m cannot be tuned with a 300m slider.
  - p90 is the honest first cut: culling there drops roughly a tenth of that layer's
    submissions, and the objects it drops are the ones furthest away.
  - a layer with many submissions and a LOW p50 is the wrong target - its geometry is
    already near the camera, and cutting distance will only remove what you can see.
  - the prize is a layer that is both heavy AND spread out: high submissions, high p90.

  CAUTION 1: in the camera's cull distances a value of ZERO means 'use the far clip
  plane', NOT 'cull immediately'. A layer set to zero renders further, not nearer.
  CAUTION 2: layer culling removes objects from the CAMERA's visible set. Shadow
  casters are gathered against the shadow distance, so a culled object may still be
  drawn into the shadow map - watch the live Shadow Casters counter before and after,
  rather than assuming the draw saving is the whole saving.
  Distances are camera-to-bounds-centre, matching what the engine's layer culling tests.

)";
}

// The first three lines count submissions by queue. The last one counts particle systems and the
// particles they may hold, so it is no fourth part of the same sum.
void AddQueues(std::string& text, const CensusResult& census) {
    text += "## Overdraw & queues (visible submissions)\n";
    Add(text, "  opaque              {0}", census.opaqueSubmissions);
    Add(text, "  alpha test / cutout {0}   (no early-Z on mobile TBDR)", census.alphaTestSubmissions);
    Add(text, "  transparent         {0}   (sorted, blended, full overdraw)", census.transparentSubmissions);
    Add(text, "  particle systems    {0}  (max particles budgeted: {1})\n", census.particleSystems,
        census.particleMaxTotal);
}

void AddShaderCost(std::string& text, const CensusResult& census) {
    text += "## Shader cost  (what each shader is costing you)\n"
            "   submissions  vis.mats  all mats  shader\n";
    // The table stops after 15 shaders, in the order in which the census holds them.
    for (const CensusShader& shader : FirstOf(census.shaders, 15)) {
        Add(text, "   {0,11}  {1,8}  {2,8}  {3}{4}", shader.visibleSubmissions, shader.visibleMaterials,
            shader.materials, shader.name, shader.cannotRender ? "   <- PIPELINE CANNOT DRAW THIS" : "");
    }
    // Runs over all shaders, also those past the 15 rows, so it can exceed the sum of the column
    // above. Shaders with 3 and 5 materials in view give a floor of 8; a live counter of 24 would
    // then mean a multiplier of 3.
    int floor = 0;
    for (const CensusShader& shader : census.shaders) {
        floor += shader.visibleMaterials;
    }
    text += R"(
  submissions  = submesh slots drawn -> this is the DRAW CALL story
  vis.mats     = distinct materials in view -> the SETPASS story, as a FLOOR
)";
    // This one line of the paragraph carries a value and goes through Format. The rest is appended
    // as it stands, so braces or percent signs there need no care.
    Add(text, "  state-change floor across all shaders: {0}. The engine exposes only a global", floor);
    text += R"(  state-change counter and it is order-dependent, so per-shader state-change cannot be
  measured - only bounded. Divide the live counter by this to get the scene's
  multiplier (a material in both the forward and shadow pass costs two).

)";
}

void AddBrokenShaders(std::string& text, const CensusResult& census) {
    // Without such a shader the heading would stand over nothing, so the whole section is dropped.
    if (std::ranges::none_of(census.shaders, &CensusShader::cannotRender)) {
        return;
    }
    text += "## Shaders Pipeline cannot draw  (these render magenta)\n";
    for (const CensusShader& shader : census.shaders) {
        if (!shader.cannotRender) {
            continue;
        }
        Add(text, "  {0}     LightMode passes: [{1}]", shader.name, shader.lightModes);
        text += "     no Pipeline draw pass — the engine draws nothing for it\n";
        // Materials and objects are each cut to 8 per shader, and the report doesn't say how many
        // were left out.
        for (const std::string& material : FirstOf(shader.materialNames, 8)) {
            text += "     material: " + material + '\n';
        }
        for (const std::string& object : FirstOf(shader.exampleObjects, 8)) {
            text += "       used by: " + object + '\n';
        }
    }
    text += '\n';
}

void AddForeignShaders(std::string& text, const CensusResult& census) {
    constexpr std::size_t shown = 4;
    // Unlike the section before, the heading and the closing sentence are written even when no
    // shader qualifies.
    text += "## Shaders outside Pipeline  (informational — most render fine)\n";
    for (const CensusShader& shader : census.shaders) {
        // Shaders that can't be drawn are skipped as well, because AddBrokenShaders has listed
        // them already.
        if (shader.IsPipelineShader() || shader.cannotRender) {
            continue;
        }
        Add(text, "  {0}   [{1}]", shader.name, shader.lightModes);
        for (const std::string& material : FirstOf(shader.materialNames, shown)) {
            text += "      " + material + '\n';
        }
        // With 6 materials, 4 are listed and the line says "... and 2 more".
        if (shader.materialNames.size() > shown) {
            Add(text, "      ... and {0} more", shader.materialNames.size() - shown);
        }
    }
    text += "  A shader with no LightMode is drawn by Pipeline through DefaultUnlit and is fine.\n\n";
}

void AddTopMaterials(std::string& text, const CensusResult& census) {
    constexpr int shown = 30;
    text += "## Top materials in view — instancing candidates\n"
            "   visible  instancing  material / shader\n";
    int rows = 0;
    for (const CensusMaterial& material : census.materials) {
        // Needs the materials sorted by visible count, highest first: the first one seen once or
        // less ends the table, as nothing after it could repeat. In any other order the break
        // would lose rows. The count goes up after the comparison, so exactly 30 rows fit and the
        // 31st stops the loop.
        if (material.visible <= 1 || rows++ >= shown) {
            break; // they are sorted
        }
        // Written without a line break, since a remark on overrides may follow on the same row;
        // the break comes at the end of the loop.
        text += Format("   {0,7}  {1,-10}  {2}  [{3}]", material.visible, OnOrOff(material.instancing), material.name,
                       material.shader);
        if (material.propertyBlockRenderers >= 1) {
            text += Format("  (overrides on {0} of {1}", material.propertyBlockRenderers, material.visible);
            // Overrides on 3 of 8 are closed with a plain bracket; on 8 of 8 the row adds that
            // none of them batch.
            text += material.AllUsePropertyBlock() ? " — none of these batch)" : ")";
        }
        text += '\n';
    }
    // Asked of the whole census, not counted from the rows, so it includes materials that the
    // table has left out.
    const int distinct = census.DistinctVisibleMaterials();
    Add(text, "\n  distinct materials in view : {0}   (of {1} in the loaded scenes)", distinct,
        census.materials.size());
    Add(text, "  instancing enabled on      : {0} of {1} visible", census.InstancedVisibleMaterials(), distinct);
    // Passing the same limit keeps this figure in step with the rows above. The 30 in the text is
    // written out by hand and has to change together with `shown`.
    Add(text, "  repeated draws on the top 30 materials : ~{0}", census.RepeatedDraws(shown));
    text += R"(
Read it like this: a material with a high 'visible' count is being submitted that
many separate times. The number above is how many of those submissions are pure
repetition, and therefore the size of the prize.

IMPORTANT - ticking 'Enable GPU Instancing' on the material may do nothing on its
own. In Pipeline the draw batcher takes PRIORITY over GPU instancing: if a material is
draw batcher compatible, the engine uses the batcher and ignores the instancing flag.
The draw batcher makes each draw cheaper to set up; it does NOT reduce draw count.
To actually collapse these submissions you need one of:
  - merge the renderers at spawn (MeshData::Append on a tile root)
  - draw them yourself via Renderer::Draw
  - fewer renderers: LODs, tighter cull distances, or shared/atlased meshes

)";
}

void AppendInstanceGroups(std::string& text, const CensusResult& census) {
    // Leaves out the totals and the explanation too, not just the table.
    if (census.instanceGroups.empty()) {
        return;
    }
    text += "## Instancing prize  (mesh + submesh + material — what can really collapse)\n"
            "  visible  saves  inst  verts  mesh  |  material [shader]\n";
    for (const CensusInstanceGroup& group : FirstOf(census.instanceGroups, 25)) {
        // Skinned comes before the instancing flag, because such a mesh can't be collapsed this
        // way even if its material allows instancing. The three words are equally wide, to keep
        // the columns straight.
        const char* state = group.skinned ? "SKIN" : group.instancingEnabled ? "ON  " : "OFF ";
        text += Format("  {0,7}  {1,5}  {2}  {3,5}  {4}  |  {5} [{6}]", group.visible, group.Collapsible(), state,
                       group.vertsEach, group.meshName, group.materialName, group.shaderName);
        // Overrides differ from one renderer to the next, so a single instanced call would have to
        // carry them in arrays.
        if (group.propertyBlockUsers >= 1) {
            text += Format("  (overrides on {0} — needs per-instance arrays)", group.propertyBlockUsers);
        }
        text += '\n';
    }
    // Both totals come from the census and not from the rows, so groups beyond the 25 shown are
    // not lost by the cut.
    const int collapsible = census.CollapsibleByMeshAndMaterial();
    const int repeated = census.RepeatedByMaterialOnly();
    Add(text, "\n  recoverable by instancing (mesh+material) : {0}", collapsible);
    Add(text, "  repetition implied by material alone      : {0}", repeated);
    // Protects the division below. With 120 repeated by material and 30 collapsible by mesh as
    // well, the gap is 90, or 75% of the apparent prize.
    if (repeated > 0) {
        const int gap = repeated - collapsible;
        Add(text,
            "  the gap                                   : {0}  ({1:F0}% of the apparent prize is NOT instanceable)",
            gap, 100.0f * static_cast<float>(gap) / static_cast<float>(repeated));
    }
    text += R"(
The materials table above groups by material only, which is an UPPER BOUND. GPU
instancing needs the same MESH as well: 181 submissions on one material that are 181
different meshes collapse to nothing. This table is the number to plan against, and
the gap line is how much of the material figure was never really there.

'saves' assumes one instanced call per group. That holds: Renderer::Draw's cap is
over a million instances, not the 1023 of the legacy instanced path - verified by
calling it with 1,048,576. On OpenGL ES the driver may still split one call into several
GPU batches, because instancing rides in uniform arrays there; that costs GPU work rather
than render-thread submissions, and submissions are what this project is bound on.
SKIN rows are skinned meshes and cannot be instanced this way; they are shown so they
are not mistaken for a prize. Rows are camera draws only - shadow-only proxies have
their own table, and they are the cleaner instancing target because nothing sorts them.

)";
}

void AddShadowOnly(std::string& text, const CensusResult& census) {
    // A copy, since this table needs another order and fewer materials, while the census is
    // constant and AddTopMaterials depends on its order.
    std::vector<CensusMaterial> casting = census.materials;
    std::erase_if(casting, [](const CensusMaterial& material) { return material.shadowOnly < 1; });
    if (casting.empty()) {
        return;
    }
    // Most casters first. Being stable, the sort leaves materials with equal counts in the order
    // of the census, so the same census always gives the same table.
    std::ranges::stable_sort(casting, std::greater(), &CensusMaterial::shadowOnly);
    text += "\n## Shadow-only materials in view  (shadow-pass work, not camera draws)\n"
            "   casters  instancing  material / shader\n";
    for (const CensusMaterial& material : FirstOf(casting, 10)) {
        Add(text, "   {0,7}  {1,-10}  {2}  [{3}]", material.shadowOnly, OnOrOff(material.instancing), material.name,
            material.shader);
        // Written without a limit here: a row is followed by as many example objects as the census
        // has kept for it.
        for (const std::string& object : material.exampleObjects) {
            text += "            at: " + object + '\n';
        }
    }
    text += R"(
These cost vertex work and a draw in the shadow pass, and nothing in the colour
pass. Repeated proxies are the cleanest Renderer::Draw target in a scene:
they have no sort order to preserve, because they are never drawn to the screen.
)";
}

} // namespace

// Puts the sections in a fixed order, which their texts rely on: the instancing section speaks of
// the materials table above it, and the section on foreign shaders leaves out what the one before
// has listed. Layers, undrawable shaders, instance groups and shadow-only materials add nothing
// when they have no entries. The census itself is only read, so a report can be made again at any
// time.
std::string CensusResult::ToReport() const {
    std::string text;
    // Spares the string most of its regrowth while many short lines are appended. It is no limit;
    // a longer report simply grows.
    text.reserve(8192);
    AddHeader(text, *this);
    AddRenderers(text, *this);
    AddBlockers(text, *this);
    AddLights(text, *this);
    AddCameras(text, *this);
    AppendLayers(text, *this);
    AddQueues(text, *this);
    AddShaderCost(text, *this);
    AddBrokenShaders(text, *this);
    AddForeignShaders(text, *this);
    AddTopMaterials(text, *this);
    AppendInstanceGroups(text, *this);
    AddShadowOnly(text, *this);
    return text;
}

} // namespace devtools
