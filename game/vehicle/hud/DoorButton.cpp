#include "game/vehicle/hud/DoorButton.h"

#include "engine/core/Time.h"
#include "game/ui/Theme.h"
#include "game/vehicle/hud/RideHudParts.h"

#include <cmath>

using namespace engine;
namespace colors = ui::colors;

namespace vehicle {

COMPONENT_CODE(DoorButton)

void DoorButton::OnDoorUpdated(bool isOpen) {
    _isDoorOpened = isOpen;
    _mustOpen = false;
    _mustClose &= isOpen;
    _refusalTime = 0.0f;
}

void DoorButton::TriggerOpenDoorWarning(bool status) { _mustOpen = status && !_isDoorOpened; }

void DoorButton::TriggerCloseDoorWarning(bool status) { _mustClose = status; }

void DoorButton::Refuse() {
    constexpr float seconds = 2.0f;
    _refusalTime = seconds;
}

Color DoorButton::GetDoorColor() const {
    return _mustClose ? colors::berry : _isDoorOpened ? colors::leaf : colors::snow;
}

void DoorButton::EachLateFrame() {
    constexpr float slideSeconds = 0.5f;
    constexpr float flashSeconds = 0.7f;
    const float delta = Time::GetUnscaledDelta();
    _openShare = MoveTowards(_openShare, _isDoorOpened ? 1.0f : 0.0f, delta / slideSeconds);
    _refusalTime = std::max(_refusalTime - delta, 0.0f);
    _flashTime = IsFlashing() ? _flashTime + delta : 0.0f;

    const Color flash = _refusalTime > 0.0f || _mustClose ? colors::berry : colors::leaf;
    const float share = 0.5f - 0.5f * std::cos(2.0f * pi * _flashTime / flashSeconds);
    const Color color = IsFlashing() ? Lerp(colors::snow, flash, share) : GetDoorColor();
    const float place = Lerp(0.13f, 0.25f, _openShare) * GetComponent<RectTransform>()->GetRect().GetSize().x;
    for (const auto& [leaf, side] : {std::pair{_doorImgL, -1.0f}, {_doorImgR, 1.0f}}) {
        leaf->SetColor(color);
        leaf->GetComponent<RectTransform>()->SetAnchoredPosition({side * place, 0.0f});
    }
    constexpr float aboveKey = 74.0f, bob = 12.0f;
    _pointerArrow->GetObject().SetActive(IsFlashing());
    _pointerArrow->SetColor(flash);
    _pointerArrow->GetComponent<RectTransform>()->SetAnchoredPosition({0.0f, aboveKey - bob * share});
}

// With a window in its upper half.
static Image& AddLeaf(SceneObject& button, float size) {
    const Vector2 extent{size * 0.2f, size * 0.5f};
    Image& leaf = hud::AddBox(button, {0.5f, 0.5f}, {}, extent, {.radius = size * 0.04f}, colors::snow);
    leaf.GetObject().AddComponent<LayoutElement>().isIgnored = true;
    hud::AddBox(leaf.GetObject(), {0.5f, 0.64f}, {}, extent * Vector2{0.56f, 0.46f}, {.radius = size * 0.02f},
                colors::lightNight);
    return leaf;
}

DoorButton& AddDoorButton(SceneObject& parent, float size) {
    Button& button = ui::AddIconButton(parent, ui::Icon::Door, ui::ButtonKind::Dark, size);
    button.GetObject().GetChild(0).SetActive(false); // its leaves take the place of the picture
    DoorButton& door = button.GetObject().AddComponent<DoorButton>();
    door._doorImgL = &AddLeaf(button.GetObject(), size);
    door._doorImgR = &AddLeaf(button.GetObject(), size);
    door._pointerArrow = &ui::AddIcon(button.GetObject(), ui::Icon::Down, size * 0.95f, colors::leaf);
    door._pointerArrow->GetObject().AddComponent<LayoutElement>().isIgnored = true;
    door._pointerArrow->GetComponent<RectTransform>()->SetPivot({0.5f, 0.5f}).SetAnchors({0.5f, 1.0f}, {0.5f, 1.0f});
    return door;
}

} // namespace vehicle
