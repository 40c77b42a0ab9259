#pragma once
// MapMark: shows a place where the driver may halt on his map. Its picture stands upright, whichever way he looks.
// Pumps and rest stops that lie beyond the map wait on its rim.

#include "engine/scene/Component.h"

#include <vector>

namespace facilities {

GAME_ENUM(MapMarkKind, int, Fuel, Rest, Repair)

class MapMark : public engine::Component {
    COMPONENT(MapMark, Component)

public:
    // Above the middle of the object. For tiles that are being built.
    static void Add(engine::SceneObject& place, MapMarkKind kind);

    // The nearest one of its kind; none within reach.
    static engine::Ref<MapMark> FindNext(MapMarkKind kind);
    bool IsOnRim() const { return _isOnRim; }
    engine::Vector3 GetPlace() const; // in the world, wherever the mark shows

private:
    void WhenEnabled();
    void WhenDisabled();
    void EachLateFrame();

    static inline std::vector<engine::Ref<MapMark>> _all;

    MapMarkKind _kind = MapMarkKind::Fuel;
    bool _isOnRim = false;
};

} // namespace facilities
