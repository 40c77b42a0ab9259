#pragma once
// BusBuilder: builds a bus from its design, in parts that doors, wheels, wipers and lamps can move and light.

#include "engine/core/Enum.h"
#include "game/world/builders/BusDesign.h"
#include "game/world/builders/Model.h"

#include <string>

namespace world {

// Slots of the meshes: a part has one submesh for each slot, and many are empty.
GAME_ENUM(BusSlot, int, Trim, Paint, Glass, Windscreen, HeadLamp, TailLamp, ReverseLamp, LeftIndicator, RightIndicator,
          CabinLamp, Mirror, Lining, Instruments)

inline constexpr int busSlotCount = engine::memberCount<BusSlot>;

struct BusPart {
    std::string path;         // "Body/Front Door/Leaf 1"; parents come first
    engine::Vector3 position; // in its parent; hinges and hubs are at the part's own origin
    engine::Vector3 turn;     // degrees
    engine::MeshData mesh;
    bool castsShadow = true; // off in the shade of the body
    engine::Color tint = engine::Color::White();
};

struct BusModel {
    // At the ends of the scales on the dashboard.
    static constexpr float needleSpeed = 120.0f;        // km/h
    static constexpr float needleRevolutions = 3000.0f; // a minute

    explicit BusModel(const BusDesign& itsDesign) : design(itsDesign), measures(itsDesign) {}

    BusDesign design;
    BusMeasures measures; // with the doorways and their stairs
    std::vector<BusPart> parts;
    engine::MeshData far;           // all in one, for distances at which nothing moves
    std::vector<ColliderBox> boxes; // of the body
    // Where passengers sit, looking forward; row by row from the back. Of berths the middle, on the mattress.
    std::vector<engine::Vector3> seats;
    engine::Vector3 driverEyes;
};

BusModel BuildBus(const BusDesign& design = {});

} // namespace world
