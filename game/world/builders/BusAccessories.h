#pragma once
// BusAccessories: what the owner of a bus may hang onto it: rims, a bumper guard, lamps and luggage on the roof, and
// trinkets before the windscreen. Each is a template in metres from its mount (BusMeasures::mounts), so that it fits
// all models:
//
//   Resources::LoadTemplate("Bus Parts/Front_Guard/Type1")

#include "engine/core/Fields.h"
#include "engine/render/Mesh.h"

#include <span>

namespace engine {
class SceneObject;
}

namespace world {

void RegisterBusAccessories();

GAME_ENUM(LuggageKind, int, Trunk, Roll)

// What lies on the rack of a roof. The rack is 3 m long and 1.7 m wide, and begins 0.64 m behind its mount.
struct LuggagePiece {
    LuggageKind kind = LuggageKind::Trunk;
    engine::Vector3 place; // the middle of its lower side
    engine::Vector3 size{0.9f, 0.4f, 0.7f};
    engine::Color color;
    RECORD(LuggagePiece, kind, place, size, color)
};

// A rack with other luggage than that of the garage.
void AddRoofCarrier(engine::SceneObject& root, std::span<const LuggagePiece> luggage);

// The pieces of which they consist, by material.
enum class AccessorySlot {
    Town,
    Chrome
};

engine::MeshData BuildRimCover(int style); // 1..3; the hub at the origin, the outside along +x
engine::MeshData BuildBumperGuard(bool isChrome);
engine::MeshData BuildRoofLamps(); // and two horns
engine::MeshData BuildRoofCarrier(std::span<const LuggagePiece> luggage);
engine::MeshData BuildMirrorCap(bool hasTassels);

// Seen by the driver, who looks along +z.
engine::MeshData BuildLemonAndChillies();
engine::MeshData BuildAmulet();
engine::MeshData BuildFlowerStrings();
engine::MeshData BuildTableClock();
engine::MeshData BuildPhotoFrame();
engine::MeshData BuildTableFan();
engine::MeshData BuildJukeBox();

} // namespace world
