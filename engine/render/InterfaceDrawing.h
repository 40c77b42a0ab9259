#pragma once
// InterfaceDrawing: the place in the frame where the interface hands over its quads. Both events come after tone
// mapping, so that colours are shown as they are:
//   OnScreen   once a frame, on top of all; places are pixels from the bottom left of the screen
//   OnWorld    for each camera; places are metres in the world, and what stands before them hides them
//
//   InterfaceDrawing::OnScreen.Add([](InterfaceDrawing& drawing) { drawing.Draw({.texture = atlas, .quads = quads});
//   });

#include "engine/core/Event.h"
#include "engine/maths/Vector.h"
#include "engine/render/Material.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <span>

namespace engine {

class Camera;

struct InterfaceVertex {
    Vector3 position;
    Vector2 uv;
    std::uint32_t color = ~0u; // red in the lowest byte, alpha in the highest
    Vector4 extra;             // whatever the shader wants to know
};

struct InterfaceBatch {
    // Its shader includes interface.glsl; null is the plain one, which multiplies texture and colour.
    const Material* material = nullptr;
    std::shared_ptr<Texture> texture; // _MainTex; null is white
    // Four corners each, one after the other around it.
    std::span<const InterfaceVertex> quads;
    // What lies outside isn't drawn: left, bottom, right, top in pixels. For the screen only.
    std::optional<Vector4> clip;
};

class InterfaceDrawing {
public:
    static inline Event<InterfaceDrawing&> OnScreen;
    static inline Event<InterfaceDrawing&, Camera&> OnWorld;

    // Draws now, on top of what was drawn before.
    void Draw(const InterfaceBatch& batch);

private:
    friend class Renderer;
    friend class CameraPicture;

    InterfaceDrawing(const Matrix4x4& toClip, Vector2 size, const Texture& target);

    Matrix4x4 _toClip;
    Vector2 _pixelScale; // from the screen's pixels to those of the picture
    bool _isTargetSrgb;
};

} // namespace engine
