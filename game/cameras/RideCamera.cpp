#include "game/cameras/RideCamera.h"

#include "engine/cameras/CameraShake.h"
#include "engine/core/Console.h"
#include "engine/core/Format.h"
#include "engine/core/ReadNumber.h"
#include "engine/scene/Routine.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Image.h"
#include "game/cameras/RideViews.h"
#include "game/cameras/SimCameraLegacySweep.h"
#include "game/cameras/SimCameraShakes.h"
#include "game/cameras/SimCinematicView.h"
#include "game/cameras/SimInputAxisController.h"
#include "game/traffic/TrafficReach.h"

#include <algorithm>
#include <stdexcept>

using namespace engine;

namespace cameras {

namespace {

template <class View>
View& AddView(SceneObject& views, SimCameraView::Settings settings) {
    settings.farClipPlane = traffic::TrafficReach::farPlane;
    View& view = views.AddChild(std::string(ToText(settings.id)) + " View").AddComponent<View>();
    view.Configure(settings);
    return view;
}

// The black that hides cuts, below the buttons of the HUD.
ui::FadeUI& AddCover(SceneObject& root) {
    SceneObject& cover = root.AddChild("Cover");
    cover.AddComponent<Canvas>().order = -1;
    cover.AddComponent<CanvasGroup>().Show(false);
    SceneObject& black = cover.AddChild("Black");
    black.AddComponent<RectTransform>().Stretch();
    black.AddComponent<Image>().SetColor(Color::Black());
    return cover.AddComponent<ui::FadeUI>();
}

// On its way to a seat the camera would fly through the bus: it cuts.
void AddMountedView(SceneObject& views, SimCameraView::Settings settings, float panLimit) {
    settings.cutTransitions = true;
    AddView<SimMountedView>(views, settings).SetLimits(panLimit, -40.0f, 45.0f);
}

// It trembles with the engine and widens with the speed: outside by more than where one sits close to the dashboard.
void FeelSpeed(SceneObject& views, SimViewId id, float degrees) {
    SceneObject& view = *views.FindChild(std::string(ToText(id)) + " View");
    view.AddComponent<CameraNoise>();
    view.AddComponent<SimSpeedFeedback>()._fieldOfViewGain = degrees;
}

// In the order in which the view button walks.
void AddViews(SceneObject& views) {
    AddView<SimChaseView>(views, {.id = SimViewId::Chase, .fieldOfView = 45.0f})
        .SetLeastHeight(5.5f); // below the boards over the road
    AddView<SimOrbitView>(views, {.id = SimViewId::Orbit, .fieldOfView = 68.0f});
    AddMountedView(views, {.id = SimViewId::Interior, .fieldOfView = 68.0f, .nearClipPlane = 0.05f}, 170.0f);
    AddMountedView(views, {.id = SimViewId::Bumper, .fieldOfView = 58.0f, .nearClipPlane = 0.05f}, 60.0f);
    AddView<SimTopDownView>(views, {.id = SimViewId::TopDown, .fieldOfView = 66.0f})
        .SetFraming(30.0f, 46.0f, 0.8f); // so that one sees where the road leads
    AddMountedView(views, {.id = SimViewId::Passenger, .fieldOfView = 62.0f, .nearClipPlane = 0.05f}, 120.0f);
    AddMountedView(views, {.id = SimViewId::InteriorCam, .fieldOfView = 62.0f, .nearClipPlane = 0.05f}, 120.0f);
    for (const SimViewId id : {SimViewId::PassengerDoor, SimViewId::RestStopView, SimViewId::DriverSeat}) {
        AddMountedView(
            views, {.id = id, .cycleSet = SimCycleSet::Special, .fieldOfView = 55.0f, .nearClipPlane = 0.05f}, 60.0f);
    }
    AddMountedView(views,
                   {.id = SimViewId::IntermediateStop,
                    .includeInCycle = false,
                    .cycleSet = SimCycleSet::Special,
                    .fieldOfView = 55.0f,
                    .nearClipPlane = 0.05f},
                   60.0f);
    AddView<SimCinematicView>(views, {.id = SimViewId::Cinematic,
                                      .requiresAnchor = false,
                                      .borrowVisibility = true,
                                      .includeInCycle = false,
                                      .cutTransitions = true})
        .SetShots(MakeBusShots());
    FeelSpeed(views, SimViewId::Chase, 9.0f);
    FeelSpeed(views, SimViewId::Orbit, 9.0f);
    for (const SimViewId id : {SimViewId::Interior, SimViewId::Bumper, SimViewId::Passenger, SimViewId::InteriorCam}) {
        FeelSpeed(views, id, 3.0f);
    }
}

Task<> ShowView(Ref<SimCameraDirector> director, SimViewId view) {
    co_await NextFrame(); // the camera may just have been built
    if (director) {
        director->SetView(view);
    }
}

std::string ChangeView(const std::vector<std::string>& arguments) {
    const Ref<SimCameraDirector> director = Scenes::FindFirst<SimCameraDirector>();
    const auto view = arguments.empty() ? std::nullopt : FromText<SimViewId>(arguments.front());
    if (!director || !view) {
        std::string names;
        for (const SimViewId known : EnumValues<SimViewId>()) {
            names += " " + std::string(ToText(known));
        }
        throw std::invalid_argument("needs a scene with a ride camera and one of:" + names);
    }
    ShowView(director, *view);
    return "";
}

} // namespace

class RideCameraStart : public Component {
    COMPONENT(RideCameraStart, Component)

public:
    Ref<SceneObject> bus;

    FIELDS(bus)

private:
    void WhenStarted() { GetComponent<SimCameraLegacyBridge>()->Init(bus); }
};

COMPONENT_CODE(RideCameraStart)

// Whoever else moves the camera is the camera brain: it rests until the camera is given back.
static std::string PlaceCamera(const std::vector<std::string>& words) {
    const Ref<Camera> camera = Camera::GetMain();
    if (!camera || (!words.empty() && words.size() != 6)) {
        throw std::invalid_argument("needs a camera and six numbers, or none to set it free.");
    }
    SceneObject& eye = camera->GetObject();
    if (const auto bridge = eye.GetComponentInParents<SimCameraLegacyBridge>()) {
        bridge->SetEnabled(words.empty()); // it would wake the brain
    }
    if (const Ref<CameraBrain> brain = eye.GetComponent<CameraBrain>()) {
        brain->SetEnabled(words.empty());
    }
    if (!words.empty()) {
        const auto read = [&](std::size_t i) { return ReadNumber<float>(words, i); };
        eye.SetPosition({read(0), read(1), read(2)});
        eye.LookAt({read(3), read(4), read(5)});
    }
    const Vector3 at = eye.GetPosition();
    return Format("The camera stands at {0:F1} {1:F1} {2:F1}.", at.x, at.y, at.z);
}

void AddConsoleCommands() {
    Console::Add("camera.place", "[X Y Z TO_X TO_Y TO_Z]: holds the camera at a place of the world, or sets it free",
                 PlaceCamera);
    Console::Add("camera.view", "NAME: shows the bus from another view, or the next one that it offers", ChangeView);
}

SimCameraLegacyBridge& BuildRideCamera(SceneObject& root, Ref<SceneObject> bus) {
    SceneObject& eye = root.AddChild("Camera");
    eye.SetTag("MainCamera");
    eye.AddComponent<Camera>();
    eye.AddComponent<CameraBrain>();
    eye.AddComponent<AudioListener>();

    AddViews(root.AddChild("Views"));
    SceneObject& sweepCamera = root.AddChild("Sweep Camera");
    sweepCamera.AddComponent<VirtualCamera>();
    sweepCamera.AddComponent<DollyBody>();
    sweepCamera.AddComponent<ComposerAim>();

    root.AddComponent<SimCameraRig>().Collect();
    SimCameraDirector& director = root.AddComponent<SimCameraDirector>();
    root.AddComponent<SimInputAxisController>().director = &director;
    SimCameraLegacyBridge& bridge = root.AddComponent<SimCameraLegacyBridge>();
    root.AddComponent<SimCameraSweep>().SetSweepCamera(sweepCamera.GetComponent<VirtualCamera>());
    root.AddComponent<SimCameraLegacySweep>().SetFade(AddCover(root));
    if (bus) {
        root.AddComponent<RideCameraStart>().bus = bus;
    }
    return bridge;
}

} // namespace cameras
