#pragma once
// Foliage: the leaves, fronds, blades and barks that all plants share, in one array of cut-out textures and one
// material. As with Surfaces.h, a vertex names its texture in the alpha of its colour and tints it with the rest.

#include "engine/render/Material.h"
#include "game/world/builders/SurfacePainter.h"

#include <memory>

namespace world {

GAME_ENUM(Leaf, int, Plain, Bark, PalmBark, Broad, Fine, Blossom, Frond, Banana, Grass, Weeds)

inline constexpr int leafCount = engine::memberCount<Leaf>;
inline constexpr int plantPictureSize = 512;
inline constexpr float leafCardMargin = 0.09f; // of a leaf's picture at each edge, where nearly nothing grows
// Those that FarPlant.h paints come behind the leaves, four plants on each.
inline constexpr int farPlantPictures = 20;

// The colour of vertices that show `leaf`, tinted with `tint`.
engine::Color Tint(Leaf leaf, engine::Color tint = engine::Color::White());

// Here the alpha of a point says whether something is there.
engine::Picture PaintLeaf(Leaf leaf, int size);

// An array: leaves, and plants from afar.
engine::Texture& GetPlantPictures();

// The one material of plants, made at first use.
std::shared_ptr<engine::Material> GetFoliageMaterial();

// Leaves between the camera and a vehicle that it follows at this distance get small, or they would hide the road.
void ClearLeaves(float metres);
inline constexpr float clearsNoLeaves = 1.5f; // only those that touch the camera

} // namespace world
