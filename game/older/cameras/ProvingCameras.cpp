/*
 * Registers console commands that try out older cameras, a row of signals and message cards beside
 * the bus on the proving ground. UseCamera checks the name, lets ReplaceCamera clear away the last
 * camera and make a bare new one, and hands that to the function which the table olderCameras
 * holds for the name. That function adds the components and often a button. Nothing is remembered
 * between commands except in the scene itself, where the camera, its button and some helper points
 * are found again by their names. Bad input is reported by throwing std::invalid_argument.
 */
#include "game/older/cameras/ProvingCameras.h"

#include "engine/core/Console.h"
#include "engine/core/ReadNumber.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "game/devtools/proving/SignalController.h"
#include "game/older/cameras/CameraControllerNew.h"
#include "game/older/cameras/CameraTransitionManager.h"
#include "game/older/cameras/OrbitToys.h"
#include "game/older/cameras/SmallCameras.h"
#include "game/traffic/control/TrafficSignal.h"
#include "game/traffic/tiles/SignalHead.h"
#include "game/ui/Theme.h"
#include "game/ui/messages/NotificationPopup.h"
#include "game/vehicle/mirrors/MirrorRefereces.h"

#include <algorithm>
#include <stdexcept>

using namespace engine;
using namespace cameras;
using devtools::SignalController;
using devtools::SignalItem;
using devtools::SignalType;

namespace older {

namespace {

using Words = std::vector<std::string>;

// AddCameraButton gives this name and ReplaceCamera searches for it; were the two to differ, old
// buttons would stay and call cameras that are gone.
constexpr const char* cameraButton = "Camera Button";

Ref<VehicleController> NeedBus() {
    const Ref<VehicleController> bus = Scenes::FindFirst<VehicleController>();
    // ShowCard and AddCameraButton use Proving Tools without a check of their own, so a command
    // calls this before it gets to them.
    if (!bus || !Scenes::FindObject("Proving Tools") || !Camera::GetMain()) {
        throw std::invalid_argument("it needs the proving ground: bus.drive Capela");
    }
    return bus;
}

void ShowCard(const std::string& text, int mood) {
    Ref<ui::NotificationPopup> popup = Scenes::FindFirst<ui::NotificationPopup>();
    // One popup serves for later cards too; it is made when the first card finds none.
    popup = popup ? popup : Ref(&ui::NotificationPopup::Add(*Scenes::FindObject("Proving Tools")));
    popup->GetQueue()->EnqueueMessage(
        {.type = ui::MessageQueueType::NotificationPopup, .value = text, .intValue = mood});
}

// --- Cameras ---

// A camera of its own, in place of the last one and of that of rides, which rests meanwhile.
SceneObject* ReplaceCamera(bool isOlder) {
    for (const char* last : {"Older Camera", cameraButton}) {
        if (SceneObject* found = Scenes::FindObject(last)) {
            // Destroyed at once, so that the last camera and its button are gone before new ones
            // take the same names.
            found->DestroyNow();
        }
    }
    Camera& ride = *Scenes::FindObject("Ride Camera")->GetComponentInChildren<Camera>();
    // Asked for no older camera, this is the way back: the ride's camera is switched on again and
    // null is returned.
    ride.SetEnabled(!isOlder);
    if (!isOlder) {
        return nullptr;
    }
    SceneObject& eye = SceneObject::Create("Older Camera");
    eye.SetTag("MainCamera");
    // Starting from the ride's view gives a sensible picture until the added component first
    // places the camera.
    eye.SetPose(ride.GetObject().GetPosition(), ride.GetObject().GetRotation());
    eye.AddComponent<Camera>().farClip = ride.farClip;
    return &eye;
}

// In the corner of the screen, until the next camera comes.
Button& AddCameraButton(const char* words) {
    Button& button = ui::AddButton(*Scenes::FindObject("Proving Tools"), words, ui::ButtonKind::Dark);
    button.GetObject().SetName(cameraButton);
    RectTransform& rect = *button.GetComponent<RectTransform>();
    // Anchors and pivot share the upper right corner, so the offset of -30 on both axes moves the
    // button inwards.
    rect.SetAnchors({1, 1}, {1, 1}).SetPivot({1, 1});
    rect.SetAnchoredPosition({-30, -30});
    return button;
}

Ref<vehicle::CameraAngles> GetAngles(const SceneObject& bus) {
    return bus.GetComponentInChildren<vehicle::CameraAngles>(true);
}

Ref<SceneObject> FindAnchor(const SceneObject& bus, CameraAngleEnum angle) {
    Ref<SceneObject> anchor;
    // The anchor stays empty unless this call fills it. Callers that read its position straight
    // away need a bus with an anchor for that angle.
    GetAngles(bus)->TryGetCameraTarget(angle, anchor);
    return anchor;
}

CameraController& AddController(SceneObject& eye, SceneObject& bus) {
    auto& controller = eye.AddComponent<CameraController>();
    // Init comes first, so that callers may choose an angle on the controller they get back.
    controller.Init(&bus);
    return controller;
}

void AddShowcase(SceneObject& eye, SceneObject& bus) {
    auto& showcase = eye.AddComponent<TruckCameraController>();
    showcase.truck = &bus;
    showcase.interiorTarget = FindAnchor(bus, CameraAngleEnum::PassengerView);
    constexpr Vector3 back{0.9f, -0.6f, -10.0f}; // it looks ahead, along the flank to the door
    const Ref<SceneObject> pavement = FindAnchor(bus, CameraAngleEnum::PassengerDoorCam);
    showcase.side_door_Target = &bus.AddChild("Beside the Door");
    // The pavement point is brought into the space of the bus before the offset is added, so 10
    // metres back means along the bus, whichever way it stands. No rotation is set, for Stand
    // takes that from the truck.
    showcase.side_door_Target->SetLocalPosition(bus.InverseTransformPoint(pavement->GetPosition()) + back);
    AddCameraButton("Cycle Camera Mode").OnClicked.Add(&showcase, &TruckCameraController::CycleCameraMode);
}

void AddTestCamera(SceneObject& eye, SceneObject& bus) {
    auto& camera = eye.AddComponent<CameraControllerNew>();
    // Filled before Initialize: GetActivePreset reads the list with at(), which throws when it is
    // empty. The third view can't be turned by the player, so it is the one that gets distances
    // and heights of its own.
    camera.CameraPresets = {CameraPreset{}, CameraPreset{.cameraAngle = CameraAngleEnum::Orbit, .OnlyYRotation = true},
                            CameraPreset{.cameraAngle = CameraAngleEnum::TopOfTheTruck,
                                         .EnableRotation = false,
                                         .forwardDistance = 18,
                                         .reverseDistance = 14,
                                         .forwardHeight = 6,
                                         .reverseHeight = 4,
                                         .angleFollowStrength = 0.3f},
                            CameraPreset{.cameraAngle = CameraAngleEnum::DriverSeatView, .IsFirstPerson = true}};
    camera.Initialize(bus.GetComponent<VehicleController>());
    AddCameraButton("Next View").OnClicked.Add(&camera, &CameraControllerNew::SetNextCamera);
}

void AddMouseOrbit(SceneObject& eye, SceneObject& bus) { eye.AddComponent<MouseOrbit>().Target = &bus; }

void AddGarageOrbit(SceneObject& eye, SceneObject& bus) {
    auto& orbit = eye.AddComponent<OrbitCamForGarage>();
    orbit._target = &bus;
    // An inclination of 1.3 radians is about 74 degrees from straight above, so the camera ends
    // some 16 degrees over the level of its target. It lies within the default limits of 0.3 and
    // 1.5.
    AddCameraButton("From the Front").OnClicked.Add(&orbit, [&orbit] { orbit.GoToTargetAngle(0.5f * pi, 1.3f); });
}

// From the driver's place, which the player turns with a finger.
void AddTurningHead(SceneObject& eye, SceneObject& bus) {
    // CamRotate writes local angles alone; as a child of the bus the camera is carried along, and
    // its turns count from the bus's heading.
    eye.SetParent(&bus);
    eye.SetPose(FindAnchor(bus, CameraAngleEnum::Cabin)->GetPosition(), bus.GetRotation());
    auto& head = eye.AddComponent<CamRotate>();
    head.Initialize(bus);
    // The button asks for the glide directly, so it shouldn't wait the default 5 seconds first.
    head.resetTimer = 0.0f;
    AddCameraButton("Look Ahead").OnClicked.Add(&head, [&head] { head.StartRoutine(head.CamReset()); });
}

// From the driver's place to the pavement before the door, in a bow around the nose.
void FlyToDoor(SceneObject& eye, SceneObject& bus) {
    const Ref<vehicle::CameraAngles> angles = GetAngles(bus);
    // Built once for a bus and found by name afterwards, so repeated commands don't pile up ways.
    if (!angles->GetObject().FindChild("Way to the Door")) {
        auto& way = angles->GetObject().AddChild("Way to the Door").AddComponent<vehicle::CameraTransition>();
        way.to = CameraAngleEnum::PassengerDoorCam;
        way.duration = 4.0f;
        // The curve runs from the first anchor to the last. The two children between only bend it,
        // first 20 metres ahead of the bus and then 9 metres aside, so the camera doesn't pass
        // through them. Fly needs all four points.
        way.pathPoints = {FindAnchor(bus, way.from), &way.GetObject().AddChild("Ahead"),
                          &way.GetObject().AddChild("Aside"), FindAnchor(bus, way.to)};
        way.pathPoints[1]->SetPosition(bus.TransformPoint({0, 3, 20}));
        way.pathPoints[2]->SetPosition(bus.TransformPoint({-9, 3, 18}));
        angles->Init();
    }
    // A new manager takes Cabin as its current angle, so the way is looked up from there to the
    // door.
    auto& manager = eye.AddComponent<CameraTransitionManager>();
    manager.Initialize(eye.GetComponent<Camera>(), angles);
    manager.TransitionToAngle(CameraAngleEnum::PassengerDoorCam);
}

// What the left mirror sees, whose camera is off until then.
void AddMirror(SceneObject& eye, SceneObject& bus) {
    const SceneObject& glass =
        bus.GetComponentInChildren<vehicle::MirrorRefereces>(true)->GetMirrorCameras().front()->GetObject();
    // The pose is copied here once, from the first of the mirror cameras.
    eye.SetPose(glass.GetPosition(), glass.GetRotation());
    eye.GetComponent<Camera>()->SetEnabled(false);
    eye.AddComponent<MirrorCamera>();
    auto& holder = eye.AddComponent<AttachCameraToParent>();
    holder._camTransform = &eye;
    holder._camParent = &bus;
}

void AddFog(SceneObject& eye, SceneObject& bus) {
    AddController(eye, bus).SetCurrentCameraAngle(CameraAngleEnum::Follow);
    eye.AddComponent<FogDensity>().fogDensity = 0.02f;
}

void AddTaps(SceneObject& eye, SceneObject& bus) {
    AddController(eye, bus).SetCurrentCameraAngle(CameraAngleEnum::Follow);
    // The handler captures nothing, so unlike those of the buttons it is added without an owner.
    // Mood 0 is the neutral card.
    eye.AddComponent<CameraRayCast>().OnTargetHit.Add([](SceneObject& tapped) { ShowCard(tapped.GetName(), 0); });
}

// --- Shots around a ride ---

CameraSweep& AddSweep(SceneObject& eye, SceneObject& bus) {
    auto& sweep = eye.AddComponent<CameraSweep>();
    sweep.cameraController = &AddController(eye, bus);
    // StartFade and EndFade read this point, so Begin and End need a bus with such a child. Rest
    // puts its own point here instead, and SweepCam does without.
    sweep.frontTransform = bus.FindChild("Framing Point");
    sweep.fadeUI = Scenes::FindFirst<ui::FadeUI>();
    return sweep;
}

void SweepRound(SceneObject& eye, SceneObject& bus) {
    CameraSweep& sweep = AddSweep(eye, bus);
    sweep.StartRoutine(sweep.SweepCam(GetAngles(bus)));
}

void BeginRide(SceneObject& eye, SceneObject& bus) {
    CameraSweep& sweep = AddSweep(eye, bus);
    sweep.FadeCamera();
    // Both routines run side by side. StartFade cuts to the front within a frame, while this one
    // first waits a second, so the cut is long done when the fade begins and the controller takes
    // over again.
    sweep.StartRoutine(sweep.ContinueStartFade(true));
}

void EndRide(SceneObject& eye, SceneObject& bus) {
    CameraSweep& sweep = AddSweep(eye, bus);
    // EndFade doesn't switch the controller back on, so the view rests at the front until another
    // camera is chosen.
    sweep.StartRoutine(sweep.EndFade(sweep.frontTransform));
}

// From behind the bus it glides there, then comes to the same place once more through black.
Routine ShowRest(Ref<CameraSweep> sweep) {
    sweep->cameraController->SetCurrentCameraAngle(CameraAngleEnum::Follow);
    co_await Seconds(1);
    sweep->cameraController->RestStopCameraSweep(sweep->frontTransform);
    co_await Seconds(3);
    // Waits 2 seconds, fades and cuts after 1 more, so with the 1 and 3 seconds above the cut
    // comes about 7 seconds after the start. It ends before any fade out, which is why that
    // follows here.
    co_await sweep->RestStopStartFade(sweep->frontTransform);
    sweep->fadeUI->CanvasFadeOut(0.5f);
}

void Rest(SceneObject& eye, SceneObject& bus) {
    CameraSweep& sweep = AddSweep(eye, bus);
    if (SceneObject* place = bus.FindChild("Rest Place")) {
        sweep.frontTransform = place;
    } else {
        sweep.frontTransform = &bus.AddChild("Rest Place");
        // Ten metres to one side, 4 up and 3 ahead. The position is set before LookAt, because the
        // direction depends on it.
        sweep.frontTransform->SetPosition(bus.TransformPoint({-10, 4, 3}));
        sweep.frontTransform->LookAt(bus.TransformPoint({0, 1.5f, 0}));
    }
    sweep.StartRoutine(ShowRest(&sweep));
}

struct OlderCamera {
    std::string_view name;
    void (*add)(SceneObject& eye, SceneObject& bus);
};

// A new camera needs just a row here, since the help, the error text and the lookup all read this
// table. Its name must be neither Ride nor the name of an angle: Ride is kept for the way back,
// and angles are tried before the rows.
constexpr OlderCamera olderCameras[] = {
    {"Showcase", AddShowcase},
    {"Test", AddTestCamera},
    {"Mouse", AddMouseOrbit},
    {"Garage", AddGarageOrbit},
    {"Head", AddTurningHead},
    {"Door", FlyToDoor},
    {"Mirror", AddMirror},
    {"Fog", AddFog},
    {"Tap", AddTaps},
    {"Sweep", SweepRound},
    {"Begin", BeginRide},
    {"End", EndRide},
    {"Rest", Rest},
};

std::string ListCameras() {
    std::string names;
    for (const OlderCamera& camera : olderCameras) {
        names += std::string(camera.name) + ", ";
    }
    return names + "Ride, or an angle as Cabin";
}

std::string UseCamera(const Words& arguments) {
    SceneObject& bus = NeedBus()->GetObject();
    const std::string name = arguments.empty() ? "" : arguments[0];
    const std::optional<CameraAngleEnum> angle = FromText<CameraAngleEnum>(name);
    const auto* const camera = std::ranges::find(olderCameras, name, &OlderCamera::name);
    // Checked before ReplaceCamera, so a wrong name leaves the present camera as it is.
    if (name != "Ride" && !angle && camera == std::end(olderCameras)) {
        throw std::invalid_argument("it needs " + ListCameras());
    }
    SceneObject* const eye = ReplaceCamera(name != "Ride");
    if (angle) {
        AddController(*eye, bus).SetCurrentCameraAngle(*angle);
    } else if (eye) {
        camera->add(*eye, bus);
    }
    return "";
}

// --- Signals and cards ---

std::string AddSignals(const Words& arguments) {
    const Ref<VehicleController> bus = NeedBus();
    SceneObject& junction = SceneObject::Create("Older Signals");
    // Kept inactive while it is put together, so that the controller and its items are switched on
    // with their type, lamps and list already set.
    junction.SetActive(false);
    junction.SetPose(bus->GetObject().TransformPoint({0, 0, 30}), bus->GetObject().GetRotation());
    auto& controller = junction.AddComponent<SignalController>();
    // A word that is no signal type quietly becomes Normal, where UseCamera would throw for a
    // wrong name.
    controller.signalType =
        arguments.empty() ? SignalType::Normal : FromText<SignalType>(arguments[0]).value_or(SignalType::Normal);
    auto& unused = junction.AddComponent<traffic::TrafficSignal>(); // its lamps are lent
    for (int i = 0; i < 4; ++i) {
        SceneObject& place = junction.AddChild("Approach");
        // The four heads stand in a row at -4.5, -1.5, 1.5 and 4.5 metres, centred 30 metres ahead
        // of the bus, and are turned round by 180 degrees against its heading.
        traffic::AddSignalHead(place, unused, {-4.5f + 3.0f * static_cast<float>(i), 0, 0},
                               Quaternion::Euler(0, 180, 0));
        for (const auto& visual : place.GetComponentsInChildren<traffic::TrafficLightVisual>(true)) {
            // Switched off, like the TrafficSignal at the end, so that the lamps are left to the
            // SignalController.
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
    // The number is read before ShowCard runs, so one that can't be read shows no card.
    ShowCard(arguments[0], ReadNumber<int>(arguments, 1));
    return "";
}

} // namespace

void AddProvingCameras() {
    // This help text is put together once, at registration, while the error in UseCamera builds
    // the list anew.
    Console::Add("proving.camera", "NAME: an older camera: " + ListCameras(), UseCamera);
    Console::Add("proving.signals", "[Normal|Free]: four signals with a clock of their own", AddSignals);
    Console::Add("proving.say", "TEXT MOOD: a card for the driver; 0 neutral, 1 bad, 2 good", Say);
}

} // namespace older
