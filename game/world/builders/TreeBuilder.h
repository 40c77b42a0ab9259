#pragma once
// TreeBuilder: trees, palms and bushes. The same plan always gives the same plant. They stand at y = 0.

#include "engine/core/Enum.h"
#include "game/world/builders/FarPlant.h"
#include "game/world/builders/Model.h"

namespace world {

// Mango: round and dense. Rain: a wide umbrella. Flame: an umbrella in blossom. Column: a tall narrow one that lines
// drives. Coconut: a palm. Banana, Bush and Bougainvillea are as high as people. Palmyra: a stout palm of dry plains.
// Areca: a palm as thin as a mast. Eucalyptus: a tall pale one of the hills. Conifer: dark, in tiers. Thorn: a low gray
// umbrella of dry land. Neem: light and full. Poplar: a tall narrow one that lines fields. Date: a palm with stiff
// leaves.
GAME_ENUM(TreeKind, int, Mango, Rain, Flame, Column, Coconut, Banana, Bush, Bougainvillea, Palmyra, Areca, Eucalyptus,
          Conifer, Thorn, Neem, Poplar, Date)

struct TreePlan {
    TreeKind kind = TreeKind::Mango;
    float height = 7.0f; // metres
    std::uint32_t seed = 1;
    // The lower trunk in white, red and white, as trees beside roads wear it.
    bool isPainted = false;
};

Model BuildTree(const TreePlan& plan);

// Replaces its far levels by a single card with pictures of it. For those that many share: see FarPlant.h.
FarPlant ShowFromAfar(Model& tree, int number);

} // namespace world
