#pragma once
// What a bundle says, and whether it may be built. A bundle is a file from outside that holds things which no version
// of the game came with: figures of buses and of what lies on their roofs, never code.
//
//   {"records": [{"name": "Tarva407", "bus": {"design": {"length": 9.2, "windows": 5}, "livery": {"body": "#F2EBDC"}}},
//                {"name": "Tarva407Cargo", "roofLoad": [{"place": {"z": -1.2}, "color": "#B4321E"}]}]}
//
// On its way and on the disk a line with its length and digest stands before this text, so that half a file, or a
// damaged one, is never taken for a whole one.
//
// All of it works on any thread.

#include "game/world/builders/BusAccessories.h"
#include "game/world/builders/BusLivery.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace devtools {

struct BundledBus {
    world::BusDesign design = {}; // its name doesn't count
    world::BusLivery livery = {};
    RECORD(BundledBus, design, livery)
};

// Has one of both.
struct BundleRecord {
    std::string name = {};
    std::optional<BundledBus> bus = {};
    std::vector<world::LuggagePiece> roofLoad = {}; // see world::AddRoofCarrier
    RECORD(BundleRecord, name, bus, roofLoad)
};

struct BundleRecords {
    static constexpr std::size_t largestFile = 1'000'000; // bytes

    std::vector<BundleRecord> records = {};
    RECORD(BundleRecords, records)

    // The file for a text as the one above.
    static std::string Pack(std::string_view text);
    // Throws std::invalid_argument with one sentence about what is damaged, unknown, or can't be built.
    static BundleRecords Read(std::string_view file);
};

} // namespace devtools
