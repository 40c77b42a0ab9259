#pragma once
// FarPlant: a plant as it looks from afar: one card that always faces the camera, with pictures of the very plant from
// eight sides. From there nobody sees a difference, and a card costs a fraction of a crown.

#include "engine/render/Mesh.h"
#include "game/world/builders/Foliage.h"

namespace world {

struct FarPlant {
    engine::Vector3 foot;   // below its middle
    float halfWidth = 0.0f; // metres
    float height = 0.0f;
    int picture = 0; // among those of all plants, from Leaf::Weeds on
    int row = 0;     // in there
};

// Paints `plant`, on any thread. Each has a number of its own, from 0 to 79.
FarPlant PaintFarPlant(const engine::MeshData& plant, int number);
// Shows what was painted: to be called on the main thread once all are.
void ShowFarPlants();

// Stands one at `place`, turned by `turn` eighths of a circle.
void AddFarPlant(engine::MeshData& mesh, const FarPlant& plant, engine::Vector3 place = {}, float scale = 1.0f,
                 int turn = 0);

} // namespace world
