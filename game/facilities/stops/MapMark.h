#pragma once
// MapMark: shows a place where the driver may halt on his map, or has to take care. Its picture stands upright,
// whichever way he looks. Where he may halt beyond the map waits on its rim, several of a kind as one, and no mark
// covers one of another kind: what matters less steps aside. A wash shows once it is on the map, beside its pumps.

#include "engine/scene/Component.h"

#include <vector>

namespace facilities {

GAME_ENUM(MapMarkKind, int, Warning, People, Fuel, Rest, Repair, Wash) // what matters most comes first

class MapMark : public engine::Component {
    COMPONENT(MapMark, Component)

public:
    // Above the middle of the object. The map shows it as long as the mark's own object is there.
    static engine::SceneObject& Add(engine::SceneObject& place, MapMarkKind kind);

    // Metres that the bus has to drive there. Whoever knows the roads says so, time and again; until then it counts as
    // the crow flies. Where none leads there it is infinite, and the map doesn't show the mark.
    void SetWay(float metres);
    float GetWay() const;
    bool IsWayKnown() const { return _way >= 0.0f; }

    // The one of its kind with the shortest way; none within reach.
    static engine::Ref<MapMark> FindNext(MapMarkKind kind);
    static const std::vector<engine::Ref<MapMark>>& GetAll() { return _all; }
    bool IsOnRim() const { return _isOnRim; }
    bool IsForHalts() const { return _kind >= MapMarkKind::Fuel; } // whenever the driver likes
    engine::Vector3 GetPlace() const;                              // in the world, wherever the mark shows

    FIELDS(_kind)

private:
    void WhenEnabled();
    void WhenDisabled();
    void EachLateFrame();
    engine::Vector3 StepAside(engine::Vector3 shown, engine::Vector3 driver) const;

    static inline std::vector<engine::Ref<MapMark>> _all;

    MapMarkKind _kind = MapMarkKind::Fuel;
    bool _isOnRim = false;
    float _way = -1.0f;               // as it was said last; below 0 it never was
    engine::Vector3 _wayMeasuredFrom; // where the bus was then
};

} // namespace facilities
