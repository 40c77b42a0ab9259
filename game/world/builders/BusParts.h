#pragma once
// The pieces of the bus, for BusBuilder.

#include "game/world/builders/BusBuilder.h"
#include "game/world/builders/Surfaces.h"

namespace world {

constexpr int Slot(BusSlot slot) { return static_cast<int>(slot); }

// Coats of the trim.
engine::Color Rubber();
engine::Color Plastic();  // dark grey
engine::Color Laminate(); // the light lining of the cabin
engine::Color Steel();
engine::Color RailYellow();

// The skin with its windows, seen from outside, and its lining, seen from inside. `isFar` has fewer pieces and no
// lining.
void AddBusShell(engine::MeshData& mesh, bool isFar);

// Lamps, bumpers, mirrors, grilles and what stands on the roof.
void AddBusFittings(engine::MeshData& mesh);

// One of the painted boards; `right` as seen by who reads it.
void AddBoard(engine::MeshData& mesh, engine::Vector3 center, engine::Vector3 right, engine::Vector2 size, int board);

// Floor, wheel boxes, seats and rails; tells where one sits.
void AddBusCabin(engine::MeshData& mesh, std::vector<engine::Vector3>& seats);
// Dashboard, driver's seat and what decorates them.
void AddDriverPlace(engine::MeshData& mesh);

// With the hub at the origin, the outside along +x.
engine::MeshData BuildBusWheel(bool isTwin, bool isFar);
engine::MeshData BuildSteeringWheel();
// Half a door: the hinge at the origin, the leaf towards +z.
engine::MeshData BuildDoorLeaf(float width, float height);
engine::MeshData BuildWiper(float length);

// Lays the livery's picture on painted vertices. Its lower half is a side, from back to front; above it lie front,
// back and roof.
engine::Vector2 GetLiveryPlace(engine::Vector3 position, engine::Vector3 normal);

} // namespace world
