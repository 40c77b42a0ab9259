/*
 * Gathers quads into as few batches as their order allows. Batches hold only counts and places, so
 * whoever calls AddBatch must also append four vertices for each quad, in the same order.
 */
#include "engine/ui/CanvasMesh.h"

namespace engine {

void CanvasMesh::AddBatch(int quadCount, const std::shared_ptr<Texture>& picture,
                          const std::shared_ptr<Material>& material) {
    if (quadCount == 0) {
        return;
    }
    if (!batches.empty()) {
        CanvasBatch& last = batches.back();
        // Quads without a picture fit any picture, and a batch without one takes the first that
        // comes: plain, A, plain, A is one batch, but A, B, A are three.
        const bool fits = !picture || !last.picture || picture == last.picture;
        if (fits && last.material == material) {
            last.quadCount += quadCount;
            last.picture = picture ? picture : last.picture;
            return;
        }
    }
    const int firstQuad = batches.empty() ? 0 : batches.back().firstQuad + batches.back().quadCount;
    batches.push_back({firstQuad, quadCount, picture, material});
}

void CanvasMesh::Add(const CanvasMesh& other) {
    for (const CanvasBatch& batch : other.batches) {
        AddBatch(batch.quadCount, batch.picture, batch.material);
    }
    vertices.insert(vertices.end(), other.vertices.begin(), other.vertices.end());
}

void CanvasMesh::Clear() {
    vertices.clear();
    batches.clear();
}

} // namespace engine
