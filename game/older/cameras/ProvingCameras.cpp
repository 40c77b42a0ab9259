#include "game/older/cameras/ProvingCameras.h"

#include "engine/core/Console.h"
#include "engine/core/ReadNumber.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "game/devtools/proving/SignalController.h"
#include "game/older/cameras/CameraControllerNew.h"
#include "game/older/cameras/CameraTransitionManager.h"
#include "game/older/cameras/OrbitToys.h"
#include "game/traffic/control/TrafficSignal.h"
#include "game/traffic/tiles/SignalHead.h"
#include "game/ui/Theme.h"
#include "game/ui/messages/NotificationPopup.h"

#include <stdexcept>

using namespace engine;
using namespace cameras;
using devtools::SignalController;
using devtools::SignalItem;
using devtools::SignalType;

namespace older {

namespace {

using Words = std::vector<std::string>;

constexpr const char* showcaseButton = "Showcase Button";

Ref<VehicleController> NeedBus() {
    const Ref<VehicleController> bus = Scenes::FindFirst<VehicleController>();
    if (!bus || !Scenes::FindObject("Proving Tools") || !Camera::GetMain()) {
        throw std::invalid_argument("it needs the proving ground: bus.drive Capela");
    }
    return bus;
}

// A camera of its own, in place of the last one and of that of rides, which rests meanwhile.
SceneObject* ReplaceCamera(bool isOlder) {
    for (const char* last : {"Older Camera", showcaseButton}) {
        if (SceneObject* found = Scenes::FindObject(last)) {
            found->DestroyNow();
        }
    }
    Camera& ride = *Scenes::FindObject("Ride Camera")->GetComponentInChildren<Camera>();
    ride.SetEnabled(!isOlder);
    if (!isOlder) {
        return nullptr;
    }
    SceneObject& eye = SceneObject::Create("Older Camera");
    eye.SetTag("MainCamera");
    eye.SetPose(ride.GetObject().GetPosition(), ride.GetObject().GetRotation());
    eye.AddComponent<Camera>().farClip = ride.farClip;
    return &eye;
}

CameraController& AddController(SceneObject& eye, SceneObject& bus) {
    auto& controller = eye.AddComponent<CameraController>();
    controller.Init(&bus);
    return controller;
}

void AddShowcase(SceneObject& eye, SceneObject& bus) {
    auto& showcase = eye.AddComponent<TruckCameraController>();
    const auto angles = bus.GetComponentInChildren<vehicle::CameraAngles>(true);
    showcase.truck = &bus;
    angles->TryGetCameraTarget(CameraAngleEnum::DriverSeatView, showcase.interiorTarget);
    Ref<SceneObject> pavement;
    angles->TryGetCameraTarget(CameraAngleEnum::PassengerDoorCam, pavement);
    constexpr Vector3 back{0.9f, -0.6f, -10.0f}; // it looks ahead, along the flank to the door
    showcase.side_door_Target = &bus.AddChild("Beside the Door");
    showcase.side_door_Target->SetLocalPosition(bus.InverseTransformPoint(pavement->GetPosition()) + back);
    SceneObject& screen = *Scenes::FindObject("Proving Tools");
    Button& next = ui::AddButton(screen, "Cycle Camera Mode", ui::ButtonKind::Dark);
    next.GetObject().SetName(showcaseButton);
    RectTransform& rect = *next.GetComponent<RectTransform>();
    rect.SetAnchors({1, 1}, {1, 1}).SetPivot({1, 1});
    rect.SetAnchoredPosition({-30, -30});
    next.OnClicked.Add(&showcase, &TruckCameraController::CycleCameraMode);
}

void AddTestCamera(SceneObject& eye, const Ref<VehicleController>& bus) {
    auto& camera = eye.AddComponent<CameraControllerNew>();
    camera.CameraPresets = {CameraPreset{}, CameraPreset{.cameraAngle = CameraAngleEnum::Orbit, .OnlyYRotation = true},
                            CameraPreset{.cameraAngle = CameraAngleEnum::DriverSeatView, .IsFirstPerson = true}};
    camera.Initialize(bus);
}

std::string UseCamera(const Words& arguments) {
    const Ref<VehicleController> bus = NeedBus();
    const std::string name = arguments.empty() ? "" : arguments[0];
    const std::optional<CameraAngleEnum> angle = FromText<CameraAngleEnum>(name);
    SceneObject* const camera = ReplaceCamera(name != "Ride");
    if (!camera) {
        return "";
    }
    SceneObject& eye = *camera;
    if (angle) {
        AddController(eye, bus->GetObject()).SetCurrentCameraAngle(*angle);
    } else if (name == "Showcase") {
        AddShowcase(eye, bus->GetObject());
    } else if (name == "Test") {
        AddTestCamera(eye, bus);
    } else if (name == "Mouse") {
        eye.AddComponent<MouseOrbit>().Target = &bus->GetObject();
    } else if (name == "Garage") {
        eye.AddComponent<OrbitCamForGarage>()._target = &bus->GetObject();
    } else if (name == "Sweep") {
        auto& controller = AddController(eye, bus->GetObject());
        auto& sweep = eye.AddComponent<CameraSweep>();
        sweep.cameraController = &controller;
        sweep.StartRoutine(sweep.SweepCam(bus->GetObject().GetComponentInChildren<vehicle::CameraAngles>(true)));
    } else {
        ReplaceCamera(false);
        throw std::invalid_argument("it needs Ride, Showcase, Test, Mouse, Garage, Sweep, or an angle as Cabin");
    }
    return "";
}

std::string AddSignals(const Words& arguments) {
    const Ref<VehicleController> bus = NeedBus();
    SceneObject& junction = SceneObject::Create("Older Signals");
    junction.SetActive(false);
    junction.SetPose(bus->GetObject().TransformPoint({0, 0, 30}), bus->GetObject().GetRotation());
    auto& controller = junction.AddComponent<SignalController>();
    controller.signalType =
        arguments.empty() ? SignalType::Normal : FromText<SignalType>(arguments[0]).value_or(SignalType::Normal);
    auto& unused = junction.AddComponent<traffic::TrafficSignal>(); // its lamps are lent
    for (int i = 0; i < 4; ++i) {
        SceneObject& place = junction.AddChild("Approach");
        traffic::AddSignalHead(place, unused, {-4.5f + 3.0f * static_cast<float>(i), 0, 0},
                               Quaternion::Euler(0, 180, 0));
        for (const auto& visual : place.GetComponentsInChildren<traffic::TrafficLightVisual>(true)) {
            visual->SetEnabled(false);
        }
        auto& item = place.AddComponent<SignalItem>();
        item.signalController = &controller;
        item.lamps = place.GetComponentInChildren<traffic::SignalVisual>(true);
        controller.items.push_back(&item);
    }
    junction.SetActive(true);
    unused.SetEnabled(false);
    return "";
}

std::string Say(const Words& arguments) {
    if (arguments.size() != 2) {
        throw std::invalid_argument("it needs a text, and 0, 1 or 2");
    }
    NeedBus();
    Ref<ui::NotificationPopup> popup = Scenes::FindFirst<ui::NotificationPopup>();
    popup = popup ? popup : Ref(&ui::NotificationPopup::Add(*Scenes::FindObject("Proving Tools")));
    popup->GetQueue()->EnqueueMessage({.type = ui::MessageQueueType::NotificationPopup,
                                       .value = arguments[0],
                                       .intValue = ReadNumber<int>(arguments, 1)});
    return "";
}

} // namespace

void AddProvingCameras() {
    Console::Add("proving.camera", "NAME: an older camera: Ride, Showcase, Test, Mouse, Garage, Sweep or an angle",
                 UseCamera);
    Console::Add("proving.signals", "[Normal|Free]: four signals with a clock of their own", AddSignals);
    Console::Add("proving.say", "TEXT MOOD: a card for the driver; 0 neutral, 1 bad, 2 good", Say);
}

} // namespace older
