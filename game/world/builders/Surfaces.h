#pragma once
// Surfaces: what the things of a town are made of. All of them lie in one array of textures and are drawn with one
// material, so that whole streets cost a few draws.
//
// A vertex names its surface in the alpha of its colour, and paints it with the rest:
//   mesh.AddBox(center, size, Coat(Surface::Plaster, wallPaint));
// Repeating surfaces are laid in metres by LaySurfaces, which every builder calls at its end; panels such as windows
// cover a face from edge to edge.

#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/scene/Routine.h"
#include "game/world/ids/WorldIds.h"

#include <memory>

namespace world {

GAME_ENUM(Surface, int,
          // Repeating.
          Plaster, Concrete, Brick, RoofTile, Sheet, Shutter, Wood, Paving, Metal, Jali, Leaves, Glass, Asphalt, Soil,
          Turf,
          // Panels.
          Kerb, GrilleWindow, WoodenWindow, SlidingWindow, PanelDoor, GrilleDoor, Grocery, Tailor, Hardware, TeaStall,
          FarUpper, FarGround, Posters, Lamplight,
          // All that is written on buses: see BusParts.h.
          BusBoards,
          // Four boards of shops each, one above the other, in a texture of their own: ShopSigns.h.
          SignsA, SignsB, SignsC, SignsD)

inline constexpr int boardsPerSignSurface = 4;
inline constexpr int signBoards = 4 * boardsPerSignSurface;

inline constexpr int surfacePixels = 512; // a side of each picture

// The surface with the `board`-th sign of StateLooks.json. It stands for the same trade in all states: 2 sells tea.
Surface GetSignSurface(int board);
// Lays this board of the surface on the last four vertices, which AddQuad has made.
void LayBoard(engine::MeshData& mesh, int board);

// The colour of vertices that are made of `surface` and painted with `paint`.
engine::Color Coat(Surface surface, engine::Color paint = engine::Color::White());

// Metres after which a surface repeats; 0 for panels.
float GetSurfaceSize(Surface surface);

// Lays the repeating surfaces of the vertices from `firstVertex` on in metres: along the ground and up the walls.
void LaySurfaces(engine::MeshData& mesh, std::size_t firstVertex = 0);

engine::Picture PaintSurface(Surface surface, int size);

// The materials of towns, each made at first use.
std::shared_ptr<engine::Material> GetTownMaterial();
std::shared_ptr<engine::Material> MakeCabinMaterial(); // one for each design of a bus
std::shared_ptr<engine::Material> GetWheelMaterial();  // of buses, which get muddy
std::shared_ptr<engine::Material> GetRoadMaterial();
// For this piece of land, with no more in its shader than grows and stands there. It is drawn after the houses and
// plants that hide much of it. In the hills tea grows on its slopes.
std::shared_ptr<engine::Material> GetGroundMaterial(const engine::MeshData& land, bool isInHills);

// The player's buses bear the number plates of this state from now on.
void RegisterBuses(StateID home);

// Paints what they need while the game goes on, for a loading screen. Else their first use paints it.
engine::Task<> PaintTownAhead();

// Where there is a player, a large texture goes to the graphics card by this, behind a loading screen. Else the first
// picture that shows it would take it there, with all others.
void BringToCard(const engine::Texture& texture);

} // namespace world
