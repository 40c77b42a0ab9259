#include "engine/ui/Selectable.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"

namespace engine {

COMPONENT_CODE(Selectable)

bool Selectable::IsInteractable() const { return _isInteractable && GroupState::At(GetObject()).interactable; }

void Selectable::SetInteractable(bool interactable) {
    _isInteractable = interactable;
    UpdateTint();
}

void Selectable::WhenPointerDown(PointerEvent& /*event*/) {
    ++_fingers;
    UpdateTint();
}

void Selectable::WhenPointerUp(PointerEvent& /*event*/) {
    _fingers = std::max(_fingers - 1, 0);
    UpdateTint();
}

void Selectable::WhenEnabled() { UpdateTint(); }

void Selectable::WhenDisabled() { _fingers = 0; }

// Groups above may have been switched.
void Selectable::EachLateFrame() { UpdateTint(); }

void Selectable::UpdateTint() {
    if (!targetGraphic) {
        targetGraphic = GetComponent<Graphic>();
    }
    if (Graphic* graphic = targetGraphic.Get()) {
        const Color tint = !IsInteractable() ? disabledColor : IsPressed() ? pressedColor : normalColor;
        if (graphic->GetTint() != tint) {
            graphic->SetTint(tint);
        }
    }
}

} // namespace engine
