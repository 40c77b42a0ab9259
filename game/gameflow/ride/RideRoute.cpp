/*
 * Turns the job's route data into a list of tiles and hands it to the terrain loader.
 * ResolveRouteAndStartStreaming leads: ChooseRoute generates a route or takes the curated one,
 * with the generator's default list as the fallback for both, then TryInitializeRoute settles the
 * destination and the one tile to begin on. The steps share the game data's playableRouteData, and
 * some write to it: the default list replaces source, destination and number of tiles, and
 * ChooseYards replaces the building ids. Degrade marks a problem that the ride goes on with, Fail
 * one that leaves nothing to stream.
 */
#include "game/gameflow/ride/RideRoute.h"

#include "engine/core/Format.h"
#include "engine/core/SharedSeed.h"
#include "engine/core/StableHash.h"
#include "engine/scene/Scene.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/gameflow/GameData.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/RideStart.h"
#include "game/jobs/generation/JobWays.h"
#include "game/world/ids/ZelIdShims.h"
#include "game/world/map/RouteInfo.h"
#include "game/world/roads/RoadSetConnector.h"
#include "game/world/routes/RouteSaveData.h"
#include "game/world/routes/TerrainRouteGenerator.h"
#include "game/world/streaming/RouteAvaialablityTracker.h"
#include "game/world/streaming/RouteGenTerrainLoader.h"
#include "game/world/tiles/TileTemplates.h"
#include "game/world/tiles/YardKinds.h"
#include "game/world/tiles/dressing/DressingModels.h"

#include <algorithm>
#include <cstdlib>
#include <optional>

using namespace engine;
using world::TerrainGenData;
using world::TerrainID;
using world::TerrainRouteGenErrorCode;

namespace gameflow {

COMPONENT_CODE(RideRoute)

void RideRoute::Bind() {
    if (!_routeGenTerrainLoader) {
        _routeGenTerrainLoader = Scenes::FindFirst<world::RouteGenTerrainLoader>(true);
    }
}

// A coroutine spread over many frames; the route lives in it until the end. The route info and the
// generator are initialised first, because ChooseRoute asks both of them.
Routine RideRoute::ResolveRouteAndStartStreaming(bool useSaveData, Ref<world::ITerrainLoadControl> gate) {
    GetRide().SetPhase(BootPhase::TerrainLoader);
    _routeInfo->Init();
    _terrainRouteGenerator->Init();
    co_await NextFrame();

    // Comes before the check of the bounds, so playableRouteData may already have been rewritten
    // when that check fails.
    Route route = ChooseRoute(useSaveData);
    if (!_cameraBounds) {
        GetRide().Fail("No CustomBounds target: nothing would ever be loaded.");
    } else if (TryInitializeRoute(route)) {
        // Listeners get the route only after TryInitializeRoute has left exactly one tile flagged
        // to load initially and the tracker knows the destination.
        OnResolved.Raise(route);
        GetRide().BeginStep("the tiles to be built", 30);
        co_await Until([] { return world::DressingModels::Prepare(); });
        world::DressingModels::Get();
        co_await NextFrame();
        // One tile for each frame, so that the work isn't done in a single long one.
        for (const TerrainGenData& tile : route) {
            _routeGenTerrainLoader->PrepareTile(tile);
            co_await NextFrame();
        }
        // After a few rides all are built: the next ones load faster and need no more memory.
        for (int others = 0; others < 3 && world::TileTemplates::PrepareAnotherScene(); ++others) {
            // At most three more scenes for each ride, a frame apart, and fewer once
            // PrepareAnotherScene returns false.
            co_await NextFrame();
        }
        GetRide().BeginStep("the first tile", 30);
        _routeGenTerrainLoader->Initialize(ChooseYards(route), gate);
    }
    // Reached on each path, also after a Fail, so being resolved doesn't mean that there is a
    // route to drive.
    MarkRouteResolved();
}

// A job may name none, or another kind of building: then any will do, and the ride goes by that one.
world::RouteGenTerrainInput RideRoute::ChooseYards(const Route& route) const {
    using world::ForecourtKind;
    // Not const: choose writes through this reference into the game data.
    PlayableRouteData& way = GetRide()._gameData->playableRouteData;
    // The id passed as wanted is overwritten with the building that was found, so later readers of
    // playableRouteData see the one that is used. The city serves as the number that
    // ChooseYardLook picks by, so stand and depot both go by the source city.
    const auto choose = [](ForecourtKind kind, world::ResourceID& wanted, world::TerrainID city) {
        wanted = world::ChooseYardLook(kind, wanted, static_cast<std::uint32_t>(city)).building;
        return wanted;
    };
    return {.target = _cameraBounds,
            .terrainGenDatas = route,
            .sourceYards = {choose(ForecourtKind::BusStand, way.sourceResourceID, way.source),
                            choose(ForecourtKind::Depot, way.spawnResourceID, way.source)},
            .destinationYards = {choose(ForecourtKind::BusStand, way.destinationResourceID, way.destination)}};
}

// Any load type but AutoGenerateOrLoadFromSaveData means the curated route. TryUseCuratedRoute
// fills in the reason when it returns false, and the default list takes it into its messages.
RideRoute::Route RideRoute::ChooseRoute(bool useSaveData) {
    const RouteLoadType loadType = GetRide()._gameData->playableRouteData.routeLoadTypeData.loadType;
    if (loadType == RouteLoadType::AutoGenerateOrLoadFromSaveData) {
        return ResolveGeneratedRoute(useSaveData);
    }
    Route route;
    std::string reason;
    return TryUseCuratedRoute(route, reason) ? route : GetDefaultTerrainGenData(reason);
}

// A stored route may be older than what the job asks for. The new one takes its place, so that whoever leaves on the
// way finds it again.
TerrainRouteGenErrorCode RideRoute::Generate(const world::RouteInfo::Places& places, bool useSaveData, Route& route) {
    const PlayableRouteData& wanted = GetRide()._gameData->playableRouteData;
    const bool needsRestStop = wanted.needToVisitRestStop;
    std::optional<SharedSeed> seed; // the same for a job each time: its card knows the way, too
    // The optional keeps the seed alive beyond this block until the method returns, so both
    // attempts below run under it. A ride without a job id sets none.
    if (const std::string& job = GetRide()._gameData->jobID; !job.empty()) {
        seed.emplace(StableHash(job));
    }
    // Writes into the caller's route on each call, so a second call replaces what the first one
    // left there.
    const auto generate = [&] {
        return _terrainRouteGenerator->TryGenerateTerrainGenData(places, wanted.noOfTerrains, route, useSaveData, false,
                                                                 needsRestStop);
    };
    const TerrainRouteGenErrorCode code = generate();
    // CheckValidityAndLogErrorsIfAny returns true when something is wrong, hence the negation. The
    // code is tested first, so a route from a failed attempt isn't examined.
    const auto isFit = [&] {
        return code == TerrainRouteGenErrorCode::None &&
               (!needsRestStop || world::TerrainRouteGenerator::HasRoomForRestStop(route)) &&
               !world::TerrainRouteGenerator::CheckValidityAndLogErrorsIfAny(route, wanted.noOfTerrains, true);
    };
    // Without save data there is no stored route to blame, so the first result stands, errors
    // included.
    if (!useSaveData || isFit()) {
        return code;
    }
    // The stored route is found by its two ends, so places must not be empty;
    // ResolveGeneratedRoute makes sure of two at least. Without forgetting it first, the second
    // attempt could be given the same route again. That second result isn't checked here but by
    // the caller.
    world::RouteSaveData::Instance()->ForgetRoute(places.front()->terrainID, places.back()->terrainID);
    return generate();
}

// Each way to fail ends in the default list, so the caller gets either a checked route or the
// default one, which may be empty.
RideRoute::Route RideRoute::ResolveGeneratedRoute(bool useSaveData) {
    const PlayableRouteData& wanted = GetRide()._gameData->playableRouteData;
    world::NodePath path;
    if (!_routeInfo->TryGetPathInstant(wanted.source, wanted.destination, path)) {
        GetRide().Degrade(Format("No route between {0} and {1}; falling back to the default terrain list.",
                                 ToText(wanted.source), ToText(wanted.destination)));
        return GetDefaultTerrainGenData("TryGetPathInstant failed");
    }
    const world::RouteInfo::Places places = world::TerrainRouteGenerator::GetPlaces(path, *_routeInfo);
    // Lost nodes are only reported: with 5 nodes and 4 places one is dropped, and the ride goes on
    // with the other 4.
    if (places.size() < path.size()) {
        GetRide().Degrade(Format("{0} route node(s) had no TerrainItem and were dropped before generation.",
                                 path.size() - places.size()));
    }
    // A route needs a place to start from and another to arrive at.
    if (places.size() < 2) {
        return GetDefaultTerrainGenData("fewer than two usable TerrainItems on the route");
    }

    Route route;
    const TerrainRouteGenErrorCode code = Generate(places, useSaveData, route);
    if (code != TerrainRouteGenErrorCode::None) {
        GetRide().Degrade(Format("Terrain route generation failed with {0}.", ToText(code)));
        return GetDefaultTerrainGenData(Format("generation error {0}", ToText(code)));
    }
    // Must come before the rest stop is assigned, since ApplyRestStopRequirementToGeneratedRoute
    // reads through terrainPrefabData without a test for null.
    const auto bare = std::ranges::find(route, nullptr, &TerrainGenData::terrainPrefabData);
    if (bare != route.end()) {
        GetRide().Degrade(Format("Generated route entry {0} ('{1}') has no terrainPrefabData.", bare - route.begin(),
                                 bare->terrainID));
        return GetDefaultTerrainGenData("generated route contained an entry with no prefab data");
    }
    ApplyRestStopRequirementToGeneratedRoute(route);
    // Checked after the rest stop flags have changed, so that the check sees the route as it will
    // be driven.
    if (world::TerrainRouteGenerator::CheckValidityAndLogErrorsIfAny(route, wanted.noOfTerrains, true)) {
        GetRide().Degrade("Generated route failed its own validity check.");
        return GetDefaultTerrainGenData("generated route failed validity");
    }
    return route;
}

// Jobs may lead over the tiles of a route made by hand between cities of their own: boards, shops and the ground are
// then those of the job's way.
void RideRoute::FitToCities(Route& route) {
    const PlayableRouteData& wanted = GetRide()._gameData->playableRouteData;
    world::NodePath path;
    Route planned;
    // The order matters: nothing is planned when both ends already fit, and the generator needs
    // the path that the second test fills in. If there is no path or the planning fails, the route
    // keeps its own cities. The plan is made without save data and without a rest stop, as only
    // its names and areas are wanted.
    if ((world::ZelIdShims::ToTerrainID(route.front().terrainID) == wanted.source &&
         world::ZelIdShims::ToTerrainID(route.back().terrainID) == wanted.destination) ||
        !_routeInfo->TryGetPathInstant(wanted.source, wanted.destination, path) ||
        _terrainRouteGenerator->TryGenerateTerrainGenData(world::TerrainRouteGenerator::GetPlaces(path, *_routeInfo),
                                                          wanted.noOfTerrains, planned, false, false,
                                                          false) != TerrainRouteGenErrorCode::None) {
        return;
    }
    // Both lists are walked by one index, so planned must be at least as long as route.
    // TryUseCuratedRoute has compared the route's length with noOfTerrains, which is also the
    // number asked of the generator. Prefabs and terrain types stay those of the handmade route.
    for (std::size_t i = 0; i < route.size(); ++i) {
        route[i].areaTypeData = planned[i].areaTypeData;
        route[i].generatedTerrainID = planned[i].generatedTerrainID;
        route[i].terrainID = planned[i].terrainID;
    }
}

bool RideRoute::TryUseCuratedRoute(Route& route, std::string& reason) {
    const PlayableRouteData& wanted = GetRide()._gameData->playableRouteData;
    // The entries are copied, so the ids and flags changed later belong to this ride's route.
    if (wanted.routeLoadTypeData.terrainGenData) {
        route = *wanted.routeLoadTypeData.terrainGenData;
    }
    // A missing list and an empty one both end here, since the route comes in empty.
    if (route.empty()) {
        reason = "curated route list was null or empty";
        GetRide().Degrade("Curated route (the shipping quick-job path) had no entries.");
        return false;
    }
    // The lengths must match exactly: 6 entries for a job of 5 tiles are refused, not cut.
    if (std::ssize(route) != wanted.noOfTerrains) {
        reason = Format("curated route had {0} entries, expected {1}", route.size(), wanted.noOfTerrains);
        GetRide().Degrade(Format("Curated route length {0} != noOfTerrains {1}.", route.size(), wanted.noOfTerrains));
        return false;
    }
    const auto malformed = std::ranges::find_if(route, [](const TerrainGenData& tile) {
        return !tile.terrainPrefabData || tile.terrainType == world::TerrainType::None ||
               tile.generatedTerrainID.empty();
    });
    if (malformed != route.end()) {
        const auto index = malformed - route.begin();
        reason = Format("curated route entry {0} was malformed", index);
        GetRide().Degrade(Format("Curated route entry {0} is malformed (null prefab data, TerrainType.None, or empty "
                                 "generatedTerrainID).",
                                 index));
        return false;
    }
    // Last, because it relies on the length and on a first and last entry, both tested above.
    FitToCities(route);
    return true;
}

// Bends the job to the list: playableRouteData takes over its ends and length, so that later steps
// such as FindDestination and GetDistance work with the tiles that are really there.
RideRoute::Route RideRoute::GetDefaultTerrainGenData(const std::string& reason) {
    Route route = _terrainRouteGenerator->GetDefaultTerrainGenData();
    // The empty route goes back to the caller, and TryInitializeRoute then stops the start. The
    // job's data stay as they were.
    if (route.empty()) {
        GetRide().Fail("No default terrain gen data authored on TerrainRouteGenerator (" + reason +
                       "); nothing can stream.");
        return route;
    }
    PlayableRouteData& ride = GetRide()._gameData->playableRouteData;
    // Kept for the comparison and the message, as the next lines overwrite both.
    const TerrainID oldSource = ride.source;
    const TerrainID oldDestination = ride.destination;
    ride.source = world::ZelIdShims::ToTerrainID(route.front().terrainID);
    ride.destination = world::ZelIdShims::ToTerrainID(route.back().terrainID);
    ride.noOfTerrains = static_cast<int>(route.size());
    if (ride.source != oldSource || ride.destination != oldDestination) {
        GetRide().Degrade(
            Format("Default terrain route substituted ({0}). Job route {1}->{2} was REPLACED by {3}->{4}; "
                   "every downstream reader of gameData.playableRouteData now describes a different trip.",
                   reason, ToText(oldSource), ToText(oldDestination), ToText(ride.source), ToText(ride.destination)));
    }
    return route;
}

// Exactly one tile keeps its rest stop when the job asks for one, else none does.
void RideRoute::ApplyRestStopRequirementToGeneratedRoute(Route& route) {
    // The first pass keeps the first suitable stop that the generator has set and clears the
    // others. Only if none was kept does a second pass put one where the prefab has room.
    const bool isNeeded = GetRide()._gameData->playableRouteData.needToVisitRestStop;
    const int count = static_cast<int>(route.size());
    TerrainGenData* chosen = nullptr;
    for (int i = 0; i < count; ++i) {
        TerrainGenData& tile = route[static_cast<std::size_t>(i)];
        // The first and last tile are left out, so a route of fewer than three tiles can't have a
        // rest stop.
        const bool isInside = i > 0 && i < count - 1;
        // The flag alone isn't enough: the prefab must have a rest stop, too.
        if (isNeeded && !chosen && isInside && tile.hasRestStop && tile.terrainPrefabData->hasRestStop) {
            chosen = &tile;
        } else {
            tile.hasRestStop = false;
        }
    }
    if (!isNeeded || chosen) {
        return;
    }
    int index = -1; // of the one nearest to the middle that has room for one
    for (int i = 1; i < count - 1; ++i) {
        const bool hasRoom = route[static_cast<std::size_t>(i)].terrainPrefabData->hasRestStop;
        // With 6 tiles the middle is 3: of tiles 1 and 4, at distances 2 and 1, tile 4 wins. Tiles
        // 2 and 4 are equally near, and the strict comparison keeps the earlier one, 2.
        if (hasRoom && (index < 0 || std::abs(i - count / 2) < std::abs(index - count / 2))) {
            index = i;
        }
    }
    // The job goes on without its stop as far as this method is concerned; the validity check that
    // follows has the last word.
    if (index < 0) {
        GetRide().Degrade("This job requires a rest stop, but the generated route contains no interior terrain prefab "
                          "with hasRestStop enabled.");
        return;
    }
    TerrainGenData& tile = route[static_cast<std::size_t>(index)];
    tile.hasRestStop = true;
    foundation::GameDebug::Log(Format("[GameManager/TerrainSystem] Assigned required rest stop to generated terrain "
                                      "{0} at index {1}.",
                                      tile.generatedTerrainID, index));
}

// False means that there is nothing to begin with, and the caller then neither raises OnResolved
// nor starts the loader.
bool RideRoute::TryInitializeRoute(Route& route) {
    if (route.empty()) {
        GetRide().Fail("Resolved route is empty; there is no destination.");
        return false;
    }
    int destination = FindDestination(route);
    if (destination < 0) {
        GetRide().Degrade(Format("Destination {0} is not in the resolved route; treating the last terrain ({1}) as the "
                                 "destination.",
                                 ToText(GetRide()._gameData->playableRouteData.destination), route.back().terrainID));
        destination = static_cast<int>(route.size()) - 1;
    }
    // FlagInitialTerrain runs first, as an argument, and its result is the number of flagged
    // tiles. The tracker comes after both, so it gets the route with the surplus flags cleared. It
    // is set up even when canBegin is false.
    const bool canBegin = TryPreflightInitialTerrain(route, FlagInitialTerrain(GetRide(), route));
    _routeAvaialablityTracker->Initialize(route, destination);
    return canBegin;
}

// Returns the index of the first match, or -1. The loop ends at the match, so unreadable ids
// behind it aren't counted: None, A, B with destination B gives index 2 and one unknown.
int RideRoute::FindDestination(const Route& route) {
    const TerrainID destination = GetRide()._gameData->playableRouteData.destination;
    int unknown = 0;
    int index = -1;
    for (std::size_t i = 0; i < route.size() && index < 0; ++i) {
        const TerrainID place = world::ZelIdShims::ToTerrainID(route[i].terrainID);
        unknown += place == TerrainID::None ? 1 : 0;
        // Without the second test, a destination of None would match the first unreadable id.
        index = place == destination && place != TerrainID::None ? static_cast<int>(i) : -1;
    }
    if (unknown > 0) {
        GetRide().Degrade(Format("{0} route entr(ies) had an unparseable terrainID and were skipped when locating the "
                                 "destination.",
                                 unknown));
    }
    return index;
}

// The ride begins on exactly one tile.
bool RideRoute::TryPreflightInitialTerrain(Route& route, int flaggedCount) {
    // Nothing can be repaired here, so the message lists the whole route beside what was looked
    // for.
    if (flaggedCount == 0) {
        std::string tiles;
        for (std::size_t i = 0; i < route.size(); ++i) {
            tiles += Format("\n  [{0}] terrainID='{1}' generatedTerrainID='{2}'", i, route[i].terrainID,
                            route[i].generatedTerrainID);
        }
        GetRide().Fail("No terrain is flagged to load initially, so nothing will ever stream and boot cannot finish. "
                       "Expected a match on " +
                       DescribeInitialTerrain(*GetRide()._gameData) + ". Resolved route:" + tiles);
        return false;
    }
    if (flaggedCount == 1) {
        return true;
    }
    std::string cleared;
    bool isFirst = true;
    for (TerrainGenData& tile : route) {
        // The exchange is reached only for flagged tiles and gives true just once, so the first of
        // them is skipped and keeps its flag. With tiles 0, 3 and 4 flagged, 3 and 4 are cleared
        // and named.
        if (!tile.loadTerrainInitially || std::exchange(isFirst, false)) {
            continue;
        }
        tile.loadTerrainInitially = false;
        cleared += (cleared.empty() ? "" : ", ") + tile.generatedTerrainID;
    }
    GetRide().Degrade(
        Format("{0} terrains were flagged to load initially; kept the first and cleared: {1}", flaggedCount, cleared));
    return true;
}

// In metres. The job's own distance wins when it is above zero; otherwise it is worked out from
// the ends and the number of tiles.
float RideRoute::GetDistance() const {
    const PlayableRouteData& ride = GetRide()._gameData->playableRouteData;
    return ride.totalDistance > 0.0f ? ride.totalDistance
                                     : jobs::JobWays::GetDistance(ride.source, ride.destination, ride.noOfTerrains);
}

// Scales metres driven on the tiles to kilometres of the job's distance. If 10 tiles were 200
// metres long each, a job of 12000 metres would give 12 / 2000 = 0.006, so the whole drive adds up
// to 12 km. An empty route counts as one tile, which avoids dividing by zero.
float RideRoute::GetKilometresPerMetre() const {
    const float drivenMetres = static_cast<float>(GetFullRoute().size()) * world::tileSize;
    return GetDistance() / 1000.0f / std::max(drivenMetres, world::tileSize);
}

// The tracker gets its route in TryInitializeRoute, so this and GetKilometresPerMetre depend on
// that having run.
const RideRoute::Route& RideRoute::GetFullRoute() const { return _routeAvaialablityTracker->GetFullRoute(); }

} // namespace gameflow
