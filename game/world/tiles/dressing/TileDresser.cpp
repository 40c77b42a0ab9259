#include "game/world/tiles/dressing/TileDresser.h"
#include "game/foundation/Layers.h"

#include "engine/core/Random.h"
#include "engine/maths/Maths.h"
#include "engine/physics/StaticTile.h"
#include "game/world/builders/StreetProps.h"
#include "game/world/builders/Surfaces.h"
#include "game/world/tiles/dressing/RestPlace.h"
#include "game/world/tiles/dressing/TileStock.h"
#include "game/world/tiles/dressing/TownTables.h"
#include "game/world/tiles/markers/TileBoard.h"
#include "game/world/vehicles/VehicleClasses.h"

#include <algorithm>

namespace world {

using engine::Color;
using engine::Quaternion;
using engine::SceneObject;
using engine::Vector3;

namespace {

class TileDresser {
public:
    TileDresser(SceneObject& parent, SceneObject& boards, const TilePlan& plan)
        : _parent(parent), _boards(boards), _plan(plan), _stock(TileStock::Get()),
          _town(TownTables::Find(plan.description.type)), _random(plan.description.seed + 7) {}

    void Dress() {
        std::for_each(_plan.slots.begin(), _plan.slots.end(), [&](const auto& slot) { AddHouse(slot); });
        std::for_each(_plan.forecourts.begin(), _plan.forecourts.end(), [&](const auto& court) { FillYard(court); });
        std::for_each(_plan.plants.begin(), _plan.plants.end(), [&](const auto& spot) { AddPlant(spot); });
        std::for_each(_plan.boards.begin(), _plan.boards.end(), [&](const auto& spot) { AddBoard(spot); });
        std::for_each(_plan.parking.begin(), _plan.parking.end(), [&](const auto& spot) { Park(spot); });
        AddPoles();
        for (const TilePark& park : _plan.description.parks) {
            if (park.hasTemple) {
                Put(_stock.temple, _plan.OnGround(park.middle), Quaternion::Euler(0, 225, 0));
            }
        }
        for (const PlannedToll& toll : _plan.tolls) {
            AddToll(toll);
        }
        for (const PropSpot& spot : _plan.props) {
            Put(_random.Chance(0.6f) ? _stock.bench : _stock.bin, spot.position, spot.rotation);
        }
    }

    std::vector<engine::StaticBox> TakeBoxes() { return std::move(_boxes); }

private:
    template <class T>
    const T& Pick(const std::vector<T>& from) {
        return from[static_cast<std::size_t>(_random.Range(0, static_cast<int>(from.size())))];
    }

    SceneObject& Put(const ModelAsset& model, Vector3 position, Quaternion rotation, float scale = 1,
                     Color tint = Color::White()) {
        for (const ColliderBox& box : model.boxes) {
            _boxes.push_back({position + rotation * (box.center * scale), box.size * scale, rotation});
        }
        return model.PlaceWithoutColliders(_parent, position, rotation, scale, tint);
    }

    const std::vector<HouseShare>& GetHouses(const BuildingSlot& slot) const {
        return slot.isBehind ? _town.behind : slot.density > 0.5f ? _town.street : _town.outskirts;
    }

    void AddHouse(const BuildingSlot& slot) {
        const ModelAsset& house = *Pick(_stock.FindHouses(ChooseHouse(GetHouses(slot), _random.Value()), slot.width,
                                                          _town.leastFloors, _town.mostFloors));
        const Color tint{_random.Range(0.86f, 1.0f), _random.Range(0.88f, 1.0f), _random.Range(0.84f, 1.0f), 1};
        Put(house, slot.position, slot.rotation, 1, tint);
        if (!slot.isBehind && slot.density <= 0.5f) {
            const float front = static_cast<float>(slot.depth) * 0.5f + 3.4f;
            Put(_stock.gardenWall, slot.position + slot.rotation * Vector3{0, 0, front}, slot.rotation);
        }
    }

    void AddPlant(const PlantSpot& spot) {
        const bool isTree =
            spot.kind == PlantKind::Garden || spot.kind == PlantKind::Park || spot.kind == PlantKind::Wild;
        const Color tint = isTree ? Lerp(Color::White(), Color::FromHex(0xD8E0B8), _random.Value()) : Color::White();
        const float least = spot.kind == PlantKind::Median ? 0.75f : 0.85f;
        const float most = spot.kind == PlantKind::Median ? 1.0f : 1.15f;
        Put(Pick(isTree ? _stock.trees.at(Pick(_town.trees)) : _stock.plants.at(spot.kind)), spot.position,
            spot.rotation, _random.Range(least, most), tint);
    }

    void AddBoard(const BoardSpot& spot) {
        switch (spot.kind) {
        case BoardKind::CityAhead:
        case BoardKind::Town:
            Put(_stock.board, spot.position, spot.rotation);
            AddFace(spot.kind == BoardKind::Town ? _stock.townFace : _stock.aheadFace,
                    spot.position + spot.rotation * Vector3{0, 3.0f, 0.135f}, spot.rotation, spot.exit);
            break;
        case BoardKind::SpeedLimit:
            Put(_stock.limitSign, spot.position, spot.rotation);
            break;
        case BoardKind::Milestone:
            Put(_stock.milestone, spot.position, spot.rotation);
            break;
        case BoardKind::Billboard:
            Put(_stock.billboard, spot.position, spot.rotation * Quaternion::Euler(0, -25, 0));
            break;
        }
    }

    void AddFace(const ModelAsset& face, Vector3 position, Quaternion rotation,
                 TerrainMergeDirection exit = TerrainMergeDirection::None) {
        face.PlaceWithoutColliders(_boards, position, rotation).AddComponent<TileBoard>().exit = exit;
    }

    void Park(const ParkingSpot& spot) {
        const float chance = _random.Value();
        const auto stand = [&](VehicleKind kind, float along, float turn) {
            const Vector3 position = spot.position + spot.rotation * Vector3{0, 0, along};
            const Quaternion rotation = spot.rotation * Quaternion::Euler(0, turn, 0);
            const ColliderBox box = GetVehicleBox(kind);
            _boxes.push_back({position + rotation * box.center, box.size, rotation});
            ParkVehicle(_parent, kind, position, rotation, static_cast<std::uint32_t>(_random.Range(0, 65536)));
        };
        if (chance < 0.16f) {
            stand(VehicleKind::ThreeWheeler, 0, _random.Range(-4.0f, 4.0f));
        } else if (chance < 0.36f) {
            stand(VehicleClasses::Choose(parkedCars, _random.Value()), 0, _random.Range(-2.0f, 2.0f));
        } else if (chance < 0.52f) {
            for (float along = -1.8f; along < 2.2f; along += 0.85f) {
                stand(VehicleKind::Scooter, along, 62 + _random.Range(-7.0f, 7.0f));
            }
        }
    }

    void AddPoles() {
        const auto getWires = [&](const PoleSpot& pole) {
            std::vector<Vector3> ends;
            for (const Vector3& point : GetWirePoints()) {
                ends.push_back(pole.position + pole.rotation * point);
            }
            return ends;
        };
        for (const PoleSpot& pole : _plan.poles) {
            Put(pole.hasLamp ? _stock.lampPole : _stock.pole, pole.position, pole.rotation);
            if (pole.before >= 0) {
                const PoleSpot& before = _plan.poles[static_cast<std::size_t>(pole.before)];
                ModelAsset wires = ModelAsset::Make("Wires", BuildWires(getWires(before), getWires(pole), 0.55f),
                                                    GetWireMaterial(), {70, 220});
                wires.castsShadow = false;
                wires.PlaceWithoutColliders(_parent, {}, Quaternion::Identity());
            }
        }
    }

    void AddToll(const PlannedToll& toll) {
        Put(_stock.tollRoof, toll.position, toll.rotation);
        for (const PlannedTollLane& lane : toll.lanes) {
            Put(_stock.tollBooth, lane.booth, toll.rotation);
        }
    }

    void FillYard(const PlannedForecourt& court) {
        const float platform = (yard::platform[0] + yard::platform[1]) * 0.5f;
        // `along` in the way of travel, `across` from the road's middle line; looks at the road.
        const auto stand = [&](const ModelAsset& model, float along, float across, float turn = 0) {
            Put(model, court.position + court.rotation * Vector3{platform - across, footpathHeight, along},
                court.rotation * Quaternion::Euler(0, 90 + turn, 0));
        };
        const float half = court.platform * 0.5f;
        if (court.kind != ForecourtKind::FuelStation) {
            AddYardBuilding(court);
        }
        switch (court.kind) {
        case ForecourtKind::FuelStation:
            AddFuelStation(court);
            break;
        case ForecourtKind::RestStop:
            AddRestPlace(court);
            break;
        case ForecourtKind::Weighbridge:
            for (const PlannedBay& bay : court.bays) {
                Put(_stock.scale, bay.position, bay.rotation);
            }
            break;
        case ForecourtKind::BusStand:
            stand(_stock.platformRoof, 0, platform);
            AddStandBoards(court);
            for (float along : {-10.0f, 0.0f, 10.0f}) {
                stand(_stock.bench, along, platform + 0.3f);
            }
            for (float along : {-half + 2.2f, half - 2.2f}) {
                stand(_stock.stopSign, along, yard::platform[0] + 1.0f, 90);
                stand(_stock.bin, along * 0.86f, platform);
            }
            break;
        }
    }

    // Others hang the hoses on the pump in the middle, where the player's bus stands.
    void AddFuelStation(const PlannedForecourt& court) {
        const Quaternion toRoad = court.rotation * Quaternion::Euler(0, 90, 0);
        const Vector3 foot = court.position + Vector3{0, footpathHeight, 0};
        const auto put = [&](const ModelAsset& model, Vector3 place, float turn = 0) {
            Put(model, foot + toRoad * place, toRoad * Quaternion::Euler(0, turn, 0));
        };
        put(_stock.stationRoof, {});
        for (const float along : {-7.0f, 0.0f, 7.0f}) {
            put(along == 0 ? _stock.pump : _stock.pumpWithHoses, {along, 0, 0});
            put(_stock.pumpFace, {along, 1.5f, 0.255f});
            put(_stock.pumpFace, {along, 1.5f, -0.255f}, 180);
        }
        for (const float along : {-7.0f, 7.0f}) { // on the roof's edge
            put(_stock.stationName, {along, 5.8f, 5.72f});
        }
        const Vector3 mast{24.0f, 0, 7.5f}; // on the way in
        put(_stock.priceMast, mast, 90);
        put(_stock.stationName, mast + Vector3{0.14f, 5.6f, 0}, 90);
        put(_stock.stationPrices, mast + Vector3{0.14f, 4.3f, 0}, 90);
        Put(_stock.stationShop, court.building.position, court.building.rotation);
        Put(_stock.stationName, court.building.position + court.building.rotation * Vector3{0, 3.8f, 4.27f},
            court.building.rotation, 0.42f);
    }

    // Passengers walk between the stall and the restrooms; behind the stall there is shade.
    void AddRestPlace(const PlannedForecourt& court) {
        const Vector3 foot = court.position + Vector3{0, footpathHeight, 0};
        const auto put = [&](const ModelAsset& model, Vector3 place, float turn = 0) {
            Put(model, foot + court.rotation * place, court.rotation * Quaternion::Euler(0, turn, 0));
        };
        for (const float along : {-27.0f, -20.0f}) {
            Put(_stock.plants.at(PlantKind::Avenue)[0], foot + court.rotation * Vector3{0, 0, along}, court.rotation,
                0.8f);
            put(_stock.bench, {0, 0, along + 3}, 90);
            put(_stock.bench, {0, 0, along + 13}, 90);
        }
        put(_stock.bin, {0, 0, -4});
        put(_stock.teaStall, {0, 0, teaStall});
        put(_stock.restrooms, {0, 0, restroomDoors + restroomDepth * 0.5f}, 180);
        put(_stock.restroomName, {0, 2.42f, restroomDoors - 0.07f}, 180);
        put(_stock.platformRoof, {0, 0, 0}, 90); // the door opens between its posts
        const Vector3 mast{7.5f, 0, -30};
        put(_stock.restMast, mast, 180);
        put(_stock.restName, mast + Vector3{0, 5.6f, -0.14f}, 180);
    }

    // One at each end of the roof, on both of its sides.
    void AddStandBoards(const PlannedForecourt& court) {
        for (float end : {-1.0f, 1.0f}) {
            const Vector3 middle = court.position + court.rotation * Vector3{0, footpathHeight + 5.45f, end * 14.5f};
            Put(_stock.standBoard, middle, court.rotation);
            for (float side : {-1.0f, 1.0f}) {
                AddFace(_stock.standFace, middle + court.rotation * Vector3{0, 0, side * 0.06f},
                        court.rotation * Quaternion::Euler(0, side > 0 ? 0.0f : 180.0f, 0));
            }
        }
    }

    // Two houses side by side fill the plot behind a yard.
    void AddYardBuilding(const PlannedForecourt& court) {
        const HouseKind kind = court.kind == ForecourtKind::BusStand ? HouseKind::ShopHouse : HouseKind::Cottage;
        const std::vector<const ModelAsset*> houses =
            _stock.FindHouses(kind, court.building.width / 2, _town.leastFloors, _town.mostFloors);
        for (float side : {-0.25f, 0.25f}) {
            const Vector3 aside{side * static_cast<float>(court.building.width), 0, 0};
            Put(*Pick(houses), court.building.position + court.building.rotation * aside, court.building.rotation);
        }
    }

    SceneObject& _parent;
    SceneObject& _boards;
    const TilePlan& _plan;
    const TileStock& _stock;
    const TownTable& _town;
    engine::Random _random;
    std::vector<engine::StaticBox> _boxes;
};

} // namespace

void DressTile(SceneObject& tile, const TilePlan& plan) {
    SceneObject& things = tile.AddChild("Things");
    things.SetLayer(static_cast<int>(foundation::Layer::Environment));
    TileDresser dresser(things, tile.AddChild("Boards"), plan);
    dresser.Dress();
    const std::vector<engine::StaticBox> boxes = dresser.TakeBoxes();
    if (!boxes.empty()) {
        things.AddComponent<engine::StaticTile>().SetShapes(std::make_shared<engine::StaticShapes>(boxes, nullptr));
    }
}

} // namespace world
