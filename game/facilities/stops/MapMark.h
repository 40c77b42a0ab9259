#pragma once
// MapMark: shows a place where the driver may halt on his map. Its picture stands upright, whichever way he looks.
// Pumps and rest stops that lie beyond the map wait on its rim.

#include "engine/scene/Component.h"

namespace facilities {

GAME_ENUM(MapMarkKind, int, Fuel, Rest, Repair)

class MapMark : public engine::Component {
    COMPONENT(MapMark, Component)

public:
    // Above the middle of the object. For tiles that are being built.
    static void Add(engine::SceneObject& place, MapMarkKind kind);

private:
    void EachLateFrame();

    MapMarkKind _kind = MapMarkKind::Fuel;
};

} // namespace facilities
