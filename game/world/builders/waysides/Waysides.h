#pragma once
// Waysides: what stands among the fields of one part of the country and not of the others: the table World/Roadsides
// names it by path. All are of the town's material, stand at y = 0 and look along +z, to the road.
//
// A new one is a function in one of the files of this folder and its line in the list at the file's end.

#include "game/world/builders/Model.h"

#include <string>
#include <vector>

namespace world {

struct NamedModel {
    std::string path; // "Waysides/Haystacks"
    Model model;
};

// Small things, in a circle of 9 m.
std::vector<NamedModel> BuildFarms();
std::vector<NamedModel> BuildHuts();
std::vector<NamedModel> BuildStalls();
std::vector<NamedModel> BuildShrines();
std::vector<NamedModel> BuildCamps();

// Sights, in a circle of 40 m.
std::vector<NamedModel> BuildDomes();
std::vector<NamedModel> BuildPalaces();
std::vector<NamedModel> BuildHills();
std::vector<NamedModel> BuildWorks();

// Pieces along z.
inline constexpr float wallPiece = 8.0f; // metres
std::vector<NamedModel> BuildFieldWalls();
// For those who wait for a bus: 6.4 m wide, with a bench before its back. Some have walls on both sides.
inline constexpr engine::Vector2 shelterOnPavement{-1.45f, -2.0f}; // metres from its middle to that: across and along
std::vector<NamedModel> BuildShelters();

} // namespace world
