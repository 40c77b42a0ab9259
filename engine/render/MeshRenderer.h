#pragma once
// MeshRenderer: draws a mesh where its object stands. LodGroup: fewer triangles far away.
//
// All that have the same mesh and materials are drawn at once. Its tint and its user value keep it in there; overrides
// cost a draw of its own, or one for all that were given the same copy of them.

#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/scene/Component.h"

#include <map>
#include <memory>
#include <vector>

namespace engine {

GAME_ENUM(ShadowCasting, int, Off, On, TwoSided, ShadowsOnly)

class MeshRenderer : public Component {
    COMPONENT(MeshRenderer, Component)
    friend class LodGroup;
    friend class RenderScene;

public:
    ~MeshRenderer() override;

    std::shared_ptr<Mesh> mesh;
    // One for each submesh; without one it isn't drawn. Shared: painting one paints all that use it.
    std::vector<std::shared_ptr<Material>> materials;
    Color tint = Color::White(); // shaders multiply the material's colour with it, or read in it what they like

    ShadowCasting shadowCasting = ShadowCasting::On;
    bool receivesShadows = true;
    // Hides the renderer without touching its enabled flag, which belongs to somebody else.
    bool isForcedOff = false;
    std::uint32_t renderingLayers = 1; // bits that shaders can read
    std::uint32_t userValue = 0;       // what shaders of this object read, as its dirt

    void SetMesh(std::shared_ptr<Mesh> newMesh, std::shared_ptr<Material> material);
    // The material of a slot as this renderer's own copy. Throws std::out_of_range when there is none.
    Material& MakeOwnMaterial(int slot = 0);

    // Overrides for this renderer, for all slots (-1) or one.
    ShaderValues& GetOverrides(int slot = -1) { return _overrides[slot]; }
    const ShaderValues* FindOverrides(int slot) const; // null when there are none
    bool HasOverrides() const;
    void ClearOverrides() { _overrides.clear(); }

    Bounds GetLocalBounds() const;
    Bounds GetWorldBounds() const;

    FIELDS(mesh, materials, tint, shadowCasting, receivesShadows, isForcedOff, renderingLayers, userValue)

private:
    void WhenEnabled();
    void WhenDisabled();

    std::map<int, ShaderValues> _overrides; // by slot
    int _place = -1;                        // in the render scene
    int _lodGroup = 0;                      // there, too; 0 is none
    std::uint8_t _lodLevels = 0xFF;         // in which it is shown, one bit each
};

struct LodLevel {
    // The level ends where the group is smaller than this share of the picture's height.
    float transitionHeight = 0.0f;
    std::vector<Ref<MeshRenderer>> renderers;

    RECORD(LodLevel, transitionHeight, renderers)
};

// Shows the renderers of one level at a time, and none beyond the last. A level of height h ends at
// size * 0.5 / h * LOD bias / tan(fov / 2) metres. A disabled group shows all.
class LodGroup : public Component {
    COMPONENT(LodGroup, Component)
    friend class RenderScene;

public:
    static constexpr std::size_t mostLevels = 8;

    ~LodGroup() override;

    Vector3 localCenter;
    float size = 1.0f; // metres, before the object's scale
    // The last share of each level's distance in which it dissolves into the next one, dot by dot. Its shader has to do
    // that; see InstanceFlags.
    float dissolve = 0.0f;
    bool isGroundCover = false; // ends where the Renderer says

    // From near to far.
    const std::vector<LodLevel>& GetLevels() const { return _levels; }
    // Throws std::invalid_argument for more than eight.
    void SetLevels(std::vector<LodLevel> levels);

    FIELDS(localCenter, size, dissolve, isGroundCover, _levels)

private:
    void WhenEnabled();
    void WhenDisabled();
    void LinkRenderers();
    void UnlinkRenderers();

    std::vector<LodLevel> _levels;
    int _place = 0; // in the render scene; 0 is none
};

} // namespace engine
