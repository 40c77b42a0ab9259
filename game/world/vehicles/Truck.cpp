/*
 * Makes a truck from a shell for the cab and a separate load bed behind it. The skin, windows and
 * windscreen are fitted to the cab's z limits, so those have to agree. Level 0 has bevelled boxes,
 * a furnished cab and a driver, level 1 swaps some of these for plain boxes with fewer faces, and
 * level 2 has two black sides in place of wheels. The crown art and the lamps go on at every
 * level.
 */
#include "game/world/vehicles/LoadBed.h"
#include "game/world/vehicles/VehicleFittings.h"
#include "game/world/vehicles/VehicleKinds.h"
#include "game/world/vehicles/VehicleShell.h"
#include "game/world/vehicles/VehicleStickers.h"

namespace world::vehicles {

using engine::Color;
using engine::MeshData;

void BuildTruck(MeshData& mesh, int detail, VehicleShape& shape) {
    shape.wheelRadius = 0.50f;
    // This has the x and z of the first point given to AddDriver and lies 0.36 above it, so the
    // two should move together.
    shape.driver = {0.54f, 1.78f, 2.44f};
    // There are two rear axles but room for one z, so the last number is the point midway between
    // them: -1.70 and -2.90 give -2.30.
    shape.frontHub = {1.02f, 0.50f, 2.55f, -2.30f};
    shape.gaps = {2.02f, 3.10f, 99, 99};
    shape.gapHeights = {0.95f, 1.65f, 0, 0};
    const std::vector<Station> table = {
        {1.86f, 0.80f, 1.62f, 2.52f, 1.16f, 1.06f, 2}, {2.0f, 0.78f, 1.62f, 2.58f, 1.18f, 1.06f, 0},
        {3.10f, 0.78f, 1.62f, 2.56f, 1.18f, 1.05f, 1}, {3.28f, 0.78f, 1.60f, 2.46f, 1.18f, 1.04f, 2},
        {3.62f, 0.78f, 1.55f, 1.62f, 1.16f, 1.08f, 2}, {3.74f, 0.78f, 1.30f, 1.36f, 1.10f, 1.0f, 0},
        {3.78f, 0.80f, 1.10f, 1.14f, 1.02f, 0.94f, 1},
    };
    const Axle axles[] = {{2.55f, 0.50f, 0.62f}};
    Shell shell(mesh, table, axles, detail, 0.16f, 1.18f);
    // The third entry is where a rear screen would be. The cab ends at 3.78, so a span from 90 to
    // 91 is never met and the back stays closed. The last entry is the windscreen and must match
    // the Screen call.
    const Cabin cabin{1.86f, 3.62f, {90, 91}, {3.28f, 3.62f}};
    const Color paint = Of(Stuff::Paint), second = Of(Stuff::SecondPaint);
    shell.Skin(CarSkin(cabin, detail, paint, second), true);
    const Pane panes[] = {{2.12f, 3.42f}};
    shell.Windows(cabin.back, cabin.front, panes, paint, 0.07f, 0.88f);
    shell.Screen(3.28f, 3.62f);
    const Color yellow = Of(Stuff::Lacquer, 0xF2B620);
    AddLoadBed(mesh, detail, -4.0f, 1.72f);
    if (detail == 0) {
        for (float side : {-1.0f, 1.0f}) {
            mesh.AddBox({side * 1.0f, 0.72f, 0.9f}, {0.4f, 0.4f, 0.9f}, Of(Stuff::Lacquer, 0x2A6A9A), 0,
                        engine::BoxSides::around);
        }
        mesh.AddBevelledBox({0, 2.78f, 3.02f}, {2.24f, 0.46f, 0.46f}, 0.08f, second);
        Stick(mesh, {.center = {0, 1.20f}, .size = {1.1f, 0.34f}, .power = 7, .bulge = 0, .corners = 12}, 1, chrome);
        // Each bar is 0.055 high and they are 0.10 apart, so 0.045 of the chrome shows between
        // them. The lift keeps them in front of the chrome they lie on.
        for (float y : {1.10f, 1.20f, 1.30f}) {
            Stick(mesh,
                  {.center = {0, y}, .size = {1.0f, 0.055f}, .power = 8, .bulge = 0, .corners = 4, .lift = 0.014f}, 1,
                  black);
        }
        mesh.AddBevelledBox({0, 0.74f, 3.86f}, {2.36f, 0.26f, 0.14f}, 0.04f, yellow);
        AddPlate(mesh, {0, 0.74f}, {0.52f, 0.13f}, 1, yellowPlate);
        AddMirrors(mesh, {1.34f, 1.95f, 3.50f}, {0.2f, 0.34f, 0.06f}, black);
        mesh.AddBox({0, 1.42f, 3.28f}, {2.0f, 0.3f, 0.36f}, Of(Stuff::Cloth, 0x7A2A2A), 0,
                    engine::BoxSides::top | engine::BoxSides::back);
        AddSeat(mesh, {0, 1.22f, 2.36f}, 2.0f, Of(Stuff::Cloth, 0x8A2A2A), 0.7f);
        AddDriver(mesh, {0.54f, 1.42f, 2.44f}, {0.54f, 1.70f, 2.98f}, 0.23f, 35);
    }
    if (detail == 2) {
        // The wheels are left out at this level. This box runs from z -3.6 to 3.0, close to the
        // span the tyres would fill, and needs only the two faces seen from the side.
        mesh.AddBox({0, 0.52f, -0.3f}, {2.0f, 0.6f, 6.6f}, black, 0, engine::BoxSides::left | engine::BoxSides::right);
    }
    // A crown over the windscreen.
    AddArt(mesh, {{1.04f, 2.59f, 3.262f}, {1.04f, 2.97f, 3.262f}, {-1.04f, 2.97f, 3.262f}, {-1.04f, 2.59f, 3.262f}},
           truckCrown);
    if (detail == 1) {
        // The front face is left out because the crown art hangs there. The art is at z 3.262,
        // just ahead of the 3.25 where the box ends, so at level 0 it isn't buried in the bevelled
        // box.
        mesh.AddBox({0, 2.78f, 3.02f}, {2.24f, 0.46f, 0.46f}, second, 0,
                    engine::BoxSides::standing & ~engine::BoxSides::front);
        // One wide box does for the two of level 0: their outer faces are at 1.0 + 0.2 = 1.2,
        // which is half of 2.4.
        mesh.AddBox({0, 0.72f, 0.9f}, {2.4f, 0.4f, 0.9f}, Of(Stuff::Lacquer, 0x2A6A9A), 0,
                    engine::BoxSides::left | engine::BoxSides::right);
        mesh.AddBox({0, 0.74f, 3.86f}, {2.36f, 0.26f, 0.14f}, yellow, 0, engine::BoxSides::standing);
    }
    const WheelLook look{0xB82A22, 0.58f};
    for (float side : {-1.0f, 1.0f}) {
        if (detail == 2) {
            continue;
        }
        AddWheel(mesh, {side * 1.02f, 0.5f, 2.55f}, 0.5f, 0.28f, detail, sprung | steered, look);
        // The rear wheels are wider and set further in, so that the outer sides nearly line up:
        // 0.94 + 0.23 = 1.17 against 1.02 + 0.14 = 1.16 in front.
        AddWheel(mesh, {side * 0.94f, 0.5f, -1.70f}, 0.5f, 0.46f, detail, sprung, look);
        AddWheel(mesh, {side * 0.94f, 0.5f, -2.90f}, 0.5f, 0.46f, detail, sprung, look);
    }
    AddLamps(mesh,
             {.head = {0.84f, 1.02f},
              .headSize = {0.24f, 0.24f},
              .headPower = 2,
              .signal = {0.84f, 1.26f},
              .signalSize = {0.16f, 0.09f},
              .tail = {1.02f, 1.20f},
              .tailSize = {0.22f, 0.14f},
              .tailSignal = {0.80f, 1.20f},
              .tailSignalSize = {0.14f, 0.12f}},
             detail, 3.9f);
}

} // namespace world::vehicles
