#pragma once
// Solid: one of Bullet's collision objects, and which colliders it is made of.

#include "engine/physics/ColliderProxy.h"
#include "engine/physics/Layers.h"

#include <BulletCollision/CollisionDispatch/btCollisionObject.h>
#include <BulletCollision/CollisionShapes/btCompoundShape.h>

#include <memory>
#include <vector>

namespace engine {

struct Solid {
    std::unique_ptr<btCollisionObject> object;
    std::vector<std::unique_ptr<btCollisionShape>> forms;
    std::unique_ptr<btCompoundShape> compound;

    std::vector<const ColliderProxy*> parts; // by their numbers in the compound; a single one has no number
    const TriangleMesh* mesh = nullptr;      // where the form is one
    int firstBox = -1;                       // of a group of a tile's boxes, else -1
    int number = 0;                          // in the order of their making: what everything is sorted by

    LayerMask layers = 0;   // of its parts
    bool isDynamic = false; // moved by what touches it
    Vector3 velocity;       // m/s, before the last solve: what the two had when they met

    static Solid& Of(const btCollisionObject& object) { return *static_cast<Solid*>(object.getUserPointer()); }

    const ColliderProxy& GetPart(int index) const {
        return *parts[parts.size() == 1 || index < 0 ? 0 : static_cast<std::size_t>(index)];
    }

    // Bullet leaves the number of what has no parts as it finds it.
    int GetNumberOf(int index) const { return compound || mesh || firstBox >= 0 ? index + 1 : 0; }

    // Tells the boxes of a tile apart; all else is one thing.
    int GetPartNumber(int index) const { return firstBox < 0 || index < 0 ? 0 : firstBox + index; }
};

} // namespace engine
