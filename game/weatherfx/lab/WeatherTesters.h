#pragma once
// TerrainWeatherSampleTester: sliders that write weather straight into the materials of the ground, whatever the sky
// does. MobileFollowCamera: looks at a vehicle from behind, or from fixed places on it.

#include "engine/input/Input.h"
#include "engine/scene/SceneObject.h"
#include "game/weatherfx/lab/NightUI.h"
#include "game/weatherfx/lab/TunedMaterials.h"

namespace weatherfx {

class TerrainWeatherSampleTester : public engine::Component {
    COMPONENT(TerrainWeatherSampleTester, Component)

public:
    bool showGui = true;
    FIELDS(showGui)

    void PushAll(float wetness, float rain, float snow);

private:
    void WhenStarted();
    void WhenDisabled();

    TunedMaterials _mats;
    float _wet = 0.0f, _rain = 0.0f, _snow = 0.0f, _colStr = 0.0f;
    engine::Ref<NightUI> _window;
};

class MobileFollowCamera : public engine::Component {
    COMPONENT(MobileFollowCamera, Component)

public:
    engine::Ref<engine::SceneObject> target;
    std::vector<engine::Ref<engine::SceneObject>> viewAnchors; // fixed views
    bool addBusDriveView = true;
    engine::Vector3 busViewOffset{0, 3.2f, -9};
    float busViewLookAhead = 2.5f; // metres
    float busViewLookHeight = 1.2f;
    engine::Key cycleKey = engine::Key::C;
    float positionSmoothTime = 0.0f; // seconds, of fixed views
    float rotationSharpness = 12.0f; // a second
    float chaseSmoothTime = 0.12f;   // seconds
    FIELDS(target, viewAnchors, addBusDriveView, busViewOffset, busViewLookAhead, busViewLookHeight, cycleKey,
           positionSmoothTime, rotationSharpness, chaseSmoothTime)

    void AddView(engine::Vector3 position, engine::Quaternion rotation); // in the world, as the target stands now
    void SetView(int index);                                             // goes round at both ends
    void NextView() { SetView(_current + 1); }
    int GetView() const { return _current; }

private:
    struct View {
        bool chase = false;
        engine::Vector3 localPos;
        engine::Quaternion localRot;
    };

    void WhenStarted();
    void EachFrame();
    void EachLateFrame();

    std::vector<View> _views;
    int _current = 0;
    engine::Vector3 _vel;
};

} // namespace weatherfx
