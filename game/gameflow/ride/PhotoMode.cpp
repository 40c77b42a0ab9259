#include "game/gameflow/ride/PhotoMode.h"

#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "game/cameras/LensSight.h"
#include "game/cameras/SimCameraLegacyBridge.h"
#include "game/cameras/SimInputAxisController.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/Attention.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/ui/Theme.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/ride/ButtonKey.h"
#include "game/ui/ride/KeyCap.h"
#include "game/ui/ride/RideKeys.h"
#include "game/ui/ride/RideParts.h"
#include "game/vehicle/hud/RideHud.h"
#include "game/vehicle/hud/RideHudParts.h"
#include "game/vehicle/hud/SlideInOptionsUI.h"

#include <array>
#include <cmath>

using namespace engine;
using ui::ButtonKind;
using ui::Icon;
namespace colors = ui::colors;

namespace gameflow {

COMPONENT_CODE(PhotoMode)

// --- The look ---

static Ref<Slider> AddControl(SceneObject& column, const char* name, float value) {
    constexpr float nameWidth = 200.0f;
    SceneObject& row = ui::AddRow(column).GetObject();
    ui::FixSize(ui::AddLine(row, name, 28.0f, colors::snow), {nameWidth, 64});
    Slider& slider = ui::AddSlider(row, 0.0f, 1.0f, value);
    slider.GetComponent<LayoutElement>()->flexibleSize.x = 1.0f;
    return &slider;
}

static Ref<CanvasGroup> AddWhereItIs(SceneObject& canvas) {
    LinearLayout& chip = ui::AddGlass(canvas, "Where It Is", false, 16.0f, {28, 12, 28, 12});
    chip.GetObject().AddComponent<SizeFitter>().fitsWidth = true;
    chip.GetComponent<RectTransform>()->Place({0.5f, 1}, {0, -vehicle::hud::margin}, {700, 72});
    ui::AddIcon(chip.GetObject(), Icon::Camera, 36.0f, colors::sun);
    ui::AddLine(chip.GetObject(), "The picture is in the folder \"pictures\"", 32.0f, colors::snow);
    CanvasGroup& group = chip.GetObject().AddComponent<CanvasGroup>();
    group.Show(false);
    return &group;
}

// The sliders lie one below the other: arrows to the side turn them.
PhotoMode& PhotoMode::Add(Scene& scene) {
    constexpr Vector2 size{560, 500};
    SceneObject& canvas = scene.AddObject("Photo Mode");
    canvas.AddComponent<Canvas>().order = 24; // below the pause
    PhotoMode& photo = canvas.AddComponent<PhotoMode>();
    canvas.AddComponent<ui::FocusArea>();
    photo._controls = &canvas.AddComponent<CanvasGroup>();
    photo._whereItIs = AddWhereItIs(canvas);
    LinearLayout& panel = ui::AddGlass(canvas, "Controls", true, 8.0f, {34, 20, 34, 24});
    panel.expandsWidth = true;
    panel.GetComponent<RectTransform>()->Place({1, 0}, {-vehicle::hud::margin, vehicle::hud::margin}, size);
    SceneObject& column = panel.GetObject();
    photo._yRotationSlider = AddControl(column, "Round the bus", 0.5f);
    photo._xRotationSlider = AddControl(column, "Height", 0.5f);
    photo._zoomSlider = AddControl(column, "Distance", 0.5f);
    photo._xOffSetSlider = AddControl(column, "Aside", 0.5f);
    photo._yOffSetSlider = AddControl(column, "Up", 0.2f);
    Button& take = ui::AddButton(column, "Take picture", ButtonKind::Primary, Icon::Camera);
    ui::AddMenuKey(take, ui::MenuKey::Yes);
    take.OnClicked.AddAuthored(&photo, &PhotoMode::TakePicture);
    Button& close = ui::AddIconButton(canvas, Icon::Close, ButtonKind::Dark);
    close.GetComponent<RectTransform>()->Place({1, 1}, {-vehicle::hud::margin, -vehicle::hud::margin}, {92, 92});
    close.OnClicked.AddAuthored(&photo, &PhotoMode::Close);
    ui::AnswerKeys(close, ui::RideKey::Close);
    ui::AddEdgeKeyCap(close.GetObject(), ui::RideKey::Close, ui::CapSide::Below);
    photo._controls->Show(false);
    return photo;
}

// --- Opening and closing ---

void PhotoMode::WhenStarted() {
    _xRotationSlider->OnChanged.Add(this, &PhotoMode::SetAngles);
    _yRotationSlider->OnChanged.Add(this, &PhotoMode::SetAngles);
    _zoomSlider->OnChanged.Add(this, &PhotoMode::SetDistance);
    _xOffSetSlider->OnChanged.Add(this, &PhotoMode::SetOffset);
    _yOffSetSlider->OnChanged.Add(this, &PhotoMode::SetOffset);
}

static cameras::OrbitCamera& AddPhotoCamera(const Camera& rideCamera, SceneObject& bus) {
    SceneObject& eye = SceneObject::Create("Photo Camera");
    eye.SetPose(rideCamera.GetObject().GetPosition(), rideCamera.GetObject().GetRotation());
    eye.SetTag("MainCamera");
    Camera& camera = eye.AddComponent<Camera>();
    camera.fieldOfView = rideCamera.fieldOfView;
    camera.farClip = rideCamera.farClip;
    cameras::OrbitCamera& orbit = eye.AddComponent<cameras::OrbitCamera>();
    orbit.target = &bus;
    orbit.isPhotoMode = true;
    orbit.allowPanning = false;
    orbit.rotationSensitivity = {0.2f, 0.2f};
    orbit.zoomSensitivity = 0.04f;
    orbit.verticalMinAngle = -10.0f;
    orbit.minDistance = 5.0f;
    orbit.maxDistance = 30.0f;
    return orbit;
}

// From before, on the door side, or from the first side on which nothing hides the bus. 0..1, as the slider.
static float ChooseSide(cameras::OrbitCamera& orbit, const cameras::SimCameraTarget& bus) {
    const cameras::LensSight sight(bus.GetObject().GetPosition());
    const cameras::FilmedBus filmed = cameras::FilmedBus::Of(bus);
    constexpr std::array sides{0.42f, 0.58f, 0.36f, 0.64f, 0.5f, 0.3f, 0.7f, 0.24f, 0.76f, 0.12f, 0.88f, 0.0f};
    float best = sides.front(), most = -1.0f;
    for (const float side : sides) {
        orbit.SetRot({orbit.GetRot().x, side * 360.0f});
        const Vector3 eye = orbit.GetWantedPlace();
        const float seen = sight.HasRoom(eye, filmed) ? sight.GetSeenShare(eye, filmed) : 0.0f;
        const float share = sight.HasView(eye, filmed) ? seen : seen * 0.5f;
        if (share > most) {
            most = share;
            best = side;
        }
        if (share == 1.0f) {
            break;
        }
    }
    return best;
}

// Behind the picture the ride's own view stays as it is.
static void HoldRideView(bool isHeld) {
    SceneObject& camera = GameManager::GetInstance()->rideCamera->GetObject();
    camera.GetComponent<cameras::SimGestureReader>()->SetEnabled(!isHeld);
    camera.GetComponent<cameras::SimInputAxisController>()->SetEnabled(!isHeld);
}

void PhotoMode::Open() {
    GameManager& ride = *GameManager::GetInstance();
    const Ref<SceneObject> bus = ride.bus->TruckTransform;
    _rideCamera = Camera::GetMain();
    const bool isAtHand = ride.attention->IsFree() || ride.attention->IsOnlyFilmed();
    if (IsOpen() || !bus || !_rideCamera || !isAtHand || !ride.attention->CanPause()) {
        return;
    }
    vehicle::SlideInOptionsUI::CloseAny(); // it has the button for this
    ride.attention->Take(Distraction::Photo, [this] { Close(); });
    _orbitCamera = &AddPhotoCamera(*_rideCamera, *bus);
    _rideCamera->SetEnabled(false);
    _controls->Show(true);
    _zoomSlider->SetValueSilently(0.4f);
    SetDistance(_zoomSlider->GetValue());
    _xRotationSlider->SetValueSilently(0.2f);
    _xOffSetSlider->SetValueSilently(0.5f);
    _yOffSetSlider->SetValueSilently(0.17f);
    SetAngles(0.0f);
    SetOffset(0.0f);
    _yRotationSlider->SetValueSilently(ChooseSide(*_orbitCamera, *bus->GetComponent<cameras::SimCameraTarget>()));
    SetAngles(0.0f);
    HoldRideView(true);
}

void PhotoMode::Close() {
    if (!IsOpen()) {
        return;
    }
    _orbitCamera->GetObject().Destroy();
    _orbitCamera = nullptr;
    StopRoutine(_picture);
    _whereItIs->Show(false);
    if (_rideCamera) {
        _rideCamera->SetEnabled(true);
    }
    _controls->Show(false);
    HoldRideView(false);
    GameManager::GetInstance()->attention->Release(Distraction::Photo);
}

void PhotoMode::WhenDestroyed() {
    if (_orbitCamera) {
        _orbitCamera->GetObject().Destroy();
    }
}

// --- Sliders ---

void PhotoMode::SetAngles(float) {
    _orbitCamera->SetRot(
        {Lerp(_orbitCamera->verticalMinAngle, _orbitCamera->verticalMaxAngle, _xRotationSlider->GetValue()),
         _yRotationSlider->GetValue() * 360.0f});
}

void PhotoMode::SetDistance(float value) {
    _orbitCamera->SetDistance(Lerp(_orbitCamera->minDistance, _orbitCamera->maxDistance, value));
}

void PhotoMode::SetOffset(float) {
    constexpr float reach = 5.0f; // metres to both sides
    constexpr float height = 10.0f;
    _orbitCamera->targetPositionOffset = {Lerp(-reach, reach, _xOffSetSlider->GetValue()),
                                          height * _yOffSetSlider->GetValue(), 0.0f};
}

// --- Pictures ---

// The game's own key for it.
void PhotoMode::TakePicture() {
    Input::InjectKey(Key::F12, true);
    Input::InjectKey(Key::F12, false);
}

void PhotoMode::EachFrame() {
    if (ui::WasPressed(ui::RideKey::Photos) && !Input::isTyping) {
        IsOpen() ? Close() : Open();
    }
    if (!IsOpen()) {
        return;
    }
    FollowStick();
    FollowFingers();
    if (Input::WasKeyPressed(Key::F12)) {
        StopRoutine(_picture);
        _picture = StartRoutine(HideForPicture());
    }
}

void PhotoMode::FollowStick() {
    constexpr float speed = 90.0f; // degrees a second
    const Vector2 stick{Input::GetAxis(GamepadAxis::RightX), Input::GetAxis(GamepadAxis::RightY)};
    const Vector2 way = stick * (speed * Time::GetUnscaledDelta());
    _orbitCamera->SetRot(_orbitCamera->GetRot() + Vector2{-way.y, way.x});
}

// The sliders follow when the player drags the picture or turns the mouse wheel.
void PhotoMode::FollowFingers() {
    const cameras::OrbitCamera& orbit = *_orbitCamera;
    const float turns = orbit.GetRot().y / 360.0f;
    const bool isWhole = turns >= 0.0f && turns <= 1.0f; // both ends of the slider are the same place
    _yRotationSlider->SetValueSilently(isWhole ? turns : turns - std::floor(turns));
    _xRotationSlider->SetValueSilently(InverseLerp(orbit.verticalMinAngle, orbit.verticalMaxAngle, orbit.GetRot().x));
    _zoomSlider->SetValueSilently(InverseLerp(orbit.minDistance, orbit.maxDistance, orbit.GetDistance()));
}

Routine PhotoMode::HideForPicture() {
    constexpr double toRead = 3.0; // seconds
    _controls->Show(false);
    co_await NextFrame();
    _controls->Show(true);
    _whereItIs->Show(true);
    co_await RealSeconds(toRead);
    _whereItIs->Show(false);
}

} // namespace gameflow
