#include "game/ui/buttons/CardHolders.h"

namespace ui {

COMPONENT_CODE(CustomButton)
COMPONENT_CODE(BasicDisplayCard)
COMPONENT_CODE(EditableButton)

engine::Ref<engine::Button> CustomButton::GetButton() {
    if (!_button) {
        _button = GetComponent<engine::Button>();
    }
    return _button;
}

} // namespace ui
