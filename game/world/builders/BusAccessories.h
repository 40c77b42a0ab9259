#pragma once
// BusAccessories: what the owner of a bus may hang onto it: rims, a bumper guard, lamps and luggage on the roof, and
// trinkets before the windscreen. Each is a template in metres from its mount (BusMeasures::mounts), so that it fits
// all models:
//
//   Resources::LoadTemplate("Bus Parts/Front_Guard/Type1")

#include "engine/render/Mesh.h"

namespace world {

void RegisterBusAccessories();

// The pieces of which they consist, by material.
enum class AccessorySlot {
    Town,
    Chrome
};

engine::MeshData BuildRimCover(int style); // 1..3; the hub at the origin, the outside along +x
engine::MeshData BuildBumperGuard(bool isChrome);
engine::MeshData BuildRoofLamps(); // and two horns
engine::MeshData BuildRoofCarrier();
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
