#include "engine/render/CameraPicture.h"

#include "engine/core/Guarded.h"
#include "engine/device/Device.h"
#include "engine/render/FrameCounters.h"
#include "engine/render/FullScreen.h"
#include "engine/render/GraphicsCard.h"
#include "engine/render/HiddenSpace.h"
#include "engine/render/InterfaceDrawing.h"
#include "engine/render/PostEffects.h"
#include "engine/render/RenderScene.h"
#include "engine/render/RenderTargets.h"
#include "engine/render/SceneLighting.h"
#include "engine/render/ShaderRehearsal.h"
#include "engine/render/ShadowShapes.h"

#include <epoxy/gl.h>

#include <chrono>
#include <cmath>
#include <stdexcept>

namespace engine {

namespace {

// Kept from picture to picture, so that drawing takes no new memory.
struct Workspace {
    DrawList solid;
    DrawList transparent;
    DrawList sunShadow;
    DrawList lampShadow;
    std::vector<std::uint32_t> found;
    HiddenSpace hidden;
    std::vector<std::pair<float, std::uint32_t>> blocks; // distances and numbers of what may hide others
    std::vector<Instance> instances;
    unsigned instanceBuffer = 0;
};

Workspace& GetWorkspace() {
    static Workspace workspace;
    return workspace;
}

// There is one workspace, so that one picture is drawn at a time.
class WorkspaceLock {
public:
    WorkspaceLock() {
        if (isTaken) {
            throw std::logic_error("a hook can't draw another camera; Camera::OnBeforeAny comes early enough");
        }
        isTaken = true;
    }

    ~WorkspaceLock() { isTaken = false; }

private:
    static inline bool isTaken = false;
};

const Material& GetMaterial(const char* shader) {
    static std::map<std::string, std::shared_ptr<Material>, std::less<>> materials;
    std::shared_ptr<Material>& material = materials[shader];
    if (!material) {
        material = Material::Create(shader, shader);
    }
    return *material;
}

void CountBatch(const DrawBatch& batch, ShaderPass pass, std::uint32_t indexCount) {
    const DrawLook& look = batch.look;
    const int count = static_cast<int>(batch.instanceCount);
    const bool isShadow = pass == ShaderPass::Shadow;
    ++(isShadow ? frameCounters.shadowDraws : frameCounters.draws);
    frameCounters.instances += count;
    frameCounters.shadowInstances += isShadow ? count : 0;
    frameCounters.triangles += static_cast<int>(indexCount / 3) * count;
    frameCounters.vertices += look.submesh == 0 ? look.mesh->GetVertexCount() * count : 0; // all slots share them
}

// Without a graphics card other cores fill in the pixels, but only once they are told to begin: so they get the picture
// in portions, and this one doesn't prepare all of it before they start.
class Portions {
public:
    void CountTriangles(std::uint32_t count) {
        _triangles += count;
        if (_isWanted && _triangles >= size) {
            glFlush();
            _triangles = 0;
        }
    }

private:
    static constexpr std::uint32_t size = 20000; // each portion costs something, too

    bool _isWanted = !Device::HasGraphicsCard();
    std::uint32_t _triangles = size / 2; // the first one begins soon
};

void DrawBatches(const DrawList& list, ShaderPass pass) {
    BindMeshFormat();
    Portions portions;
    for (const DrawBatch& batch : list.GetBatches()) {
        const DrawLook& look = batch.look;
        const std::uint32_t firstIndex = look.mesh->GetSubmesh(look.submesh).firstIndex;
        const Mesh::Submesh& last = look.mesh->GetSubmesh(look.submesh + look.submeshCount - 1);
        const std::uint32_t indexCount = last.firstIndex + last.indexCount - firstIndex;
        if (indexCount == 0) {
            continue;
        }
        if ((!look.mesh->IsThere() || !look.material->WasUsed(pass)) && ShaderRehearsal::LeavesOutNew()) {
            continue;
        }
        const Mesh::Buffers& buffers = look.mesh->GetBuffers();
        const bool isBlended = look.material->renderQueue > RenderQueue::lastOpaque;
        glDepthMask(look.material->writesDepth && !isBlended);
        look.isTwoSided ? glDisable(GL_CULL_FACE) : glEnable(GL_CULL_FACE);
        glFrontFace(look.isMirrored ? GL_CCW : GL_CW);
        const DrawStyle style = isBlended                    ? DrawStyle::Blended
                                : look.material->writesDepth ? DrawStyle::Solid
                                                             : DrawStyle::SolidWithoutDepth;
        const ShaderSources values{look.slotOverrides, look.overrides, &look.material->values, &ShaderGlobals::Get()};
        if (!look.material->Use(pass, values, style)) {
            continue;
        }
        glBindVertexBuffer(0, buffers.vertices, 0, sizeof(PackedVertex));
        glBindVertexBuffer(1, GetWorkspace().instanceBuffer,
                           static_cast<GLintptr>(batch.firstInstance * sizeof(Instance)), sizeof(Instance));
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers.indices);
        const std::size_t indexSize = buffers.hasShortIndices ? 2 : 4;
        glDrawElementsInstanced(GL_TRIANGLES, static_cast<GLsizei>(indexCount),
                                buffers.hasShortIndices ? GL_UNSIGNED_SHORT : GL_UNSIGNED_INT,
                                reinterpret_cast<const void*>(firstIndex * indexSize),
                                static_cast<GLsizei>(batch.instanceCount));
        CountBatch(batch, pass, indexCount);
        portions.CountTriangles(indexCount / 3 * batch.instanceCount);
    }
    glDepthMask(GL_TRUE);
}

// The row of a matrix to the world as one to offsets from the eye.
Vector4 CountFrom(float eye, Vector4 row) { return {row.x, row.y, row.z, row.w - eye}; }

// Small devices may have no targets that hold bright light.
TextureFormat GetLightFormat() {
    static const bool hasBrightTargets = GraphicsCard::IsDesktop() ||
                                         epoxy_has_gl_extension("GL_EXT_color_buffer_half_float") ||
                                         epoxy_has_gl_extension("GL_EXT_color_buffer_float");
    return hasBrightTargets ? TextureFormat::Rgba16F : TextureFormat::Rgba8;
}

} // namespace

void AskedDraws::Clear() {
    draws.clear();
    instances.clear();
}

void CameraPicture::Draw(Camera& camera, const std::shared_ptr<Texture>& target, const AskedDraws& asked) {
    const WorkspaceLock lock;
    const auto start = std::chrono::steady_clock::now();
    CameraPicture picture(camera, target);
    picture.CollectSeen(asked);
    if (picture._hasShadow) {
        picture.CollectCasters(asked);
    }
    if (picture._hasLampShadow) {
        picture.CollectLampCasters(asked);
    }
    picture.Upload();
    frameCounters.prepareMilliseconds +=
        std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();

    Workspace& workspace = GetWorkspace();
    glEnable(GL_DEPTH_TEST);
    glDepthFunc(GL_LEQUAL);
    picture.RaiseHook(RenderHook::BeforeOpaque, picture._light);
    picture.DrawShadows();
    picture._values.Use();
    picture.ClearLight();
    DrawBatches(workspace.solid, ShaderPass::Color);
    if (camera.clear == CameraClear::Sky && camera.cullingMask != 0) { // else something covers the screen
        picture.DrawSky();
    }
    if (picture._hasLampShadow) {
        picture._lampShadow.Darken(*picture._light, picture._depth);
    }
    ForgetUnpainted(); // the world is there for all that reads it, though its sky or a shadow over it may be missing
    picture.RaiseHook(RenderHook::BeforeTransparent, picture._light);
    picture.BindLight();
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    DrawBatches(workspace.transparent, ShaderPass::Color);
    glDisable(GL_BLEND);
    picture.FinishColors();
    picture.DrawInterface();
    picture.RaiseHook(RenderHook::AfterPostEffects, picture._target);
}

// Only pictures for the screen are drawn smaller than they are shown. Neither their sizes nor halves and quarters of
// these are powers of two: drivers make other programs for those, which would be missing whenever the scale gets there.
static Vector2 GetDrawnSize(const Camera& camera, const Texture& target) {
    const float most = Renderer::IsStill() ? 1.0f : Renderer::mostFrameScale;
    const float scale = camera.target || !camera.hasPostEffects ? 1.0f : std::min(Renderer::renderScale, most);
    const auto shrink = [scale](int size) {
        return static_cast<float>(scale < 1.0f ? CeilToInt(static_cast<float>(size) * scale) | 4 : size);
    };
    return {shrink(target.GetWidth()), shrink(target.GetHeight())};
}

CameraPicture::CameraPicture(Camera& camera, std::shared_ptr<Texture> target)
    : _camera(camera), _eye(camera.GetObject().GetPosition()), _target(std::move(target)),
      _values(FrameValues::For(camera, GetDrawnSize(camera, *_target))) {
    const int width = static_cast<int>(_values.pictureSize.x);
    const int height = static_cast<int>(_values.pictureSize.y);
    const TextureSettings settings{
        .format = GetLightFormat(), .isSrgb = false, .hasMips = false, .isTarget = true, .wrap = TextureWrap::Clamp};
    _light = camera.hasPostEffects ? RenderTargets::Take(width, height, settings) : _target;
    _depth = RenderTargets::Take(width, height,
                                 {.format = TextureFormat::Depth,
                                  .isSrgb = false,
                                  .hasMips = false,
                                  .isTarget = true,
                                  .filter = TextureFilter::Nearest,
                                  .wrap = TextureWrap::Clamp});
    _hasShadow = SunShadow::TryFit(camera, SceneLighting::Get(), height, _shadow);
    if (_hasShadow) {
        _shadow.AddTo(_values, SceneLighting::Get());
        ShaderGlobals::Get().SetTexture("_SunShadow", _shadow.map);
    }
    _hasLampShadow = LampShadow::TryFit(camera, _values, _lampShadow);
}

// --- What is seen ---

// While the game goes on, details go earlier in small pictures, where nobody sees them. How far away things are seen at
// all stays the same.
static float GetDetailShare(float pictureHeight) {
    constexpr float full = 540.0f; // lines
    return Renderer::IsStill() ? 1.0f : Clamp(pictureHeight / full, 0.5f, 1.0f);
}

void CameraPicture::CollectSeen(const AskedDraws& asked) {
    Workspace& workspace = GetWorkspace();
    workspace.solid.Clear();
    workspace.transparent.Clear();
    const Matrix4x4 projection = _camera.GetProjection();
    static const float usualSlope = std::tan(30.0f * degreesToRadians);
    // Simple levels are made to be seen from the side: a camera that looks down sees better ones.
    const float down = Clamp01(-2.0f * _camera.GetObject().GetForward().y - 1.0f);
    RenderScene::Update({.eye = _eye,
                         .distanceScale = Renderer::lodBias * projection.At(1, 1) * (1.0f + 2.0f * down),
                         .isOrthographic = _camera.isOrthographic,
                         .pictureHeight = _camera.orthographicSize * 2.0f,
                         .detailShare = GetDetailShare(_values.pictureSize.y),
                         .groundCoverEnd = Renderer::groundCoverReach * usualSlope},
                        _camera.cullingMask);
    RenderScene::FindInside(_camera.GetFrustum(), _camera.cullingMask, workspace.found);
    DropHidden();
    for (const std::uint32_t number : workspace.found) {
        AddItem(number, nullptr);
    }
    AddAsked(asked, _camera.GetFrustum(), nullptr);
}

// What stands behind houses.
void CameraPicture::DropHidden() {
    Workspace& workspace = GetWorkspace();
    workspace.hidden.Start(_values.offsetToClip);
    if (_camera.isOrthographic || !HiddenSpaceSettings::Get().isOn) {
        return;
    }
    FindBlocks();
    for (const auto& [distance, number] : workspace.blocks) {
        if (!IsHidden(RenderScene::GetBox(number).bounds)) {
            const SceneItem& item = RenderScene::GetItem(number);
            Matrix4x4 place = item.object->GetLocalToWorld();
            for (int row = 0; row < 3; ++row) {
                place.At(row, 3) -= _eye[row];
            }
            workspace.hidden.Add(item.mesh->GetCore(), place);
        }
    }
    std::erase_if(workspace.found,
                  [this](std::uint32_t number) { return IsHidden(RenderScene::GetBox(number).bounds); });
}

// The nearest ones first.
void CameraPicture::FindBlocks() const {
    const HiddenSpaceSettings& settings = HiddenSpaceSettings::Get();
    Workspace& workspace = GetWorkspace();
    std::vector<std::pair<float, std::uint32_t>>& blocks = workspace.blocks;
    blocks.clear();
    for (const std::uint32_t number : workspace.found) {
        const float height = RenderScene::GetItem(number).mesh->GetCore().GetSize().y;
        const float distance = Distance(RenderScene::GetBox(number).bounds.center, _eye);
        if (height > distance * settings.leastHeight && distance < settings.farthest) {
            blocks.emplace_back(distance, number);
        }
    }
    std::ranges::sort(blocks);
    blocks.resize(std::min(blocks.size(), static_cast<std::size_t>(std::max(settings.mostBlocks, 0))));
}

bool CameraPicture::IsHidden(const Bounds& box) const {
    return GetWorkspace().hidden.Hides({box.center - _eye, box.extents});
}

void CameraPicture::CollectCasters(const AskedDraws& asked) {
    Workspace& workspace = GetWorkspace();
    workspace.sunShadow.Clear();
    float lowest = infinity; // where a shadow may still be seen
    for (const std::uint32_t number : workspace.found) {
        const Bounds& bounds = RenderScene::GetBox(number).bounds;
        if (IsBoxInside(_shadow.planes, bounds)) {
            lowest = std::min(lowest, bounds.GetMin().y);
        }
    }
    const std::array<Plane, 6> frustum = _camera.GetFrustum();
    const Vector3 towardsSun = SceneLighting::Get().sunDirection.Normalized();
    RenderScene::FindInside(_shadow.planes, _camera.cullingMask, workspace.found);
    for (const std::uint32_t number : workspace.found) {
        Bounds reach = RenderScene::GetBox(number).bounds; // with all its shadow
        const float fall = std::max(reach.GetMax().y - lowest, 0.0f);
        reach.Encapsulate(Bounds{reach.center - towardsSun * (fall / towardsSun.y), reach.extents});
        if (IsBoxInside(frustum, reach) && !IsHidden(reach)) {
            AddItem(number, &workspace.sunShadow);
        }
    }
    AddAsked(asked, _shadow.planes, &workspace.sunShadow);
}

void CameraPicture::CollectLampCasters(const AskedDraws& asked) {
    Workspace& workspace = GetWorkspace();
    workspace.lampShadow.Clear();
    RenderScene::FindInside(_lampShadow.planes, _camera.cullingMask, workspace.found);
    for (const std::uint32_t number : workspace.found) {
        const Vector3 size = RenderScene::GetBox(number).bounds.GetSize();
        if (std::max({size.x, size.y, size.z}) < LampShadow::largest) {
            AddItem(number, &workspace.lampShadow);
        }
    }
    AddAsked(asked, _lampShadow.planes, &workspace.lampShadow);
}

static bool CastsShadow(const Material& material) {
    return material.castsShadow && material.renderQueue <= RenderQueue::lastOpaque;
}

// How many slots from this one on cast the same kind of shadow, which takes no material.
static int CountPlainShadows(const MeshRenderer& renderer, int slot, int slots) {
    const auto getMaterial = [&](int i) { return renderer.materials[static_cast<std::size_t>(i)].get(); };
    const bool isTwoSided = getMaterial(slot)->isTwoSided;
    int end = slot;
    for (; end < slots; ++end) {
        const Material* material = getMaterial(end);
        if (!material || !CastsShadow(*material) || material->HasOwnShadow() || material->isTwoSided != isTwoSided) {
            break;
        }
    }
    return std::max(end - slot, 1);
}

void CameraPicture::AddItem(std::uint32_t number, DrawList* casters) {
    const SceneBox& box = RenderScene::GetBox(number);
    const SceneItem& item = RenderScene::GetItem(number);
    const MeshRenderer& renderer = *item.renderer;
    const Color tint = renderer.tint;
    const Instance instance{
        .rows = {CountFrom(_eye.x, item.rows[0]), CountFrom(_eye.y, item.rows[1]), CountFrom(_eye.z, item.rows[2])},
        .tint = {tint.r, tint.g, tint.b, tint.a},
        .renderingLayers = renderer.renderingLayers,
        .userValue = renderer.userValue,
        .flags = (renderer.receivesShadows ? 0u : InstanceFlags::noShadows) | RenderScene::GetDissolving(box)};
    Mesh& mesh = casters ? ShadowShapes::Find(*renderer.mesh) : *renderer.mesh;
    const int slots = std::min(mesh.GetSubmeshCount(), static_cast<int>(renderer.materials.size()));
    const bool hasOverrides = renderer.HasOverrides();
    for (int slot = 0, count = 1; slot < slots; slot += count) {
        const Material* material = renderer.materials[static_cast<std::size_t>(slot)].get();
        count = material && casters ? CountPlainShadows(renderer, slot, slots) : 1;
        if (material) {
            AddLook({.mesh = &mesh,
                     .material = material,
                     .slotOverrides = hasOverrides ? renderer.FindOverrides(slot) : nullptr,
                     .overrides = hasOverrides ? renderer.FindOverrides(-1) : nullptr,
                     .submesh = slot,
                     .submeshCount = count,
                     .isMirrored = item.isMirrored,
                     .isTwoSided = material->isTwoSided},
                    instance, box.bounds.center - _eye, box.shadowCasting, casters);
        }
    }
}

void CameraPicture::AddAsked(const AskedDraws& asked, const std::array<Plane, 6>& planes, DrawList* casters) {
    for (const auto& [draw, first, count] : asked.draws) {
        const bool isForThisCamera = draw.onlyCamera.GetId() == 0 || draw.onlyCamera.GetId() == _camera.GetId();
        if (!isForThisCamera || !(_camera.cullingMask >> draw.layer & 1u) || !IsBoxInside(planes, draw.bounds)) {
            continue;
        }
        const DrawLook look{.mesh = draw.mesh.get(),
                            .material = draw.material.get(),
                            .overrides = draw.overrides,
                            .submesh = draw.submesh,
                            .isTwoSided = draw.material->isTwoSided};
        for (Instance instance : std::span(asked.instances).subspan(first, count)) {
            for (int row = 0; row < 3; ++row) {
                instance.rows[row] = CountFrom(_eye[row], instance.rows[row]);
            }
            const Vector3 offset{instance.rows[0].w, instance.rows[1].w, instance.rows[2].w};
            AddLook(look, instance, offset, draw.shadowCasting, casters);
        }
    }
}

void CameraPicture::AddLook(DrawLook look, const Instance& instance, Vector3 offset, ShadowCasting casting,
                            DrawList* casters) {
    const Material& material = *look.material;
    if (casters) {
        if (casting == ShadowCasting::Off || !CastsShadow(material)) {
            return;
        }
        look.isTwoSided |= casting == ShadowCasting::TwoSided;
        if (!material.HasOwnShadow()) {
            static const Material& solidShadow = GetMaterial("shadow");
            look.material = &solidShadow;
            look.slotOverrides = nullptr;
            look.overrides = nullptr;
        }
        casters->Add(look, instance, 0.0f);
        return;
    }
    if (casting == ShadowCasting::ShadowsOnly) {
        return;
    }
    Workspace& workspace = GetWorkspace();
    DrawList& list = material.renderQueue > RenderQueue::lastOpaque ? workspace.transparent : workspace.solid;
    list.Add(look, instance, offset.SquareLength());
}

void CameraPicture::Upload() {
    Workspace& workspace = GetWorkspace();
    workspace.instances.clear();
    workspace.solid.GatherSolid(workspace.instances);
    workspace.transparent.GatherTransparent(workspace.instances);
    if (_hasShadow) {
        workspace.sunShadow.GatherSolid(workspace.instances);
    }
    if (_hasLampShadow) {
        workspace.lampShadow.GatherSolid(workspace.instances);
    }
    if (workspace.instanceBuffer == 0) {
        glGenBuffers(1, &workspace.instanceBuffer);
    }
    glBindBuffer(GL_ARRAY_BUFFER, workspace.instanceBuffer);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(workspace.instances.size() * sizeof(Instance)),
                 workspace.instances.data(), GL_STREAM_DRAW);
}

// --- Drawing ---

static void DrawShadow(const FrameValues& values, const Texture& map, const DrawList& casters) {
    values.Use();
    RenderTargets::Bind(nullptr, &map);
    glClear(GL_DEPTH_BUFFER_BIT);
    glEnable(GL_POLYGON_OFFSET_FILL); // or surfaces that the light grazes would shade themselves
    glPolygonOffset(1.5f, 2.0f);
    DrawBatches(casters, ShaderPass::Shadow);
    glDisable(GL_POLYGON_OFFSET_FILL);
}

void CameraPicture::DrawShadows() const {
    FrameValues values = _values;
    if (_hasShadow) {
        values.offsetToClip = _shadow.offsetToShadow;
        DrawShadow(values, *_shadow.map, GetWorkspace().sunShadow);
    }
    if (_hasLampShadow) {
        const Vector3 way = _lampShadow.towardsLamp;
        values.offsetToClip = _lampShadow.offsetToShadow;
        values.sunDirection = {way.x, way.y, way.z, 0.0f}; // leaves turn to where the light comes from
        DrawShadow(values, *_lampShadow.map, GetWorkspace().lampShadow);
    }
}

void CameraPicture::BindLight() const { RenderTargets::Bind(_light.get(), _depth.get()); }

void CameraPicture::ClearLight() const {
    BindLight();
    const bool keepsColor = _camera.clear == CameraClear::DepthOnly && !_camera.hasPostEffects;
    const Color light = _camera.background.ToLinear();
    const bool isClear = _camera.clear == CameraClear::DepthOnly;
    glClearColor(isClear ? 0.0f : light.r, isClear ? 0.0f : light.g, isClear ? 0.0f : light.b,
                 isClear ? 0.0f : _camera.background.a);
    glClear(keepsColor ? GL_DEPTH_BUFFER_BIT : GL_DEPTH_BUFFER_BIT | GL_COLOR_BUFFER_BIT);
}

void CameraPicture::DrawSky() const {
    glDepthMask(GL_FALSE);
    DrawOverTarget(GetMaterial("sky"));
    glDepthMask(GL_TRUE);
}

void CameraPicture::RaiseHook(RenderHook hook, const std::shared_ptr<Texture>& color) {
    const Event<RenderContext&>& event = _camera.OnHook(hook);
    if (!event) {
        return;
    }
    _values.SetPictureSize({static_cast<float>(color->GetWidth()), static_cast<float>(color->GetHeight())});
    _values.Use();
    RenderContext context{_camera, color, _depth};
    Guarded(ToText(hook), [&] { event.Raise(context); });
}

PostEffects& PostEffects::Get() {
    static PostEffects effects;
    return effects;
}

// Black while its shader is on the way.
std::shared_ptr<Texture> CameraPicture::DrawGlare() const {
    const int width = std::max(_light->GetWidth() / 4, 1);
    const int height = std::max(_light->GetHeight() / 4, 1);
    const Vector2 texel{1.0f / static_cast<float>(width), 1.0f / static_cast<float>(height)};
    std::shared_ptr<Texture> from = _light;
    bool isThere = false; // nor is it when a pass before it was left out
    for (const Vector4 step : {Vector4{0.25f * texel.x, 0.25f * texel.y, PostEffects::Get().bloomThreshold, 1},
                               Vector4{texel.x, 0, 0, 0}, Vector4{0, texel.y, 0, 0}}) {
        const std::shared_ptr<Texture> to = RenderTargets::Take(width, height, _light->GetSettings());
        ShaderValues values;
        values.SetTexture("_Light", from);
        values.SetVector("_Step", step);
        RenderTargets::Bind(to.get(), nullptr);
        isThere = DrawOverTarget(GetMaterial("bloom"), &values);
        from = to;
    }
    return isThere ? from : Texture::Black();
}

void CameraPicture::FinishColors() {
    if (_light == _target) {
        return;
    }
    glDisable(GL_DEPTH_TEST);
    ForgetUnpainted(); // the world is shown without what a hook has left out
    ShaderValues values;
    values.SetTexture("_Light", _light);
    if (const PostEffects& effects = PostEffects::Get(); !_camera.target) {
        values.SetVector("_PostEffects", Vector4{effects.bloom, effects.filmGrain, effects.vignette, 0});
        values.SetTexture("_Glare", effects.bloom > 0.0f ? DrawGlare() : Texture::Black());
    }
    // Nothing is seen without these passes, and their shaders are small: so the world waits for them. The first time it
    // doesn't, as a loading screen lies over it, which is to move on.
    const bool wasShown = GetMaterial("tonemap").WasUsed(ShaderPass::Color);
    const ShaderRehearsal::Patience patience(wasShown || ShaderRehearsal::IsWaiting());
    std::shared_ptr<Texture> shown;
    if (Renderer::smoothsEdges || IsEnlarged()) {
        shown = RenderTargets::Take(_light->GetWidth(), _light->GetHeight(),
                                    {.isSrgb = false, .hasMips = false, .isTarget = true, .wrap = TextureWrap::Clamp});
        RenderTargets::Bind(shown.get(), nullptr);
        DrawOverTarget(GetMaterial("tonemap"), &values);
        values.SetTexture("_Shown", shown);
    }
    values.SetFloat("_IsTargetSrgb", _target->GetSettings().isSrgb ? 1.0f : 0.0f);
    const bool keepsOthers = _camera.clear == CameraClear::DepthOnly;
    if (IsEnlarged() && !keepsOthers && !Renderer::IsStill()) { // first, as it has fewer pixels then
        const float enlargement = static_cast<float>(_target->GetWidth()) / static_cast<float>(_light->GetWidth());
        values.SetFloat("_Sharpness", std::min(3.5f * (enlargement - 1.0f), 1.5f)); // none appears with a step
        const std::shared_ptr<Texture> smooth =
            RenderTargets::Take(_light->GetWidth(), _light->GetHeight(), shown->GetSettings());
        RenderTargets::Bind(smooth.get(), nullptr);
        DrawOverTarget(GetMaterial("smooth"), &values);
        RenderTargets::Copy(*smooth, _target.get());
        glEnable(GL_DEPTH_TEST);
        return;
    }
    RenderTargets::Bind(_target.get(), nullptr);
    if (keepsOthers) { // what earlier cameras drew stays where this one drew nothing
        glEnable(GL_BLEND);
        glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    }
    DrawOverTarget(GetMaterial(shown ? "smooth" : "tonemap"), &values);
    glDisable(GL_BLEND);
    glEnable(GL_DEPTH_TEST);
}

void CameraPicture::EnlargeDepth() {
    if (_depth->GetWidth() == _target->GetWidth()) {
        return;
    }
    const std::shared_ptr<Texture> depth =
        RenderTargets::Take(_target->GetWidth(), _target->GetHeight(), _depth->GetSettings());
    RenderTargets::CopyDepth(*_depth, *depth);
    _depth = depth;
}

void CameraPicture::DrawInterface() {
    if (!InterfaceDrawing::OnWorld) {
        return;
    }
    const Vector2 size{static_cast<float>(_target->GetWidth()), static_cast<float>(_target->GetHeight())};
    InterfaceDrawing drawing(_values.offsetToClip, _eye, size, *_target);
    drawing._prepare = [this] {
        EnlargeDepth();
        RenderTargets::Bind(_target.get(), _depth.get());
        glDisable(GL_CULL_FACE);
        glEnable(GL_BLEND);
        glDepthMask(GL_FALSE);
    };
    Guarded("drawing the interface in the world", [&] { InterfaceDrawing::OnWorld.Raise(drawing, _camera); });
    glDepthMask(GL_TRUE);
    glDisable(GL_BLEND);
}

} // namespace engine
