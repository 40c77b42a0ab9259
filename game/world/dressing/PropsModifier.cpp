#include "game/world/dressing/PropsModifier.h"

#include "game/world/tiles/dressing/DressingModels.h"
#include "game/world/vehicles/VehicleClasses.h"

namespace world {

using engine::Quaternion;
using engine::Vector3;

void PropsModifier::PlaceProps(const PropSpot& spot) {
    const PropsSO& prop = ChooseByPercentage(_input.props, _placer.random.Value());
    _placer.Put(_placer.Pick(DressingModels::Get().Find(prop.resourcePath)), spot.position, spot.rotation);
}

void PropsModifier::ParkVehicles(const ParkingSpot& spot) {
    engine::Random& random = _placer.random;
    const float chance = random.Value();
    if (chance < 0.16f) {
        Park(VehicleKind::ThreeWheeler, spot, 0, random.Range(-4.0f, 4.0f));
    } else if (chance < 0.36f) {
        Park(VehicleClasses::Choose(parkedCars, random.Value()), spot, 0, random.Range(-2.0f, 2.0f));
    } else if (chance < 0.52f) {
        for (float along = -1.8f; along < 2.2f; along += 0.85f) {
            Park(VehicleKind::Scooter, spot, along, 62 + random.Range(-7.0f, 7.0f));
        }
    }
}

void PropsModifier::Park(VehicleKind kind, const ParkingSpot& spot, float along, float turn) {
    const Vector3 position = spot.position + spot.rotation * Vector3{0, 0, along};
    const Quaternion rotation = spot.rotation * Quaternion::Euler(0, turn, 0);
    _placer.AddBox(position, rotation, GetVehicleBox(kind));
    ParkVehicle(_placer.GetParent(), kind, position, rotation,
                static_cast<std::uint32_t>(_placer.random.Range(0, 65536)));
}

} // namespace world
