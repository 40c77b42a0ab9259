#pragma once
// WayOut: how a bus gets on that touches something, or stands so close before it that it can't steer by: first
// backwards, then past it and into its lane again.
//
//   WayOut way(bus, lane);                          // standing
//   while (way.IsSearching()) { way.Search(); }     // a little in each frame
//   if (way.IsFound()) { BackUp(way.GetBackway()); Follow(way.GetCourse()); }

#include "engine/scene/SceneObject.h"
#include "game/ai_vehicles/brain/TightSpace.h"

#include <vector>

namespace world {
struct BusMeasures;
}

namespace gameflow {

class WayOut {
public:
    // Its lane, from behind all places to which it may back off. Who has tried in vain backs off in any case.
    WayOut(const engine::SceneObject& bus, std::vector<engine::Vector3> lane, bool hasToBackUp);

    bool IsSearching() const { return _search.IsSearching(); }
    void Search();
    bool IsFound() const { return !_search.GetPoses().empty(); }

    float GetBackway() const; // metres, straight back
    bool HasBackedUp() const; // it stands where that ends
    // Of the front axle from there on: into the lane, and along that. It begins behind the bus, as straight as that
    // stands.
    std::vector<engine::Vector3> GetCourse() const;
    float GetLength() const; // metres of it, to the lane

    // Metres before a bus on that course until it would touch somebody.
    float FindRoom() const;
    float FindRoomAmongOthers() const; // the same for those who drive and walk

private:
    static constexpr float lead = 25.0f; // metres of the course that lie behind the bus

    using Pose = ai_vehicles::TightWay::Pose;
    using View = ai_vehicles::TightWay::View;

    Pose GetPose() const;
    Pose StandHere();
    float FindGoal() const;
    View Look(const Pose& pose);
    float FindRoomAsSteered() const;

    const engine::SceneObject& _bus;
    const world::BusMeasures& _measures;
    std::vector<engine::Vector3> _lane;
    ai_vehicles::TightSpace _space;
    float _goal = 0.0f; // metres along the lane
    ai_vehicles::TightWay _search;
};

} // namespace gameflow
