#pragma once
// Residents: people who belong to a place and stay there: they serve at a pump, sell tea, or rest on a bench.
//
//   AddResident(platform, {.figure = Figure::Uncle, .place = {0, 0, 2}, .turn = 180, .pastimes = {animations::talk}});

#include "game/people/figures/Figures.h"

#include <vector>

namespace people {

struct Resident {
    Figure figure = Figure::Clerk;
    int look = 0; // set of clothes
    engine::Vector3 place = {};
    float turn = 0.0f;              // degrees
    std::vector<int> pastimes = {}; // switches of `animations`, one after the other; none only stands
    bool hasBasket = false;         // on his back
};

// For tiles and other templates, too.
engine::SceneObject& AddResident(engine::SceneObject& parent, Resident resident);

} // namespace people
