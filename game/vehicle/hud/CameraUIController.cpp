/*
 * Builds a hint chip on the screen and fades it in and out when the camera comes to the orbit
 * view, worded for stick or finger. Each camera change also resizes the speedometer and cuts short
 * a hint still running.
 */
#include "game/vehicle/hud/CameraUIController.h"

#include "engine/core/Time.h"
#include "engine/maths/Maths.h"
#include "game/ui/ride/KeyCap.h"
#include "game/ui/ride/RideParts.h"
#include "game/vehicle/hud/RideHudParts.h"

#include <algorithm>

using namespace engine;
namespace colors = ui::colors;

namespace vehicle {

COMPONENT_CODE(CameraUIController)

// On the side of the button that leads here, below how the bus is and who sits where.
void CameraUIController::Add(const HudPlaces& places) {
    SceneObject& place = places.screen.AddChild("Orbit Hint");
    place.AddComponent<RectTransform>().Place({1, 1}, {-hud::margin, -650}, {700, 72});
    LinearLayout& chip = ui::AddGlass(place, "Chip", false, 16.0f, {28, 12, 28, 12});
    // The chip grows with its text, which is set only when the hint starts.
    chip.GetObject().AddComponent<SizeFitter>().fitsWidth = true;
    chip.GetComponent<RectTransform>()->Place({1, 0.5f}, {}, {700, 64});
    ui::AddIcon(chip.GetObject(), ui::Icon::Refresh, 36.0f, colors::sun);

    // Sits beside HUDController, which OnCameraChanged fetches from the same object.
    CameraUIController& hints = places.hud.GetObject().AddComponent<CameraUIController>();
    hints._howTo = &ui::AddLine(chip.GetObject(), " ", 32.0f, colors::snow);
    hints._threeSixtyCanvasGroup = &place.AddComponent<CanvasGroup>();
    hints._threeSixtyCanvasGroup->Show(false);
}

// Seen from the driver's seat, the bus has instruments of its own: the HUD's dial leaves them free.
static void SizeSpeedometer(HUDController& hud, bool isBesideInstruments) {
    constexpr float small = 0.62f;
    // The ring's parent is scaled, so that its neighbours shrink along with it.
    hud._speedRing->GetObject().GetParent()->SetLocalScale(Vector3::One() * (isBesideInstruments ? small : 1.0f));
}

void CameraUIController::OnCameraChanged(CameraAngleEnum angle) {
    SizeSpeedometer(*GetComponent<HUDController>(), angle == CameraAngleEnum::Cabin);
    // Stopped before the alpha is cleared, or the old routine would go on writing it.
    StopRoutine(_orbitIndicator);
    _threeSixtyCanvasGroup->alpha = 0.0f;
    if (angle == CameraAngleEnum::Orbit && ui::GetHands() != ui::Hands::Keys) { // none turns it
        _orbitIndicator = StartRoutine(ShowOrbitIndicator());
    }
}

Routine CameraUIController::ShowOrbitIndicator() {
    const bool hasStick = ui::GetHands() == ui::Hands::Gamepad;
    _howTo->SetText(hasStick ? "Right stick: look around the bus" : "Drag to look around the bus");
    const float end = 2.0f * _fadeDur + _holdDur;
    for (float time = 0.0f; time < end; time += Time::GetDelta()) {
        // Rises, holds and falls in one formula. With 1 s fades and a 2 s hold, the alpha is 0.5
        // at 0.5 s, 1 from 1 s to 3 s, and 0.5 again at 3.5 s.
        _threeSixtyCanvasGroup->alpha = Clamp01(std::min(time, end - time) / _fadeDur);
        co_await NextFrame();
    }
    // The last frame rarely lands on the end, and IsOpen counts any remaining alpha as open.
    _threeSixtyCanvasGroup->alpha = 0.0f;
}

} // namespace vehicle
