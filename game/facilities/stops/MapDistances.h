#pragma once
// MapDistances: how far it is to the next pump and to the next rest stop, beside their marks on the rim of the driver's
// map. What is on the map itself he sees.

#include "engine/ui/Label.h"
#include "game/facilities/stops/MapMark.h"

#include <array>

namespace facilities {

class MapDistances : public engine::Component {
    COMPONENT(MapDistances, Component)

public:
    // On the object of the round map.
    static void Add(engine::SceneObject& map);
    static std::string Describe(float metres); // "850 m", "1.2 km", "45 km"

private:
    void EachLateFrame();

    std::array<engine::Ref<engine::Label>, 2> _texts; // for fuel, for a rest
};

} // namespace facilities
