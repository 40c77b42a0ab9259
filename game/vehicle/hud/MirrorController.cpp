#include "game/vehicle/hud/MirrorController.h"

#include "engine/input/Input.h"
#include "engine/render/SceneLighting.h"
#include "game/foundation/settings/SettingsSaveData.h"
#include "game/ui/Theme.h"
#include "game/ui/ride/RideKeys.h"
#include "game/vehicle/PlayerVehicleManager.h"
#include "game/vehicle/hud/HUDController.h"
#include "game/vehicle/hud/RideHudParts.h"
#include "game/vehicle/mirrors/MirrorRefereces.h"

#include <utility>

using namespace engine;
using foundation::SettingsSaveData;
namespace colors = ui::colors;

namespace vehicle {

COMPONENT_CODE(MirrorController)

static constexpr Vector2 mirrorSize{152, 304};

static CanvasGroup& AddMirror(SceneObject& screen, float side) {
    constexpr float radius = 30.0f;
    constexpr float frame = 7.0f;
    constexpr float fromEdge = 372.0f; // between the driver's bars and the next stop
    SceneObject& panel = screen.AddChild(side < 0 ? "Mirror Left" : "Mirror Right");
    panel.AddComponent<RectTransform>().Place({side < 0 ? 0.0f : 1.0f, 1}, {-side * fromEdge, 0}, mirrorSize);
    constexpr Vector2 middle{0.5f, 0.5f};
    hud::AddBox(panel, middle, {}, mirrorSize, {.radius = radius, .shadowSize = 14.0f, .shadowOffset = {0, -4}},
                colors::night);
    Image& picture = hud::AddBox(panel, middle, {}, mirrorSize - Vector2{frame, frame},
                                 {.radius = radius - 0.5f * frame}, Color::White());
    picture.GetObject().SetName("Picture");
    static const std::shared_ptr<Material> glass = Material::Create("mirrorpanel", "Mirror Panel");
    picture.material = glass;
    hud::AddBox(panel, middle, {}, mirrorSize, {.radius = radius, .ring = frame}, colors::lightNight);
    hud::AddBox(panel, middle, {}, mirrorSize, {.radius = radius, .ring = 2.0f}, colors::snow.WithAlpha(0.3f));
    return panel.AddComponent<CanvasGroup>();
}

void MirrorController::Add(const HudPlaces& places) {
    MirrorController& mirrors = places.hud.GetObject().AddComponent<MirrorController>();
    mirrors.leftMirrorCanvasGroup = &AddMirror(places.screen, -1);
    mirrors.rightMirrorCanvasGroup = &AddMirror(places.screen, 1);
    mirrors.SetMirrorUIStatus(false);
    Button& button =
        hud::AddSwitch(places.drawer, places.hud,
                       {ui::Icon::Mirror, "Mirrors", ui::RideKey::Mirrors, colors::sun, [](VehicleController& bus) {
                            return bus.GetComponent<PlayerVehicleManager>()->mirrorReference->isOnHud;
                        }});
    button.OnClicked.Add(&mirrors, &MirrorController::Toggle);
}

void MirrorController::Initialize(MirrorRefereces& mirrors) {
    _mirrorRefereces = &mirrors;
    _mirrorTurnedOn = SettingsSaveData::Instance()->mirrorsOn;
    SetMirrorUIStatus(_mirrorTurnedOn);
    mirrors.SetCamStatus(_mirrorTurnedOn);
}

void MirrorController::Toggle() {
    _mirrorTurnedOn = !_mirrorTurnedOn;
    SetMirrorUIStatus(_mirrorTurnedOn);
    SettingsSaveData::Change([this](SettingsSaveData& settings) { settings.mirrorsOn = _mirrorTurnedOn; });
    OnToggleClicked.Raise();
}

void MirrorController::SetIsRightMirrorNeeded(bool isNeeded) {
    _isRightMirrorNeeded = isNeeded;
    SetMirrorUIStatus(_mirrorTurnedOn);
}

void MirrorController::SetLeftHidden(bool isHidden) {
    if (std::exchange(_isLeftHidden, isHidden) != isHidden) {
        SetMirrorUIStatus(_mirrorTurnedOn);
    }
}

void MirrorController::SetRightHidden(bool isHidden) {
    if (std::exchange(_isRightHidden, isHidden) != isHidden) {
        SetMirrorUIStatus(_mirrorTurnedOn);
    }
}

void MirrorController::SetMirrorUIStatus(bool isOn) {
    leftMirrorCanvasGroup->Show(isOn && !_isLeftHidden);
    rightMirrorCanvasGroup->Show(isOn && _isRightMirrorNeeded && !_isRightHidden);
    if (_mirrorRefereces) {
        _mirrorRefereces->isOnHud = isOn;
    }
}

// Its key also works while the drawer is closed.
void MirrorController::EachFrame() {
    if (ui::WasPressed(ui::RideKey::Mirrors) && !Input::isTyping &&
        GetComponent<HUDController>()->GetHUDStatus() == HUDStatus::ShowHUD) {
        Toggle();
    }
}

void MirrorController::EachLateFrame() {
    if (!_mirrorTurnedOn || !_mirrorRefereces) {
        return;
    }
    const auto& cameras = _mirrorRefereces->GetMirrorCameras();
    ShowPicture(*leftMirrorCanvasGroup, cameras.front()->target);
    ShowPicture(*rightMirrorCanvasGroup, cameras.back()->target);
}

void MirrorController::ShowPicture(CanvasGroup& panel, const std::shared_ptr<Texture>& picture) {
    constexpr float widest = 1880.0f; // of the screen, on which the next stop reaches over the mirrors
    RectTransform& place = *panel.GetComponent<RectTransform>();
    const bool isNarrow = panel.GetObject().GetParent()->GetComponent<RectTransform>()->GetSize().x < widest;
    const float besideStop = &panel == &*rightMirrorCanvasGroup ? -146.0f : -40.0f; // below the buttons there
    place.SetAnchoredPosition({place.GetAnchoredPosition().x, isNarrow ? -176.0f : besideStop});

    Image& image = *panel.GetObject().FindChild("Picture")->GetComponent<Image>();
    if (!image.GetSprite() || image.GetSprite()->texture != picture) {
        image.SetOwnSprite(std::make_shared<Sprite>("Mirror", picture));
    }
    if (const float exposure = SceneLighting::Get().exposure;
        image.material->values.GetFloat("_Exposure") != exposure) {
        image.material->values.SetFloat("_Exposure", exposure);
    }
}

} // namespace vehicle
