#pragma once
// SettingsMenuReference: the controls on the screen follow the settings, also while one drives: what one steers with,
// how far the wheel has to be turned, and on which side the pedals are.

#include "engine/ui/RectTransform.h"
#include "game/foundation/settings/SettingsSaveData.h"

#include <optional>
#include <vector>

namespace vehicle {

class CustomMobileVehicleInputProvider;

// On a control that has a place in each of the two layouts.
class HUDButtonPositions : public engine::Component {
    COMPONENT(HUDButtonPositions, Component)

public:
    engine::Ref<engine::RectTransform> orientation1; // what it lies in, with Layout1
    engine::Ref<engine::RectTransform> orientation2;
    FIELDS(orientation1, orientation2)

    void MoveTo(foundation::LayOutType layout);
};

class SettingsMenuReference : public engine::Component {
    COMPONENT(SettingsMenuReference, Component)

public:
    std::vector<engine::Ref<HUDButtonPositions>> buttonControllers;
    engine::Ref<CustomMobileVehicleInputProvider> mobileVehicleInputProvider;
    float _heaviestSteeringMultiplier = 1.5f; // of the wheel's angle, at sensitivity 0
    float _lightestSteeringMultiplier = 0.5f; // at 1; 0.5 leaves it as it was made
    FIELDS(buttonControllers, mobileVehicleInputProvider, _heaviestSteeringMultiplier, _lightestSteeringMultiplier)

    // The control gets a second place: the same on the other side of the screen.
    void AddMirrored(engine::RectTransform& control);

    // Degrees to each side that the wheel was made for; 0 without a wheel.
    float BaseMaximumSteeringAngle();
    void ApplySteeringSensitivity(float percent); // 0..1

private:
    void WhenStarted();
    void Follow(const foundation::SettingsSaveData& settings);
    void PlaceButtons(foundation::LayOutType layout);

    std::optional<float> _baseSteeringAngle;
    std::optional<foundation::LayOutType> _layout; // that they lie in
};

} // namespace vehicle
