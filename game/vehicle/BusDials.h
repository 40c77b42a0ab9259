#pragma once
// BusDials: turns the needles on the dashboard by what the bus does.

#include "engine/scene/Component.h"

namespace vehicle {

class BusDials : public engine::Component {
    COMPONENT(BusDials, Component)

public:
    static void Add(engine::SceneObject& bus);

    engine::Ref<engine::SceneObject> speedNeedle;
    engine::Ref<engine::SceneObject> revolutionNeedle;

    FIELDS(speedNeedle, revolutionNeedle)

private:
    void EachFrame();
};

} // namespace vehicle
