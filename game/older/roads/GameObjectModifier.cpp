/*
 * Fills a tile's building holders one by one over several frames. AddHolders numbers the places
 * when the tile is made; Initialize then runs a Builder, which reads the route record, settles
 * which yard becomes the wanted stand, sorts the holders by distance and fills one between two
 * waits. What was chosen is gathered on the way and written back as a whole at the end, before the
 * colliders are made. The draw for a plot depends on the tile and the holder, not on the order of
 * filling.
 */
#include "game/older/roads/GameObjectModifier.h"

#include "engine/core/Log.h"
#include "engine/core/StableHash.h"
#include "engine/scene/Background.h"
#include "game/world/dressing/BuildingModifier.h"
#include "game/world/ids/MapItemTypes.h"
#include "game/world/roads/BuildingIdentifier.h"
#include "game/world/roads/SpawnNodeItem.h"
#include "game/world/routes/RouteSaveData.h"
#include "game/world/tiles/TileTemplates.h"
#include "game/world/tiles/YardKinds.h"
#include "game/world/tiles/dressing/DressingModels.h"
#include "game/world/tiles/markers/TileMarkers.h"

#include <algorithm>
#include <utility>

namespace older {

using engine::Log;
using engine::Ref;
using engine::SceneObject;
using world::BuildingHolder;
using world::MapHoldersData;
using world::MapItemBuildingType;
using world::ResourceID;
using world::RouteSaveData;

COMPONENT_CODE(GameObjectModifier)

namespace {

// One that fits on a plot.
struct House {
    int resourceID = 0; // the same in each run
    float percentage = 1.0f;
    const world::BuildingPrefabSO* building = nullptr;
    const world::ModelAsset* model = nullptr;
};

// Lives in the routine's frame until the tile is done. Its members are set up in the order of
// their declaration, and that order counts: the placer needs the layer and the tile's id, and the
// building modifier needs the placer and the data.
class Builder {
public:
    Builder(SceneObject& tile, const MapModifierInput& input)
        : _tileID(input.generatedTerrainID), _data(*input.data), _tile(&tile),
          _plan(tile.GetComponent<world::PlannedTile>()->plan), _layer(&AddLayer(tile, "Buildings")),
          _placer(*_layer, engine::StableHash(_tileID)), _buildings(_placer, _data),
          _holders(tile.GetComponent<world::MapItemHolderReference>()->GetBuildingHolders()) {
        if (const auto* before = RouteSaveData::Instance()->TryGetMapHolders(_tileID)) {
            _before = *before;
        } else {
            Log::Warning("[GameObjectModifier/ChangeTerrainBuildings]: RouteSaveItemData not saved for " + _tileID +
                         ", so using dummy data");
        }
        // Comes before the sorting, so that the first yard is the first of the tile's holders and
        // not the one nearest to the player.
        ChooseFactory(input);
        SortByDistance(_holders, tile, input);
        _buildings.PlaceTemples(*_plan);
    }

    // Whether the tile is still there.
    explicit operator bool() const { return static_cast<bool>(_layer); }

    // False when all holders have been looked at.
    bool FillNext() {
        if (_next == _holders.size()) {
            return false;
        }
        BuildingHolder& holder = *_holders[_next++];
        const auto before = std::ranges::find(_before, holder._holderId, &MapHoldersData::holderID);
        const int known = before == _before.end() ? 0 : before->resourceID;
        // A holder that is full already keeps its building, but its known id still goes into the
        // new list, because Finish writes that list for the whole tile. Without an earlier entry
        // the id is 0.
        const bool isFull = std::exchange(holder._isObjectSpawned, true);
        _chosen.push_back({isFull ? known : Fill(holder, known), holder._holderId});
        return true;
    }

    engine::Task<> Finish() {
        RouteSaveData::Instance()->SaveMapHolders(_tileID, std::move(_chosen));
        return AddColliders(_layer, _placer.TakeBoxes());
    }

private:
    // Which of its yards is the bus stand that was asked for; the others stay as the town has them.
    void ChooseFactory(const MapModifierInput& input) {
        std::vector<Ref<BuildingHolder>> stands;
        std::ranges::copy_if(_holders, std::back_inserter(stands), [](const Ref<BuildingHolder>& holder) {
            return holder->_itemType == static_cast<int>(MapItemBuildingType::Factory);
        });
        if (input.resourceID != ResourceID::None && !stands.empty()) {
            const Ref<BuildingHolder>& chosen = input.randomizeFactoryLocation ? _placer.Pick(stands) : stands.front();
            chosen->resourceIDs = {static_cast<int>(input.resourceID)};
        }
    }

    // `known` is what stood there before. Each holder has its own luck, whichever comes first.
    int Fill(const BuildingHolder& holder, int known) {
        _placer.random.Seed(engine::StableHash(_tileID) + static_cast<std::uint32_t>(holder._holderId));
        const auto index = static_cast<std::size_t>(holder._holderId);
        // Ids run through the plots first and then the yards, as AddHolders gave them: with 12
        // plots, id 11 is the last plot and id 13 the second yard. A stand that was asked for goes
        // before the record.
        return index < _plan->slots.size() ? FillPlot(_plan->slots[index], known)
                                           : FillYard(_plan->forecourts[index - _plan->slots.size()],
                                                      holder.resourceIDs.empty() ? known : holder.resourceIDs.front());
    }

    int FillPlot(const world::BuildingSlot& slot, int known) {
        const std::vector<House> houses = FindHouses(slot);
        // Looks for the recorded house among those that fit now. If it isn't there, one is drawn
        // by weight, and its id becomes the new entry.
        const auto before = std::ranges::find(houses, known, &House::resourceID);
        const House& house =
            before != houses.end() ? *before : world::ChooseByPercentage(houses, _placer.random.Value());
        _buildings.PutHouse(slot, *house.building, *house.model);
        return house.resourceID;
    }

    std::vector<House> FindHouses(const world::BuildingSlot& slot) const {
        const world::DressingModels& models = world::DressingModels::Get();
        std::vector<House> houses;
        for (const world::BuildingPrefabSO& building : _buildings.GetBuildings(slot)) {
            const auto fitting =
                models.FindHouses(building.buildingPath, slot.width, _data.leastFloors, _data.mostFloors);
            for (const world::ModelAsset* model : fitting) {
                // The number is the model's place in the building's full list, not among the
                // fitting ones, so a house has the same id on plots of different widths.
                // Reordering that list changes what the recorded ids stand for.
                const auto number = model - models.Find(building.buildingPath).data();
                const std::string name = building.buildingPath + " " + std::to_string(number);
                // The models share their building's weight: 30 with three that fit gives 10 each,
                // so having many models doesn't make a building more likely. The pointers need the
                // lists behind them to stay put until the plot is filled.
                houses.push_back({static_cast<int>(engine::StableHash(name)),
                                  building.percentage / static_cast<float>(fitting.size()), &building, model});
            }
        }
        return houses;
    }

    // Jobs name stands and depots by what they are.
    int FillYard(const world::PlannedForecourt& court, int wanted) {
        const bool isStart = world::GetYardKind(court.kind).startsAs.has_value();
        ResourceID& own = court.kind == world::ForecourtKind::Depot ? _data.yards.depot : _data.yards.busStand;
        const ResourceID towns = own;
        if (isStart) {
            // The id sits in this Builder's own copy of the data just while the yard is built;
            // then the town's goes back. If the town has 3 and 7 is wanted, the yard is built and
            // marked as 7, 7 is returned, and the next stand finds 3 again.
            own = wanted != 0 ? static_cast<ResourceID>(wanted) : towns;
            world::GetStart(*_tile, *_plan, court).GetComponent<world::BuildingIdentifier>()->typeOfBuilding = own;
        }
        _buildings.PlaceBuildings(court);
        return isStart ? static_cast<int>(std::exchange(own, towns)) : 0;
    }

    const std::string _tileID;
    world::GOModifierInputData _data;
    Ref<SceneObject> _tile;
    std::shared_ptr<const world::TilePlan> _plan;
    Ref<SceneObject> _layer;
    world::TilePlacer _placer;
    world::BuildingModifier _buildings;
    std::vector<Ref<BuildingHolder>> _holders;
    std::size_t _next = 0;
    std::vector<MapHoldersData> _before; // what stood here the last time
    std::vector<MapHoldersData> _chosen;
};

MapItemBuildingType GetHolderType(world::ForecourtKind kind) {
    switch (kind) {
    case world::ForecourtKind::BusStand:
        return MapItemBuildingType::Factory;
    case world::ForecourtKind::RestStop:
        return MapItemBuildingType::RestStop;
    case world::ForecourtKind::FuelStation:
        return MapItemBuildingType::FuelStation;
    case world::ForecourtKind::Weighbridge:
        return MapItemBuildingType::WeightBridge;
    case world::ForecourtKind::Depot:
        return MapItemBuildingType::Depot;
    default:
        return MapItemBuildingType::GodDown;
    }
}

} // namespace

void GameObjectModifier::AddHolders(SceneObject& parent, const world::TilePlan& plan) {
    // Fill turns these ids back into places in the plan, so the plots have to come first, and both
    // lists in their own order.
    int id = 0;
    const auto add = [&](const world::BuildingSlot& slot, MapItemBuildingType type) {
        SceneObject& place = parent.AddChild("Building");
        place.SetLocalPose(slot.position, slot.rotation);
        auto& holder = place.AddComponent<BuildingHolder>();
        holder._itemType = static_cast<int>(type);
        holder._holderId = id++;
        holder._buildingSize = {slot.width, slot.depth};
    };
    for (const world::BuildingSlot& slot : plan.slots) {
        add(slot, MapItemBuildingType::Building);
    }
    for (const world::PlannedForecourt& court : plan.forecourts) {
        add(court.building, GetHolderType(court.kind));
    }
}

engine::Routine GameObjectModifier::Initialize(MapModifierInput input) {
    Builder builder(GetObject(), input);
    while (builder && builder.FillNext()) {
        co_await engine::TimeLeft();
    }
    // If the tile went away meanwhile, nothing is written, and its record stays as it was.
    if (builder) {
        co_await builder.Finish();
    }
}

} // namespace older
