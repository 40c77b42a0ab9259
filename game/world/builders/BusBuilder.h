#pragma once
// BusBuilder: a city bus of 12 m in parts that doors, wheels, wipers and lamps can move and light.
//
// The bus stands on the ground at y = 0, with z = 0 in the middle of its length, and looks along +z. The driver sits on
// the right, the doors are on the left.

#include "engine/core/Enum.h"
#include "game/world/builders/Model.h"

#include <string>

namespace world {

// Slots of the meshes: a part has one submesh for each slot, and many are empty.
GAME_ENUM(BusSlot, int, Trim, Paint, Glass, HeadLamp, TailLamp, ReverseLamp, LeftIndicator, RightIndicator, CabinLamp)

inline constexpr int busSlotCount = static_cast<int>(BusSlot::CabinLamp) + 1;

struct BusPart {
    std::string path;         // "Body/Front Door/Leaf 1"; parents come first
    engine::Vector3 position; // in its parent; hinges and hubs are at the part's own origin
    engine::Vector3 turn;     // degrees
    engine::MeshData mesh;
};

struct BusModel {
    static constexpr float length = 12.0f; // metres
    static constexpr float width = 2.55f;
    static constexpr float height = 3.15f;
    static constexpr float floor = 0.86f;
    static constexpr float wheelRadius = 0.51f;
    static constexpr float frontAxle = 3.35f; // along z
    static constexpr float rearAxle = -2.9f;

    // The needles "Body/Speed Needle" and "Body/Revolution Needle" turn about z from their rest to the right.
    static constexpr float needleTilt = 16.0f;          // degrees about x, towards the driver
    static constexpr float needleRest = 120.0f;         // degrees left of upright
    static constexpr float needleTurn = 240.0f;         // to the end of the scale
    static constexpr float needleSpeed = 120.0f;        // km/h there
    static constexpr float needleRevolutions = 3000.0f; // a minute there

    std::vector<BusPart> parts;
    engine::MeshData far;               // all in one, for distances at which nothing moves
    std::vector<ColliderBox> boxes;     // of the body
    std::vector<engine::Vector3> seats; // where passengers sit, looking forward
    engine::Vector3 driverEyes;
};

BusModel BuildBus();

} // namespace world
