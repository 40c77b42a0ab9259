#pragma once
// TerrainGate: lets the tile loader go on only when the ride has finished with what came or went last, and holds the
// ride when the road ahead isn't there yet. A gate that stays shut is opened by force after a while, and says why.

#include "game/gameflow/ride/RideSystem.h"
#include "game/world/streaming/RouteGenTerrainLoader.h"

#include <set>
#include <string>

namespace gameflow {

class TerrainGate : public RideSystem, public world::ITerrainLoadControl {
    COMPONENT(TerrainGate, RideSystem)

public:
    // Real seconds, as they also pass while the world is held.
    float _gateStallSeconds = 15.0f;
    float _streamHoldStallSeconds = 12.0f;
    float _loadFreezeGraceSeconds = 2.0f;
    float _streamHoldMeters = 80.0f; // from the end of the road at which the ride is held
    FIELDS(_gateStallSeconds, _streamHoldStallSeconds, _loadFreezeGraceSeconds, _streamHoldMeters)

    // From here on tiles come and go with the bus.
    void BeginTerrainStreaming();

    bool AllowTerrainLoadOperations() override { return _allowTerrainLoadOperations; }
    void CloseTerrainLoadGate(const std::string& generatedTerrainID);
    void ArmTerrainLoadGate(const std::string& reason); // opens it
    void NotifyTerrainAssemblyComplete(const std::string& generatedTerrainID);
    // While roads are being joined, finished tiles wait.
    void NotifyMergeStarted() { _mergeInFlight = true; }
    void NotifyMergeComplete();

protected:
    void Bind() override;
    void Unbind() override;
    void Tick() override;

private:
    friend struct TestAccess;

    void HandleTerrainLoaded(world::AssignedTerrainInfo& info, world::TerrainRoot& root);
    void HandleTerrainUnloaded(world::AssignedTerrainInfo& info, world::TerrainRoot& root);
    void HandleAssemblyAborted(const std::string& what) { ArmTerrainLoadGate("assembly aborted: " + what); }
    void HandleTerrainLoading();
    void HandleTerrainLoadingCompleted();
    engine::Routine RearmAfterUnload(std::string generatedTerrainID);
    void TryArmPendingTerrains();

    void TickTerrainGateWatchdog();
    void TickTerrainStreaming();
    bool NextTerrainMissingAhead() const;
    void TickStreamHoldWatchdog(bool hold);
    void TickTerrainLoadFreezeWatchdog(bool isAnySceneLoading);

    engine::Ref<world::RouteGenTerrainLoader> _loader;
    bool _allowTerrainLoadOperations = true;
    double _gateClosedAt = 0.0;
    std::string _gateClosedForTerrainID;
    std::set<std::string> _armPending; // finished tiles that wait for a merge
    bool _mergeInFlight = false;
    bool _boundsCheckingStarted = false;
    bool _heldForStream = false;
    double _streamHoldStartedAt = 0.0;
    bool _streamHoldReported = false;
    double _frozenForTerrainLoadAt = 0.0;
};

} // namespace gameflow
