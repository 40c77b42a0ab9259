#pragma once
// YardCamera: the view behind the menu's screens: of the company's yard, and for screens about a bus, of the hall where
// it stands on a stage, in the part of the picture that they leave free.
//
//   YardCamera::ShowBusIn({{0, 0.3f}, {0.68f, 0.85f}});
//   YardCamera::ShowYardWithOwnBus(); // when the screen closes
//
// The player turns it with a finger. A screen that exchanges something on the bus shows it from nearby:
//
//   YardCamera::ShowPart(part); // glides there, and raises GarageCamera::OnCameraFocused
//   YardCamera::ShowBusIn(room); // the whole bus again

#include "engine/render/Texture.h"
#include "engine/scene/Component.h"
#include "engine/scene/Routine.h"
#include "engine/ui/RectTransform.h"
#include "game/cameras/menu/GarageCamera.h"

namespace menus {

class YardCamera : public engine::Component {
    COMPONENT(YardCamera, Component)

public:
    static constexpr bool isOnePerObject = true;
    using RequiredComponents = engine::ComponentList<cameras::GarageCamera>;

    // In the hall. `room` in shares of the screen, from its bottom left. Takes the main camera.
    static void ShowBusIn(engine::Rect room);
    static void OpenHall();
    // The same before the hall, where the sun shines.
    static void ShowBusInYard(engine::Rect room);
    // The company's head office as it is now, with the bus before it.
    static void ShowOfficeIn(engine::Rect room);
    // Of the bus there, without the interface.
    static std::shared_ptr<engine::Texture> Photograph(engine::Rect room, int width, int height);
    // As it is behind the home screen.
    static void ShowYard();
    // The same after a screen that may have shown another bus: the player's own stands there again.
    static void ShowYardWithOwnBus();

    // From the driver's seat; he looks round with a finger.
    static void ShowCabin();
    static void ShowPart(const garage::GarageCustomizationsParameter& part);

private:
    // How far the player may turn and zoom.
    struct Freedom {
        float yaw = 0.0f;     // degrees to both sides
        float nearest = 1.0f; // as a share of the distance
    };

    void WhenCreated();
    engine::Routine WhenStarted();
    void BeginInYard();
    void MoveTo(engine::Vector3 position, engine::Quaternion rotation, Freedom freedom);

    static inline int _hallOpenings = 0;
    engine::Vector3 _homePosition;
    engine::Quaternion _homeRotation;
};

} // namespace menus
