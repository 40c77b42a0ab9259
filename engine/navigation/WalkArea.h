#pragma once
// WalkArea: the ground of a place that people can walk on, and the ways across it.
//
//   auto& area = stand.AddComponent<WalkArea>();
//   area.AddRectangle({0, 0, 2}, {30, 4});                  // metres, in the object's own space
//   area.AddRectangle({0, 0, 5}, {8, 2});                   // joined to the first, as they share an edge
//   std::vector<Vector3> way;
//   WalkArea::FindWay(from, to, way);
//
// Areas may move with their objects. Ground that is far from all areas is open: there people walk straight.

#include "engine/scene/Component.h"

#include <optional>
#include <vector>

namespace engine {

// Flat and convex, corners in their order.
struct WalkPolygon {
    std::vector<Vector3> corners;

    RECORD(WalkPolygon, corners)
};

class WalkArea : public Component {
    COMPONENT(WalkArea, Component)

public:
    std::vector<WalkPolygon> polygons; // in the object's own space
    FIELDS(polygons)

    void AddRectangle(Vector3 center, Vector2 size); // along x and z
    void AddBetween(Vector2 from, Vector2 to);       // at the height of the object
    // After the polygons were changed by hand.
    void NoticeChanged() { _poseVersion = 0; }

    // The walkable point next to this one, within so many metres; on open ground the point itself.
    static std::optional<Vector3> FindNearest(Vector3 point, float maxDistance);
    // The corners of the shortest way, `to` or what is next to it last. False when there is none.
    static bool FindWay(Vector3 from, Vector3 to, std::vector<Vector3>& way);

private:
    // A piece of an edge that two polygons share.
    struct Gate {
        int other;
        Vector3 left, right; // seen by whoever goes through
    };

    struct Place {
        std::vector<Vector3> corners; // in the world
        Vector3 center;
        std::vector<Gate> gates;
    };

    struct Spot {
        Vector3 point;
        int polygon = -1;
        float distance = 0.0f;
    };

    void WhenEnabled();
    void WhenDisabled();
    void Update();
    void JoinPolygons();
    static void AddGates(Place& place, const Place& other, int number); // from one into the other
    Spot FindSpot(Vector3 point) const;
    bool FindWayWithin(const Spot& from, const Spot& to, std::vector<Vector3>& way) const;
    std::vector<Gate> FindGates(const Spot& from, const Spot& to) const;
    // The area next to the point; null on open ground.
    static WalkArea* FindArea(Vector3 point, Spot& spot);

    std::vector<Place> _places;
    std::uint32_t _poseVersion = 0;
};

} // namespace engine
