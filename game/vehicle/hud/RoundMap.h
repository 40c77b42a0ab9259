#pragma once
// RoundMap: the place of the map around the bus, in the upper left. Whoever draws the map gives it the picture.

#include "engine/render/Texture.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"

#include <memory>

namespace vehicle {

class RoundMap : public engine::Component {
    COMPONENT(RoundMap, Component)

public:
    static constexpr float size = 264.0f; // across, in units of the canvas

    // Square, with the bus in its middle and its way up. Until there is one, nothing is seen.
    void SetPicture(std::shared_ptr<engine::Texture> picture);

    engine::Ref<engine::Image> picture;
    engine::Ref<engine::Button> button; // a tap on the map asks for a way
    FIELDS(picture, button)
};

RoundMap& AddRoundMap(engine::SceneObject& screen);

} // namespace vehicle
