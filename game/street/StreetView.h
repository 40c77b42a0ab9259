#pragma once
// StreetView: looks at the street from places that show it well, until the player changes the view of the bus.

#include "game/cameras/SimCameraDirector.h"

namespace street {

// Front: at the bus as it comes. Pavement: beside the shops. Shops: across the road. Stop: at the bus stop. Crossing:
// before the signals. Hill: down the road. Air: over the roofs. Fields: where the town ends.
GAME_ENUM(ViewPoint, int, Front, Pavement, Shops, Stop, Crossing, Hill, Air, Fields)

class StreetView : public engine::Component {
    COMPONENT(StreetView, Component)

public:
    using RequiredComponents = engine::ComponentList<engine::VirtualCamera>;

    engine::Ref<engine::SceneObject> bus;
    engine::Ref<cameras::SimCameraDirector> director;

    void Show(ViewPoint view);

    FIELDS(bus, director)

private:
    void WhenCreated();
    void WhenStarted();
    void MixFor(cameras::SimViewId view);
    void Hide(cameras::SimViewId);
};

} // namespace street
