#pragma once
// LandmarkPeople: who is busy at what one remembers of a road: bathers at the river, fishermen in their boats, traders
// on the village's market, pickers in the tea.

namespace people {

class LandmarkPeople {
public:
    // From now on, on each template of a tile.
    static void Register();
};

} // namespace people
