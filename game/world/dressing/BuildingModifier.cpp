#include "game/world/dressing/BuildingModifier.h"

#include "engine/core/Format.h"
#include "engine/core/StableHash.h"
#include "game/world/tiles/YardKinds.h"
#include "game/world/tiles/dressing/DressingModels.h"
#include "game/world/tiles/dressing/TileStock.h"

namespace world {

using engine::Color;
using engine::Quaternion;
using engine::Vector3;

const std::vector<BuildingPrefabSO>& BuildingModifier::GetBuildings(const BuildingSlot& slot) const {
    return slot.isBehind ? _input.behind : slot.density > 0.5f ? _input.street : _input.outskirts;
}

void BuildingModifier::PlaceBuilding(const BuildingSlot& slot) {
    const BuildingPrefabSO& building = ChooseByPercentage(GetBuildings(slot), _placer.random.Value());
    PutHouse(slot, building,
             *_placer.Pick(DressingModels::Get().FindHouses(building.buildingPath, slot.width, _input.leastFloors,
                                                            _input.mostFloors)));
}

void BuildingModifier::PutHouse(const BuildingSlot& slot, const BuildingPrefabSO& building, const ModelAsset& house) {
    const Color tint = (_placer.Pick(_input.paints) * _placer.random.Range(0.9f, 1.0f)).WithAlpha(1);
    _placer.Put(house, slot.position, slot.rotation, 1, tint);
    const bool hasCustomers = building.buildingPath.starts_with("Houses/ShopHouse");
    if (!slot.isBehind && slot.density <= 0.5f && !hasCustomers) {
        const float front = static_cast<float>(slot.depth) * 0.5f + 3.4f;
        _placer.Put(TileStock::Get().gardenWall, slot.position + slot.rotation * Vector3{0, 0, front}, slot.rotation);
    }
}

// Two side by side fill the plot.
void BuildingModifier::PlaceBuildings(const PlannedForecourt& court) {
    if (court.kind == ForecourtKind::FuelStation) {
        PlaceFuelStation(court);
        return;
    }
    const auto getPaint = [](ForecourtKind kind, ResourceID building) {
        return Color::FromHex(ChooseYardLook(kind, building, 0).paint);
    };
    if (court.kind == ForecourtKind::Depot) {
        _placer.Put(TileStock::Get().depotBand, court.building.position, court.building.rotation, 1,
                    getPaint(court.kind, _input.yards.depot));
        return;
    }
    const bool isStand = court.kind == ForecourtKind::BusStand;
    if (isStand) {
        _placer.PutRoof(TileStock::Get().platformRoof, court.position + Vector3{0, footpathHeight, 0},
                        court.rotation * Quaternion::Euler(0, 90, 0), getPaint(court.kind, _input.yards.busStand));
    }
    const char* path = isStand ? "Houses/ShopHouse" : "Houses/Cottage";
    const std::vector<const ModelAsset*> houses =
        DressingModels::Get().FindHouses(path, court.building.width / 2, _input.leastFloors, _input.mostFloors);
    for (const float side : {-0.25f, 0.25f}) {
        const Vector3 aside{side * static_cast<float>(court.building.width), 0, 0};
        _placer.Put(*_placer.Pick(houses), court.building.position + court.building.rotation * aside,
                    court.building.rotation);
    }
}

void BuildingModifier::PlaceTemples(const TilePlan& plan) {
    const ModelAsset& temple = DressingModels::Get().Find(_input.temple).front();
    for (const TilePark& park : plan.description.parks) {
        if (park.hasTemple) {
            _placer.Put(temple, plan.OnGround(park.middle), Quaternion::Euler(0, 225, 0));
        }
    }
    for (const TileLandmark& landmark : plan.description.landmarks) {
        const Quaternion turn = Quaternion::Euler(0, landmark.turn, 0);
        Vector3 foot = plan.OnGround(landmark.place);
        if (landmark.kind == LandmarkKind::TempleTower) {
            _placer.Put(temple, foot, turn, landmark.scale * 2.6f);
        } else if (landmark.kind == LandmarkKind::WaterTemple) {
            foot.y = plan.description.waters.front().level + 1.2f;
            _placer.Put(temple, foot, turn, landmark.scale * 1.5f);
        }
    }
}

// The same brand each time that the tile comes. Others hang the hoses on the pump in the middle, where the player's bus
// stands.
void BuildingModifier::PlaceFuelStation(const PlannedForecourt& court) {
    const TileStock& stock = TileStock::Get();
    const std::uint32_t choice = engine::StableHash(engine::Format("{0}|{1}", _input.generatedTerrainID, court.entry));
    const TileStock::FuelStation& station =
        stock.fuelStations[VaryFuelStations ? choice % stock.fuelStations.size() : 0];
    const Quaternion toRoad = court.rotation * Quaternion::Euler(0, 90, 0);
    const Vector3 foot = court.position + Vector3{0, footpathHeight, 0};
    const auto put = [&](const ModelAsset& model, Vector3 at, float turn = 0) {
        _placer.Put(model, foot + toRoad * at, toRoad * Quaternion::Euler(0, turn, 0));
    };
    _placer.PutRoof(station.roof, foot, toRoad);
    for (const float along : {-7.0f, 0.0f, 7.0f}) {
        put(along == 0 ? station.pump : station.pumpWithHoses, {along, 0, 0});
        put(stock.pumpFace, {along, 1.5f, 0.255f});
        put(stock.pumpFace, {along, 1.5f, -0.255f}, 180);
    }
    for (const float along : {-7.0f, 7.0f}) { // on the roof's edge
        put(station.name, {along, 5.8f, 5.72f});
    }
    const Vector3 mast{24.0f, 0, 7.5f}; // on the way in
    put(station.mast, mast, 90);
    for (const float side : {-1.0f, 1.0f}) { // for both ways
        put(station.name, mast + Vector3{side * 0.14f, 5.6f, 0}, side * 90);
        put(stock.stationPrices, mast + Vector3{side * 0.14f, 4.3f, 0}, side * 90);
    }
    _placer.Put(station.shop, court.building.position, court.building.rotation);
    _placer.Put(station.name, court.building.position + court.building.rotation * Vector3{0, 3.8f, 4.27f},
                court.building.rotation, 0.42f);
}

} // namespace world
