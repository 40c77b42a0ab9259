#pragma once
// BusWay: the way of a bus over the roads that are there, as waypoints of the road graph.

#include "engine/maths/Quaternion.h"
#include "engine/maths/Vector.h"

#include <vector>

namespace gameflow {

// The lane's waypoint that is nearest to a place; -1 when there is none within 30 m.
int FindLane(engine::Vector3 place);
// For whoever looks that way: one that leads on there, if there is any beside him. He may be overtaking on another.
int FindLane(engine::Vector3 place, engine::Vector3 forward);

// Of the nearest ones in both directions the one that leads to a place sooner: on the wrong carriageway, or across the
// median, the nearest lane of all tells nothing of the way ahead.
int FindLaneTowards(engine::Vector3 place, int destination);

// Whoever looks that way there is on a carriageway that leads the other way. A road without a median has his lane, too.
bool IsAgainstTraffic(engine::Vector3 place, engine::Vector3 forward);

// The only road from there soon bends to that side: -1 left, 1 right. Nobody turns off who follows it. None
// where no roads are.
bool IsBendAhead(engine::Vector3 place, engine::Vector3 forward, float side);

// A lorry on the nearest lane drives over that place.
bool IsInTheWay(engine::Vector3 place);

// Puts whoever stands beside all lanes, or among those who come towards him, onto the nearest lane that leads his way.
// Without one within 30 m it is the nearest of all.
void PullOntoLane(engine::Vector3& place, engine::Quaternion& rotation);

struct BusWay {
    std::vector<engine::Vector3> places; // empty when nothing leads there
    float length = 0.0f;                 // metres; infinite then

    engine::Vector3 GetPlace(float distance) const;   // metres from its beginning; not for an empty one
    float GetDistanceTo(engine::Vector3 place) const; // metres beside it

    static BusWay Find(int from, int to);
    static BusWay Find(engine::Vector3 from, engine::Vector3 to) { return Find(FindLane(from), FindLane(to)); }
    // For whoever looks that way. In a junction the nearest lane may turn off to where nothing leads on, and another
    // one beside it doesn't.
    static BusWay FindAhead(engine::Vector3 from, engine::Vector3 forward, int to);
};

} // namespace gameflow
