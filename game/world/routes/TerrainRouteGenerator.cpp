/*
 * Plans the chain of tiles that a ride follows from one city to another, or rebuilds it from the
 * stored routes. A request first looks for a stored route in either direction. Failing that, it
 * lays cells and sides one tile after the other, then gives the highways their states, and picks
 * the prefabs for the whole chain last. A request made through TryGenerateTerrainGenData leaves
 * its route and error code behind for the lookups at the end, while Foresee only returns a route.
 * Init has to run before either, since both work with RouteSaveData.
 */
#include "game/world/routes/TerrainRouteGenerator.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "game/foundation/helpers/ExtensionMethods.h"
#include "game/world/content/RouteLandscapes.h"
#include "game/world/map/RouteInfo.h"
#include "game/world/routes/RouteSaveData.h"
#include "game/world/routes/TileChoice.h"

#include <algorithm>

namespace world {

using engine::Format;
using engine::Log;
using engine::Ref;
using Code = TerrainRouteGenErrorCode;
using Side = TerrainMergeDirection;
using Helper = TerrainMergeDirectionsHelper;

COMPONENT_CODE(TerrainRouteGenerator)

static const std::vector<Side> _allMergeDirections{Side::Top, Side::Right, Side::Bottom, Side::Left};

// The area of a city; the default area for all else.
static AreaTypeData GetArea(const TerrainItem& place) {
    const Ref<AreaTypeItem> item = place.GetComponent<AreaTypeItem>();
    return item ? item->area : AreaTypeData();
}

// Builds the fallback route as a straight column of cells, each tile entered from the bottom and
// left at the top. The two ends lack an entry or an exit. At least two cities are needed, as at()
// throws otherwise.
TerrainRouteGenerator& TerrainRouteGenerator::Add(engine::SceneObject& object, const Places& cities) {
    TerrainRouteGenerator& generator = object.AddComponent<TerrainRouteGenerator>();
    generator._regionSO = &RegionSO::Get();
    generator._terrainPrefabInfo = TerrainPrefabInfo::Load();
    const TerrainPrefabVariants variants = generator._terrainPrefabInfo->GetAllTerrainPrefabData();
    const TerrainItem& first = *cities.at(0);
    const TerrainItem& second = *cities.at(1);
    for (int index = 0; index < RouteInfo::MINIMUM_NO_OF_TERRAINS; ++index) {
        const bool isLast = index + 1 == RouteInfo::MINIMUM_NO_OF_TERRAINS;
        // Every tile but the last borrows the id and area of the first city, so the highways
        // between count as belonging to it.
        const TerrainItem& place = isLast ? second : first;
        TerrainGenData& tile = generator._defaultTerrainGenData.emplace_back();
        tile.position = {0, index};
        tile.terrainID = place.terrainID;
        tile.terrainType = index == 0 || isLast ? place.terrainType : TerrainType::Highway;
        tile.generatedTerrainID = Format("{0},{1},{2}", first.terrainID, second.terrainID, index);
        tile.entryDirection = index == 0 ? Side::None : Side::Bottom;
        tile.exitDirection = isLast ? Side::None : Side::Top;
        tile.areaTypeData = GetArea(place);
        // Directions and terrain type are set before this because the fitting variants are sought
        // for the tile as it stands. At least one variant has to fit, and the first is taken, so
        // the fallback does not depend on chance.
        tile.terrainPrefabData = tile.GetFitting(variants).at(0);
    }
    return generator;
}

// The stored data is loaded first, since the selection record is then created on the loaded
// instance.
void TerrainRouteGenerator::Init() {
    RouteSaveData::Load();
    if (_terrainPrefabInfo) {
        RouteSaveData::Instance()->TryCreateTerrainSelectionSaveData(_terrainPrefabInfo->GetTerrainPrefabs());
    }
}

// Each way out passes through finish, so the caller's route, the kept route and the error code
// agree. `useSaveData` governs both reading a stored route and storing a new one.
Code TerrainRouteGenerator::TryGenerateTerrainGenData(const Places& path, int noOfTerrains, Route& terrainGenData,
                                                      bool useSaveData, bool useConnectingHighwayLogic,
                                                      bool useRestStop) {
    const auto finish = [&](Code code) {
        if (code != Code::None) {
            // A failed attempt can leave some tiles behind, and this assignment replaces them all
            // with the default route.
            terrainGenData = GetDefaultTerrainGenData();
        }
        _terrainGenData = terrainGenData;
        return _errorCode = code;
    };
    terrainGenData.clear();
    if (!_regionSO || !_terrainPrefabInfo || _defaultTerrainGenData.empty()) {
        return finish(Code::ReferencesNotAssigendInInspector);
    }
    // Two places are the least that give a source and a destination; front() and back() below rely
    // on it.
    if (path.size() < 2) {
        Log::Error("[TerrainRouteGenerator/GenerateTerrainGenData]: source and destination couldn't be set");
        return finish(Code::InputPathError);
    }
    const std::string& source = path.front()->terrainID;
    const std::string& destination = path.back()->terrainID;
    if (useSaveData && TryLoadFromSaveData(source, destination, terrainGenData)) {
        return finish(Code::None);
    }
    Log::Info("[TerrainRouteGenerator/GenerateTerrainGenData]: Generating new route for source: " + source +
              " and destination: " + destination);
    // A stored route that fails halfway leaves the tiles loaded so far in the list. TryGenerate
    // appends and counts on an empty list, so they have to go.
    terrainGenData.clear();
    const int restStop = useRestStop ? GetRestStopIndex(noOfTerrains) : -1;
    bool isPlanned = false;
    RouteSaveData::InOneWrite([&] { // each tile counts in the record
        isPlanned = TryGenerate({path, noOfTerrains, useConnectingHighwayLogic, restStop, terrainGenData});
        // Only a complete route is stored. The fallback is put in later by finish and so never
        // reaches the saved data.
        if (isPlanned && useSaveData) {
            RouteSaveData::Instance()->SaveRoute(source, destination, terrainGenData);
        }
    });
    return finish(isPlanned ? Code::None : Code::ExitDirectionNotSetForIntermediateTerrain);
}

// Leaves the last route and its error code untouched, so the lookups still answer for the route
// being ridden. It does not check the references, so `_regionSO` and `_terrainPrefabInfo` must be
// set beforehand.
TerrainRouteGenerator::Route TerrainRouteGenerator::Foresee(const Places& path, int noOfTerrains, bool useRestStop) {
    Route route;
    // A stored route counts only if it has the wanted length and, where a rest stop is asked for,
    // a tile between the cities that offers one. Otherwise a new one is planned.
    if (path.size() < 2 || (TryLoadFromSaveData(path.front()->terrainID, path.back()->terrainID, route) &&
                            std::ssize(route) == noOfTerrains && (!useRestStop || HasRoomForRestStop(route)))) {
        return route;
    }
    const int restStop = useRestStop ? GetRestStopIndex(noOfTerrains) : -1;
    const auto isPlanned = [&] {
        // Drops the tiles of an unsuitable stored route or of a failed first try, because
        // TryGenerate appends to what it is given.
        route.clear();
        return TryGenerate({path, noOfTerrains, false, restStop, route});
    };
    RouteSaveData::Instance()->CountNothing([&] {
        if (!isPlanned() && !isPlanned()) { // a ride tries it twice, too
            route.clear();
        }
    });
    return route;
}

// --- Stored routes ---

bool TerrainRouteGenerator::TryLoadFromSaveData(std::string_view source, std::string_view destination,
                                                Route& route) const {
    bool isReversed = false;
    std::vector<TerrainPrefabSaveData> saved;
    if (!RouteSaveData::Instance()->TryGetTerrainGenSaveData(source, destination, isReversed, saved)) {
        return false;
    }
    Log::Info(Format("[TerrainRouteGenerator/GenerateTerrainGenData]: Loading route from save data for source: {0} and "
                     "destination: {1}, isReversed: {2}",
                     source, destination, isReversed));
    // The first tile that cannot be restored rejects the whole route. The caller must then discard
    // what is already in the list.
    for (const TerrainPrefabSaveData& tile : saved) {
        if (!TryLoadTile(tile, route.emplace_back())) {
            return false;
        }
    }
    // Riding back needs both steps. A stored chain of A (leaves Top), highway (Bottom to Top) and
    // B (enters Bottom) becomes B (leaves Bottom), highway (Top to Bottom) and A (enters Top).
    if (isReversed) {
        std::ranges::for_each(route, &TerrainGenData::SwapTerrainEntryExitDirections);
        std::ranges::reverse(route);
    }
    if (!route.empty()) {
        // Set after the reversal so that it marks the tile where this ride begins, which may be
        // the stored route's last. TryLoadTile does not restore the flag.
        route.front().loadTerrainInitially = true;
    }
    return !route.empty();
}

// Copies the stored values, then finds the prefab again by its id and the variant by its rotation.
// The connecting road types and the tile's own rest stop flag are not restored here.
bool TerrainRouteGenerator::TryLoadTile(const TerrainPrefabSaveData& saved, TerrainGenData& tile) const {
    tile.terrainID = saved.terrainID;
    tile.generatedTerrainID = saved.generatedTerrainID;
    tile.position = {saved.positionX, saved.positionY};
    tile.areaTypeData = saved.areaTypeData;
    tile.entryDirection = saved.entryDirection;
    tile.exitDirection = saved.exitDirection;
    tile.terrainType = saved.terrainType;
    Ref<TerrainPrefab> prefab;
    if (!_terrainPrefabInfo->TryGetTerrainPrefab(saved.terrainPrefabID, prefab)) {
        Log::Error("[TerrainRouteGenerator/TryLoadFromSaveData]: Could not find terrain prefab for ID " +
                   saved.terrainPrefabID);
        return false;
    }
    const TerrainPrefabVariants variants = prefab->InitializeTerrainPrefabData();
    const auto variant =
        std::ranges::find_if(variants, [&](const auto& each) { return each->rotation == saved.rotation; });
    if (variant == variants.end()) {
        Log::Error(
            Format("[TerrainRouteGenerator/TryLoadFromSaveData]: Could not find the terrain prefab data for ID : "
                   "{0} and rotation : {1}",
                   saved.terrainPrefabID, saved.rotation));
        return false;
    }
    // The shared pointer keeps this variant alive after the local list of variants is gone.
    tile.terrainPrefabData = *variant;
    // The tile may have lost roads since.
    const auto hasRoad = [&](Side side) {
        // The ends of a route have no entry or no exit, so None needs no road.
        return side == Side::None ||
               TerrainGenData::HasMergeData((*variant)->terrainMergeDatas, side, ConnectingRoadType::None);
    };
    return hasRoad(tile.entryDirection) && hasRoad(tile.exitDirection);
}

// --- New routes ---

bool TerrainRouteGenerator::TryGenerate(const Plan& plan) {
    // Both values start afresh for each route, because TryGetRandomNextOffset lowers the chance as
    // tiles are laid. Without this, one route would bend the next.
    _noOfTerrainsForBias = plan.noOfTerrains;
    _straightDirectionPriorityPercentCopy = _straightDirectionPriorityPercent;
    const std::string key = plan.path.front()->terrainID + "," + plan.path.back()->terrainID + ",";
    for (int index = 0; index < plan.noOfTerrains; ++index) {
        TerrainGenData tile;
        // The id joins both cities and the index: for cities A and B the third tile is "A,B,2".
        // Add builds its ids in the same form.
        tile.generatedTerrainID = key + std::to_string(index);
        if (index == 0) {
            BeginRoute(plan, tile);
        } else {
            const TerrainGenData& before = plan.tiles.back();
            // Neighbours share an edge, so leaving one tile at the top means entering the next
            // from the bottom, one cell further on.
            tile.entryDirection = Helper::GetOppositeDirection(before.exitDirection);
            tile.position = before.position + Helper::GetDirectionVector2Int(before.exitDirection);
            if (index == plan.noOfTerrains - 1) {
                EndRoute(plan, tile);
            } else if (!LayHighway(plan, index, tile)) {
                // The tiles laid so far stay in the list, and the caller has to clear or replace
                // them.
                return false;
            }
        }
        // A rest stop index of -1 matches no tile, so the route then gets none.
        tile.hasRestStop = index == plan.restStop;
        plan.tiles.push_back(std::move(tile));
    }
    // States come before tiles, because AddTiles hands each tile's area to the search for
    // landscapes.
    AddStates(plan);
    AddTiles(plan);
    std::string texts;
    for (const TerrainGenData& tile : plan.tiles) {
        texts += (texts.empty() ? "" : "\n") + tile.ToString();
    }
    Log::Info("generated terrain gen data are " + texts);
    return true;
}

// Runs over the whole chain once its sides and areas are settled. No other step of TryGenerate
// sets `terrainPrefabData`.
void TerrainRouteGenerator::AddTiles(const Plan& plan) const {
    std::vector<GOInputGeneratorInitalizationData> places;
    for (const TerrainGenData& tile : plan.tiles) {
        places.push_back({tile.generatedTerrainID, tile.areaTypeData, tile.terrainType});
    }
    ChooseTiles(plan.tiles, FindLandscapes(places, *_regionSO, ResourceTableInfo::Get(), EnvironmentPresetInfo::Get()),
                _terrainPrefabInfo->GetAllTerrainPrefabData());
}

void TerrainRouteGenerator::BeginRoute(const Plan& plan, TerrainGenData& tile) const {
    const TerrainItem& place = *plan.path.front();
    tile.terrainID = place.terrainID;
    tile.terrainType = place.terrainType;
    tile.areaTypeData = GetArea(place);
    tile.loadTerrainInitially = true;
    // Nothing is laid yet, so any side will do and no collision check is needed.
    tile.exitDirection = foundation::ExtensionMethods::GetRandomElement(_allMergeDirections);
    if (plan.useConnectingHighwayLogic) {
        tile.exitConnectingType = ConnectingRoadType::ConnectingHighway;
    }
}

// TryGenerate has already set the entry and the cell from the tile before. No exit is chosen, as
// the route stops here.
void TerrainRouteGenerator::EndRoute(const Plan& plan, TerrainGenData& tile) {
    const TerrainItem& place = *plan.path.back();
    tile.terrainID = place.terrainID;
    tile.terrainType = place.terrainType;
    tile.areaTypeData = GetArea(place);
    if (plan.useConnectingHighwayLogic) {
        tile.entyConnectingType = ConnectingRoadType::ConnectingHighway;
    }
}

// For which place between the two cities a highway tile stands.
static int GetPlaceOnPath(int index, int placeCount) {
    // Spreads the highway tiles over the places between the two ends. With 5 places, index 1 gives
    // 1/4 * 2 + 1 = 1.5 and so place 1, indices 2 and 3 give place 2, index 4 gives place 3, and
    // index 5 starts again at place 1. With 3 places it is always the middle one.
    const float place = static_cast<float>(index % placeCount) / static_cast<float>(placeCount - 1) *
                            static_cast<float>(placeCount - 3) +
                        1.0f;
    return place < 1.0f ? 1 : std::min(static_cast<int>(place), placeCount - 2);
}

// Picks sides at random until one leads clear of the tiles already laid. It fails once no usable
// side is left.
bool TerrainRouteGenerator::LayHighway(const Plan& plan, int index, TerrainGenData& tile) {
    const int last = plan.noOfTerrains - 2;
    const int place = GetPlaceOnPath(index, static_cast<int>(plan.path.size()));
    tile.terrainType = TerrainType::Highway;
    tile.terrainID = plan.path[static_cast<std::size_t>(place)]->terrainID;
    std::vector<Side> usableSides = _allMergeDirections;
    if (plan.useConnectingHighwayLogic) {
        const auto getType = [](bool isAtCity) {
            return isAtCity ? ConnectingRoadType::ConnectingHighway : ConnectingRoadType::FourLane;
        };
        // Only the side that faces a city is a connecting highway. In a route of 5 tiles, tile 1
        // enters by ConnectingHighway and leaves by FourLane, tile 2 has FourLane on both sides,
        // and tile 3 leaves by ConnectingHighway.
        tile.exitConnectingType = getType(index == last);
        tile.entyConnectingType = getType(index == 1);
        // Taking out the straight side forces a turn next to each city. With 3 tiles the single
        // highway tile touches both cities and may still run straight.
        if (plan.noOfTerrains >= 4 && (index == 1 || index == last)) {
            std::erase(usableSides, Helper::GetOppositeDirection(tile.entryDirection));
        }
    }
    Side side = Side::None;
    // Each call removes the side it returns, so the loop ends after at most three tries.
    while (TryGetRandomNextOffset(tile.entryDirection, usableSides, side)) {
        if (!IsColliding(tile.position, Helper::GetDirectionVector2Int(side), plan.noOfTerrains, plan.tiles)) {
            tile.exitDirection = side;
            return true;
        }
    }
    Log::Error("[TerrainRouteGenerator/GenerateTerrainGenData]: Random exit not chosen!");
    return false;
}

// Takes the side out of the usable ones.
bool TerrainRouteGenerator::TryGetRandomNextOffset(Side entry, std::vector<Side>& usableSides, Side& side) {
    // The entry side leads back into the tile before, so it is never offered as an exit.
    std::erase(usableSides, entry);
    if (usableSides.empty()) {
        return false;
    }
    const Side straight = Helper::GetOppositeDirection(entry);
    const bool isStraightUsable = std::ranges::find(usableSides, straight) != usableSides.end();
    // The order of these conditions matters: a random number is drawn only when going straight is
    // possible. Drawing it in other cases would shift all later choices, and Foresee has to arrive
    // at the same ones as the ride.
    if (_straightDirectionPriorityPercentCopy > 0.0f && isStraightUsable &&
        engine::Random::Shared().Value() < _straightDirectionPriorityPercentCopy) {
        side = straight;
        // With 5 tiles the chance falls from 0.6 to about 0.4, then 0.2. It falls as soon as
        // straight is picked here, even if LayHighway then rejects that side as colliding.
        _straightDirectionPriorityPercentCopy -=
            _noOfTerrainsForBias < 1 ? 0.0f : 1.0f / static_cast<float>(_noOfTerrainsForBias);
    } else {
        // Straight is still among the candidates if it was usable, so the real chance of it is
        // higher than the percentage.
        side = foundation::ExtensionMethods::GetRandomElement(usableSides);
    }
    std::erase(usableSides, Side(side));
    return true;
}

// Whether the rest of the route would run into itself by going straight on from here.
bool TerrainRouteGenerator::IsColliding(TerrainCell position, TerrainCell step, int noOfTerrains,
                                        std::span<const TerrainGenData> laid) {
    // Checks this tile's cell and one for each tile still to come: with 5 tiles and 2 laid, that
    // is 3 cells. Since the whole straight run was free when a side was accepted, the next highway
    // tile can still go straight on, unless it is forced to turn.
    for (int ahead = 0; ahead < noOfTerrains - static_cast<int>(laid.size()); ++ahead) {
        if (std::ranges::find(laid, position + step * ahead, &TerrainGenData::position) != laid.end()) {
            return true;
        }
    }
    return false;
}

// Highways lie in the states of the cities on the way, each for the same length.
void TerrainRouteGenerator::AddStates(const Plan& plan) const {
    std::vector<AreaTypeData> states;
    for (const Ref<TerrainItem>& place : plan.path) {
        if (place->IsCity() && place->GetComponent<AreaTypeItem>()) {
            std::ranges::copy_if(_regionSO->GetAreas(GetArea(*place)), std::back_inserter(states),
                                 [](const AreaTypeData& area) { return area.areaType == AreaType::State; });
        }
    }
    // With 10 tiles and 2 states each state gets 5: tiles 0 to 4 take the first and 5 to 9 the
    // second. The cities count towards the length although they keep their own area.
    const std::size_t lengthOfEach = states.empty() ? 0 : plan.tiles.size() / states.size();
    std::size_t length = 0;
    std::size_t state = 0;
    for (std::size_t index = 0; index < plan.tiles.size(); ++index) {
        if (++length > lengthOfEach) {
            length = 0;
            // Tiles left over by the division stay in the last state. With no states the upper
            // bound is 0, as subtracting 1 from an unsigned 0 would wrap round.
            state = std::min(state + 1, states.size() - (states.empty() ? 0 : 1));
        }
        TerrainGenData& tile = plan.tiles[index];
        if (!TerrainItem::IsCity(tile.terrainType) && !states.empty()) {
            tile.areaTypeData = states[state];
        }
        // This is only a warning; the route is kept and its tiles are still chosen.
        if (tile.areaTypeData == AreaTypeData()) {
            Log::Warning(Format("[TerrainRouteGenerator/GenerateTerrainGenData]: areatype data not set for terrain gen "
                                "data at index {0}",
                                index));
        }
    }
}

// --- About routes ---

TerrainRouteGenerator::Places TerrainRouteGenerator::GetPlaces(const NodePath& path, const RouteInfo& map) {
    // Keeps the order of the path and skips null nodes. The result may hold fewer than two places,
    // which TryGenerateTerrainGenData answers with InputPathError.
    Places places;
    for (const Ref<NodeItem>& node : path) {
        if (Ref<TerrainItem> place; node && map.TryGetTerrainItem(*node, place)) {
            places.push_back(place);
        }
    }
    return places;
}

bool TerrainRouteGenerator::HasRoomForRestStop(const Route& route) {
    // The size check comes first, because the range without both ends is not valid for an empty
    // route. It asks the prefab data rather than the tile's own flag, which loading does not
    // restore.
    return route.size() > 2 && std::any_of(route.begin() + 1, route.end() - 1, [](const TerrainGenData& tile) {
               return tile.terrainPrefabData && tile.terrainPrefabData->hasRestStop;
           });
}

int TerrainRouteGenerator::GetRestStopIndex(int noOfTerrains) {
    // Gives the middle tile, or the one before the middle when the count is even: 5 gives 2, 4
    // gives 1, and 3 gives 1. From 3 tiles on, it never falls on a city at either end.
    const int index = noOfTerrains < 3 ? -1 : (noOfTerrains + 1) / 2 - 1;
    Log::Info(Format("[TerrainRouteGenerator/TryGenerate]: rest stop will be at index {0}", index));
    return index;
}

TerrainRouteGenerator::Route TerrainRouteGenerator::GetDefaultTerrainGenData() const {
    Route route = _defaultTerrainGenData;
    if (!route.empty()) {
        // Set on the copy only, since Add leaves the flag unset in the stored default tiles.
        route.front().loadTerrainInitially = true;
    }
    return route;
}

// True means that something is wrong. A wrong count or missing prefab data ends the check at once,
// while wrong terrain types are gathered so that one call logs them all.
bool TerrainRouteGenerator::CheckValidityAndLogErrorsIfAny(const Route& route, int noOfTerrains,
                                                           bool checkNoOfTerrrains) {
    bool isWrong = false;
    const auto report = [&isWrong](const std::string& error) {
        Log::Error("[TerrainRouteGenerator/GenerateTerrainGenData]: " + error);
        isWrong = true;
    };
    if (checkNoOfTerrrains && static_cast<int>(route.size()) != noOfTerrains) {
        report("terrain gen data list count does not match noOfTerrains!");
        return true;
    }
    for (std::size_t index = 0; index < route.size(); ++index) {
        const TerrainGenData& tile = route[index];
        if (!tile.terrainPrefabData) {
            report(Format("Null is present at index : {0}", index));
            return true;
        }
        const bool isEnd = index == 0 || index + 1 == route.size();
        if (isEnd && !TerrainItem::IsCity(tile.terrainType)) {
            report(tile.generatedTerrainID + " must be terrain type of city!");
        } else if (!isEnd && tile.terrainType != TerrainType::Highway) {
            report(tile.generatedTerrainID + " must be terrain type of highway!");
        }
        if (tile.terrainType != tile.terrainPrefabData->terrainType) {
            report(tile.generatedTerrainID + "'s terrain type is not matching with it's terrain prefab type!");
        }
    }
    return isWrong;
}

// The pointer leads into the kept route, so it must not be held across the next call of
// TryGenerateTerrainGenData, which replaces that route.
const TerrainGenData* TerrainRouteGenerator::TryGetTerrainGenData(std::string_view generatedTerrainID) const {
    const auto tile = std::ranges::find(_terrainGenData, generatedTerrainID, &TerrainGenData::generatedTerrainID);
    return _errorCode != Code::None || tile == _terrainGenData.end() ? nullptr : &*tile;
}

// Several highway tiles can carry the id of the same place, and the first of them is the one
// reported. The index is -1 whenever the answer is false.
bool TerrainRouteGenerator::TryGetTerrainIndexInRoute(std::string_view terrainID, int& index) const {
    const auto tile = std::ranges::find(_terrainGenData, terrainID, &TerrainGenData::terrainID);
    const bool isKnown = _errorCode == Code::None && !terrainID.empty() && tile != _terrainGenData.end();
    index = isKnown ? static_cast<int>(tile - _terrainGenData.begin()) : -1;
    return isKnown;
}

} // namespace world
