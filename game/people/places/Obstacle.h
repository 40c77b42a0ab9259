#pragma once
// Obstacle: a post, or another small thing, where people walk. They go round it as round somebody who stands there.

#include "engine/scene/Component.h"

#include <span>

namespace people {

class Obstacle : public engine::Component {
    COMPONENT(Obstacle, Component)

private:
    void WhenCreated();
    void WhenDestroyed();
};

// One at each of these places, in metres along z.
void AddPosts(engine::SceneObject& platform, std::span<const float> places);

} // namespace people
