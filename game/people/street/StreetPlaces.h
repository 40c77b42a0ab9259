#pragma once
// StreetPlaces: marks the benches, stalls and shops of each tile, so that people find them.

namespace people {

class StreetPlaces {
public:
    // From now on all templates of tiles get theirs.
    static void Register();
};

} // namespace people
