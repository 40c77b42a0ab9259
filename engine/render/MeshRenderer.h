#pragma once
// MeshRenderer: draws a mesh where its object stands. LodGroup: fewer triangles far away.

#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/scene/Component.h"

#include <memory>
#include <vector>

namespace engine {

GAME_ENUM(ShadowCasting, int, Off, On, TwoSided, ShadowsOnly)

class MeshRenderer : public Component {
    COMPONENT(MeshRenderer, Component)
    friend class Renderer;

public:
    std::shared_ptr<Mesh> mesh;
    // One for each submesh. Shared: painting one paints all that use it.
    std::vector<std::shared_ptr<Material>> materials;

    ShadowCasting shadowCasting = ShadowCasting::On;
    bool receivesShadows = true;
    // Hides the renderer without touching its enabled flag, which belongs to somebody else.
    bool isForcedOff = false;
    std::uint32_t renderingLayers = 1; // bits that shaders can read

    void SetMesh(std::shared_ptr<Mesh> newMesh, std::shared_ptr<Material> material);
    // The material of a slot as this renderer's own copy.
    Material& MakeOwnMaterial(int slot = 0);

    // Overrides for this renderer, for all slots (-1) or one.
    ShaderValues& GetOverrides(int slot = -1);
    bool HasOverrides() const { return !_overrides.empty(); }
    void ClearOverrides() { _overrides.clear(); }
    Bounds GetLocalBounds() const;
    Bounds GetWorldBounds() const;

    FIELDS(mesh, materials, shadowCasting, receivesShadows, isForcedOff, renderingLayers)

private:
    void WhenEnabled();
    void WhenDisabled();

    std::map<int, ShaderValues> _overrides; // by slot
    int _proxy = -1;                        // its place in the renderer
};

struct LodLevel {
    // The level ends where the group is smaller than this share of the picture's height.
    float transitionHeight = 0.0f;
    std::vector<Ref<MeshRenderer>> renderers;

    RECORD(LodLevel, transitionHeight, renderers)
};

// Shows the renderers of one level at a time. A level of height h ends at size * 0.5 / h * LOD bias / tan(fov / 2)
// metres.
class LodGroup : public Component {
    COMPONENT(LodGroup, Component)
    friend class Renderer;

public:
    Vector3 localCenter;
    float size = 1.0f; // metres, before the object's scale
    std::vector<LodLevel> levels;

    FIELDS(localCenter, size, levels)

private:
    void WhenEnabled();
    void WhenDisabled();
};

} // namespace engine
