/*
 * Keeps the streaming of terrain tiles in step with the ride. A tile that was loaded or unloaded
 * shuts a gate; after a load it opens when the assembly is reported and no merge is in flight,
 * after an unload when a short wait is over. Apart from that gate, the ride itself is held while a
 * tile loads, or when the bus nears an edge with no tile behind it. BeginTerrainStreaming has to
 * succeed before Tick does anything; from then on Tick also runs three watchdogs, which measure in
 * real time because the ride's own time may be held.
 */
#include "game/gameflow/ride/TerrainGate.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/CheckPointSystem.h"
#include "game/gameflow/ride/DestinationSystem.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/gameflow/ride/RideRoute.h"
#include "game/gameflow/ride/RideTime.h"
#include "game/gameflow/ride/SceneAssetSystem.h"
#include "game/world/roads/RoadSetConnector.h"
#include "game/world/streaming/RouteAvaialablityTracker.h"

#include <algorithm>
#include <cmath>

using namespace engine;
using foundation::GameDebug;
using world::AdditiveLoadSceneState;
using world::AssignedTerrainInfo;
using world::BoundsAndTerrainInfo;
using world::TerrainRoot;

namespace gameflow {

COMPONENT_CODE(TerrainGate)

void TerrainGate::Bind() {
    GetRide().assets->OnAssembled.Add(this, &TerrainGate::NotifyTerrainAssemblyComplete);
    GetRide().assets->OnAborted.Add(this, &TerrainGate::HandleAssemblyAborted);
    _loader = GetRide().route->_routeGenTerrainLoader;
    if (!_loader) {
        return; // the boot says so
    }
    _loader->OnTerrainLoad.Add(this, &TerrainGate::HandleTerrainLoaded);
    _loader->OnTerrainUnload.Add(this, &TerrainGate::HandleTerrainUnloaded);
    _loader->OnTerrainLoading.Add(this, &TerrainGate::HandleTerrainLoading);
    _loader->OnTerrainLoadingCompleted.Add(this, &TerrainGate::HandleTerrainLoadingCompleted);
}

void TerrainGate::Unbind() {
    GetRide().assets->OnAssembled.Remove(this, &TerrainGate::NotifyTerrainAssemblyComplete);
    GetRide().assets->OnAborted.Remove(this, &TerrainGate::HandleAssemblyAborted);
    if (!_loader) {
        return;
    }
    _loader->OnTerrainLoad.Remove(this, &TerrainGate::HandleTerrainLoaded);
    _loader->OnTerrainUnload.Remove(this, &TerrainGate::HandleTerrainUnloaded);
    _loader->OnTerrainLoading.Remove(this, &TerrainGate::HandleTerrainLoading);
    _loader->OnTerrainLoadingCompleted.Remove(this, &TerrainGate::HandleTerrainLoadingCompleted);
    _loader = {};
}

void TerrainGate::Tick() {
    if (_boundsCheckingStarted && _loader) {
        TickTerrainGateWatchdog();
        TickTerrainStreaming();
    }
}

void TerrainGate::BeginTerrainStreaming() {
    if (_boundsCheckingStarted) {
        return;
    }
    // The flag below is still unset when this fails, so the call can be made again once there is a
    // serializer.
    if (!GetRide().checkPoints->GetSerializer()) {
        GetRide().Fail("BeginTerrainStreaming before InitializeCheckPointForRun — the loader has no "
                       "IPlayerPositionHelper.");
        return;
    }
    _loader->StartCheckingForBoundsIntersection();
    _boundsCheckingStarted = true;
}

// --- The gate ---

void TerrainGate::CloseTerrainLoadGate(const std::string& generatedTerrainID) {
    // The newest tile takes over the time and the id. If A shuts the gate at 10 s and B at 12 s,
    // the watchdog counts from 12 s, and a wait in RearmAfterUnload for A no longer matches.
    _allowTerrainLoadOperations = false;
    _gateClosedAt = Time::GetRealNow();
    _gateClosedForTerrainID = generatedTerrainID;
}

void TerrainGate::ArmTerrainLoadGate(const std::string& reason) {
    if (_allowTerrainLoadOperations) {
        return;
    }
    _allowTerrainLoadOperations = true;
    if (GetRide()._logPhaseChanges) {
        GameDebug::Log(Format("[GameManager] Terrain gate armed after {0:0.00}s (closed for '{1}'): {2}",
                              Time::GetRealNow() - _gateClosedAt, _gateClosedForTerrainID, reason));
    }
}

void TerrainGate::NotifyTerrainAssemblyComplete(const std::string& generatedTerrainID) {
    // The id waits in the set while a merge is in flight, and NotifyMergeComplete tries again.
    // Whichever of the two calls comes last arms the gate.
    _armPending.insert(generatedTerrainID);
    TryArmPendingTerrains();
}

void TerrainGate::NotifyMergeComplete() {
    _mergeInFlight = false;
    TryArmPendingTerrains();
}

void TerrainGate::TryArmPendingTerrains() {
    if (_mergeInFlight || _armPending.empty()) {
        return;
    }
    std::string ids;
    // exchange empties the set as it is read, so an id isn't used for a second arming. Ids that
    // piled up during a merge share one, and the reason lists them with commas between.
    for (const std::string& id : std::exchange(_armPending, {})) {
        ids += (ids.empty() ? "" : ",") + id;
    }
    ArmTerrainLoadGate("assembly complete for '" + ids + "'");
}

// --- What the loader reports ---

void TerrainGate::HandleTerrainLoaded(AssignedTerrainInfo& info, TerrainRoot& root) {
    const std::string id = info.generatedTerrainID;
    // Shut before the work begins. When all goes well nothing below opens it again; that is left
    // to the report that the assembly is complete.
    CloseTerrainLoadGate(id);
    const Ref<world::RoadSetData> roads = root.GetComponent<world::RoadSetData>();
    if (!roads) {
        // No assembly is begun for such a tile, and this branch leaves the gate shut. If nothing
        // else arms it, the watchdog does after _gateStallSeconds.
        GetRide().assets->ReportAssemblyAbort("Terrain '" + id + "' loaded with no RoadSetData on its TerrainRoot.");
        return;
    }
    try {
        GetRide().route->_roadSetConnector->AddRoadSet(*roads);
        roads->UpdatePositions();
        GetRide().route->_routeAvaialablityTracker->RegisterRouteAsLoaded(id);
        GetRide().assets->BeginSceneAssetAssembly(*roads, info);
    } catch (const std::exception& error) {
        GetRide().Degrade(Format("Terrain '{0}' load handling threw: {1}", id, error.what()));
        // After a throw there may be no assembly whose end could open the gate, so it is armed
        // here instead of waiting for the watchdog.
        ArmTerrainLoadGate("load handler threw");
        return;
    }
    GetRide().destination->RefreshRouteGates();
}

void TerrainGate::HandleTerrainUnloaded(AssignedTerrainInfo& info, TerrainRoot& root) {
    const std::string id = info.generatedTerrainID;
    CloseTerrainLoadGate(id);
    try {
        GetRide().route->_routeAvaialablityTracker->UnregisterRouteAsLoaded(id);
        if (const Ref<world::RoadSetData> roads = root.GetComponent<world::RoadSetData>()) {
            GetRide().route->_roadSetConnector->RemoveRoadSet(*roads);
        }
        GetRide().assets->ReleaseSceneAssetsFor(id);
        GetRide().destination->RefreshRouteGates();
    } catch (const std::exception& error) {
        GetRide().Degrade(Format("Terrain '{0}' unload teardown threw: {1}", id, error.what()));
    }
    // Stands outside the try, so that TileGone is called and the gate is armed again even when the
    // teardown threw.
    GetRide().TileGone(info, root);
    StartRoutine(RearmAfterUnload(id));
}

// Unless it was shut again meanwhile, for a tile that is still being put together.
Routine TerrainGate::RearmAfterUnload(std::string generatedTerrainID) {
    co_await RealSeconds(0.5);
    // Say A is unloaded at 10.0 s and B is loaded at 10.3 s: at 10.5 s the id is B's, so A's
    // routine leaves the gate shut for B. The id is taken by value because the routine outlives
    // the call that started it.
    if (_gateClosedForTerrainID == generatedTerrainID) {
        ArmTerrainLoadGate("unload teardown complete");
    }
}

// The first tile comes while time runs.
void TerrainGate::HandleTerrainLoading() {
    if (GetRide().GetPhase() >= BootPhase::FirstTerrain) {
        GetRide().time->Hold(TimeHold::LoadingTile);
        _frozenForTerrainLoadAt = Time::GetRealNow();
    }
}

void TerrainGate::HandleTerrainLoadingCompleted() { GetRide().time->Release(TimeHold::LoadingTile); }

// --- What must not last ---

void TerrainGate::TickTerrainGateWatchdog() {
    if (_allowTerrainLoadOperations || Time::GetRealNow() - _gateClosedAt < _gateStallSeconds) {
        return;
    }
    Log::Error(
        Format("[GameManager] Terrain streaming gate closed for {0:0}s on '{1}'. Its scene assets never finished "
               "placing. Force-arming.",
               _gateStallSeconds, _gateClosedForTerrainID));
    // A merge whose end was never reported would go on holding back later tiles in
    // TryArmPendingTerrains, so what is left of it is dropped too.
    _armPending.clear();
    _mergeInFlight = false;
    ArmTerrainLoadGate("watchdog");
}

void TerrainGate::TickTerrainStreaming() {
    const bool isAnySceneLoading =
        std::ranges::any_of(_loader->GetBoundsAndTerrainInfos(), [](const BoundsAndTerrainInfo& tile) {
            return tile.additiveSceneBounds->GetState() == AdditiveLoadSceneState::Loading;
        });
    const bool hold = NextTerrainMissingAhead();
    // Set anew in each Tick, so the hold ends as soon as the tile is there. The block below acts
    // on changes alone, which keeps the start time fixed while a hold lasts.
    GetRide().time->SetHold(TimeHold::MissingTile, hold);
    if (hold != _heldForStream) {
        _heldForStream = hold;
        _streamHoldStartedAt = Time::GetRealNow();
        GameDebug::Log(hold ? "[GameManager] Holding the ride: next terrain not loaded at the road's edge."
                            : "[GameManager] Next terrain in; ride released.");
    }
    TickStreamHoldWatchdog(hold);
    TickTerrainLoadFreezeWatchdog(isAnySceneLoading);
}

bool TerrainGate::NextTerrainMissingAhead() const {
    const BootPhase phase = GetRide().GetPhase();
    const Ref<SceneObject> bus = GetRide().bus->TruckTransform;
    if ((phase != BootPhase::Gameplay && phase != BootPhase::Ready) || !bus) {
        return false;
    }
    const std::vector<BoundsAndTerrainInfo>& tiles = _loader->GetBoundsAndTerrainInfos();
    const int index = GetRide().checkPoints->GetTerrainIDIndex();
    // Without a valid index, or on the last tile, there is nothing to wait for: with 5 tiles,
    // index 4 gives 5 >= 5 and the bus drives on.
    if (index < 0 || index + 1 >= std::ssize(tiles)) {
        return false;
    }
    const auto current = static_cast<std::size_t>(index);
    const AssignedTerrainInfo& tile = *tiles[current].assignedTerrainInfo;
    if (tiles[current + 1].additiveSceneBounds->GetState() == AdditiveLoadSceneState::Loaded ||
        tile.exitDirection == world::TerrainMergeDirection::None) {
        return false;
    }
    const Vector3 wayOut = world::TerrainMergeDirectionsHelper::GetDirectionVector(tile.exitDirection);
    constexpr float toEdge = 0.5f * world::TerrainPrefab::TERRAIN_SIZE;
    const Vector3 place = bus->GetPosition() - tile.GetObject().GetPosition();
    // Splits the bus's offset from the tile into a part along the exit and a part beside it; these
    // are metres only if wayOut has length one. Supposing toEdge is 250 and _streamHoldMeters 40,
    // the ride is held between 210 m and 290 m along the exit, provided the part beside it is
    // under 250 m.
    const float driven = Dot(place, wayOut);
    const Vector3 aside = place - wayOut * driven;
    // For a bus that was thrown far off no tile comes: it has to be put back, and that takes time.
    const bool isNearTile = std::hypot(aside.x, aside.z) < toEdge && driven < toEdge + _streamHoldMeters;
    return isNearTile && toEdge - driven < _streamHoldMeters;
}

// Reports a hold that lasts too long, once per hold. It doesn't lift it, as there is still no tile
// to drive onto.
void TerrainGate::TickStreamHoldWatchdog(bool hold) {
    if (!hold) {
        _streamHoldReported = false;
        return;
    }
    if (_streamHoldReported || Time::GetRealNow() - _streamHoldStartedAt < _streamHoldStallSeconds) {
        return;
    }
    _streamHoldReported = true;
    const std::vector<BoundsAndTerrainInfo>& tiles = _loader->GetBoundsAndTerrainInfos();
    // The hold was worked out in the same Tick, so the next index lies within tiles.
    const auto next = static_cast<std::size_t>(GetRide().checkPoints->GetTerrainIDIndex()) + 1;
    Log::Error(
        Format("[GameManager] Ride held for {0:0}s waiting on terrain. current tile={1}, next tile={2} state={3}, "
               "tiles={4}, load gate={5}.",
               _streamHoldStallSeconds, next - 1, next, ToText(tiles[next].additiveSceneBounds->GetState()),
               tiles.size(), _allowTerrainLoadOperations ? "OPEN" : "CLOSED on '" + _gateClosedForTerrainID + "'"));
}

void TerrainGate::TickTerrainLoadFreezeWatchdog(bool isAnySceneLoading) {
    const double frozenFor = Time::GetRealNow() - _frozenForTerrainLoadAt;
    // A long load isn't cut short: while any scene is loading nothing is released, however great
    // frozenFor is. The grace time counts from the start of the freeze, not from the end of the
    // last load.
    if (!GetRide().time->IsHeldFor(TimeHold::LoadingTile) || isAnySceneLoading || frozenFor < _loadFreezeGraceSeconds) {
        return;
    }
    Log::Error(Format("[GameManager] Time was frozen for a terrain stream-in {0:0.0}s ago and nothing is loading any "
                      "more — the loader never raised OnTerrainLoadingCompleted. Releasing the ride.",
                      frozenFor));
    HandleTerrainLoadingCompleted();
}

} // namespace gameflow
