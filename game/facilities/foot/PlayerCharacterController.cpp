/*
 * Builds the player's walking figure with its camera and screen, and switches them on and off
 * together. Add wires the parts while the scene is made and leaves him inactive; Appear sets him
 * down and shows camera and screen, and Vanish takes them away again. The figure and the camera
 * are siblings under one object, so each has to be switched by itself. While he walks,
 * EachLateFrame turns his speed into the blend between standing, walking and running.
 */
#include "game/facilities/foot/PlayerCharacterController.h"

#include "engine/cameras/CameraBodies.h"
#include "engine/scene/Scene.h"
#include "game/facilities/driver/PlayerFigure.h"
#include "game/facilities/foot/BedRest.h"
#include "game/facilities/foot/InteractionUI.h"
#include "game/facilities/foot/Interactor.h"
#include "game/facilities/foot/PlayerCharacterAnimationPlayer.h"
#include "game/facilities/foot/PlayerCharacterCameraInput.h"
#include "game/facilities/foot/ThirdPersonController.h"
#include "game/facilities/foot/WalkPanel.h"
#include "game/facilities/foot/WayGiver.h"
#include "game/foundation/Layers.h"
#include "game/people/figures/FigureDriver.h"
#include "game/people/figures/Figures.h"
#include "game/ui/Theme.h"
#include "game/ui/guards/SafeAreaMechanism.h"
#include "game/ui/ride/KeyCap.h"

using namespace engine;
using foundation::Layer;

namespace facilities {

COMPONENT_CODE(PlayerCharacterController)

// --- Coming and going ---

// The camera behind him stands among others.
void PlayerCharacterController::WhenEnabled() {
    constexpr float beforeLens = 0.95f; // metres; he himself is always farther away
    people::Figures::SetSeenThrough(beforeLens);
}

// The distance is one setting for all figures, so it must not outlast his walk.
void PlayerCharacterController::WhenDisabled() { people::Figures::SetSeenThrough(0.0f); }

// He must be set out before LookAhead, which takes the yaw from where he then faces. The camera's
// earlier state is dropped before it is switched on, so that it doesn't carry on from where his
// last walk ended.
void PlayerCharacterController::Appear(Vector3 position, Quaternion rotation) {
    GetObject().SetActive(true);
    thirdPersonController->SetOut(position, rotation);
    GetComponent<PlayerCharacterCameraInput>()->LookAhead();
    characterCamera->GetComponent<VirtualCamera>()->InvalidatePreviousState();
    characterCamera->SetActive(true);
    playerUIContainer->Show(true);
    interactor->SetCheckingStatus(true);
}

void PlayerCharacterController::Vanish() {
    interactor->Clear();
    playerUIContainer->Show(false);
    characterCamera->SetActive(false);
    GetObject().SetActive(false);
}

// The pose takes two switches, custom and its own, as the idles do; they are set and cleared
// together.
void PlayerCharacterController::SetSitAnimationState(bool isSitting) {
    animatorController->SetBool(people::animations::custom, isSitting);
    animatorController->SetBool(people::animations::sit, isSitting);
}

void PlayerCharacterController::LookAt(Vector3 point) { thirdPersonController->LookAt(point); }

// His feet stand still on the ground.
void PlayerCharacterController::EachLateFrame() {
    forFingers->Show(ui::GetHands() == ui::Hands::Fingers);
    const people::FigureInfo& info = *_figure;
    const float speed = thirdPersonController->GetVelocity().Length();
    // 0 is standing, 1 walking and 2 running, and anything faster stays 2. With a walk of 1.5 and
    // a run of 4.5 metres a second, 0.75 gives 0.5 and 3 gives 1.5.
    animatorController->SetFloat(people::animations::locomotion,
                                 speed < info.walkSpeed
                                     ? speed / info.walkSpeed
                                     : 1.0f + Clamp01((speed - info.walkSpeed) / (info.runSpeed - info.walkSpeed)));
}

// --- Building ---

namespace {

// Over his shoulder: under roofs and beside his bus it comes nearer, and looks down at him who backs against that.
SceneObject& AddCamera(SceneObject& parent, SceneObject& head) {
    constexpr int priority = 50; // over the views of the bus
    SceneObject& object = parent.AddChild("Walk Camera");
    VirtualCamera& camera = object.AddComponent<VirtualCamera>();
    camera.priority = priority;
    camera.lens.fieldOfView = 50.0f;
    camera.trackingTarget = &head;
    ShoulderBody& body = object.AddComponent<ShoulderBody>();
    body.shoulderOffset = {0.45f, 0.1f, 0.0f};
    body.cameraSide = 1.0f;
    body.cameraDistance = 3.2f;
    body.leastDistance = 1.4f;
    body.obstacleLayers =
        foundation::wallLayers | foundation::MaskOf({Layer::Default, Layer::Obstacle, Layer::Facility, Layer::Terrain,
                                                     Layer::Road, Layer::Player, Layer::AIVehicle});
    // Off until Appear: with its priority it would otherwise take the picture from the bus.
    object.SetActive(false);
    return object;
}

// Appears under the thumb that touches the left half of the screen.
foundation::FloatingJoyStick& AddJoyStick(SceneObject& screen) {
    constexpr float ring = 300.0f, knob = 120.0f;
    Image& area = screen.AddChild("Walk").AddComponent<Image>();
    area.SetColor(ui::colors::night.WithAlpha(0.0f));
    area.GetComponent<RectTransform>()->SetAnchors({0, 0}, {0.45f, 0.75f});
    const auto addDisc = [&](const char* name, float size, Color color) {
        Image& disc = screen.AddChild(name).AddComponent<Image>();
        disc.box.radius = size / 2;
        disc.SetColor(color);
        RectTransform& rect = *disc.GetComponent<RectTransform>(); // its middle is where the thumb is
        // Both anchors are the lower left corner, so the position counts from there: a ring of 300
        // about 240 reaches from 90 to 390.
        rect.SetAnchors({0, 0}, {0, 0});
        rect.SetSizeDelta({size, size});
        rect.SetAnchoredPosition({240, 240});
        return Ref<Image>(&disc);
    };
    foundation::FloatingJoyStick& stick = area.GetObject().AddComponent<foundation::FloatingJoyStick>();
    stick.container = &area;
    stick.buttonCircle = addDisc("Ring", ring, ui::colors::snow);
    stick.buttonCircle->box.ring = 8.0f;
    stick.buttonCircleInner = addDisc("Knob", knob, ui::colors::snow.WithAlpha(0.8f));
    return stick;
}

} // namespace

PlayerCharacterController& PlayerCharacterController::Add(Scene& scene) {
    SceneObject& place = scene.AddObject("On Foot");
    SceneObject& walker = place.AddChild("Driver");
    auto& character = walker.AddComponent<PlayerCharacterController>();
    const people::Figure figure = GetPlayerFigure();
    // EachLateFrame reads this without asking whether it is set, so a controller has to come from
    // Add.
    character._figure = &people::Figures::GetInfo(figure);
    character.animatorController = &people::Figures::Add(walker, figure);
    walker.AddComponent<people::FigureDriver>();
    character.thirdPersonController = &walker.AddComponent<ThirdPersonController>();
    walker.AddComponent<WayGiver>();
    walker.AddComponent<BedRest>();
    // The camera input turns this head and the camera tracks it, so the view can go round him
    // without turning his body.
    SceneObject& head = walker.AddChild("Head");
    head.SetLocalPosition({0.0f, 1.55f, 0.0f});
    character.characterCamera = &AddCamera(place, head);
    // Makes up on the stick mean away from the camera, as GetWish takes its directions from this
    // view.
    character.thirdPersonController->view = character.characterCamera;

    SceneObject& canvas = scene.AddObject("On Foot Screen");
    canvas.AddComponent<Canvas>().order = 6; // over the HUD, below papers
    character.playerUIContainer = &canvas.AddComponent<CanvasGroup>();
    character.playerUIContainer->Show(false);
    SceneObject& safe = ui::AddSafeArea(canvas);
    character.panel = &WalkPanel::Add(canvas, safe);
    PlayerCharacterCameraInput& input = walker.AddComponent<PlayerCharacterCameraInput>();
    input.cameraTarget = &head;
    input.camera = character.characterCamera->GetComponent<ShoulderBody>();
    // It has a group of its own, so that the stick can be hidden from those who don't play with
    // fingers while the rest of the screen stays.
    SceneObject& stick = safe.AddChild("For Fingers");
    stick.AddComponent<RectTransform>().Stretch();
    character.forFingers = &stick.AddComponent<CanvasGroup>();
    input.floatingJoyStick = &AddJoyStick(stick);
    character.interactor = &walker.AddComponent<Interactor>();
    character.interactor->_interactUI = &InteractionUI::Add(safe);
    walker.AddComponent<PlayerCharacterAnimationPlayer>();
    // Switched off only once all is in place. IsWalking reads this very state, so it is false
    // until Appear.
    walker.SetActive(false);
    return character;
}

} // namespace facilities
