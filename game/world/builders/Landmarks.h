#pragma once
// Landmarks: what one remembers of a road. All are of the town's material.

#include "game/world/builders/Model.h"

namespace world {

Model BuildTurbineTower();
Model BuildTurbineBlades();                // turn about z
inline constexpr float turbineHub = 62.0f; // metres
inline constexpr float lighthouseLamp = 29.7f;

// Steps of 44 m along x that lead down along +z into the water, with cloths spread out to dry.
Model BuildGhats();
Model BuildPavilion(); // a dome on pillars

Model BuildFishingBoat(std::uint32_t seed); // along z; y = 0 is its waterline
Model BuildHouseboat();                     // the same, below a roof of mats
// Other banks than ghats, with the water in the same place: where fishers lower their nets, and a quay with its stores.
Model BuildFishersBank();
Model BuildQuay();
// Of a railway, along z over a river; y = 0 is the water.
Model BuildSteelBridge();
inline constexpr float steelBridgeLength = 308.0f;

Model BuildLighthouse();
Model BuildMarketStall(std::uint32_t seed); // below an awning; looks along +z

// A railway along x over a road along z, from one hill to another.
Model BuildViaduct();
Model BuildCarriage(bool isEngine);           // along x
inline constexpr float viaductReach = 300.0f; // metres from its middle to each end
inline constexpr float viaductHeight = 11.0f; // of its rails
inline constexpr float carriageLength = 21.0f;

} // namespace world
