#pragma once
// CameraPicture: draws one picture of one camera, from what is seen to the finished colours.

#include "engine/render/Camera.h"
#include "engine/render/DrawList.h"
#include "engine/render/FrameValues.h"
#include "engine/render/LampShadow.h"
#include "engine/render/Renderer.h"
#include "engine/render/SunShadow.h"

#include <memory>
#include <vector>

namespace engine {

// What Renderer::Draw was asked for, with copies of what may be gone by now.
struct AskedDraws {
    struct Draw {
        InstancedDraw draw;
        std::size_t firstInstance;
        std::size_t instanceCount;
    };

    std::vector<Draw> draws;
    std::vector<Instance> instances;

    void Clear();
};

class CameraPicture {
public:
    // Into `target`, which earlier cameras may have drawn into. Not while another picture is being drawn.
    static void Draw(Camera& camera, const std::shared_ptr<Texture>& target, const AskedDraws& asked);

private:
    CameraPicture(Camera& camera, std::shared_ptr<Texture> target);

    void CollectSeen(const AskedDraws& asked);
    void DropHidden();
    void FindBlocks() const;
    bool IsHidden(const Bounds& box) const; // in the world
    void CollectCasters(const AskedDraws& asked);
    void CollectLampCasters(const AskedDraws& asked);
    // To what throws a shadow, or without `casters` to what is seen.
    void AddItem(std::uint32_t number, DrawList* casters);
    void AddAsked(const AskedDraws& asked, const std::array<Plane, 6>& planes, DrawList* casters);
    void AddLook(DrawLook look, const Instance& instance, Vector3 offset, ShadowCasting casting, DrawList* casters);
    void Upload();

    void DrawShadows() const;
    void BindLight() const;
    void ClearLight() const;
    void DrawSky() const;
    bool IsEnlarged() const { return _light->GetWidth() != _target->GetWidth(); }
    void RaiseHook(RenderHook hook, const std::shared_ptr<Texture>& color);
    // What shines over its surroundings.
    std::shared_ptr<Texture> DrawGlare() const;
    void FinishColors();
    void EnlargeDepth(); // for what the interface has in the world
    void DrawInterface();

    Camera& _camera;
    Vector3 _eye;
    std::shared_ptr<Texture> _target; // colours as they are shown
    std::shared_ptr<Texture> _light;  // the same one for cameras without post effects
    std::shared_ptr<Texture> _depth;
    FrameValues _values;
    SunShadow _shadow;
    bool _hasShadow = false;
    LampShadow _lampShadow;
    bool _hasLampShadow = false;
};

} // namespace engine
