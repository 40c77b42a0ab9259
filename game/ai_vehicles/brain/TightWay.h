#pragma once
// TightWay: how a vehicle gets through where it hardly fits, as past a bus that stands across the road. It tries bends
// from where it stands, metre by metre, until one row of them leads through; before that it may back up a little.
//
//   TightWay way(here, shape, look);
//   while (way.IsSearching()) { way.Search(50); }       // some each tick
//   for (const TightWay::Pose& pose : way.GetPoses()) ... // empty when there is none
//
// It knows nothing of roads: `look` says of each pose what it is worth. All places are those of the rear axle's middle.

#include "engine/maths/Vector.h"

#include <functional>
#include <unordered_set>
#include <vector>

namespace ai_vehicles {

class TightWay {
public:
    static constexpr float step = 1.0f; // metres between two poses

    struct Shape {
        float sharpestBend = 0.2f;  // 1 / metres
        float hitch = 0.0f;         // metres from the rear axle forwards to where it tows something
        float trailerLength = 0.0f; // metres from there to the trailer's axle; 0 for none
    };
    struct Pose {
        engine::Vector3 place;
        float heading = 0.0f; // radians, to the right of +z
        float trailer = 0.0f; // heading of what it tows
        bool isBackwards = false;

        engine::Vector3 GetForward() const { return {std::sin(heading), 0, std::cos(heading)}; }
    };
    struct View {
        float price = engine::infinity; // of a metre there; infinite where it doesn't fit
        float left = 0.0f;              // metres to where it is through; 0 when it is
    };
    using Look = std::function<View(const Pose& pose)>;

    // `longestBack` is how far it may back up first, metres; a vehicle that touches something has to.
    TightWay(const Pose& start, const Shape& shape, bool hasToBackUp, float longestBack, Look look);

    bool IsSearching() const { return !_open.empty(); }
    void Search(int poses);
    // From where it stands; first those on which it backs up.
    const std::vector<Pose>& GetPoses() const { return _way; }

private:
    struct Node {
        Pose pose;
        float cost = 0.0f;
        int bend = 0; // in shares of the sharpest one, to the right
        int before = -1;
    };
    struct Open {
        float estimate;
        int node;
        bool operator<(const Open& other) const { return estimate > other.estimate; } // the cheapest first
    };

    void Add(const Node& node);
    Pose Drive(Pose pose, float bend, float length) const;
    void Finish(int last);
    static std::uint64_t GetCell(const Node& node);

    Shape _shape;
    Look _look;
    std::vector<Node> _nodes;
    std::vector<Open> _open; // a heap
    std::unordered_set<std::uint64_t> _seen;
    std::vector<Pose> _way;
};

} // namespace ai_vehicles
