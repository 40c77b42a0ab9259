#pragma once
// StreetPlaces: marks the benches, stalls and shops of each tile, so that people find them.

namespace people {

class StreetPlaces {
public:
    // From now on, whatever dresses a tile.
    static void Register();
};

} // namespace people
