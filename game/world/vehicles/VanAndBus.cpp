/*
 * Makes a van and a bus by the same steps. Each function fills in shape, draws a shell through a
 * table of cross sections, colours its cells, fits windows and screens, and then adds wheels,
 * lamps and whatever else the level of detail calls for. The cabin limits tie these steps
 * together, since skin and windows take them from there and the Screen calls repeat them. Nothing
 * is kept between calls: the results are in mesh and shape.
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
    // The same hub numbers come back in axles and in AddAxles: 0.80 to the side, z 1.62 and -1.42,
    // radius 0.33. Change one and the arches, the wheels and what shape reports drift apart.
    shape.frontHub = {0.80f, 0.33f, 1.62f, -1.42f};
    shape.gaps = {-0.10f, 0.98f, 1.98f, 99};
    shape.gapHeights = {0.36f, 1.18f, 0, 0};
    // Rows must stay in rising z. The fourth number is the top of the body: its fall from 2.06 at
    // z 1.28 to 1.22 at z 1.98 is the slope of the windscreen, so those two rows belong to the
    // last Screen call.
    const std::vector<Station> table = {
        {-2.50f, 0.44f, 0.72f, 0.74f, 0.80f, 0.72f, 0}, {-2.47f, 0.34f, 1.10f, 1.16f, 0.90f, 0.84f, 2},
        {-2.42f, 0.32f, 1.16f, 1.24f, 0.92f, 0.84f, 1}, {-2.30f, 0.31f, 1.18f, 2.02f, 0.935f, 0.80f, 2},
        {-2.16f, 0.30f, 1.18f, 2.13f, 0.94f, 0.80f, 0}, {-0.60f, 0.30f, 1.18f, 2.18f, 0.945f, 0.81f, 1},
        {1.05f, 0.30f, 1.17f, 2.14f, 0.945f, 0.80f, 1}, {1.28f, 0.30f, 1.16f, 2.06f, 0.945f, 0.79f, 2},
        {1.98f, 0.30f, 1.14f, 1.22f, 0.94f, 0.83f, 2},  {2.28f, 0.29f, 1.06f, 1.12f, 0.92f, 0.80f, 1},
        {2.44f, 0.29f, 0.95f, 1.00f, 0.87f, 0.76f, 2},  {2.52f, 0.31f, 0.74f, 0.78f, 0.80f, 0.69f, 1},
        {2.55f, 0.38f, 0.56f, 0.59f, 0.70f, 0.60f, 0},
    };
    const Axle axles[] = {{1.62f, 0.33f, 0.39f}, {-1.42f, 0.33f, 0.39f}};
    Shell shell(mesh, table, axles, detail, 0.14f, 0.78f);
    const Cabin cabin{-2.30f, 1.98f, {-2.42f, -2.30f}, {1.28f, 1.98f}};
    const Color paint = Of(Stuff::Paint);
    // What CarSkin returns is stored inside the lambda, so it lives as long as the lambda does and
    // refers to no local of this function.
    shell.Skin([=, skin = CarSkin(cabin, detail, paint, paint)](
                   float z, int row) { return row == Flank ? Of(Stuff::SecondPaint) : skin(z, row); },
               true);
    const Pane panes[] = {{-2.16f, -1.26f}, {-1.18f, -0.14f}, {-0.06f, 0.92f}, {1.04f, 1.80f}};
    shell.Windows(cabin.back, cabin.front, panes, paint, 0.08f, 0.86f);
    shell.Screen(detail == 2 ? -2.47f : -2.42f, -2.30f);
    shell.Screen(1.28f, 1.98f);
    AddAxles(mesh, {0.80f, 0, 1.62f}, -1.42f, 0.33f, 0.21f, detail);
    if (detail == 0) {
        Stick(mesh, {.center = {0, 0.88f}, .size = {0.86f, 0.12f}, .power = 6, .bulge = 0, .corners = 12}, 1, black);
        // The wipers get the windscreen's limits the other way round, lower edge first: the shell
        // is 1.22 high at z 1.98 and 2.06 at 1.28.
        AddWipers(mesh, shell, 1.98f, 1.28f);
        mesh.AddBevelledBox({0, 0.47f, -2.50f}, {1.76f, 0.18f, 0.12f}, 0.04f, Of(Stuff::Trim, 0x2A2B2E));
        mesh.AddBevelledBox({0, 0.46f, 2.51f}, {1.62f, 0.20f, 0.20f}, 0.05f, Of(Stuff::Trim, 0x2A2B2E));
    }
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
        // The dashboard has only the faces that can be seen from within the cabin or through its
        // windows.
        mesh.AddBox({0, 1.04f, 1.62f}, {1.6f, 0.22f, 0.4f}, Of(Stuff::Cloth, 0x2A2B2E), 0,
                    engine::BoxSides::top | engine::BoxSides::back);
        for (float z : {0.72f, -0.35f, -1.25f, -2.0f}) {
            AddSeat(mesh, {0, 0.80f, z}, 1.46f, seatCloth, 0.68f);
        }
        AddDriver(mesh, {0.42f, 0.92f, 0.72f}, {0.42f, 1.20f, 1.24f}, 0.20f, 50);
    }
    if (detail < 2) {
        AddPlate(mesh, {0, 0.46f}, {0.5f, 0.12f}, 1, yellowPlate);
        AddPlate(mesh, {0, 0.74f}, {0.5f, 0.12f}, -1, yellowPlate);
    }
}

// Goes through the van's steps with a longer body. Its number plates are made at level 0 alone,
// while the van keeps them at level 1 too.
void BuildBus(MeshData& mesh, int detail, VehicleShape& shape) {
    shape.wheelRadius = 0.48f;
    shape.driver = {0.58f, 1.80f, 4.75f};
    shape.frontHub = {1.08f, 0.48f, 3.60f, -2.95f};
    // The body ends at z 6.01, so the last entry, 99, lies far outside it.
    shape.gaps = {4.50f, 5.40f, -5.10f, 99};
    shape.gapHeights = {0.5f, 1.5f, 0, 0};
    // One row is enough between -5.65 and 5.50 because the sides are straight there. The half
    // width stays 1.25, and just the roof changes, from 3.00 to 3.06 and down to 3.02.
    const std::vector<Station> table = {
        {-5.95f, 0.55f, 1.50f, 1.55f, 1.16f, 1.08f, 2}, {-5.89f, 0.48f, 1.52f, 1.70f, 1.23f, 1.12f, 0},
        {-5.81f, 0.46f, 1.54f, 2.78f, 1.25f, 1.12f, 2}, {-5.65f, 0.46f, 1.54f, 3.00f, 1.25f, 1.12f, 1},
        {0, 0.46f, 1.54f, 3.06f, 1.25f, 1.12f, 0},      {5.50f, 0.46f, 1.54f, 3.02f, 1.25f, 1.12f, 1},
        {5.73f, 0.46f, 1.52f, 2.70f, 1.25f, 1.10f, 2},  {5.89f, 0.47f, 1.42f, 1.50f, 1.22f, 1.13f, 2},
        {5.97f, 0.52f, 1.16f, 1.22f, 1.14f, 1.04f, 0},  {6.01f, 0.58f, 0.92f, 0.96f, 1.04f, 0.94f, 1},
    };
    const Axle axles[] = {{3.60f, 0.48f, 0.58f}, {-2.95f, 0.48f, 0.58f}};
    Shell shell(mesh, table, axles, detail, 0.22f, 1.12f);
    const Cabin cabin{-5.81f, 5.73f, {-5.89f, -5.81f}, {5.73f, 5.89f}};
    const Color paint = Of(Stuff::Paint), second = Of(Stuff::SecondPaint);
    shell.Skin(
        [=, skin = CarSkin(cabin, detail, paint, second)](float z, int row) {
            // CarSkin is asked first, and its answer is overruled only where it would leave the
            // Rail row see-through. Those cells get the second paint, so nothing opens above the
            // windows.
            const Color color = skin(z, row);
            return color.a < 1 && row == Rail ? second : color;
        },
        true);
    std::vector<Pane> panes;
    // The step of 1.13 less the pane's 1.04 leaves posts of 0.09. The first pane is -5.57 to -4.53
    // and the ninth 3.47 to 4.51, so the shorter one added after the loop, from 4.60, keeps the
    // same post.
    for (int i = 0; i < 9; ++i) {
        const float from = -5.57f + 1.13f * static_cast<float>(i);
        panes.push_back({from, from + 1.04f});
    }
    panes.push_back({4.60f, 5.44f});
    shell.Windows(cabin.back, cabin.front, panes, paint, 0.05f, 0.80f);
    // The rear screen starts at the table's first row from afar and at its second row otherwise.
    shell.Screen(detail == 2 ? -5.95f : -5.89f, -5.81f);
    shell.Screen(5.73f, 5.89f);
    AddAxles(mesh, {1.08f, 0, 3.60f}, -2.95f, 0.48f, 0.28f, detail, {0xB8A070, 0.6f});
    AddLamps(mesh,
             {.head = {0.86f, 0.98f},
              .headSize = {0.24f, 0.24f},
              .headPower = 2,
              .signal = {0.62f, 0.98f},
              .signalSize = {0.12f, 0.12f},
              .tail = {1.0f, 1.08f},
              .tailSize = {0.16f, 0.20f},
              .tailSignal = {1.0f, 0.86f},
              .tailSignalSize = {0.16f, 0.16f}},
             detail, 6.05f);
    if (detail == 0) {
        Stick(mesh, {.center = {0, 0.98f}, .size = {0.86f, 0.26f}, .power = 7, .bulge = 0, .corners = 12}, 1,
              Of(Stuff::Trim, 0x2A2B2E));
        mesh.AddBevelledBox({0, 0.60f, 6.05f}, {2.36f, 0.24f, 0.14f}, 0.05f, Of(Stuff::Lacquer, 0x3C3E42));
        mesh.AddBevelledBox({0, 0.60f, -5.99f}, {2.30f, 0.24f, 0.12f}, 0.05f, Of(Stuff::Lacquer, 0x3C3E42));
        // The sign's top edge is 0.04 further back than its bottom edge, so it leans with the
        // front of the bus. The corners begin at positive x, which is on the left of someone
        // facing it.
        AddArt(mesh, {{0.74f, 2.62f, 5.81f}, {0.74f, 2.88f, 5.77f}, {-0.74f, 2.88f, 5.77f}, {-0.74f, 2.62f, 5.81f}},
               busSign);
        AddPlate(mesh, {0, 0.82f}, {0.5f, 0.12f}, 1, yellowPlate);
        AddPlate(mesh, {0, 1.0f}, {0.5f, 0.12f}, -1, yellowPlate);
        AddMirrors(mesh, {1.40f, 1.95f, 5.85f}, {0.18f, 0.36f, 0.08f}, black);
        // Rows count as fractions here: the chrome band is a tenth of a row high and ends 0.04
        // short of Shoulder. The 0.012 holds it off the paint.
        shell.Patch(-5.5f, 5.4f, Shoulder - 0.14f, Shoulder - 0.04f, chrome, 0, 0.012f);
        // Ten rows go from z -5.0 to 3.55, which leaves the floor free up to the driver at 4.75.
        for (int i = 0; i < 10; ++i) {
            AddSeat(mesh, {0, 1.10f, -5.0f + 0.95f * static_cast<float>(i)}, 2.1f, Of(Stuff::Cloth, 0x3A5A8A), 0.62f);
        }
        mesh.AddBox({0, 1.30f, 5.60f}, {2.2f, 0.3f, 0.4f}, Of(Stuff::Cloth, 0x2A2B2E), 0,
                    engine::BoxSides::top | engine::BoxSides::back);
        const std::uint32_t dresses[] = {0xC23A62, 0xE8E4DA, 0x2E7A6A, 0xE0A030, 0x5A4A9A};
        for (int i = 0; i < 5; ++i) {
            // Multiplying by 3 modulo 8 scatters five people without putting two in one row: rows
            // 0, 3, 6, 1 and 4. The third, for instance, is at -4.92 + 0.95 * 6 = 0.78. Odd ones
            // sit at positive x and even ones at negative. The loop's 5 must match the length of
            // dresses. They are built at level 1 even in this nearest view.
            AddPerson(mesh,
                      {.hip = {i % 2 ? 0.80f : -0.80f, 1.30f, -4.92f + 0.95f * static_cast<float>(i * 3 % 8)},
                       .lean = 0,
                       .hand = {},
                       .foot = {},
                       .dress = dresses[i]},
                      1);
        }
        AddDriver(mesh, {0.58f, 1.42f, 4.75f}, {0.58f, 1.70f, 5.29f}, 0.24f, 30);
    }
}

} // namespace world::vehicles
