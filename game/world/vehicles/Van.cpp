/*
 * Makes a windowed van as a single shell from tail to nose and then dresses it according to the
 * level of detail. The shell comes first, because the skin, windows, screens and wipers all work
 * on it. Wheels, lamps and some form of grille and front bumper follow, with the plates at levels
 * 0 and 1. Only level 0 has seats, a driver and mirrors.
 */
#include "game/world/vehicles/VehicleFittings.h"
#include "game/world/vehicles/VehicleKinds.h"
#include "game/world/vehicles/VehicleShell.h"
#include "game/world/vehicles/VehicleStickers.h"

namespace world::vehicles {

using engine::Color;
using engine::MeshData;

void BuildVan(MeshData& mesh, int detail, VehicleShape& shape) {
    shape.wheelRadius = 0.33f;
    shape.driver = {0.42f, 1.28f, 0.72f};
    shape.frontHub = {0.80f, 0.33f, 1.62f, -1.42f};
    shape.gaps = {-0.10f, 0.98f, 1.98f, 99};
    shape.gapHeights = {0.36f, 1.18f, 0, 0};
    const std::vector<Station> table = {
        {-2.50f, 0.44f, 0.72f, 0.74f, 0.80f, 0.72f, 0}, {-2.47f, 0.34f, 1.10f, 1.16f, 0.90f, 0.84f, 2},
        {-2.42f, 0.32f, 1.16f, 1.24f, 0.92f, 0.84f, 1}, {-2.30f, 0.31f, 1.18f, 2.02f, 0.935f, 0.80f, 2},
        {-2.16f, 0.30f, 1.18f, 2.13f, 0.94f, 0.80f, 0}, {-0.60f, 0.30f, 1.18f, 2.18f, 0.945f, 0.81f, 1},
        {1.05f, 0.30f, 1.17f, 2.14f, 0.945f, 0.80f, 1}, {1.28f, 0.30f, 1.16f, 2.06f, 0.945f, 0.79f, 2},
        {1.98f, 0.30f, 1.14f, 1.22f, 0.94f, 0.83f, 2},  {2.28f, 0.29f, 1.06f, 1.12f, 0.92f, 0.80f, 1},
        {2.44f, 0.29f, 0.95f, 1.00f, 0.87f, 0.76f, 2},  {2.52f, 0.31f, 0.74f, 0.78f, 0.80f, 0.69f, 1},
        {2.55f, 0.38f, 0.56f, 0.59f, 0.70f, 0.60f, 0},
    };
    // The arches are cut with a radius of 0.39 around wheels of 0.33, which leaves 0.06 all round.
    // The z values are those in frontHub and AddAxles.
    const Axle axles[] = {{1.62f, 0.33f, 0.39f}, {-1.42f, 0.33f, 0.39f}};
    Shell shell(mesh, table, axles, detail, 0.14f, 0.78f);
    const Cabin cabin{-2.30f, 1.98f, {-2.42f, -2.30f}, {1.28f, 1.98f}};
    const Color paint = Of(Stuff::Paint);
    // Flank takes the second paint along the whole length, and every other row is left to CarSkin.
    // That is handed the same paint twice, so the second colour comes in through Flank alone.
    shell.Skin([=, skin = CarSkin(cabin, detail, paint, paint)](
                   float z, int row) { return row == Flank ? Of(Stuff::SecondPaint) : skin(z, row); },
               true);
    // Panes are z spans with posts left between them: 0.08 wide between the first three, and 0.12
    // before the front one. They must stay between cabin.back and cabin.front.
    const Pane panes[] = {{-2.16f, -1.26f}, {-1.18f, -0.14f}, {-0.06f, 0.92f}, {1.04f, 1.80f}};
    shell.Windows(cabin.back, cabin.front, panes, paint, 0.08f, 0.86f);
    // Both possible starts, -2.47 and -2.42, are rows of the table. From afar the screen begins
    // one row further back.
    shell.Screen(detail == 2 ? -2.47f : -2.42f, -2.30f);
    shell.Screen(1.28f, 1.98f);
    AddAxles(mesh, {0.80f, 0, 1.62f}, -1.42f, 0.33f, 0.21f, detail);
    if (detail == 0) {
        Stick(mesh, {.center = {0, 0.88f}, .size = {0.86f, 0.12f}, .power = 6, .bulge = 0, .corners = 12}, 1, black);
        AddWipers(mesh, shell, 1.98f, 1.28f);
        mesh.AddBevelledBox({0, 0.47f, -2.50f}, {1.76f, 0.18f, 0.12f}, 0.04f, Of(Stuff::Trim, 0x2A2B2E));
        mesh.AddBevelledBox({0, 0.46f, 2.51f}, {1.62f, 0.20f, 0.20f}, 0.05f, Of(Stuff::Trim, 0x2A2B2E));
    }
    // The front bumper keeps its level 0 place and size but loses its bevel and its hidden faces.
    // The rear one is dropped.
    if (detail == 1) {
        mesh.AddBox({0, 0.46f, 2.51f}, {1.62f, 0.20f, 0.20f}, Of(Stuff::Trim, 0x2A2B2E), 0,
                    engine::BoxSides::front | engine::BoxSides::top);
        Stick(mesh,
              {.center = {0, 0.88f}, .size = {0.80f, 0.10f}, .power = 12, .bulge = 0, .corners = 4, .lift = 0.03f}, 1,
              black);
    }
    AddLamps(mesh,
             {.head = {0.67f, 0.90f},
              .headSize = {0.32f, 0.20f},
              .headPower = 4,
              .headSkew = 0.12f,
              .signal = {0.66f, 0.665f},
              .signalSize = {0.22f, 0.06f},
              .tail = {0.83f, 0.98f},
              .tailSize = {0.11f, 0.30f},
              .tailSignal = {0.83f, 0.74f},
              .tailSignalSize = {0.10f, 0.12f}},
             detail, 2.5f);
    if (detail == 0) {
        AddMirrors(mesh, {1.05f, 1.32f, 1.72f}, {0.16f, 0.24f, 0.07f}, black);
        mesh.AddBox({0, 1.04f, 1.62f}, {1.6f, 0.22f, 0.4f}, Of(Stuff::Cloth, 0x2A2B2E), 0,
                    engine::BoxSides::top | engine::BoxSides::back);
        // The first row shares z 0.72 with the driver, who sits on it.
        for (float z : {0.72f, -0.35f, -1.25f, -2.0f}) {
            AddSeat(mesh, {0, 0.80f, z}, 1.46f, seatCloth, 0.68f);
        }
        AddDriver(mesh, {0.42f, 0.92f, 0.72f}, {0.42f, 1.20f, 1.24f}, 0.20f, 50);
    }
    if (detail < 2) {
        // This plate is 0.12 high around 0.46 and so fits on the bumper, which reaches from 0.36
        // to 0.56 and is already in the mesh by now.
        AddPlate(mesh, {0, 0.46f}, {0.5f, 0.12f}, 1, yellowPlate);
        AddPlate(mesh, {0, 0.74f}, {0.5f, 0.12f}, -1, yellowPlate);
    }
}

} // namespace world::vehicles
