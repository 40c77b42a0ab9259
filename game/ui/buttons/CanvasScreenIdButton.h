#pragma once
// CanvasScreenIdButton: a button that opens a screen, or closes one, and needs no code for it. The one pressed last is
// the selected one, as tabs want it.

#include "game/ui/buttons/ButtonArray.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/CanvasScreenCustomData.h"

namespace ui {

class CanvasScreenIdButton : public engine::Component {
    COMPONENT(CanvasScreenIdButton, Component)

public:
    template <class T>
    using Ref = engine::Ref<T>;

    Ref<CanvasScreenControllerSO> canvasScreenController;
    Ref<CanvasScreenIdSO> screenId;
    ScreenParameter screenParameter = ScreenParameter::OpenExclusive();
    engine::Event<bool> _onSelectedChanged;

    // What is handed to the screen.
    Ref<engine::Object> customObject;
    CustomDataType customDataType = CustomDataType::None;
    std::string customData;

    FIELDS(canvasScreenController, screenId, screenParameter, _onSelectedChanged, customObject, customDataType,
           customData)

    // None until one was pressed.
    static Ref<CanvasScreenIdButton> GetLastClickedButton() { return _lastedClickedButton; }
    static void SetLastClickedButton(Ref<CanvasScreenIdButton> button);

    // What its button, or its button array, does when it is pressed.
    void HandleButtonClicked();

private:
    void WhenCreated();

    static inline Ref<CanvasScreenIdButton> _lastedClickedButton;
};

// Paints a thing in the scene yellow while it is selected.
class CanvasScreenIdButtonHighlighter : public engine::Component {
    COMPONENT(CanvasScreenIdButtonHighlighter, Component)

public:
    bool IsSelected() const { return _isSelected; }
    void Select(bool selected);

    FIELDS(_isSelected)

private:
    bool _isSelected = false;
};

} // namespace ui
