#pragma once
// VehicleClasses: how common and how heavy the road's vehicles are, and how they drive: content/World/Vehicles.json,
// one record for each kind. How large they are follows from their shapes, see GetVehicleBox.

#include "engine/assets/DataAsset.h"
#include "engine/maths/Vector.h"
#include "game/world/vehicles/RoadVehicles.h"

#include <span>
#include <vector>

namespace world {

struct VehicleClass {
    VehicleKind kind = VehicleKind::Scooter;
    float share = 1;           // of all vehicles, beside the shares of the others
    float mass = 1000;         // kg
    engine::Vector2 topSpeeds; // km/h; each driver's own lies between these
    float secondsToTopSpeed = 10;
    float braking = 0.5f; // g at most
    float bends = 0.3f;   // g sideways at most
    RECORD(VehicleClass, kind, share, mass, topSpeeds, secondsToTopSpeed, braking, bends)
};

class VehicleClasses : public engine::DataAsset {
    DATA_ASSET(VehicleClasses, DataAsset)

public:
    std::vector<VehicleClass> classes;
    FIELDS(classes)

    static const VehicleClass& Get(VehicleKind kind);
    // One of these kinds, as often as it is on the roads. `chance` is 0..1.
    static VehicleKind Choose(std::span<const VehicleKind> among, float chance);

private:
    void WhenLoaded() override;
};

// What people park at a kerb, beside scooters and three-wheelers.
inline constexpr VehicleKind parkedCars[] = {VehicleKind::Hatchback, VehicleKind::Saloon, VehicleKind::Van};

} // namespace world
