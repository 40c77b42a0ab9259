#pragma once
// Renderer: draws what the cameras see.
//
// For each camera, in their order: hook BeforeOpaque, sun shadows, opaque, sky, hook BeforeTransparent, transparent,
// tone mapping and other post effects, hook AfterPostEffects. The interface comes last, on top of all.

#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"

#include <memory>
#include <span>

namespace engine {

// What a hook gets.
struct RenderContext {
    Camera& camera;
    std::shared_ptr<Texture> color; // what is being drawn into
    std::shared_ptr<Texture> depth;
    // A copy of what was drawn so far; costs something only when asked for.
    std::function<std::shared_ptr<Texture>()> copyColor;

    // Valid for this picture only.
    std::shared_ptr<Texture> GetTemporary(int width, int height, TextureSettings settings) const;
    // Draws over the whole target, or over the camera's own when there is none.
    void DrawFullScreen(const Material& material, const std::shared_ptr<Texture>& target = nullptr) const;
};

struct InstancedDraw {
    std::shared_ptr<Mesh> mesh;
    int submesh = 0;
    std::shared_ptr<Material> material;
    std::span<const Matrix4x4> places;
    std::span<const Vector4> colors; // one an instance, or none
    Bounds bounds;
    int layer = 0;
    ShadowCasting shadowCasting = ShadowCasting::On;
    Ref<Camera> onlyCamera; // none for all
};

struct RenderCounters {
    int draws = 0;
    int shadowDraws = 0;
    int instances = 0;
    int triangles = 0;
    int materialChanges = 0;
    std::size_t textureMemory = 0; // bytes
    std::size_t meshMemory = 0;
    double prepareMilliseconds = 0.0; // culling, sorting, uploading
};

class Renderer {
public:
    // Draws for the next picture only. Ask before each one, from Camera::OnBeforeAny.
    static void Draw(const InstancedDraw& draw);

    // Draws all cameras and the interface to the window, if there is one.
    static void DrawFrame();
    // What the player would see now, in this size; drawn `supersampling` times larger and averaged.
    static Picture TakePicture(int width, int height, int supersampling = 1);

    // Of the last picture.
    static const RenderCounters& GetCounters();

    // Scales the distances at which details go.
    static inline float lodBias = 1.0f;
};

} // namespace engine
