#include "game/vehicle/hud/SettingsMenuReference.h"

#include "engine/core/Format.h"
#include "engine/vehicle/OnScreenControls.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/vehicle/input/CustomMobileVehicleInputProvider.h"

#include <utility>

using namespace engine;
using foundation::ControllerType;
using foundation::LayOutType;
using foundation::SettingsSaveData;

namespace vehicle {

COMPONENT_CODE(HUDButtonPositions)
COMPONENT_CODE(SettingsMenuReference)

// --- Places ---

void HUDButtonPositions::MoveTo(LayOutType layout) {
    constexpr Vector2 middle{0.5f, 0.5f};
    const RectTransform& place = layout == LayOutType::Layout2 ? *orientation2 : *orientation1;
    GetObject().SetParent(&place.GetObject(), false);
    GetComponent<RectTransform>()->Place(middle, {}, place.GetSizeDelta());
}

void SettingsMenuReference::AddMirrored(RectTransform& control) {
    SceneObject& parent = *control.GetObject().GetParent();
    const auto addPlace = [&](const char* name, bool isMirrored) {
        const auto mirror = [=](Vector2 share) { return isMirrored ? Vector2{1.0f - share.x, share.y} : share; };
        const Vector2 position = control.GetAnchoredPosition();
        RectTransform& place = parent.AddChild(control.GetObject().GetName() + name).AddComponent<RectTransform>();
        place.Place(mirror(control.GetAnchorMin()), {}, control.GetSizeDelta()).SetPivot(mirror(control.GetPivot()));
        place.SetAnchoredPosition(isMirrored ? Vector2{-position.x, position.y} : position);
        return Ref<RectTransform>(&place);
    };
    HUDButtonPositions& positions = control.GetObject().AddComponent<HUDButtonPositions>();
    positions.orientation1 = addPlace(" Place", false);
    positions.orientation2 = addPlace(" Mirrored Place", true);
    positions.MoveTo(LayOutType::Layout1);
    buttonControllers.emplace_back(&positions);
}

void SettingsMenuReference::PlaceButtons(LayOutType layout) {
    if (std::exchange(_layout, layout) == layout) {
        return;
    }
    for (const Ref<HUDButtonPositions>& button : buttonControllers) {
        button->MoveTo(layout);
    }
    if (mobileVehicleInputProvider->steeringWheel) {
        mobileVehicleInputProvider->steeringWheel->ResetWheel();
    }
}

// --- Steering ---

float SettingsMenuReference::BaseMaximumSteeringAngle() {
    if (!_baseSteeringAngle && mobileVehicleInputProvider && mobileVehicleInputProvider->steeringWheel) {
        _baseSteeringAngle = mobileVehicleInputProvider->steeringWheel->maxAngle;
    }
    return _baseSteeringAngle.value_or(0.0f);
}

void SettingsMenuReference::ApplySteeringSensitivity(float percent) {
    if (!mobileVehicleInputProvider || !mobileVehicleInputProvider->steeringWheel) {
        return;
    }
    const float base = BaseMaximumSteeringAngle();
    if (base <= 0.0f) {
        foundation::GameDebug::LogError(
            Format("The steering wheel was made for {0} degrees; leaving the wheel untouched.", base), this);
        return;
    }
    const float share = Clamp01(percent);
    const float multiplier = share <= 0.5f ? Lerp(_heaviestSteeringMultiplier, 1.0f, 2.0f * share)
                                           : Lerp(1.0f, _lightestSteeringMultiplier, 2.0f * share - 1.0f);
    mobileVehicleInputProvider->steeringWheel->maxAngle = base * multiplier;
}

void SettingsMenuReference::WhenStarted() {
    SettingsSaveData::OnChanged.Add(this, &SettingsMenuReference::Follow);
    Follow(*SettingsSaveData::Instance());
}

void SettingsMenuReference::Follow(const SettingsSaveData& settings) {
    using Axis = CustomMobileVehicleInputProvider::HorizontalAxisType;
    const ControllerType type = settings.GetSteering();
    mobileVehicleInputProvider->steeringInputType = type == ControllerType::Steering ? Axis::SteeringWheel
                                                    : type == ControllerType::Button ? Axis::Button
                                                                                     : Axis::Accelerometer;
    mobileVehicleInputProvider->tiltSensitivity = settings.tiltSensitivity;
    ApplySteeringSensitivity(settings.steeringSensitivityPercent);
    PlaceButtons(settings.layOutType);
}

} // namespace vehicle
