/*
 * Puts together a scooter and its rider in a mesh at one of three levels of detail, 0 being the
 * fullest and 2 the view from afar. The hub and radius numbers go out through shape first,
 * whatever the level. Level 2 then gets a few crude solids with two glows and stops there, while
 * the others get wheels, a full or plain body, lights, and the rider. Height is y, forward is z,
 * and negative x is the left side.
 */
#include "game/world/vehicles/VehicleFittings.h"
#include "game/world/vehicles/VehicleKinds.h"
#include "game/world/vehicles/VehicleShell.h"
#include "game/world/vehicles/VehicleStickers.h"

namespace world::vehicles {

using engine::Color;
using engine::MeshData;

namespace {

constexpr Color paint = Of(Stuff::Paint);

// Two four-sided limbs stand for the machine and the rider, and one black box takes the place of
// both wheels. The box runs from z -0.8 to 0.8, close to the real tyres' outer edges at -0.825 and
// 0.865.
void AddFromAfar(MeshData& mesh) {
    AddLimb(mesh, {{{0, 0.5f, -0.85f}, 0.1f, 0.12f}, {{0, 0.5f, 0}, 0.16f, 0.2f}, {{0, 0.6f, 0.6f}, 0.16f, 0.35f}}, 4,
            paint);
    AddLimb(mesh, {{{0, 0.72f, -0.2f}, 0.22f, 0.2f}, {{0, 1.2f, -0.1f}, 0.22f, 0.13f}, {{0, 1.5f, -0.05f}, 0.1f, 0.1f}},
            4, Of(Stuff::Shirt, 0xFFFFFF, person));
    mesh.AddBox({0, 0.22f, 0}, {0.08f, 0.4f, 1.6f}, black, 0, engine::BoxSides::around);
    // Both glows sit at the very points AddLights uses, so the lights don't jump when the level
    // changes.
    AddGlow(mesh, {0, 0.985f, 0.70f}, 0.7f, Glow::Head, 1);
    AddGlow(mesh, {0, 0.64f, -1.02f}, 0.45f, Glow::Tail, -1);
}

void AddBody(MeshData& mesh) {
    // Tail, floor and apron are one bent loaf.
    AddLimb(mesh,
            {{{0, 0.66f, -0.96f}, 0.03f, 0.025f},
             {{0, 0.61f, -0.84f}, 0.10f, 0.09f},
             {{0, 0.54f, -0.55f}, 0.165f, 0.165f},
             {{0, 0.50f, -0.22f}, 0.17f, 0.19f},
             {{0, 0.46f, -0.06f}, 0.15f, 0.17f},
             {{0, 0.42f, 0}, 0.08f, 0.10f}},
            10, paint);
    // The points go forward and then double back: z peaks at 0.46 while y keeps climbing to 0.94,
    // which is what bends the floor up into the apron.
    AddLimb(mesh,
            {{{0, 0.30f, -0.12f}, 0.17f, 0.045f},
             {{0, 0.29f, 0.20f}, 0.19f, 0.04f},
             {{0, 0.34f, 0.38f}, 0.21f, 0.045f},
             {{0, 0.55f, 0.46f}, 0.225f, 0.05f},
             {{0, 0.80f, 0.42f}, 0.20f, 0.055f},
             {{0, 0.94f, 0.38f}, 0.10f, 0.05f}},
            10, paint);
    AddLimb(mesh,
            {{{0, 0.745f, -0.86f}, 0.07f, 0.03f},
             {{0, 0.755f, -0.60f}, 0.13f, 0.05f},
             {{0, 0.735f, -0.25f}, 0.135f, 0.05f},
             {{0, 0.72f, 0.02f}, 0.07f, 0.035f}},
            8, Of(Stuff::Cloth, 0x1C1A1A));
    AddLimb(mesh, {{{0.13f, 0.26f, -0.25f}, 0.03f, 0.03f}, {{0.15f, 0.30f, -0.86f}, 0.045f, 0.045f}}, 6, black);
}

// Stands in for AddBody at level 1, with three points to a limb and five sides. AddHandlebar isn't
// called at that level, so this apron is carried up to 0.98, where the head lamp at 0.985 needs
// something behind it.
void AddPlainBody(MeshData& mesh) {
    AddLimb(mesh, {{{0, 0.62f, -0.92f}, 0.04f, 0.04f}, {{0, 0.55f, -0.4f}, 0.17f, 0.19f}, {{0, 0.42f, 0}, 0.1f, 0.12f}},
            5, paint);
    AddLimb(mesh,
            {{{0, 0.30f, 0}, 0.18f, 0.04f}, {{0, 0.34f, 0.38f}, 0.21f, 0.045f}, {{0, 0.98f, 0.40f}, 0.13f, 0.06f}}, 5,
            paint);
}

// Its front mudguard, its headlamp's case and what he holds on to turn with the wheel.
void AddHandlebar(MeshData& mesh) {
    // Both colours carry the steered mark, as do the front wheel and the head lamp. A part added
    // here without it would stay put while the rest turns.
    const Color turning = Of(Stuff::Paint, 0xFFFFFF, steered), turningBlack = Of(Stuff::Trim, 0x17181A, steered);
    AddLimb(mesh,
            {{{0, 0.34f, 0.92f}, 0.05f, 0.012f},
             {{0, 0.46f, 0.80f}, 0.075f, 0.025f},
             {{0, 0.49f, 0.64f}, 0.08f, 0.03f},
             {{0, 0.42f, 0.46f}, 0.07f, 0.02f}},
            6, turning);
    AddLimb(mesh,
            {{{0, 0.98f, 0.28f}, 0.05f, 0.05f},
             {{0, 1.0f, 0.38f}, 0.13f, 0.085f},
             {{0, 0.985f, 0.50f}, 0.11f, 0.075f},
             {{0, 0.98f, 0.55f}, 0.07f, 0.05f}},
            10, turning);
    AddLimb(mesh,
            {{{-0.34f, 1.01f, 0.26f}, 0.017f, 0.017f},
             {{0, 1.01f, 0.36f}, 0.017f, 0.017f},
             {{0.34f, 1.01f, 0.26f}, 0.017f, 0.017f}},
            5, turningBlack);
    for (float side : {-1.0f, 1.0f}) {
        AddLimb(mesh, {{{side * 0.24f, 1.01f, 0.30f}, 0.008f, 0.008f}, {{side * 0.29f, 1.17f, 0.32f}, 0.008f, 0.008f}},
                3, turningBlack);
        // The mirror is 0.075 high around 1.20, so it starts at 1.1625. Its stalk ends at 1.17,
        // just inside it, and no gap shows.
        mesh.AddBevelledBox({side * 0.30f, 1.20f, 0.32f}, {0.12f, 0.075f, 0.02f}, 0.01f, turningBlack);
    }
}

void AddLights(MeshData& mesh, int detail) {
    // Stick is given x, y and a facing but no depth, so the body has to be in the mesh before the
    // lamps are put on it.
    Stick(mesh,
          {.center = {0, 0.985f},
           .size = {0.15f, 0.11f},
           .power = 3,
           .bulge = 0.02f,
           .corners = detail == 0 ? 10 : 4,
           .lift = 0.004f},
          1, Of(Stuff::HeadLamp, 0xFFFFFF, steered));
    Stick(mesh,
          {.center = {0, 0.64f},
           .size = {0.14f, 0.07f},
           .power = 3,
           .bulge = 0.02f,
           .corners = detail == 0 ? 8 : 4,
           .lift = 0.01f},
          -1, Of(Stuff::TailLamp));
    AddGlow(mesh, {0, 0.985f, 0.70f}, 0.7f, Glow::Head, 1);
    AddGlow(mesh, {0, 0.64f, -1.02f}, 0.45f, Glow::Tail, -1);
    AddPool(mesh, 0.9f, 0.8f);
    for (float side : {-1.0f, 1.0f}) {
        // The signal glows are made at levels 0 and 1 but the lamps themselves only at 0, so a
        // blink still shows at middle distance.
        AddGlow(mesh, {side * 0.12f, 0.64f, -0.98f}, 0.3f, side < 0 ? Glow::Left : Glow::Right, -1);
        AddGlow(mesh, {side * 0.14f, 0.75f, 0.55f}, 0.3f, side < 0 ? Glow::Left : Glow::Right, 1);
        if (detail == 0) {
            Stick(mesh,
                  {.center = {side * 0.14f, 0.76f}, .size = {0.07f, 0.05f}, .power = 3, .bulge = 0.01f, .corners = 8},
                  1, Of(side < 0 ? Stuff::LeftSignal : Stuff::RightSignal));
            mesh.AddBevelledBox({side * 0.11f, 0.64f, -0.90f}, {0.06f, 0.045f, 0.06f}, 0.015f,
                                Of(side < 0 ? Stuff::LeftSignal : Stuff::RightSignal));
        }
    }
}

} // namespace

void BuildScooter(MeshData& mesh, int detail, VehicleShape& shape) {
    shape.wheelRadius = 0.225f;
    // These are x, y and z of the front hub, then z of the rear one. They repeat the AddWheel
    // centres below and must change with them. Hub height equals the radius, so the tyres just
    // touch y 0.
    shape.frontHub = {0, 0.225f, 0.64f, -0.60f};
    if (detail == 2) {
        AddFromAfar(mesh);
        return;
    }
    const WheelLook look{0xA8ACB0, 0.62f};
    AddWheel(mesh, {0, 0.225f, 0.64f}, 0.225f, 0.09f, detail, sprung | steered, look);
    AddWheel(mesh, {0, 0.225f, -0.60f}, 0.225f, 0.10f, detail, sprung, look);
    if (detail == 0) {
        AddBody(mesh);
        AddHandlebar(mesh);
    } else {
        AddPlainBody(mesh);
    }
    AddLights(mesh, detail);
    // The hand at x 0.31 lies just inside the bar's end at 0.34, and the foot's height of 0.33 is
    // the floor's 0.29 plus its 0.04 of thickness. Move the bar or the floor and these must
    // follow.
    AddPerson(mesh,
              {.hip = {0, 0.84f, -0.26f},
               .lean = 0.10f,
               .hand = {0.31f, 1.03f, 0.25f},
               .foot = {0.12f, 0.33f, 0.20f},
               .hasLegs = true,
               .hasHelmet = true,
               .trousers = 0x2E3A50},
              detail);
    if (detail == 0) {
        AddPlate(mesh, {0, 0.50f}, {0.22f, 0.12f}, -1);
    }
}

} // namespace world::vehicles
