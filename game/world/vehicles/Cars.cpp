#include "game/world/vehicles/VehicleFittings.h"
#include "game/world/vehicles/VehicleKinds.h"
#include "game/world/vehicles/VehicleShell.h"
#include "game/world/vehicles/VehicleStickers.h"

namespace world::vehicles {

using engine::Color;
using engine::MeshData;

void BuildHatchback(MeshData& mesh, int detail, VehicleShape& shape) {
    shape.wheelRadius = 0.29f;
    shape.driver = {0.36f, 0.92f, -0.20f};
    shape.frontHub = {0.72f, 0.29f, 1.20f, -1.16f};
    shape.gaps = {-0.60f, 0.50f, 99, 99};
    shape.gapHeights = {0.30f, 0.95f, 0, 0};
    const std::vector<Station> table = {
        {-1.92f, 0.25f, 0.62f, 0.65f, 0.66f, 0.56f, 0},   {-1.89f, 0.25f, 0.80f, 0.84f, 0.775f, 0.69f, 2},
        {-1.83f, 0.24f, 0.93f, 0.985f, 0.81f, 0.69f, 1},  {-1.62f, 0.22f, 0.96f, 1.40f, 0.825f, 0.61f, 2},
        {-1.34f, 0.21f, 0.955f, 1.485f, 0.83f, 0.61f, 0}, {-0.40f, 0.20f, 0.94f, 1.525f, 0.83f, 0.61f, 1},
        {0.16f, 0.20f, 0.93f, 1.485f, 0.83f, 0.60f, 2},   {0.96f, 0.21f, 0.915f, 0.985f, 0.825f, 0.71f, 2},
        {1.40f, 0.21f, 0.87f, 0.925f, 0.815f, 0.69f, 0},  {1.70f, 0.20f, 0.80f, 0.845f, 0.795f, 0.67f, 2},
        {1.83f, 0.20f, 0.70f, 0.745f, 0.745f, 0.62f, 0},  {1.90f, 0.21f, 0.56f, 0.60f, 0.665f, 0.54f, 1},
        {1.925f, 0.23f, 0.42f, 0.45f, 0.58f, 0.46f, 0},
    };
    const Axle axles[] = {{1.20f, 0.29f, 0.345f}, {-1.16f, 0.29f, 0.345f}};
    Shell shell(mesh, table, axles, detail, 0.10f, 0.69f);
    const Cabin cabin{-1.62f, 0.96f, {-1.83f, -1.62f}, {0.16f, 0.96f}};
    const Color paint = Of(Stuff::Paint);
    shell.Skin(CarSkin(cabin, detail, paint, paint, true));
    const Pane panes[] = {{-1.36f, -0.62f}, {-0.54f, 0.72f}};
    shell.Windows(cabin.back, cabin.front, panes, paint);
    shell.Screen(detail == 2 ? -1.89f : -1.83f, -1.62f);
    shell.Screen(0.16f, 0.96f);
    AddAxles(mesh, {0.72f, 0, 1.20f}, -1.16f, 0.29f, 0.18f, detail);
    if (detail == 0) {
        Stick(mesh,
              {.center = {0, 0.69f}, .size = {0.66f, 0.045f}, .power = 5, .bulge = 0, .corners = 12, .lift = 0.010f}, 1,
              black);
        Stick(mesh,
              {.center = {0, 0.44f},
               .size = {0.92f, 0.27f},
               .power = 4,
               .bulge = 0,
               .corners = 14,
               .lift = 0.010f,
               .hasRing = true},
              1, Of(Stuff::Trim, 0x202124));
        Stick(mesh,
              {.center = {0, 0.33f}, .size = {1.16f, 0.10f}, .power = 12, .bulge = 0, .corners = 12, .lift = 0.012f},
              -1, black);
        AddWipers(mesh, shell, 0.96f, 0.16f);
        shell.Strip(-1.72f, 1.62f, 0.655f, 0.70f, Of(Stuff::Trim, 0x222326));
    }
    if (detail == 1) {
        Stick(mesh,
              {.center = {0, 0.44f}, .size = {0.86f, 0.25f}, .power = 12, .bulge = 0, .corners = 4, .lift = 0.04f}, 1,
              black);
        shell.Strip(-1.72f, 1.62f, 0.655f, 0.70f, Of(Stuff::Trim, 0x222326));
    }
    AddLamps(mesh,
             {.head = {0.575f, 0.715f},
              .headSize = {0.34f, 0.17f},
              .headPower = 3.2f,
              .headSkew = 0.24f,
              .signal = {0.60f, 0.50f},
              .signalSize = {0.16f, 0.05f},
              .tail = {0.69f, 0.80f},
              .tailSize = {0.15f, 0.26f},
              .tailSignal = {0.69f, 0.73f},
              .tailSignalSize = {0.11f, 0.07f}},
             detail, 1.9f);
    if (detail == 0) {
        mesh.AddBox({0, 0.34f, -0.15f}, {1.04f, 0.22f, 3.2f}, black, 0,
                    engine::BoxSides::around | engine::BoxSides::top);
        mesh.AddBox({0, 0.48f, 1.20f}, {1.08f, 0.44f, 0.80f}, black, 0, engine::BoxSides::around);
        mesh.AddBox({0, 0.48f, -1.16f}, {1.08f, 0.44f, 0.76f}, black, 0,
                    engine::BoxSides::left | engine::BoxSides::right);
        AddMirrors(mesh, {0.90f, 1.0f, 0.62f}, {0.17f, 0.12f, 0.08f}, paint);
        shell.Patch(-0.44f, -0.28f, Shoulder - 0.42f, Shoulder - 0.25f, Of(Stuff::Trim, 0x222326), 0, 0.012f);
        shell.Patch(-1.20f, -1.04f, Shoulder - 0.42f, Shoulder - 0.25f, Of(Stuff::Trim, 0x222326), 0, 0.012f);
        mesh.AddBox({0, 0.80f, 0.62f}, {1.36f, 0.22f, 0.34f}, Of(Stuff::Cloth, 0x2A2B2E), 0,
                    engine::BoxSides::top | engine::BoxSides::back);
        AddSeat(mesh, {0.36f, 0.50f, -0.18f}, 0.48f, seatCloth, 0.72f);
        AddSeat(mesh, {-0.36f, 0.50f, -0.18f}, 0.48f, seatCloth, 0.72f);
        AddSeat(mesh, {0, 0.50f, -0.98f}, 1.16f, seatCloth, 0.62f);
        AddDriver(mesh, {0.36f, 0.60f, -0.20f}, {0.36f, 0.90f, 0.32f}, 0.18f, 62);
    }
    if (detail < 2) {
        AddPlate(mesh, {0, 0.48f}, {0.46f, 0.11f}, 1);
        AddPlate(mesh, {0, 0.66f}, {0.46f, 0.11f}, -1);
    }
}

void BuildSaloon(MeshData& mesh, int detail, VehicleShape& shape) {
    shape.wheelRadius = 0.30f;
    shape.driver = {0.37f, 0.92f, -0.16f};
    shape.frontHub = {0.735f, 0.30f, 1.36f, -1.22f};
    shape.gaps = {-0.62f, 0.48f, 99, 99};
    shape.gapHeights = {0.28f, 0.96f, 0, 0};
    const std::vector<Station> table = {
        {-2.14f, 0.25f, 0.64f, 0.67f, 0.68f, 0.58f, 0},   {-2.11f, 0.25f, 0.88f, 0.92f, 0.785f, 0.69f, 2},
        {-2.02f, 0.24f, 0.955f, 1.02f, 0.815f, 0.70f, 1}, {-1.50f, 0.22f, 0.97f, 1.05f, 0.84f, 0.68f, 2},
        {-0.92f, 0.21f, 0.965f, 1.42f, 0.85f, 0.60f, 2},  {-0.55f, 0.21f, 0.96f, 1.48f, 0.85f, 0.61f, 0},
        {-0.15f, 0.21f, 0.95f, 1.495f, 0.85f, 0.61f, 1},  {0.18f, 0.21f, 0.945f, 1.455f, 0.85f, 0.60f, 2},
        {0.98f, 0.21f, 0.925f, 0.99f, 0.845f, 0.73f, 2},  {1.55f, 0.21f, 0.88f, 0.93f, 0.835f, 0.70f, 0},
        {1.92f, 0.20f, 0.81f, 0.855f, 0.81f, 0.68f, 2},   {2.05f, 0.20f, 0.72f, 0.765f, 0.755f, 0.63f, 0},
        {2.11f, 0.21f, 0.58f, 0.62f, 0.68f, 0.56f, 1},    {2.14f, 0.23f, 0.44f, 0.47f, 0.60f, 0.48f, 0},
    };
    const Axle axles[] = {{1.36f, 0.30f, 0.355f}, {-1.22f, 0.30f, 0.355f}};
    Shell shell(mesh, table, axles, detail, 0.10f, 0.71f);
    const Cabin cabin{-1.50f, 0.98f, {-1.50f, -0.92f}, {0.18f, 0.98f}};
    const Color paint = Of(Stuff::Paint);
    shell.Skin(CarSkin(cabin, detail, paint, paint, true));
    const Pane panes[] = {{-1.22f, -0.64f}, {-0.56f, 0.74f}};
    shell.Windows(cabin.back, cabin.front, panes, paint);
    shell.Screen(-1.50f, -0.92f);
    shell.Screen(0.18f, 0.98f);
    AddAxles(mesh, {0.735f, 0, 1.36f}, -1.22f, 0.30f, 0.19f, detail);
    if (detail == 0) {
        Stick(mesh,
              {.center = {0, 0.675f}, .size = {0.74f, 0.15f}, .power = 6, .bulge = 0, .corners = 16, .lift = 0.008f}, 1,
              chrome);
        Stick(mesh,
              {.center = {0, 0.675f}, .size = {0.69f, 0.11f}, .power = 6, .bulge = 0, .corners = 16, .lift = 0.016f}, 1,
              black);
        Stick(mesh,
              {.center = {0, 0.37f}, .size = {0.84f, 0.09f}, .power = 5, .bulge = 0, .corners = 12, .lift = 0.012f}, 1,
              black);
        AddWipers(mesh, shell, 0.98f, 0.18f);
        Stick(mesh,
              {.center = {0, 0.84f}, .size = {0.70f, 0.03f}, .power = 8, .bulge = 0, .corners = 8, .lift = 0.015f}, -1,
              chrome);
        Stick(mesh,
              {.center = {0, 0.33f}, .size = {1.20f, 0.09f}, .power = 12, .bulge = 0, .corners = 12, .lift = 0.012f},
              -1, black);
        shell.Strip(-1.95f, 1.80f, 0.60f, 0.63f, chrome);
        shell.Patch(-1.40f, 0.86f, Shoulder + 0.86f, Belt, chrome, 0, 0.006f);
    }
    if (detail == 1) {
        Stick(mesh,
              {.center = {0, 0.675f}, .size = {0.7f, 0.12f}, .power = 12, .bulge = 0, .corners = 4, .lift = 0.02f}, 1,
              black);
        Stick(mesh,
              {.center = {0, 0.36f}, .size = {0.84f, 0.09f}, .power = 12, .bulge = 0, .corners = 4, .lift = 0.03f}, 1,
              black);
    }
    AddLamps(mesh,
             {.head = {0.60f, 0.725f},
              .headSize = {0.34f, 0.16f},
              .headPower = 4,
              .headSkew = 0.16f,
              .signal = {0.62f, 0.50f},
              .signalSize = {0.16f, 0.05f},
              .tail = {0.63f, 0.80f},
              .tailSize = {0.26f, 0.15f},
              .tailSignal = {0.55f, 0.80f},
              .tailSignalSize = {0.08f, 0.12f},
              .tailSkew = 0.1f},
             detail, 2.1f);
    if (detail == 0) {
        mesh.AddBox({0, 0.34f, -0.15f}, {1.04f, 0.22f, 3.5f}, black, 0,
                    engine::BoxSides::around | engine::BoxSides::top);
        mesh.AddBox({0, 0.48f, 1.36f}, {1.08f, 0.44f, 0.80f}, black, 0, engine::BoxSides::around);
        mesh.AddBox({0, 0.48f, -1.22f}, {1.08f, 0.44f, 0.76f}, black, 0,
                    engine::BoxSides::left | engine::BoxSides::right);
        AddMirrors(mesh, {0.93f, 1.02f, 0.64f}, {0.18f, 0.12f, 0.08f}, paint);
        shell.Patch(-0.46f, -0.30f, Shoulder - 0.42f, Shoulder - 0.25f, chrome, 0, 0.012f);
        shell.Patch(-1.16f, -1.00f, Shoulder - 0.42f, Shoulder - 0.25f, chrome, 0, 0.012f);
        mesh.AddBox({0, 0.82f, 0.66f}, {1.4f, 0.22f, 0.34f}, Of(Stuff::Cloth, 0x2A2B2E), 0,
                    engine::BoxSides::top | engine::BoxSides::back);
        AddSeat(mesh, {0.37f, 0.50f, -0.14f}, 0.5f, seatCloth, 0.72f);
        AddSeat(mesh, {-0.37f, 0.50f, -0.14f}, 0.5f, seatCloth, 0.72f);
        AddSeat(mesh, {0, 0.50f, -0.92f}, 1.2f, seatCloth, 0.60f);
        AddDriver(mesh, {0.37f, 0.60f, -0.16f}, {0.37f, 0.92f, 0.36f}, 0.18f, 62);
    }
    if (detail < 2) {
        AddPlate(mesh, {0, 0.51f}, {0.48f, 0.11f}, 1);
        AddPlate(mesh, {0, 0.70f}, {0.48f, 0.11f}, -1);
    }
}

} // namespace world::vehicles
