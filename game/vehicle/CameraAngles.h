#pragma once
// CameraAngles: a bus model's table of places for the older camera angles. CameraBasedToggler: a part of a bus that
// shows only in some of them.

#include "engine/maths/Curve.h"
#include "engine/maths/Spline.h"
#include "engine/scene/Component.h"

#include <map>
#include <vector>

namespace vehicle {

GAME_ENUM(CameraAngleEnum, int, Cabin, Orbit, Follow, TyreView, TopView, GarageCabin, ScreenShotAngle, TopOfTheTruck,
          FirstPerson, PassengerView, InteriorCamView, PassengerDoorCam, RestStopViewCam, DriverSeatView,
          IntermediateStopCam)

// On an anchor object of a bus.
class CameraAngleReferences : public engine::Component {
    COMPONENT(CameraAngleReferences, Component)

public:
    CameraAngleEnum cameraAngleEnum = CameraAngleEnum::Cabin;
    engine::Ref<engine::SceneObject> targetTransform;
    bool isSpecialCamAngle = true; // of the stop views
    int orderInManualSwitch = 0;
    bool switchLodAfterTransition = false;
    bool allowTransition = true; // the player can switch to it

    FIELDS(cameraAngleEnum, targetTransform, isSpecialCamAngle, orderInManualSwitch, switchLodAfterTransition,
           allowTransition)
};

// A way for the camera from one angle to another.
class CameraTransition : public engine::Component {
    COMPONENT(CameraTransition, Component)

public:
    CameraAngleEnum from = CameraAngleEnum::Cabin;
    CameraAngleEnum to = CameraAngleEnum::Cabin;
    float duration = 1.0f; // seconds
    engine::Curve curve = engine::Curve::Linear(0.0f, 0.0f, 1.0f, 1.0f);
    std::vector<engine::Ref<engine::SceneObject>> pathPoints;

    FIELDS(from, to, duration, curve, pathPoints)
};

class CameraAngles : public engine::Component {
    COMPONENT(CameraAngles, Component)

public:
    std::shared_ptr<const engine::Spline> dollyPath;
    engine::Ref<engine::SceneObject> lookAtTranform;                 // where the intro looks at the bus from
    CameraAngleEnum currentCameraAngleEnum = CameraAngleEnum::Cabin; // last set or asked for

    void Init();
    // Both make the angle current whether or not there is an answer.
    bool TryGetCameraTarget(CameraAngleEnum angle, engine::Ref<engine::SceneObject>& target);
    bool TryGetCameraTransition(CameraAngleEnum from, CameraAngleEnum to, engine::Ref<CameraTransition>& transition);
    void SetAngle(CameraAngleEnum angle, engine::Ref<engine::SceneObject> target);
    void SetAngle(CameraAngleEnum angle) { currentCameraAngleEnum = angle; }

    bool TryGetAngleReference(CameraAngleEnum angle, engine::Ref<CameraAngleReferences>& reference) const;
    // Those that the player can switch through, in their order.
    std::vector<engine::Ref<CameraAngleReferences>> GetCameraAngleReferences();
    // Takes every reference below the component.
    void CacheAllCameraAngles();

    bool IsCurrentCameraIsInterior() const;

    FIELDS(_cameraReferences, dollyPath, lookAtTranform, currentCameraAngleEnum)

private:
    std::vector<engine::Ref<CameraAngleReferences>> _cameraReferences;
    bool _isInitialized = false;
    std::map<CameraAngleEnum, engine::Ref<engine::SceneObject>> _cameraAngleDictionary;
    std::map<std::pair<CameraAngleEnum, CameraAngleEnum>, engine::Ref<CameraTransition>> _cameraTransitionDictionary;
};

class CameraBasedToggler : public engine::Component {
    COMPONENT(CameraBasedToggler, Component)

public:
    const std::vector<CameraAngleEnum>& GetCameraAngles() const { return _cameraAngles; }
    void OnCameraChanged(CameraAngleEnum angle);
    void SetDefaultActiveStatus();

    FIELDS(_cameraAngles, _defaultActiveStatus)

private:
    std::vector<CameraAngleEnum> _cameraAngles; // in which the object shows
    bool _defaultActiveStatus = false;
};

} // namespace vehicle
