#include "game/world/vehicles/LoadBed.h"

#include "game/world/vehicles/Limbs.h"
#include "game/world/vehicles/VehicleFittings.h"
#include "game/world/vehicles/VehicleKinds.h"
#include "game/world/vehicles/VehicleStickers.h"

namespace world::vehicles {

using engine::Color;
using engine::Lerp;
using engine::MeshData;

void AddLoadBed(MeshData& mesh, int detail, float back, float front) {
    const float middle = (back + front) * 0.5f;
    const Color yellow = Of(Stuff::Lacquer, 0xF2B620);
    constexpr float low = 1.08f, high = 2.52f, half = 1.20f;
    if (detail < 2) {
        mesh.AddBox({0, 0.82f, middle}, {0.9f, 0.28f, front - back + 0.6f}, black, 0, engine::BoxSides::around);
        AddArt(mesh, {{half, low, back}, {half, high, back}, {half, high, front}, {half, low, front}}, truckSide);
        AddArt(mesh, {{-half, low, front}, {-half, high, front}, {-half, high, back}, {-half, low, back}}, truckSide);
        AddArt(mesh, {{-half, low, back}, {-half, high, back}, {half, high, back}, {half, low, back}}, truckTail);
        mesh.AddBox({0, (low + high) * 0.5f, front - 0.1f}, {2 * half, high - low, 0.2f}, Of(Stuff::SecondPaint), 0,
                    engine::BoxSides::front | engine::BoxSides::top);
        // What it carries lies under a tarpaulin.
        AddLimb(mesh,
                {{{0, 2.3f, back + 0.02f}, 0, 0},
                 {{0, 2.3f, back + 0.1f}, 1.06f, 0.40f},
                 {{0, 2.34f, back + 0.7f}, 1.12f, 0.56f},
                 {{0, 2.34f, middle}, 1.12f, 0.62f},
                 {{0, 2.34f, front - 0.7f}, 1.12f, 0.54f},
                 {{0, 2.3f, front - 0.1f}, 1.06f, 0.36f}},
                detail == 0 ? 10 : 6, Of(Stuff::Cloth, 0x6A7048));
    } else {
        AddArt(mesh, {{half, low, back}, {half, high, back}, {half, high, front}, {half, low, front}}, truckSide);
        AddArt(mesh, {{-half, low, front}, {-half, high, front}, {-half, high, back}, {-half, low, back}}, truckSide);
        AddArt(mesh, {{-half, low, back}, {-half, high, back}, {half, high, back}, {half, low, back}}, truckTail);
        mesh.AddBox({0, high, middle}, {2 * half, 0.7f, front - back}, Of(Stuff::Cloth, 0x6A7048), 0,
                    engine::BoxSides::top);
    }
    if (detail == 0) {
        for (int post = 0; post < 7; ++post) {
            const float z = Lerp(back + 0.04f, front - 0.04f, static_cast<float>(post) / 6.0f);
            for (float side : {-1.0f, 1.0f}) {
                mesh.AddBox({side * (half + 0.02f), (low + high) * 0.5f + 0.03f, z}, {0.07f, high - low + 0.12f, 0.09f},
                            yellow, 0,
                            side > 0 ? engine::BoxSides::around & ~engine::BoxSides::left
                                     : engine::BoxSides::around & ~engine::BoxSides::right);
            }
        }
        for (float side : {-1.0f, 1.0f}) {
            mesh.AddBox({side * (half + 0.01f), high + 0.03f, (back + front) * 0.5f}, {0.10f, 0.09f, front - back},
                        Of(Stuff::Lacquer, 0xB82A22), 0, engine::BoxSides::standing);
        }
    }
}

void BuildTrailer(MeshData& mesh, int detail, VehicleShape& shape) {
    shape.wheelRadius = 0.50f;
    shape.frontHub = {0.94f, 0.50f, 0.55f, -0.75f};
    constexpr float back = -2.9f, front = 2.5f;
    AddLoadBed(mesh, detail, back, front);
    const WheelLook look{0xB82A22, 0.58f};
    for (float side : {-1.0f, 1.0f}) {
        if (detail < 2) {
            AddWheel(mesh, {side * 0.94f, 0.5f, 0.55f}, 0.5f, 0.46f, detail, sprung, look);
            AddWheel(mesh, {side * 0.94f, 0.5f, -0.75f}, 0.5f, 0.46f, detail, sprung, look);
            mesh.AddBox({side * 0.30f, 0.76f, 3.05f}, {0.1f, 0.12f, 1.2f}, black, 0, engine::BoxSides::around);
        }
        const Sticker signal{.center = {side * 0.78f, 1.2f}, .size = {0.14f, 0.12f}, .bulge = 0.008f, .corners = 8};
        Stick(mesh, signal, -1, Of(side < 0 ? Stuff::LeftSignal : Stuff::RightSignal));
    }
    if (detail == 2) {
        mesh.AddBox({0, 0.52f, -0.1f}, {2.0f, 0.6f, 2.3f}, black, 0, engine::BoxSides::left | engine::BoxSides::right);
    }
    StickBoth(mesh, {.center = {1.02f, 1.20f}, .size = {0.22f, 0.14f}, .corners = 10, .lift = 0.012f}, -1,
              Of(Stuff::TailLamp));
    AddPlate(mesh, {0, 0.86f}, {0.52f, 0.13f}, -1, yellowPlate);
}

} // namespace world::vehicles
