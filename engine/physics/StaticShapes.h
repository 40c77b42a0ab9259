#pragma once
// StaticShapes: many boxes and one mesh that never move against each other, as the walls and the ground of a tile.
// Built whole on any thread; from then on only read.

#include "engine/physics/FlatTree.h"
#include "engine/physics/SeparatingAxes.h"

#include <memory>

class btBoxShape;
class btCollisionShape;

namespace engine {

struct StaticBox {
    Vector3 center; // metres, seen from the tile
    Vector3 size;
    Quaternion rotation;
};

class StaticShapes {
public:
    explicit StaticShapes(std::span<const StaticBox> boxes, std::shared_ptr<const TriangleMesh> mesh = nullptr);
    ~StaticShapes();

    Bounds GetBounds() const { return _bounds; }

    // The same questions as to any shape, seen from the tile. Boxes that what moves overlaps at the start are skipped
    // one by one.
    bool HitWithRay(Vector3 origin, Vector3 way, float reach, SweepHit& hit) const;
    SweepResult Sweep(const Shape& moving, Vector3 way, SweepHit& hit) const;
    bool Overlaps(const Shape& shape) const;
    float GetPenetration(const Shape& shape, Vector3& direction) const; // out of here
    Vector3 GetClosestPoint(Vector3 point) const;

    // For contacts: boxes that stand near each other, 64 to a form, and the mesh as the last one.
    struct Form {
        std::unique_ptr<btCollisionShape> shape;
        int firstBox = 0;
        const TriangleMesh* mesh = nullptr;
    };

    const std::vector<Form>& GetForms() const { return _forms; }

private:
    static constexpr std::size_t boxesPerForm = 64;

    void MakeForms();

    std::vector<Shape> _boxes; // by place
    FlatTree _tree;
    std::shared_ptr<const TriangleMesh> _mesh;
    Bounds _bounds;
    std::vector<btBoxShape> _boxForms;
    std::vector<Form> _forms;
};

} // namespace engine
