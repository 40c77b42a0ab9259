#pragma once
// InterfaceDrawing: the place in the frame where the interface hands over its quads. Both events come after tone
// mapping, so that colours are shown as they are:
//   OnScreen   once a frame, on top of all; places are pixels from the bottom left of the screen
//   OnWorld    for each camera; places are metres in the world, and what stands before them hides them
// BeforeCameras is the time to upload what OnScreen will draw. A driver that works beside the game takes much at once
// only while it has nothing else to do: later the game would wait until the world is drawn.
//
//   QuadBuffer quads;                                  // kept: it is uploaded only when it is set
//   quads.Set(std::span<const CanvasVertex>(vertices));
//   InterfaceDrawing::OnScreen.Add([&](InterfaceDrawing& drawing) { drawing.Draw({.quads = &quads}); });

#include "engine/core/Event.h"
#include "engine/maths/Matrix4x4.h"
#include "engine/render/Material.h"

#include <cstddef>
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <type_traits>

namespace engine {

class Camera;

// Quads on the graphics card: four corners each, one after the other around it. A corner is any record of floats that
// ends with a colour of four bytes, red in the lowest. A shader reads the floats in groups of four, as locations 0, 1
// and so on, and the colour as location 7.
class QuadBuffer {
public:
    QuadBuffer() = default;
    ~QuadBuffer();
    QuadBuffer(const QuadBuffer&) = delete;
    QuadBuffer& operator=(const QuadBuffer&) = delete;

    // On any thread: it is uploaded when it is drawn.
    template <class Corner>
    void Set(std::span<const Corner> corners) {
        static_assert(std::is_trivially_copyable_v<Corner> && sizeof(Corner) % 4 == 0 && sizeof(Corner) <= 29 * 4);
        SetBytes(std::as_bytes(corners), sizeof(Corner));
    }

    // Earlier than it is drawn, so that drawing needn't wait for it.
    void Upload();

    int GetQuadCount() const { return _quadCount; }

private:
    friend class InterfaceDrawing;

    void SetBytes(std::span<const std::byte> bytes, std::size_t cornerSize);
    void Bind();

    std::vector<std::byte> _waiting;
    std::size_t _cornerSize = 0;
    int _quadCount = 0;
    unsigned _buffer = 0;
    bool _isUploaded = false;
};

struct InterfaceBatch {
    QuadBuffer* quads = nullptr;
    int firstQuad = 0;
    int quadCount = -1; // -1 is up to the last one

    // Its shader includes interface.glsl; null multiplies picture and colour, for corners of (x, y, u, v, colour).
    const Material* material = nullptr;
    std::shared_ptr<Texture> texture = nullptr; // _MainTex; null is white
    // From the corners' places to pixels, or to the world.
    Matrix4x4 place = {};
    // What lies outside isn't drawn: left, bottom, right, top in pixels. For the screen only.
    std::optional<Vector4> clip = std::nullopt;
};

class InterfaceDrawing {
public:
    static inline Event<> BeforeCameras;
    static inline Event<InterfaceDrawing&> OnScreen;
    static inline Event<InterfaceDrawing&, Camera&> OnWorld;

    // Draws now, on top of what was drawn before.
    void Draw(const InterfaceBatch& batch);

private:
    friend class CameraPicture;
    friend class Renderer;

    // `size` in the units of clips.
    InterfaceDrawing(const Matrix4x4& toClip, Vector3 eye, Vector2 size, const Texture& target);
    void SetClip(const Vector4& clip) const;

    Matrix4x4 _toClip; // from places counted from the eye
    Vector3 _eye;
    Vector2 _pixelScale; // from the screen's pixels to those of the picture
    bool _isTargetSrgb;
    std::function<void()> _prepare; // before the first draw, if there is one
};

} // namespace engine
