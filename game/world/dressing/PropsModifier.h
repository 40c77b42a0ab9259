#pragma once
// PropsModifier: puts benches, bins and the like on footpaths, and parks vehicles at the kerb.

#include "game/world/content/GOModifierInputGenerator.h"
#include "game/world/dressing/TilePlacer.h"
#include "game/world/vehicles/RoadVehicles.h"

namespace world {

class PropsModifier {
public:
    PropsModifier(TilePlacer& placer, const GOModifierInputData& input) : _placer(placer), _input(input) {}

    void PlaceProps(const PropSpot& spot);
    void ParkVehicles(const ParkingSpot& spot);
    void ParkLorry(const ParkingSpot& spot) { Park(VehicleKind::Truck, spot, 0, 0); }

private:
    void Park(VehicleKind kind, const ParkingSpot& spot, float along, float turn);

    TilePlacer& _placer;
    const GOModifierInputData& _input;
};

} // namespace world
