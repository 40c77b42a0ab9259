#pragma once
// PathTraffic: for developers, "traffic.drive N": so many vehicles follow the lanes around the player's bus. They keep
// off whoever is ahead, but mind no signals. Those that fall behind are replaced by new ones farther away.

#include "game/ai_vehicles/PathFollowingDriver.h"

namespace ai_vehicles {

class PathTraffic : public engine::Component {
    COMPONENT(PathTraffic, Component)

public:
    int wantedCount = 0;
    FIELDS(wantedCount)

private:
    void EachFrame();
    void KeepDistances() const;
    void RemoveFarOnes();
    void AddVehicles(const traffic::IPathQueryService& roads);
    bool IsFree(engine::Vector3 place) const;

    std::vector<engine::Ref<PathFollowingDriver>> _drivers;
    float _untilNext = 0.0f; // seconds
    bool _isFull = false;    // once it was, nobody appears before the player's eyes
};

void AddPathTrafficCommand();

} // namespace ai_vehicles
