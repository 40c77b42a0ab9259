#include "game/weatherfx/lab/WeatherTesters.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/maths/Maths.h"

#include <algorithm>
#include <cmath>

using namespace engine;

namespace weatherfx {

COMPONENT_CODE(TerrainWeatherSampleTester)
COMPONENT_CODE(MobileFollowCamera)

// --- Weather in materials ---

void TerrainWeatherSampleTester::WhenStarted() {
    _mats.Find({"_RainIntensity"});
    if (!showGui) {
        return;
    }
    _window = &NightUI::RunWindow("Weather Tester", {330, 400}, 320);
    if (_mats.IsEmpty()) {
        _window->Label([] { return std::string("Tester: no materials assigned"); });
        return;
    }
    _colStr = _mats.Read("_RippleColStrength");
    _rain = _mats.Read("_RainIntensity");
    _window->Section("raw, terrain + road");
    _window->Slider("Wetness", _wet, 0, 1, [this] { _mats.Set("_Wetness", _wet); });
    _window->Slider("Rain Intensity", _rain, 0, 1, [this] { _mats.Set("_RainIntensity", _rain); });
    _window->Slider("Snow Amount", _snow, 0, 1, [this] { _mats.Set("_SnowAmount", _snow); });
    _window->Slider("Ripple Strength", _colStr, 0, 2, [this] { _mats.Set("_RippleColStrength", _colStr); });
    _window->List(
        {"Dry / Clear", "Heavy Rain", "Snowfall"}, [] { return -1; },
        [this](int index) {
            constexpr Vector3 kinds[] = {{0, 0, 0}, {1, 1, 0}, {0.2f, 0.2f, 1}};
            const Vector3 kind = kinds[index];
            PushAll(kind.x, kind.y, kind.z);
        });
}

void TerrainWeatherSampleTester::PushAll(float wetness, float rain, float snow) {
    _mats.Set("_Wetness", _wet = wetness);
    _mats.Set("_RainIntensity", _rain = rain);
    _mats.Set("_SnowAmount", _snow = snow);
}

void TerrainWeatherSampleTester::WhenDisabled() {
    NightUI::Close(_window);
    _mats.Release();
}

// --- Views ---

void MobileFollowCamera::WhenStarted() {
    if (!target) {
        Log::Warning("MobileFollowCamera: no target assigned; disabling.");
        SetEnabled(false);
        return;
    }
    if (addBusDriveView) {
        _views.push_back({.chase = true, .localPos = {}, .localRot = {}});
    }
    AddView(GetObject().GetPosition(), GetObject().GetRotation());
    for (const Ref<SceneObject>& anchor : viewAnchors) {
        if (anchor) {
            AddView(anchor->GetPosition(), anchor->GetRotation());
        }
    }
}

void MobileFollowCamera::AddView(Vector3 position, Quaternion rotation) {
    _views.push_back({.chase = false,
                      .localPos = target->InverseTransformPoint(position),
                      .localRot = target->GetRotation().Inverse() * rotation});
}

void MobileFollowCamera::SetView(int index) {
    if (const int count = static_cast<int>(_views.size()); count > 0) {
        _current = (index % count + count) % count;
    }
}

void MobileFollowCamera::EachFrame() {
    if (_views.size() > 1 && Input::WasKeyPressed(cycleKey)) {
        NextView();
    }
}

void MobileFollowCamera::EachLateFrame() {
    if (!target || _views.empty()) {
        return;
    }
    const View& view = _views[static_cast<std::size_t>(_current)];
    SceneObject& camera = GetObject();
    const float deltaTime = Time::GetDelta();
    const float turned = 1.0f - std::exp(-rotationSharpness * deltaTime);
    if (view.chase) {
        const Vector3 place = SmoothDamp(camera.GetPosition(), target->TransformPoint(busViewOffset), _vel,
                                         std::max(chaseSmoothTime, 1e-4f), deltaTime);
        const Vector3 ahead = target->TransformPoint({0, busViewLookHeight, busViewLookAhead});
        camera.SetPose(place, Slerp(camera.GetRotation(), Quaternion::LookRotation(ahead - place), turned));
        return;
    }
    const Vector3 place = target->TransformPoint(view.localPos);
    const Quaternion rotation = target->GetRotation() * view.localRot;
    if (positionSmoothTime <= 0.0f) {
        camera.SetPose(place, rotation);
        return;
    }
    camera.SetPose(SmoothDamp(camera.GetPosition(), place, _vel, positionSmoothTime, deltaTime),
                   Slerp(camera.GetRotation(), rotation, turned));
}

} // namespace weatherfx
