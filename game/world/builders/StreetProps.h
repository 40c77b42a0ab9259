#pragma once
// StreetProps: what stands beside roads. All are of the town's material, stand at y = 0 and look along +z.

#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "game/world/builders/Model.h"

#include <memory>
#include <span>

namespace world {

// An electricity pole for a line along z: its arms reach along x. Some carry a street lamp that hangs over -x.
struct PolePlan {
    bool hasLamp = false;
    bool hasTransformer = false;
};

Model BuildPole(const PolePlan& plan);

// A lamp for the median of a road along z, with an arm to each side.
Model BuildMedianLamp();
inline constexpr engine::Vector3 medianLampHead{2.1f, 8.75f, 0}; // and its mirror image

// Where wires hang on a pole.
std::span<const engine::Vector3> GetWirePoints();

// Wires from each of the first points to its partner, sagging by `sag` metres in the middle.
Model BuildWires(std::span<const engine::Vector3> from, std::span<const engine::Vector3> to, float sag);
// They are drawn with one of their own, which keeps thin things whole.
std::shared_ptr<engine::Material> GetWireMaterial();

// A string of little flags for a feast.
Model BuildBunting(engine::Vector3 from, engine::Vector3 to);

// Lamps from top to bottom are red, amber and green; `lit` is 0 to 2, or -1 when they shine by themselves. Above them
// is a dark field for a countdown.
Model BuildSignal(int lit);
inline constexpr float signalLampRadius = 0.15f;
inline constexpr float signalLampFront = 0.155f; // metres before the post
inline constexpr float signalCountdownHeight = 4.3f;
constexpr float GetSignalLampHeight(int lamp) { return 3.81f - 0.36f * static_cast<float>(lamp); }

Model BuildBusShelter(std::uint32_t seed);

// A garden wall along x with pillars; a gate of 3 m in its middle if asked for.
Model BuildGardenWall(float length, bool hasGate, std::uint32_t seed);

Model BuildFruitCart(std::uint32_t seed);
Model BuildMilestone();
Model BuildBillboard(); // without what it shows, see RoadPosters.h
inline constexpr float billboardWidth = 6.4f;
inline constexpr float billboardMiddle = 5.7f; // above the ground
Model BuildBench();
Model BuildBin();

Model BuildLimitSign(int limit); // km/h
// A blue one with a bus for stops, or a red triangle: people cross, a lane ends.
GAME_ENUM(RoadSign, int, BusStop, School, Narrows)
Model BuildRoadSign(RoadSign sign);

// A crash barrier along z, for a road on its right: 4 m of its beam, and a post behind it with a reflector.
engine::MeshData BuildRailBeam(engine::Color paint);
engine::MeshData BuildRailPost();
inline constexpr float railPiece = 4.0f; // metres
// One of the painted blocks that line hill roads, 1.5 m along z.
engine::MeshData BuildParapetBlock(engine::Color paint, engine::Color stripe);
inline constexpr float railHeight = 0.85f;

// A police barrier, 2 m wide.
Model BuildBarrier();

} // namespace world
