#pragma once
// How corners of meshes and instances of objects are laid out for the graphics card.

#include "engine/maths/Vector.h"

#include <cstdint>
#include <vector>

namespace engine {

struct MeshData;

struct PackedVertex {
    Vector3 position;
    std::uint32_t normal; // 10 bits for each of x, y and z
    Vector2 uv;
    std::uint32_t color; // red in the lowest byte
};

// A whole mesh, as it goes to the graphics card.
struct PackedMesh {
    std::vector<PackedVertex> vertices;
    std::vector<std::uint16_t> shortIndices; // when they suffice
    std::vector<std::uint32_t> longIndices;

    explicit PackedMesh(const MeshData& data);
};

namespace InstanceFlags {
inline constexpr std::uint32_t noShadows = 1; // none falls on it
// While one level of detail dissolves into the next: the nearer of the two has this, both have how far it has gone.
inline constexpr std::uint32_t isDissolving = 2;
inline constexpr int dissolvedShift = 8; // 0..255
} // namespace InstanceFlags

// One object in a draw of many.
struct Instance {
    Vector4 rows[3]; // of the matrix from the object to the world, or to offsets from the camera that draws
    Vector4 tint{1.0f, 1.0f, 1.0f, 1.0f};
    std::uint32_t renderingLayers = 1;
    std::uint32_t userValue = 0;
    std::uint32_t flags = 0;
};

// Makes the vertex layout that all meshes share the current one.
void BindMeshFormat();
// For shaders that make their vertices from their number.
void BindNoMesh();

} // namespace engine
