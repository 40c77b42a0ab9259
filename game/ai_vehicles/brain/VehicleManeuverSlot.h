#pragma once
// VehicleManeuverSlot: does at most one longer manoeuvre at a time: a lane change, a pass, backing up, ... It asks the
// driver which of them are wanted; when several are, their order in the catalogue decides. What has begun isn't broken
// off for another one.

#include "game/ai_vehicles/brain/VehicleManeuverCatalog.h"

#include <vector>

namespace ai_vehicles {

class VehicleManeuverSlot {
public:
    VehicleManeuverSlot(VehicleContext& vehicle, engine::SceneObject& host);

    void Tick(float deltaTime);
    void ResetForSpawn(); // breaks off what it does

    bool IsBusy() const { return _current != nullptr; }
    // What it does, for those who watch; empty for nothing.
    std::string_view GetCurrentActionId() const;

private:
    struct Candidate {
        float score;
        std::size_t index;
    };

    void StopCurrent();
    void CollectCandidates(double now);

    foundation::AIContext _ctx;
    std::vector<std::unique_ptr<VehicleManeuver>> _actions;
    std::vector<double> _lastUsed; // on the game's clock: when each ended or failed to start
    VehicleManeuver* _current = nullptr;
    std::size_t _currentIndex = 0;
    std::vector<Candidate> _candidates;
};

} // namespace ai_vehicles
