#pragma once
// CrownBuilder: trees with a trunk, some branches and clumps of leaves at their ends.

#include "game/world/builders/Model.h"
#include "game/world/builders/TreeBuilder.h"

#include <vector>

namespace world {

// A ball of leaves, flattened or stretched.
struct Clump {
    engine::Vector3 center;
    engine::Vector3 radius;
};

struct Crown {
    std::vector<Clump> clumps;
    engine::Vector3 center;  // light comes from outside: leaves look away from here
    float halfHeight = 0.0f; // of the line through there that they look away from, in narrow crowns
    engine::Color leaves = engine::Color::White();
    engine::Color blossom = engine::Color::White();
    float blossomShare = 0.0f; // of the cards; more of them on top
    float cardSize = 0.8f;     // half the edge of a card, near
    int cards = 200;           // near; fewer and larger ones farther away
};

struct Trunk {
    float radius = 0.25f; // metres
    float fork = 0.5f;    // where it parts into branches, as a share of the tree's height
    engine::Color bark = engine::Color::White();
};

Model GrowCrown(const TreePlan& plan, const Crown& crown, const Trunk& trunk);

} // namespace world
