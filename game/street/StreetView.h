#pragma once
// StreetView: looks at the street from places that show it well.

#include "engine/scene/Component.h"

namespace street {

// Chase: behind the bus. Driver: from the driver's eyes. Passenger: from a seat. Front: at the bus as it comes.
// Pavement: beside the shops. Shops: across the road. Stop: at the bus stop. Crossing: before the signals. Hill: down
// the road. Air: over the roofs.
GAME_ENUM(ViewPoint, int, Chase, Driver, Passenger, Front, Pavement, Shops, Stop, Crossing, Hill, Air, Fields)

class StreetView : public engine::Component {
    COMPONENT(StreetView, Component)

public:
    engine::Ref<engine::SceneObject> bus;

    void Show(ViewPoint view);

    FIELDS(bus, _view)

private:
    void EachLateFrame();

    ViewPoint _view = ViewPoint::Chase;
};

} // namespace street
