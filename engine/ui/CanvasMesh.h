#pragma once
// CanvasMesh: what a canvas looks like, as triangles that are drawn at once. Boxes, letters and pictures share one kind
// of vertex, and a new batch begins only where another picture or material does.

#include "engine/maths/Color.h"
#include "engine/maths/Vector.h"
#include "engine/render/Material.h"
#include "engine/render/Texture.h"

#include <cstdint>
#include <memory>
#include <vector>

namespace engine {

enum class CanvasFill : std::uint8_t {
    Plain,
    Sign,    // from the glyph atlas
    Picture, // from the batch's texture
};

// Four for each quad, in the order of its corners.
struct CanvasVertex {
    Vector2 position; // units of the canvas, from its pivot
    Vector2 uv;       // in the glyph atlas, the picture or the box
    // How far the place lies beyond the middle of the nearest round corner, in both directions, below 0 inside.
    Vector2 edge;
    float radius = 0.0f;
    float softness = 0.0f;   // over which the edge fades, or 0 for a sharp one
    float thickness = 0.0f;  // of a border that lies inside the edge, or 0 for a whole box
    float fill = 0.0f;       // CanvasFill
    std::uint32_t color = 0; // red in the lowest byte
};

struct CanvasBatch {
    int firstQuad = 0;
    int quadCount = 0;
    std::shared_ptr<Texture> picture;   // null when it has none
    std::shared_ptr<Material> material; // null draws plainly
};

struct CanvasMesh {
    std::vector<CanvasVertex> vertices;
    std::vector<CanvasBatch> batches;

    // Adds a batch or makes the last one longer.
    void AddBatch(int quadCount, const std::shared_ptr<Texture>& picture, const std::shared_ptr<Material>& material);
    void Add(const CanvasMesh& other);
    void Clear();
};

} // namespace engine
