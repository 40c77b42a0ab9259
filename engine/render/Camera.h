#pragma once
// Camera: a view of the world, on the screen or into a texture.

#include "engine/core/Event.h"
#include "engine/maths/Shapes.h"
#include "engine/physics/Layers.h"
#include "engine/render/Texture.h"
#include "engine/scene/Component.h"

#include <array>
#include <memory>
#include <optional>
#include <vector>

namespace engine {

struct RenderContext;

GAME_ENUM(CameraClear, int, Sky, Color, DepthOnly)

// Where a pass of one's own comes in the frame of a camera.
GAME_ENUM(RenderHook, int, BeforeOpaque, BeforeTransparent, AfterPostEffects)

class Camera : public Component {
    COMPONENT(Camera, Component)
    friend class Renderer;

public:
    float fieldOfView = 60.0f; // degrees, from bottom to top
    float nearClip = 0.1f;     // metres
    float farClip = 2000.0f;
    bool isOrthographic = false;
    float orthographicSize = 5.0f; // half the height in metres

    // What new cameras see. The game takes out the layers that only some of them are for.
    static inline LayerMask usualMask = allLayers;
    LayerMask cullingMask = usualMask; // 0 draws nothing
    int order = 0;                     // smaller is drawn first
    CameraClear clear = CameraClear::Sky;
    Color background = Color::Black();
    std::shared_ptr<Texture> target; // null is the screen
    bool hasShadows = true;
    bool hasPostEffects = true;

    // The active, enabled camera whose object has the tag "MainCamera"; none when there is none.
    static Ref<Camera> GetMain();
    static std::vector<Ref<Camera>> GetAll(); // active and enabled ones

    float GetAspect() const; // width by height, of its target or of the screen
    void SetAspect(float aspect);

    // Looks along -z, as culling and effects expect; and what clips.
    Matrix4x4 GetWorldToView() const;
    Matrix4x4 GetWorldToClip() const { return GetProjection() * GetWorldToView(); }
    Matrix4x4 GetProjection() const;
    void SetProjection(const Matrix4x4& projection);
    void ResetProjection();
    std::array<Plane, 6> GetFrustum() const;

    // Pixels from the bottom left; z is the distance along the view in metres, below 0 behind the camera.
    Vector3 WorldToScreen(Vector3 world) const;
    // 0..1 over the picture.
    Vector3 WorldToViewport(Vector3 world) const;
    Ray ScreenToRay(Vector2 pixel) const;
    Ray ViewportToRay(Vector2 place) const;

    // Draws one picture now, even while the camera is off.
    void RenderNow();

    // Raised for each picture, with what a pass needs to draw: colour and depth, temporary targets. Listeners only
    // draw: what the picture shows has been gathered by then, and must stay as it is.
    Event<RenderContext&>& OnHook(RenderHook hook) { return _hooks[static_cast<std::size_t>(hook)]; }

    // Before and after each picture of each camera.
    static inline Event<Camera&> OnBeforeAny;
    static inline Event<Camera&> OnAfterAny;

    FIELDS(fieldOfView, nearClip, farClip, isOrthographic, orthographicSize, cullingMask, order, clear, background,
           target, hasShadows, hasPostEffects)

private:
    void WhenEnabled();
    void WhenDisabled();
    Vector2 GetPictureSize() const;

    std::array<Event<RenderContext&>, 3> _hooks;
    std::optional<float> _aspect;
    std::optional<Matrix4x4> _projection;
};

} // namespace engine
