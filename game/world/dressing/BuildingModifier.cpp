#include "game/world/dressing/BuildingModifier.h"

#include "game/world/tiles/dressing/DressingModels.h"
#include "game/world/tiles/dressing/TileStock.h"

namespace world {

using engine::Color;
using engine::Vector3;

const std::vector<BuildingPrefabSO>& BuildingModifier::GetBuildings(const BuildingSlot& slot) const {
    return slot.isBehind ? _input.behind : slot.density > 0.5f ? _input.street : _input.outskirts;
}

void BuildingModifier::PlaceBuilding(const BuildingSlot& slot) {
    engine::Random& random = _placer.random;
    const BuildingPrefabSO& building = ChooseByPercentage(GetBuildings(slot), random.Value());
    const ModelAsset& house = *_placer.Pick(
        DressingModels::Get().FindHouses(building.buildingPath, slot.width, _input.leastFloors, _input.mostFloors));
    const Color tint = (_placer.Pick(_input.paints) * random.Range(0.9f, 1.0f)).WithAlpha(1);
    _placer.Put(house, slot.position, slot.rotation, 1, tint);
    if (!slot.isBehind && slot.density <= 0.5f) {
        const float front = static_cast<float>(slot.depth) * 0.5f + 3.4f;
        _placer.Put(TileStock::Get().gardenWall, slot.position + slot.rotation * Vector3{0, 0, front}, slot.rotation);
    }
}

// Two side by side fill the plot.
void BuildingModifier::PlaceBuildings(const PlannedForecourt& court) {
    if (court.kind == ForecourtKind::FuelStation || court.kind == ForecourtKind::Workshop) {
        return; // it has its own
    }
    const char* path = court.kind == ForecourtKind::BusStand ? "Houses/ShopHouse" : "Houses/Cottage";
    const std::vector<const ModelAsset*> houses =
        DressingModels::Get().FindHouses(path, court.building.width / 2, _input.leastFloors, _input.mostFloors);
    for (const float side : {-0.25f, 0.25f}) {
        const Vector3 aside{side * static_cast<float>(court.building.width), 0, 0};
        _placer.Put(*_placer.Pick(houses), court.building.position + court.building.rotation * aside,
                    court.building.rotation);
    }
}

} // namespace world
