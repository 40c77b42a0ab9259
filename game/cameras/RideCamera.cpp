#include "game/cameras/RideCamera.h"

#include "game/cameras/LookAround.h"
#include "game/cameras/RideViews.h"
#include "game/cameras/SimCameraLegacySweep.h"

using namespace engine;

namespace cameras {

namespace {

template <class View>
View& AddView(SceneObject& views, const SimCameraView::Settings& settings) {
    View& view = views.AddChild(std::string(ToText(settings.id)) + " View").AddComponent<View>();
    view.Configure(settings);
    return view;
}

void AddMountedView(SceneObject& views, const SimCameraView::Settings& settings, float panLimit) {
    AddView<SimMountedView>(views, settings).SetLimits(panLimit, -40.0f, 45.0f);
}

// In the order in which the view button walks.
void AddViews(SceneObject& views) {
    AddView<SimChaseView>(views, {.id = SimViewId::Chase, .fieldOfView = 45.0f, .farClipPlane = 1500.0f});
    AddView<SimOrbitView>(views, {.id = SimViewId::Orbit, .farClipPlane = 1500.0f});
    AddMountedView(views,
                   {.id = SimViewId::Interior, .fieldOfView = 62.0f, .nearClipPlane = 0.05f, .farClipPlane = 1500.0f},
                   170.0f);
    AddMountedView(
        views, {.id = SimViewId::Bumper, .fieldOfView = 58.0f, .nearClipPlane = 0.1f, .farClipPlane = 1500.0f}, 60.0f);
    AddView<SimTopDownView>(views, {.id = SimViewId::TopDown, .fieldOfView = 50.0f});
    AddMountedView(views,
                   {.id = SimViewId::Passenger, .fieldOfView = 62.0f, .nearClipPlane = 0.05f, .farClipPlane = 1500.0f},
                   120.0f);
    AddMountedView(
        views, {.id = SimViewId::InteriorCam, .fieldOfView = 62.0f, .nearClipPlane = 0.05f, .farClipPlane = 1500.0f},
        120.0f);
    for (const SimViewId id : {SimViewId::PassengerDoor, SimViewId::RestStopView, SimViewId::DriverSeat}) {
        AddMountedView(views,
                       {.id = id,
                        .cycleSet = SimCycleSet::Special,
                        .cutTransitions = true,
                        .fieldOfView = 55.0f,
                        .nearClipPlane = 0.05f},
                       60.0f);
    }
    AddMountedView(views,
                   {.id = SimViewId::IntermediateStop,
                    .includeInCycle = false,
                    .cycleSet = SimCycleSet::Special,
                    .cutTransitions = true,
                    .fieldOfView = 55.0f,
                    .nearClipPlane = 0.05f},
                   60.0f);
}

} // namespace

SimCameraLegacyBridge& BuildRideCamera(SceneObject& root) {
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
    root.AddComponent<LookAround>().director = &director;
    SimCameraLegacyBridge& bridge = root.AddComponent<SimCameraLegacyBridge>();
    root.AddComponent<SimCameraSweep>().SetSweepCamera(sweepCamera.GetComponent<VirtualCamera>());
    root.AddComponent<SimCameraLegacySweep>();
    return bridge;
}

} // namespace cameras
