/*
 * Makes a three-wheeler with a canvas top and open sides, its driver, and a passenger. A shell is
 * drawn through a table of cross sections, and Cover then says for each cell of it whether it is
 * paint, canvas, black or a hole. Level 2 closes the side openings with black and ends after
 * simple wheels and glows. The nearer levels add separate wheels, lights and the inside that shows
 * through the holes, and level 0 also gets small fittings, some of which are laid on the finished
 * shell.
 */
#include "game/world/vehicles/VehicleFittings.h"
#include "game/world/vehicles/VehicleKinds.h"
#include "game/world/vehicles/VehicleShell.h"
#include "game/world/vehicles/VehicleStickers.h"

namespace world::vehicles {

using engine::Color;
using engine::MeshData;

namespace {

// No hex value is given, so the name promises more than the code: strips and mudguard take
// whatever the second paint is.
constexpr Color yellow = Of(Stuff::SecondPaint);

void Cover(Shell& shell, int detail) {
    const Color paint = Of(Stuff::Paint), canvas = Of(Stuff::Canvas);
    // The first matching test wins, so Under is black even below the opening. At z 0, Flank is a
    // hole at levels 0 and 1 but black at 2, where AddInside isn't called and a hole would show
    // nothing. At z 0.8, Belt is a hole at every level, while Edge is one only at 0 and 1, since
    // level 2 opens Rail instead.
    shell.Skin([=](float z, int row) {
        // The limits -0.52, 0.64 and 0.96 used in this function are z values of rows in the table
        // of BuildThreeWheeler. Moving a row without them would leave the edge of an opening
        // between two rows.
        const bool isOpen = z > -0.52f && z < 0.64f;
        if (row == Under) {
            return black;
        }
        if (row == Belt && z > 0.64f && z < 0.96f) {
            return hole;
        }
        if (isOpen && (row == Flank || row == Shoulder || row == Belt)) {
            return detail == 2 ? black : hole;
        }
        if (row == (detail == 2 ? Rail : Edge) && z > 0.64f && z < 0.96f) {
            return hole;
        }
        return row >= Belt && z < 0.64f ? canvas : paint;
    });
}

void AddLights(MeshData& mesh, int detail) {
    Stick(mesh,
          {.center = {0, 0.70f},
           .size = {0.17f, 0.17f},
           .power = 2,
           .bulge = 0.02f,
           .corners = detail == 0 ? 12 : 6,
           .lift = 0.015f},
          1, Of(Stuff::HeadLamp));
    StickBoth(mesh, {.center = {0.53f, 0.74f}, .size = {0.11f, 0.15f}, .power = 6, .corners = detail == 0 ? 8 : 4}, -1,
              Of(Stuff::TailLamp));
    AddGlow(mesh, {0, 0.70f, 1.36f}, 0.8f, Glow::Head, 1);
    for (float side : {-1.0f, 1.0f}) {
        const Glow signal = side < 0 ? Glow::Left : Glow::Right;
        AddGlow(mesh, {side * 0.53f, 0.74f, -1.38f}, 0.5f, Glow::Tail, -1);
        // The rear signal glows share x 0.53 and y 0.60 with the lamps AddFittings puts on at
        // level 0. At level 1 the glow is all there is of a signal.
        AddGlow(mesh, {side * 0.53f, 0.60f, -1.37f}, 0.4f, signal, -1);
        AddGlow(mesh, {side * 0.50f, 0.86f, 1.06f}, 0.4f, signal, 1);
    }
    AddPool(mesh, 1.4f, 1.0f);
}

// A bench, its back, and the driver before it.
void AddInside(MeshData& mesh, int detail) {
    const Color bench = Of(Stuff::Cloth, 0x7A2420);
    AddSeat(mesh, {0, 0.66f, -0.66f}, 1.16f, bench, 0.5f);
    mesh.AddBox({0, 0.62f, 0.02f}, {0.62f, 0.5f, 0.28f}, bench, 0, engine::BoxSides::standing);
    // The floor lies at 0.35, just above the shell's underside at 0.32. It runs from -0.6 to 0.80,
    // past both ends of the side opening, so its front and back edges stay out of sight.
    mesh.AddQuad({-0.63f, 0.35f, -0.6f}, {-0.60f, 0.35f, 0.80f}, {0.60f, 0.35f, 0.80f}, {0.63f, 0.35f, -0.6f},
                 Of(Stuff::Tyre, 0x1C1C1E));
    // The hand's height and depth, 1.04 and 0.52, are those of the handlebar in AddFittings, so
    // both must move together. Hip height 0.90 puts him just above his seat, whose top is at 0.62
    // + 0.25 = 0.87.
    AddPerson(mesh,
              {.hip = {0, 0.90f, 0.04f},
               .lean = 0.06f,
               .hand = {0.24f, 1.04f, 0.52f},
               .foot = {0.18f, 0.38f, 0.50f},
               .hasLegs = true,
               .trousers = 0x9A8A62},
              detail);
    if (detail == 0) {
        AddPerson(mesh,
                  {.hip = {-0.28f, 0.76f, -0.70f},
                   .lean = -0.02f,
                   .hand = {-0.14f, 0.80f, -0.36f},
                   .foot = {},
                   .dress = 0xC23A62},
                  0);
    }
}

// What is seen from nearby alone.
void AddFittings(MeshData& mesh, Shell& shell) {
    for (float side : {-1.0f, 1.0f}) {
        mesh.AddBox({side * 0.625f, 1.25f, -0.02f}, {0.026f, 0.86f, 0.026f}, black, 0, engine::BoxSides::around);
        mesh.AddBevelledBox({side * 0.70f, 1.16f, 0.80f}, {0.11f, 0.14f, 0.04f}, 0.02f, black);
        Stick(mesh, {.center = {side * 0.53f, 0.60f}, .size = {0.10f, 0.08f}, .bulge = 0.01f, .corners = 8}, -1,
              Of(side < 0 ? Stuff::LeftSignal : Stuff::RightSignal));
        Stick(mesh, {.center = {side * 0.46f, 0.86f}, .size = {0.07f, 0.07f}, .power = 2, .bulge = 0.02f, .corners = 8},
              1, Of(side < 0 ? Stuff::LeftSignal : Stuff::RightSignal));
    }
    Stick(mesh, {.center = {0, 0.545f}, .size = {0.70f, 0.05f}, .power = 12, .bulge = 0, .corners = 12, .lift = 0.014f},
          1, black);
    AddLimb(mesh, {{{0, 1.03f, 0.54f}, 0.02f, 0.02f}, {{0, 0.70f, 0.92f}, 0.025f, 0.025f}}, 5, black);
    AddLimb(mesh, {{{-0.28f, 1.04f, 0.52f}, 0.018f, 0.018f}, {{0.28f, 1.04f, 0.52f}, 0.018f, 0.018f}}, 5, black);
    // Mudguard over the front wheel.
    AddLimb(mesh,
            {{{0, 0.30f, 1.27f}, 0.05f, 0.012f},
             {{0, 0.44f, 1.17f}, 0.075f, 0.02f},
             {{0, 0.475f, 1.02f}, 0.08f, 0.02f},
             {{0, 0.42f, 0.86f}, 0.075f, 0.02f}},
            6, yellow);
    Stick(mesh, {.center = {0, 1.30f}, .size = {0.52f, 0.24f}, .power = 5, .bulge = 0, .corners = 12, .lift = 0.012f},
          -1, Of(Stuff::DarkGlass));
    // The trim stops at -0.53, just short of the opening at -0.52, because beyond it there is no
    // panel to carry it.
    shell.Strip(-1.22f, -0.53f, 0.925f, 0.945f, chrome);
    shell.Strip(0.66f, 1.06f, 0.60f, 0.63f, yellow);
    AddPlate(mesh, {0, 0.60f}, {0.34f, 0.14f}, -1, yellowPlate);
    mesh.AddBox({0, 0.40f, -1.33f}, {1.2f, 0.07f, 0.05f}, chrome);
}

} // namespace

void BuildThreeWheeler(MeshData& mesh, int detail, VehicleShape& shape) {
    shape.wheelRadius = 0.21f;
    shape.frontHub = {0, 0.21f, 1.02f, -0.86f};
    // The front wheel stands on the centre line, so the x of 0 in frontHub says nothing about the
    // rear pair. This is their distance from the middle, the same 0.56 as in the AddWheel calls.
    shape.rearHub = 0.56f;
    // Rows go from tail to nose in rising z, which is their first number. The underside, the
    // second, lifts from 0.33 to 0.46 between z 0.80 and 0.84 to clear the front wheel, whose top
    // is at 0.42.
    const std::vector<Station> table = {
        {-1.32f, 0.42f, 0.86f, 0.90f, 0.60f, 0.54f, 2},    {-1.30f, 0.34f, 0.92f, 0.98f, 0.655f, 0.60f, 0},
        {-1.24f, 0.33f, 0.94f, 1.58f, 0.665f, 0.60f, 2},   {-1.06f, 0.32f, 0.94f, 1.70f, 0.67f, 0.60f, 1},
        {-0.52f, 0.32f, 0.94f, 1.74f, 0.67f, 0.60f, 2},    {0.16f, 0.32f, 0.94f, 1.74f, 0.66f, 0.59f, 0},
        {0.64f, 0.32f, 0.95f, 1.70f, 0.65f, 0.57f, 2},     {0.80f, 0.33f, 0.96f, 1.365f, 0.63f, 0.56f, 0},
        {0.84f, 0.46f, 0.962f, 1.281f, 0.625f, 0.557f, 0}, {0.96f, 0.465f, 0.97f, 1.03f, 0.61f, 0.55f, 2},
        {1.07f, 0.47f, 0.93f, 0.99f, 0.565f, 0.50f, 0},    {1.15f, 0.48f, 0.86f, 0.915f, 0.49f, 0.42f, 2},
        {1.20f, 0.50f, 0.76f, 0.81f, 0.39f, 0.32f, 1},     {1.22f, 0.53f, 0.68f, 0.72f, 0.29f, 0.22f, 0},
    };
    // Only the rear axle needs room cut for it, as the front wheel is under the raised nose. The
    // 0.265 leaves 0.055 around a wheel of radius 0.21.
    const Axle axles[] = {{-0.86f, 0.21f, 0.265f}};
    Shell shell(mesh, table, axles, detail, 0.12f, 0.50f);
    Cover(shell, detail);
    if (detail != 1) { // a pane isn't seen there, and whoever sits behind it is
        shell.Screen(0.64f, 0.96f);
    }
    if (detail == 2) {
        AddAxles(mesh, {0.4f, 0, 0.5f}, -0.86f, 0.21f, 0.1f, 2);
        // AddLights isn't reached at this level, so the head and tail glows are added here at the
        // same points it uses.
        AddGlow(mesh, {0, 0.70f, 1.36f}, 0.8f, Glow::Head, 1);
        AddGlow(mesh, {0.53f, 0.74f, -1.38f}, 0.5f, Glow::Tail, -1);
        AddGlow(mesh, {-0.53f, 0.74f, -1.38f}, 0.5f, Glow::Tail, -1);
        return;
    }
    AddWheel(mesh, {0, 0.21f, 1.02f}, 0.21f, 0.10f, detail, sprung | steered, {0x9A9EA2, 0.55f});
    AddWheel(mesh, {0.56f, 0.21f, -0.86f}, 0.21f, 0.11f, detail, sprung, {0x9A9EA2, 0.55f});
    AddWheel(mesh, {-0.56f, 0.21f, -0.86f}, 0.21f, 0.11f, detail, sprung, {0x9A9EA2, 0.55f});
    AddLights(mesh, detail);
    AddInside(mesh, detail);
    if (detail == 0) {
        AddFittings(mesh, shell);
    }
}

} // namespace world::vehicles
