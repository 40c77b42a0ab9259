#pragma once
// StaticTile: thousands of fixed colliders as one component, for a tile of the world. It appears and goes within a
// tenth of a millisecond, however much stands on it.
//
//   // on any thread
//   auto mesh = CookTriangles(vertices, indices);
//   auto shapes = std::make_shared<StaticShapes>(boxes, mesh);
//   // on the main thread
//   road.AddComponent<StaticTile>().SetShapes(shapes);
//
// Hits and contacts name the component, and its object says the layer: use one for each layer of a tile, as the road,
// the ground, the medians and the houses. Each box counts as a thing of its own in contacts. The object's scale has no
// effect.

#include "engine/physics/Collider.h"
#include "engine/physics/StaticShapes.h"

namespace engine {

class StaticTile : public Collider {
    COMPONENT(StaticTile, Collider)

public:
    const std::shared_ptr<const StaticShapes>& GetShapes() const { return _shapes; }
    void SetShapes(std::shared_ptr<const StaticShapes> shapes);

    FIELDS(_shapes)

private:
    bool FillShape(Shape& shape, Vector3 scale) const override;

    std::shared_ptr<const StaticShapes> _shapes;
};

} // namespace engine
