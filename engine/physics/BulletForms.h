#pragma once
// Shapes as Bullet takes them for contacts.

#include "engine/physics/BulletMaths.h"

#include <BulletCollision/CollisionShapes/btCollisionShape.h>

#include <memory>

namespace engine {

// Of any kind but a tile; without its place.
std::unique_ptr<btCollisionShape> MakeForm(const Shape& shape);

// For things that don't move. The mesh must outlive it.
std::unique_ptr<btCollisionShape> MakeMeshForm(const TriangleMesh& mesh);
// Of a form that MakeMeshForm made.
const TriangleMesh& GetMeshOf(const btCollisionShape& form);

} // namespace engine
