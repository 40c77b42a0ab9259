#pragma once
// CameraUIController: tells the player how he can turn the view from around the bus, whenever he comes to it with his
// fingers or a gamepad. It sits on the HUD's object.

#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "game/vehicle/CameraAngles.h"
#include "game/vehicle/hud/RideHud.h"

namespace vehicle {

class CameraUIController : public engine::Component {
    COMPONENT(CameraUIController, Component)

public:
    static void Add(const HudPlaces& places);

    void OnCameraChanged(CameraAngleEnum angle);
    bool IsOpen() const { return _threeSixtyCanvasGroup->alpha > 0.0f; }
    void SetHidden(bool isHidden) { _threeSixtyCanvasGroup->GetObject().SetActive(!isHidden); } // while it goes on

    engine::Ref<engine::CanvasGroup> _threeSixtyCanvasGroup;
    engine::Ref<engine::Label> _howTo;
    float _fadeDur = 1.0f; // seconds
    float _holdDur = 2.0f;
    FIELDS(_threeSixtyCanvasGroup, _howTo, _fadeDur, _holdDur)

private:
    engine::Routine ShowOrbitIndicator();

    engine::RoutineRef _orbitIndicator;
};

} // namespace vehicle
