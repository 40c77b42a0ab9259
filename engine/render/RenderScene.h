#pragma once
// RenderScene: the renderers that are switched on, side by side in memory, so that thousands are looked through in a
// moment for each picture.

#include "engine/maths/Shapes.h"
#include "engine/physics/Layers.h"
#include "engine/render/MeshFormat.h"
#include "engine/render/MeshRenderer.h"

#include <array>
#include <cstdint>
#include <span>
#include <vector>

namespace engine {

// What decides whether a renderer is seen.
struct SceneBox {
    Bounds bounds; // in the world
    std::int32_t lodGroup;
    std::uint8_t lodLevels; // in which it is shown, one bit each
    std::uint8_t layer;
    ShadowCasting shadowCasting;
    bool isShown; // has a mesh and isn't forced off
};

struct SceneItem {
    MeshRenderer* renderer;
    const SceneObject* object;
    const Mesh* mesh;
    std::uint32_t meshVersion;
    std::uint32_t poseVersion;
    bool isMirrored;             // its triangles turn the other way
    std::array<Vector4, 3> rows; // of the matrix from the object to the world
};

// Where details are looked at from.
struct LodView {
    Vector3 eye;
    float distanceScale = 1.0f; // LOD bias / tan(fov / 2)
    bool isOrthographic = false;
    float pictureHeight = 1.0f;      // metres, of orthographic views
    float detailShare = 1.0f;        // of the distances at which a level gives way to a simpler one
    float groundCoverEnd = infinity; // metres, for a distance scale of 1
};

class RenderScene {
public:
    static void Add(MeshRenderer& renderer);
    static void Remove(MeshRenderer& renderer);
    static void AddGroup(LodGroup& group);
    static void RemoveGroup(LodGroup& group);
    static void UpdateLod(const MeshRenderer& renderer);
    // Those within so many metres, in no particular order.
    static std::vector<const LodGroup*> FindGroups(Vector3 around, float reach);

    // Chooses the levels of detail, and takes over what has moved or changed of those that are shown in these layers.
    static void Update(const LodView& view, LayerMask layers);

    // The numbers of those inside all planes, in no particular order.
    static void FindInside(std::span<const Plane> planes, LayerMask layers, std::vector<std::uint32_t>& found);

    // InstanceFlags of what dissolves into another level of detail, or that into it.
    static std::uint32_t GetDissolving(const SceneBox& box);
    static const SceneBox& GetBox(std::uint32_t number);
    static const SceneItem& GetItem(std::uint32_t number);
    static std::size_t GetCount();

private:
    static void UpdateLayers();
};

} // namespace engine
