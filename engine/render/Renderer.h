#pragma once
// Renderer: draws what the cameras see.
//
// For each camera, in their order: hook BeforeOpaque, sun shadows, opaque, sky, hook BeforeTransparent, transparent,
// tone mapping, what the interface has in the world, hook AfterPostEffects. The interface on the screen comes last, on
// top of all.

#include "engine/core/Event.h"
#include "engine/maths/Shapes.h"
#include "engine/physics/Layers.h"
#include "engine/render/FullScreen.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <vector>

namespace engine {

class Camera;

// What a hook gets. `color` holds amounts of light before tone mapping, and colours as they are shown after it.
struct RenderContext {
    Camera& camera;
    std::shared_ptr<Texture> color; // what is being drawn into
    std::shared_ptr<Texture> depth; // of the same view; after post effects it may have fewer pixels

    // A copy of what was drawn so far, for passes that change what they read.
    std::shared_ptr<Texture> CopyColor() const;

    // Valid for this picture only. What stands in it is left over from before.
    std::shared_ptr<Texture> GetTemporary(int width, int height, const TextureSettings& settings) const;

    // Draws over the whole target, or over `color` when there is none. Blends when the material is a transparent one.
    // False when it was left out, as its shader is still on the way.
    bool DrawFullScreen(const Material& material, const std::shared_ptr<Texture>& target = nullptr,
                        Blending blending = Blending::Over) const;
    // The same with so many small things, of two triangles each, over `color`. Its shader places them.
    void DrawSpots(const Material& material, int count) const;
};

// Many things of one shape that need no scene objects.
struct InstancedDraw {
    std::shared_ptr<Mesh> mesh;
    int submesh = 0;
    std::shared_ptr<Material> material;
    const ShaderValues* overrides = nullptr; // until the picture is drawn
    std::span<const Matrix4x4> places;
    std::span<const Vector4> tints = {}; // one an instance, or none
    Bounds bounds = {};                  // of all together, in the world
    int layer = 0;
    ShadowCasting shadowCasting = ShadowCasting::On;
    std::uint32_t renderingLayers = 1;
    Ref<Camera> onlyCamera = nullptr; // none for all
};

struct RenderCounters {
    std::int64_t frame = -1; // in which it was drawn; without a window that may be long ago
    int draws = 0;
    int shadowDraws = 0;
    int singles = 0;   // of the draws: parts of the interface, and passes over the whole picture
    int instances = 0; // also those of shadows, as all that follows
    int shadowInstances = 0;
    int triangles = 0;
    int vertices = 0;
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

    // False while the window lacks something, as shaders are still on their way.
    static bool IsWhole();

    // One picture of one camera, into its target. Not from a hook: another picture is being drawn then.
    static void DrawNow(Camera& camera);

    // What the player would see now, in this size; drawn `supersampling` times larger and averaged. Throws when that is
    // too large for the graphics card.
    static Picture TakePicture(int width, int height, int supersampling = 1);
    // Around each such picture, while Window::GetSize() gives its size: for what is drawn elsewhere than it stands.
    static inline Event<> OnBeforeStill;
    static inline Event<> OnAfterStill;
    // It gives up nothing but what its quality says, however slow the machine is.
    static bool IsStill() { return _isStill; }

    // Draws over a whole texture at once, and its mips, outside of all pictures: for patterns and looks that are baked.
    // `layer` is one of an array, or a side of a cube.
    // False when its shader is still on the way, and whoever draws doesn't want to wait (ShaderRehearsal.h).
    static bool DrawInto(const std::shared_ptr<Texture>& target, const Material& material, int layer = 0);
    // The same with so many small things, of two triangles each, over a clear target, but without mips. Its shader
    // places them.
    static bool DrawSpotsInto(const std::shared_ptr<Texture>& target, const Material& material, int count);

    // Of the last frame or picture.
    static const RenderCounters& GetCounters();

    // Scales the distances at which details go.
    static inline float lodBias = 1.0f;
    // Metres, for a view of 60 degrees and a LOD bias of 1, at which a LodGroup of ground cover ends.
    static inline float groundCoverReach = infinity;
    // Share of the screen's pixels, each way, in which the world is drawn. The interface always has all of them.
    static inline float renderScale = 1.0f;
    // Never more than this in what the window shows.
    static inline float mostFrameScale = 1.0f;
    // Takes the steps off edges. Pictures that are drawn larger and averaged have none.
    static inline bool smoothsEdges = true;
    // Whether anything is in the sun's shade, in any picture.
    static inline bool hasShadows = true;
    // What the window shows has shadows with even edges, which take four readings for each pixel instead of one.
    static inline bool softensShadows = true;

private:
    static std::shared_ptr<Texture> DrawScreen(int width, int height);

    static inline bool _isStill = false; // while TakePicture draws
};

} // namespace engine
