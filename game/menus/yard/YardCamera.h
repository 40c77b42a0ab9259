#pragma once
// YardCamera: the view behind the menu's screens: of the company's yard, and for screens about a bus, of the hall where
// it stands on a stage, in the part of the picture that they leave free.
//
//   YardCamera::ShowBusIn({{0, 0.3f}, {0.68f, 0.85f}});
//   YardCamera::ShowYard();

#include "engine/render/Texture.h"
#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"

namespace menus {

class YardCamera : public engine::Component {
    COMPONENT(YardCamera, Component)

public:
    // In the hall. `room` in shares of the screen, from its bottom left. Takes the main camera.
    static void ShowBusIn(engine::Rect room);
    static void OpenHall();
    // The same before the hall, where the sun shines.
    static void ShowBusInYard(engine::Rect room);
    // Of the bus there, without the interface.
    static std::shared_ptr<engine::Texture> Photograph(engine::Rect room, int width, int height);
    // As it is behind the home screen.
    static void ShowYard();

private:
    void WhenCreated();
    void MoveTo(engine::Vector3 position, engine::Quaternion rotation);

    engine::Vector3 _homePosition;
    engine::Quaternion _homeRotation;
};

} // namespace menus
