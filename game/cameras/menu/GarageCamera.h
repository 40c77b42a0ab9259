#pragma once
// GarageCamera: the view of a bus in the menu: circling it, or from a place inside that the player looks round from.
// Parts of the bus that he can exchange have places to see them from nearby.
//
//   camera.SetCameraTarget(bus);        // round it
//   camera.SetOrbitTarget(cabinAnchor); // inside
//   camera.SwitchCamera(part);          // glides to the part, and raises OnCameraFocused there
//
// GarageInteriorCamera: the second half of it, on the same object.

#include "engine/scene/Component.h"
#include "engine/scene/Routine.h"
#include "game/cameras/menu/CameraInput.h"
#include "game/cameras/menu/OrbitCamera.h"
#include "game/garage/customization/TruckCustomizationSO.h"

#include <vector>

namespace cameras {

// On a bus: where one kind of part is seen best.
class GarageCameraPointData : public engine::Component {
    COMPONENT(GarageCameraPointData, Component)

public:
    garage::CustomizablePartType customizablePartType = garage::CustomizablePartType::None;
    engine::Ref<engine::SceneObject> camPoint;
    FIELDS(customizablePartType, camPoint)
};

class GarageInteriorCamera : public engine::Component {
    COMPONENT(GarageInteriorCamera, Component)

public:
    static constexpr bool isOnePerObject = true;
    using RequiredComponents = engine::ComponentList<CameraInput>;

    engine::Ref<engine::SceneObject> target;            // of the glide that is under way
    engine::Ref<engine::SceneObject> startingTransform; // where it goes back to
    float minVerticalAngle = -40.0f;                    // degrees
    float maxVerticalAngle = 90.0f;
    float LookingBackLimitAngle = 100.0f;              // to both sides
    engine::Vector2 rotationSensitivity{0.16f, 0.16f}; // degrees for a pixel
    float rotationSpeed = 12.0f;                       // a second
    float moveSpeed = 5.0f;

    engine::Event<> OnCameraFocused;

    engine::Ref<CameraInput> GetCameraInput();
    // Learns the bus's points, those of hidden parts, too.
    void Iniialize(engine::Ref<engine::SceneObject> bus);
    // To the part's point, or back when it has none.
    void SwitchTarget(garage::CustomizablePartType part);
    void SetTarget(engine::Ref<engine::SceneObject> point);
    void ReturnToDefaultPosition();
    void StopMoveCamRoutine();

    FIELDS(target, startingTransform, minVerticalAngle, maxVerticalAngle, LookingBackLimitAngle, rotationSensitivity,
           rotationSpeed, moveSpeed)

private:
    void WhenStarted();
    void WhenDisabled() { StopMoveCamRoutine(); }
    void EachFrame();
    engine::Routine Glide();

    engine::Ref<CameraInput> _cameraInput;
    std::vector<engine::Ref<GarageCameraPointData>> _garageCameraPointDatas;
    float _limitedHorizontalRotation = 0.0f;
    float _targetHorizontalRotation = 0.0f;
    float _targetVerticalRotation = 0.0f;
    bool _noUpdate = false; // he can't look round
    engine::RoutineRef _glide;
};

class GarageCamera : public engine::Component {
    COMPONENT(GarageCamera, Component)

public:
    static constexpr bool isOnePerObject = true;
    using RequiredComponents = engine::ComponentList<OrbitCamera, GarageInteriorCamera>;

    engine::Ref<engine::Camera> garageCamera;
    engine::Ref<engine::SceneObject> cabinTarget;
    engine::Ref<engine::SceneObject> exteriorTarget; // circled when no other one is named
    engine::Ref<OrbitCamera> orbitCamera;
    engine::Ref<GarageInteriorCamera> garageInteriorCamera;

    engine::Event<> OnCameraFocused;

    // Round it.
    void SetCameraTarget(engine::Ref<engine::SceneObject> target);
    // Into it.
    void SetOrbitTarget(engine::Ref<engine::SceneObject> cabin);
    void SwitchCamera(const garage::GarageCustomizationsParameter& part);

    FIELDS(garageCamera, cabinTarget, exteriorTarget, orbitCamera, garageInteriorCamera)

private:
    void WhenCreated();
    void ChangeCameraToOrbit();
};

} // namespace cameras
