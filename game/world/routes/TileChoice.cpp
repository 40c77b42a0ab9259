#include "game/world/routes/TileChoice.h"

#include "engine/core/StableHash.h"
#include "game/world/content/Roadsides.h"
#include "game/world/ids/ZelIdShims.h"
#include "game/world/routes/StationSpacing.h"
#include "game/world/tiles/TileCatalogue.h"

#include <algorithm>

namespace world {

namespace {

const TileDescription* Describe(const std::shared_ptr<const TerrainPrefabData>& variant) {
    return variant ? FindTileByID(variant->terrainPrefabID) : nullptr;
}

// Those that suit as they would lie; all of them when none does.
template <class Suits>
TerrainPrefabVariants PreferLaid(const TerrainPrefabVariants& variants, Suits suits) {
    TerrainPrefabVariants found;
    std::ranges::copy_if(variants, std::back_inserter(found), [&](const auto& variant) {
        const TileDescription* tile = Describe(variant);
        return tile && suits(*tile, variant->rotation);
    });
    return found.empty() ? variants : found;
}

template <class Suits>
TerrainPrefabVariants Prefer(const TerrainPrefabVariants& variants, Suits suits) {
    return PreferLaid(variants, [&](const TileDescription& tile, int /*rotation*/) { return suits(tile); });
}

// A place is always the same town, whichever way leads there. A highway belongs to no town, and may pass any.
TerrainPrefabVariants KeepTown(const TerrainGenData& tile, const TerrainPrefabVariants& variants) {
    std::vector<std::string> towns;
    for (const auto& variant : variants) {
        if (std::ranges::find(towns, variant->terrainPrefabID) == towns.end()) {
            towns.push_back(variant->terrainPrefabID);
        }
    }
    if (tile.terrainType == TerrainType::Highway || towns.size() < 2) {
        return variants;
    }
    const std::string& own = towns[engine::StableHash(tile.terrainID) % towns.size()];
    return Prefer(variants, [&](const TileDescription& town) { return ZelIdShims::ToIdString(town.id) == own; });
}

// The road to a town in the hills climbs, and that to one by the sea may run along the beach.
class Country {
public:
    Country(std::span<const TerrainGenData> tiles, std::span<const TerrainPresetType> landscapes)
        : _tiles(tiles), _landscapes(landscapes) {}

    bool Suits(const TileDescription& tile, std::size_t place) const {
        if (_tiles[place].terrainType != TerrainType::Highway) {
            return true;
        }
        if (IsBesideTownIn(TerrainPresetType::Hill_Station, place)) {
            return tile.FitsInto(TerrainPresetType::Hill_Station);
        }
        return IsKnownThere(tile, place) &&
               (tile.FitsInto(_landscapes[place]) ||
                (IsBesideTownIn(TerrainPresetType::Coastal, place) && tile.FitsInto(TerrainPresetType::Coastal)));
    }

    // Whether the name of a town beside this highway promises it: the sea, a river.
    bool IsPromised(const TileDescription& tile, std::size_t place) const {
        return IsPromisedAhead(tile, place) || DoesPromise(place - 1, tile, place);
    }

    bool IsPromisedAhead(const TileDescription& tile, std::size_t place) const {
        return DoesPromise(place + 1, tile, place);
    }

private:
    bool DoesPromise(std::size_t town, const TileDescription& tile, std::size_t highway) const {
        int city = 0;
        return _tiles[highway].terrainType == TerrainType::Highway && town < _tiles.size() &&
               _tiles[town].areaTypeData.TryGetCityID(city) &&
               std::ranges::count(RoadsideTable::Get().FindSight(static_cast<CityID>(city)).tiles, tile.name) > 0;
    }

    // Rivers, woods and wind farms belong to some states, and to towns that are known for them.
    bool IsKnownThere(const TileDescription& tile, std::size_t place) const {
        const AreaTypeData& area = _tiles[place].areaTypeData;
        const bool isPlain = tile.waters.empty() && tile.landmarks.empty() && tile.woods == 0 && !tile.IsVillage();
        if (isPlain || tile.HasForecourt(ForecourtKind::RestStop) || area.areaType != AreaType::State ||
            IsPromised(tile, place)) {
            return true;
        }
        const std::vector<std::string>& known =
            RoadsideTable::Get().Find(static_cast<StateID>(area.value), false).tiles;
        return known.empty() || std::ranges::count(known, tile.name) > 0;
    }

    bool IsBesideTownIn(TerrainPresetType land, std::size_t place) const {
        const auto isSuchTown = [&](std::size_t other) {
            return other < _tiles.size() && _tiles[other].terrainType != TerrainType::Highway &&
                   _landscapes[other] == land;
        };
        return isSuchTown(place - 1) || isSuchTown(place + 1);
    }

    std::span<const TerrainGenData> _tiles;
    std::span<const TerrainPresetType> _landscapes;
};

} // namespace

void ChooseTiles(std::span<TerrainGenData> tiles, std::span<const TerrainPresetType> landscapes,
                 const TerrainPrefabVariants& all) {
    bool hasFuel = false, hasWoods = false;
    StationSpacing stations;
    std::vector<std::string_view> laid;
    const Country country(tiles, landscapes);
    for (std::size_t i = 0; i < tiles.size(); ++i) {
        TerrainGenData& tile = tiles[i];
        TerrainPrefabVariants fitting = Prefer(
            tile.GetFitting(all), [&](const TileDescription& description) { return country.Suits(description, i); });
        if (i + 2 == tiles.size()) { // the last highway
            fitting = Prefer(fitting, [&](const TileDescription& description) {
                return hasFuel || description.HasForecourt(ForecourtKind::FuelStation);
            });
        }
        if (tile.terrainType == TerrainType::Highway) { // another one than before, and than the last one will be
            fitting = Prefer(fitting, [&](const TileDescription& each) {
                const bool comesLater = i + 2 < tiles.size() && country.IsPromisedAhead(each, tiles.size() - 2);
                return !comesLater && std::ranges::count(laid, each.name) == 0;
            });
            fitting = Prefer(fitting, [&](const TileDescription& each) { return !hasWoods || each.woods == 0; });
        }
        fitting = Prefer(fitting, [&](const TileDescription& each) { return country.IsPromised(each, i); });
        fitting = Prefer(fitting, [&](const TileDescription& each) { return country.IsPromisedAhead(each, i); });
        if (tile.terrainType == TerrainType::Highway) {
            const TileDescription* last = i > 0 ? Describe(tiles[i - 1].terrainPrefabData) : nullptr;
            const bool isTempleInView = last && last->HasTempleTower(); // another one would be the same
            fitting =
                Prefer(fitting, [&](const TileDescription& each) { return !isTempleInView || !each.HasTempleTower(); });
            fitting = PreferLaid(fitting, [&](const TileDescription& each, int rotation) {
                return stations.DoesSuit(each, rotation, tile.entryDirection);
            });
        }
        tile.TryAddTerrainPrefabData(KeepTown(tile, fitting));
        if (const TileDescription* chosen = Describe(tile.terrainPrefabData)) {
            laid.push_back(chosen->name);
            if (tile.terrainType == TerrainType::Highway) {
                stations.Pass(*chosen, tile.terrainPrefabData->rotation, tile.entryDirection);
                hasFuel |= chosen->HasForecourt(ForecourtKind::FuelStation);
                hasWoods |= chosen->woods > 0;
            }
        }
    }
}

} // namespace world
