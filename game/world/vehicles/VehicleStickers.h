#pragma once
// VehicleStickers: lamps, grilles and plates, laid on whatever the body is like there.
// `sign` is 1 for what looks ahead, and -1 for what looks back.

#include "game/world/vehicles/VehicleArt.h"
#include "game/world/vehicles/VehicleMesh.h"

namespace world::vehicles {

struct Sticker {
    engine::Vector2 center, size; // seen from the front, in metres
    float power = 6;              // 2 is an ellipse, more is a box with round corners
    float bulge = 0.01f;
    float skew = 0; // metres up for each metre out
    int corners = 12;
    float lift = 0.008f;
    bool hasRing = false; // half way, so that it follows a round body
};

void Stick(engine::MeshData& mesh, const Sticker& sticker, float sign, engine::Color color);
void StickBoth(engine::MeshData& mesh, Sticker sticker, float sign, engine::Color color); // left and right

// Corners clockwise from outside, from the lower left.
void AddArt(engine::MeshData& mesh, const engine::Vector3 (&corner)[4], const ArtPlace& art);
void AddPlate(engine::MeshData& mesh, engine::Vector2 center, engine::Vector2 size, float sign,
              const ArtPlace& art = plate);

// The glow before a lamp, and the light that headlamps throw on the road.
void AddGlow(engine::MeshData& mesh, engine::Vector3 center, float size, Glow glow, float sign);
void AddPool(engine::MeshData& mesh, float nose, float wide);

// Lamps on the right; those on the left are their mirror images.
struct LampRow {
    engine::Vector2 head, headSize;
    float headPower = 5, headSkew = 0;
    engine::Vector2 signal, signalSize;
    engine::Vector2 tail, tailSize;
    engine::Vector2 tailSignal, tailSignalSize;
    float tailSkew = 0;
};

// With their glow; `nose` is where the light on the road begins, along z.
void AddLamps(engine::MeshData& mesh, const LampRow& row, int detail, float nose);

} // namespace world::vehicles
