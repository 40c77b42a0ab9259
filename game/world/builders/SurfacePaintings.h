#pragma once
// The paintings of all surfaces, one function each. See Surfaces.h.

#include "game/world/builders/SurfacePainter.h"

namespace world {

struct StateLook;

// Walls, roofs and floors: they fit to themselves at all edges.
void PaintPlaster(SurfacePainter& painter);
void PaintConcrete(SurfacePainter& painter);
void PaintBrick(SurfacePainter& painter);
void PaintRoofTile(SurfacePainter& painter);
void PaintSheet(SurfacePainter& painter);
void PaintShutter(SurfacePainter& painter);
void PaintWood(SurfacePainter& painter);
void PaintPaving(SurfacePainter& painter);
void PaintMetal(SurfacePainter& painter);
void PaintJali(SurfacePainter& painter);
void PaintLeaves(SurfacePainter& painter);
void PaintGlass(SurfacePainter& painter);

// The ground and what lies on it.
void PaintAsphalt(SurfacePainter& painter);
void PaintSoil(SurfacePainter& painter);
void PaintTurf(SurfacePainter& painter);
void PaintKerb(SurfacePainter& painter);

// Windows and doors.
void PaintGrilleWindow(SurfacePainter& painter);
void PaintWoodenWindow(SurfacePainter& painter);
void PaintSlidingWindow(SurfacePainter& painter);
void PaintPanelDoor(SurfacePainter& painter);
void PaintGrilleDoor(SurfacePainter& painter);

// Open shops, seen from the street.
void PaintGrocery(SurfacePainter& painter);
void PaintTailor(SurfacePainter& painter);
void PaintHardware(SurfacePainter& painter);
void PaintTeaStall(SurfacePainter& painter);

// One bay of an upper floor and of a ground floor with its shop, for houses far away.
void PaintFarUpper(SurfacePainter& painter);
void PaintFarGround(SurfacePainter& painter);

void PaintPosters(SurfacePainter& painter);
void PaintLamplight(SurfacePainter& painter);

// One of the four parts of a state's signs: four boards, one above the other. What is written on them follows, a board
// at a time.
void PaintSignBoards(SurfacePainter& painter, const StateLook& look, int part);
void WriteSign(SurfacePainter& painter, const StateLook& look, int part, int board);
void PaintBusBoards(SurfacePainter& painter, const StateLook& home);

} // namespace world
