/*
 * Turns a press into a screen update and remembers the pressed button as the selected one. That
 * memory is static, so one button is selected across all CanvasScreenIdButtons, not one per group.
 * The highlighter is a separate component that tints a mesh when told to.
 */
#include "game/ui/buttons/CanvasScreenIdButton.h"

#include "engine/render/MeshRenderer.h"

using namespace engine;

namespace ui {

COMPONENT_CODE(CanvasScreenIdButton)
COMPONENT_CODE(CanvasScreenIdButtonHighlighter)

void CanvasScreenIdButton::WhenCreated() {
    _onSelectedChanged.Raise(false);
    // A button array goes first; the single button is used only without one.
    if (const Ref<ButtonArray> buttons = GetComponent<ButtonArray>()) {
        buttons->AddListener(this, &CanvasScreenIdButton::HandleButtonClicked);
    } else if (const Ref<Button> button = GetComponent<Button>()) {
        button->OnClicked.Add(this, &CanvasScreenIdButton::HandleButtonClicked);
    }
}

void CanvasScreenIdButton::HandleButtonClicked() {
    // Without a parameter the screen is left alone, yet the button still becomes the selected one.
    if (const auto parameter = WithCustomData(screenParameter, customDataType, customData, customObject)) {
        screenParameter = *parameter;
        canvasScreenController->UpdateScreen(screenId, screenParameter);
    }
    SetLastClickedButton(this);
}

void CanvasScreenIdButton::SetLastClickedButton(Ref<CanvasScreenIdButton> button) {
    if (_lastedClickedButton == button) {
        return;
    }
    // The old button hears false before the new one hears true; pressing the same button again
    // raises nothing.
    if (_lastedClickedButton) {
        _lastedClickedButton->_onSelectedChanged.Raise(false);
    }
    _lastedClickedButton = button;
    if (button) {
        button->_onSelectedChanged.Raise(true);
    }
}

void CanvasScreenIdButtonHighlighter::Select(bool selected) {
    constexpr Color yellow{1.0f, 0.92156863f, 0.015686275f, 1.0f};
    _isSelected = selected;
    GetComponent<MeshRenderer>()->tint = selected ? yellow : Color::White();
}

} // namespace ui
