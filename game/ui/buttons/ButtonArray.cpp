/*
 * Passes a change of usability or visibility, or the removal of listeners, on to each button in
 * the list; buttons set later keep their own state until the next such call.
 */
#include "game/ui/buttons/ButtonArray.h"

using namespace engine;

namespace ui {

COMPONENT_CODE(ButtonArray)

void ButtonArray::SetInteractable(bool interactable) {
    _interactable = interactable;
    for (const Ref<Button>& button : _buttons) {
        button->SetInteractable(interactable);
    }
}

void ButtonArray::SetButtonGameObjectsStatus(bool status) {
    for (const Ref<Button>& button : _buttons) {
        button->GetObject().SetActive(status);
    }
}

void ButtonArray::RemoveAllListeners() {
    for (const Ref<Button>& button : _buttons) {
        button->OnClicked.Clear();
    }
}

} // namespace ui
