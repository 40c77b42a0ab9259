#include "game/world/tiles/dressing/TileDresser.h"

#include "engine/maths/Flat.h"
#include "engine/maths/Maths.h"
#include "engine/physics/StaticTile.h"
#include "game/foundation/Layers.h"
#include "game/world/builders/StreetProps.h"
#include "game/world/builders/Surfaces.h"
#include "game/world/dressing/Roof.h"
#include "game/world/dressing/TilePlacer.h"
#include "game/world/tiles/dressing/Depot.h"
#include "game/world/tiles/dressing/DressingModels.h"
#include "game/world/tiles/dressing/FuelStation.h"
#include "game/world/tiles/dressing/LandmarkPlacer.h"
#include "game/world/tiles/dressing/PayPlaces.h"
#include "game/world/tiles/dressing/PlaceBuilder.h"
#include "game/world/tiles/dressing/Rails.h"
#include "game/world/tiles/dressing/RestPlace.h"
#include "game/world/tiles/dressing/TileStock.h"
#include "game/world/tiles/dressing/Workshop.h"
#include "game/world/tiles/markers/CityTierVisibility.h"
#include "game/world/tiles/markers/TileBoard.h"
#include "game/world/vehicles/RoadVehicles.h"

#include <algorithm>

namespace world {

using engine::Quaternion;
using engine::SceneObject;
using engine::Vector3;

namespace {

class TileDresser {
public:
    TileDresser(SceneObject& parent, SceneObject& boards, const TilePlan& plan)
        : _placer(parent, plan.description.seed), _boards(boards), _plan(plan), _stock(TileStock::Get()) {}

    void Dress() {
        std::for_each(_plan.forecourts.begin(), _plan.forecourts.end(), [&](const auto& court) { FillYard(court); });
        std::for_each(_plan.boards.begin(), _plan.boards.end(), [&](const auto& spot) { AddBoard(spot); });
        std::for_each(_plan.gantries.begin(), _plan.gantries.end(), [&](const auto& spot) { AddGantry(spot); });
        AddPoles();
        AddMedianRailings();
        for (const MedianLampSpot& lamp : _plan.medianLamps) {
            Put(_stock.medianLamp, lamp.position, lamp.rotation);
        }
        for (const PlannedToll& toll : _plan.tolls) {
            AddToll(toll);
        }
    }

    std::vector<engine::StaticBox> TakeBoxes() { return _placer.TakeBoxes(); }

private:
    SceneObject& Put(const ModelAsset& model, Vector3 position, Quaternion rotation, float scale = 1) {
        return _placer.Put(model, position, rotation, scale);
    }

    // In large cities nobody walks over the median beside a crossing.
    void AddMedianRailings() {
        if (_plan.crossings.empty()) {
            return;
        }
        SceneObject& railings = _boards.AddChild("Median Railings"); // their colliders go with them
        railings.SetLayer(static_cast<int>(foundation::Layer::Environment));
        railings.AddComponent<CityTierVisibility>().visibleIn = {TerrainType::CityLarge};
        for (const PlannedCrossing& crossing : _plan.crossings) {
            for (std::size_t i = 0; i < crossing.roads.size(); ++i) {
                AddMedianRailing(railings, crossing.roads[i], crossing.at[i], crossing.reach);
            }
        }
    }

    void AddMedianRailing(SceneObject& railings, int road, float crossing, float reach) {
        constexpr float length = 56.0f; // metres on each side of the crossing
        constexpr float beyondZebra = 8.0f;
        constexpr float across = 1.2f; // the lamps stand between both rows
        for (const auto& [from, to] : _plan.GetRoad(road).GetMedians()) {
            const float start = std::max(from + beyondZebra, crossing - reach - length);
            const float end = std::min(to - beyondZebra, crossing + reach + length);
            for (float at = start + yard::fence * 0.5f; at + yard::fence * 0.5f <= end; at += yard::fence) {
                for (const float side : {-across, across}) {
                    _stock.depotFence.Place(railings, _plan.Beside(road, at, side) + Vector3{0, footpathHeight, 0},
                                            _plan.LookAlong(road, at, 1) * Quaternion::Euler(0, 90, 0));
                }
            }
        }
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
            Put(_stock.limitSigns.at(spot.speedLimit), spot.position, spot.rotation);
            break;
        case BoardKind::Narrows:
            Put(_stock.narrowsSign, spot.position, spot.rotation);
            break;
        case BoardKind::Milestone:
            Put(_stock.milestone, spot.position, spot.rotation);
            break;
        case BoardKind::Billboard:
            AddBillboard(spot);
            break;
        case BoardKind::RestStop:
            Put(_stock.serviceMast, spot.position, spot.rotation);
            Put(_stock.restName, spot.position + spot.rotation * Vector3{0, serviceBoard, 0.14f}, spot.rotation);
            break;
        }
    }

    void AddBillboard(const BoardSpot& spot) {
        // With colliders of its own, which go with it.
        SceneObject& billboard =
            _stock.billboard.Place(_boards, spot.position, spot.rotation * Quaternion::Euler(0, -25, 0));
        billboard.AddComponent<CityTierVisibility>().visibleIn = {TerrainType::CityLarge, TerrainType::CityMedium,
                                                                  TerrainType::Highway};
        const std::size_t poster = (_plan.description.seed + _posters++) % _stock.posters.size();
        _stock.posters[poster].PlaceWithoutColliders(billboard, {0, billboardMiddle, 0.03f}, Quaternion::Identity());
    }

    TileBoard& AddFace(const ModelAsset& face, Vector3 position, Quaternion rotation,
                       TerrainMergeDirection exit = TerrainMergeDirection::None) {
        auto& board = face.PlaceWithoutColliders(_boards, position, rotation).AddComponent<TileBoard>();
        board.exit = exit;
        return board;
    }

    // The view from behind a bus would else rise into its panels before the crossing.
    void AddGantry(const GantrySpot& spot) {
        constexpr float thick = 1.8f; // metres, in which it is noticed
        Roof& above = Put(_stock.gantry, spot.position, spot.rotation).AddComponent<Roof>();
        above.bounds = _stock.gantry.bounds;
        above.bounds.extents.z = 0.5f * thick;
        above.isOpen = true;
        above.isHigh = true;
        const std::array exits{spot.left, spot.ahead, spot.right};
        for (std::size_t i = 0; i < exits.size(); ++i) {
            if (exits[i] != TerrainMergeDirection::None) {
                const Vector3 middle = spot.rotation * Vector3{-GantrySpot::panels[i], gantryBoards, 0};
                TileBoard& board = AddFace(_stock.gantryFaces[i], spot.position + middle, spot.rotation, exits[i]);
                board.needsCity = true;
                _stock.gantryPanel.PlaceWithoutColliders(board.GetObject(), {}, Quaternion::Identity());
            }
        }
    }

    void AddPoles() {
        const auto getWires = [](const PoleSpot& pole, const PoleSpot& seenFrom, Quaternion along) {
            std::vector<Vector3> ends;
            for (const Vector3& point : GetWirePoints()) {
                ends.push_back(along.Inverse() * (pole.position + pole.rotation * point - seenFrom.position));
            }
            return ends;
        };
        for (const PoleSpot& pole : _plan.poles) {
            Put(pole.hasLamp ? _stock.lampPole : _stock.pole, pole.position, pole.rotation);
            if (pole.before >= 0) {
                const PoleSpot& before = _plan.poles[static_cast<std::size_t>(pole.before)];
                // They hang along their own z, so that the box around them is slim.
                const Quaternion along = Quaternion::LookRotation(Flat(pole.position - before.position));
                ModelAsset wires = ModelAsset::Make(
                    "Wires", BuildWires(getWires(before, before, along), getWires(pole, before, along), 0.55f),
                    GetWireMaterial(), {70, 220});
                wires.castsShadow = false;
                wires.PlaceWithoutColliders(_placer.GetParent(), before.position, along);
            }
        }
    }

    // The fast lanes of both ways share the booth between them.
    void AddToll(const PlannedToll& toll) {
        _placer.PutRoof(_stock.tollRoof, toll.position, toll.rotation);
        std::vector<Vector3> booths;
        for (const PlannedTollLane& lane : toll.lanes) {
            if (std::ranges::none_of(booths, [&](Vector3 each) { return Distance(each, lane.booth) < 1.0f; })) {
                booths.push_back(lane.booth);
                Put(_stock.payBooth, lane.booth, toll.rotation);
            }
            if (Distance(lane.booth, toll.position) > 1.0f) {
                const Quaternion along = Quaternion::LookRotation(lane.forward);
                Put(_stock.tariffBoard, lane.booth + along * tariffBoard, along);
            }
        }
    }

    void AddWeighbridge(const PlannedForecourt& court) {
        for (const std::size_t front : {1U, 3U}) {
            const PlannedBay& bay = court.bays.at(front);
            Put(_stock.scale, bay.position, bay.rotation);
            Put(_stock.scaleDisplay, bay.position + bay.rotation * scaleDisplay, bay.rotation);
        }
        Put(_stock.payBooth, court.position + Vector3{0, footpathHeight, 0}, court.rotation);
    }

    void FillYard(const PlannedForecourt& court) {
        const float platform = (yard::platform[0] + yard::platform[1]) * 0.5f;
        // `along` in the way of travel, `across` from the road's middle line; looks at the road.
        const auto stand = [&](const ModelAsset& model, float along, float across, float turn = 0) {
            Vector3 place = court.position + court.rotation * Vector3{platform - across, 0, along};
            place.y = _plan.InYard(court, along, across).y + footpathHeight;
            Put(model, place, court.rotation * Quaternion::Euler(0, 90 + turn, 0));
        };
        const float half = court.platform * 0.5f;
        switch (court.kind) {
        case ForecourtKind::FuelStation:
            AddWashBay(court); // the rest differs from tile to tile, see BuildingModifier
            AddWorkshop(court);
            break;
        case ForecourtKind::RestStop:
            AddRestPlace(court);
            break;
        case ForecourtKind::Weighbridge:
            AddWeighbridge(court);
            break;
        case ForecourtKind::Depot:
            AddDepot(court);
            break;
        case ForecourtKind::BusStand: // its roof differs from stand to stand, see BuildingModifier
            AddStandBoard(court);
            for (float along : yard::benches) {
                stand(_bench, along, platform + yard::benchAside);
            }
            for (float along : {-half + 2.2f, half - 2.2f}) {
                stand(_stock.stopSign, along, yard::platform[0] + 1.0f, 90);
            }
            for (const float along : yard::bins) {
                stand(_bin, along, platform);
            }
            break;
        }
    }

    // Others put the gantry on the rails, as it moves.
    void AddWashBay(const PlannedForecourt& court) {
        Put(_stock.washRails, court.washBay.position, court.washBay.rotation);
        Put(_stock.washHut, court.position + court.rotation * Vector3{0, footpathHeight, yard::wash},
            court.rotation * Quaternion::Euler(0, 90, 0));
    }

    // Before the pumps. Its board looks at those who come.
    void AddWorkshop(const PlannedForecourt& court) {
        const Vector3 foot = _plan.InYard(court, yard::repair, yard::middle) + Vector3{0, footpathHeight, 0};
        const Quaternion toRoad = _plan.LookThrough(court, yard::repair) * Quaternion::Euler(0, 90, 0);
        _placer.PutRoof(_stock.workshop, foot, toRoad);
        Put(_stock.workshopName, foot + toRoad * workshopBoard, toRoad * Quaternion::Euler(0, 90, 0));
    }

    // Buses of the company stand in the hall, and a fence keeps others out.
    void AddDepot(const PlannedForecourt& court) {
        const Quaternion toRoad = court.rotation * Quaternion::Euler(0, 90, 0);
        const Vector3 foot = court.position + Vector3{0, footpathHeight, 0};
        Put(_stock.fuelStations.front().pump, foot, toRoad);
        const Vector3 mast{-24.0f, 0, 7.5f}; // beside the gate
        Put(_stock.serviceMast, foot + toRoad * mast, toRoad * Quaternion::Euler(0, 90, 0));
        for (const float side : {-1.0f, 1.0f}) { // for both ways
            Put(_stock.depotName, foot + toRoad * (mast + Vector3{side * 0.14f, serviceBoard, 0}),
                toRoad * Quaternion::Euler(0, side * 90, 0));
        }
        constexpr float across = (yard::separator[0] + yard::separator[1]) * 0.5f;
        const float reach = court.platform * 0.5f + yard::gate - yard::fence * 0.5f;
        for (float along = -reach; along <= reach; along += yard::fence) {
            Put(_stock.depotFence, _plan.InYard(court, along, across) + Vector3{0, footpathHeight, 0},
                _plan.LookThrough(court, along) * Quaternion::Euler(0, 90, 0));
        }
        const BuildingSlot& hall = court.building;
        Put(_stock.depotHall, hall.position, hall.rotation);
        const int bays = hall.width / static_cast<int>(depotBay);
        for (int bay = 0; bay < bays; ++bay) {
            if (bay % 3 == 2) {
                continue; // out on the road
            }
            const float x = (static_cast<float>(bay) - static_cast<float>(bays - 1) * 0.5f) * depotBay;
            const Vector3 place = hall.position + hall.rotation * Vector3{x, footpathHeight, 0.4f};
            ParkVehicle(_placer.GetParent(), VehicleKind::Bus, place, hall.rotation,
                        static_cast<std::uint32_t>(court.entry + bay));
            _placer.AddBox(place, hall.rotation, GetVehicleBox(VehicleKind::Bus));
        }
    }

    // Passengers walk between the stall and the restrooms. Trees stand beyond the outer lane: over the platform they
    // would hide the parking box from the view behind the bus.
    void AddRestPlace(const PlannedForecourt& court) {
        const Vector3 foot = court.position + Vector3{0, footpathHeight, 0};
        const auto put = [&](const ModelAsset& model, Vector3 place, float turn = 0) {
            const float rise = _plan.InYard(court, place.z, yard::platform[0]).y - court.position.y;
            Put(model, foot + court.rotation * place + Vector3{0, rise, 0},
                court.rotation * Quaternion::Euler(0, turn, 0));
        };
        constexpr float besideYard = -13.0f;
        for (const float along : {-27.0f, -14.0f}) {
            Put(DressingModels::Get().Find("Avenue/Rain").front(),
                foot + court.rotation * Vector3{besideYard, 0, along}, court.rotation, 0.8f);
        }
        for (const float along : restBenches) {
            put(_bench, {0, 0, along}, 90);
        }
        put(_bin, {0, 0, -4});
        put(_stock.teaStall, {0, 0, teaStall});
        put(_stock.restBed, restBed, 90);
        put(_stock.restrooms, {restroomsAside, 0, restroomDoors + restroomDepth * 0.5f}, 180);
        put(_stock.restroomName, {restroomsAside, 2.42f, restroomDoors - 0.07f}, 180);
        // The door opens between its posts.
        _placer.PutRoof(_stock.platformRoof, foot, court.rotation * Quaternion::Euler(0, 90, 0));
    }

    // Over the far end of the roof: over the near one it would hang in the view from behind the bus.
    void AddStandBoard(const PlannedForecourt& court) {
        const Vector3 middle = court.position + court.rotation * Vector3{0, footpathHeight + 5.45f, 14.5f};
        Put(_stock.standBoard, middle, court.rotation);
        for (float side : {-1.0f, 1.0f}) {
            AddFace(_stock.standFace, middle + court.rotation * Vector3{0, 0, side * 0.06f},
                    court.rotation * Quaternion::Euler(0, side > 0 ? 0.0f : 180.0f, 0));
        }
    }

    TilePlacer _placer;
    SceneObject& _boards;
    const TilePlan& _plan;
    const TileStock& _stock;
    std::size_t _posters = 0; // that hang already
    const ModelAsset& _bench = DressingModels::Get().Find("Props/Bench").front();
    const ModelAsset& _bin = DressingModels::Get().Find("Props/Bin").front();
};

} // namespace

void DressTile(SceneObject& tile, const TilePlan& plan) {
    SceneObject& things = tile.AddChild("Things");
    things.SetLayer(static_cast<int>(foundation::Layer::Environment));
    TileDresser dresser(things, tile.AddChild("Boards"), plan);
    dresser.Dress();
    std::vector<engine::StaticBox> boxes = dresser.TakeBoxes();
    AddRails(tile, plan);
    AddLandmarks(tile, plan, boxes);
    if (!boxes.empty()) {
        things.AddComponent<engine::StaticTile>().SetShapes(std::make_shared<engine::StaticShapes>(boxes, nullptr));
    }
}

} // namespace world
