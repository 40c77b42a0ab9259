/*
 * Builds a help button together with its hidden bubble and wires both into a TimedPopupButton,
 * which opens the bubble when the button is tapped.
 */
#include "game/ui/buttons/ButtonLooks.h"

using namespace engine;

namespace ui {

TimedPopupButton& AddHelpButton(SceneObject& parent, std::string help) {
    constexpr float width = 420.0f;
    Button& button = AddIconButton(parent, Icon::Help, ButtonKind::Quiet, 64.0f);
    SceneObject& object = button.GetObject();
    TimedPopupButton& popUp = object.AddComponent<TimedPopupButton>();
    popUp._btnArray = &object.AddComponent<ButtonArray>();
    popUp._btnArray->SetBtns({&button});
    button.OnClicked.AddAuthored(&popUp, &TimedPopupButton::Open);

    Image& bubble = AddPanel(object, "Help", PanelKind::Glass);
    // The bubble lies over other things, and taps meant for those must get through.
    bubble.takesPointers = false;
    bubble.box.top = bubble.box.bottom = Shade(colors::night, 0.9f);
    bubble.GetObject().AddComponent<LayoutElement>().isIgnored = true;
    RectTransform& rect = *bubble.GetComponent<RectTransform>();
    rect.Place({1, 1}, {0, 14}, {width, 100});
    // With its lower right corner as pivot, set 14 above the button's top right corner, the bubble
    // grows up and to the left.
    rect.SetPivot({1, 0});
    LinearLayout& column = bubble.GetObject().AddComponent<LinearLayout>();
    column.expandsWidth = true;
    column.padding = {28, 20, 28, 20};
    bubble.GetObject().AddComponent<SizeFitter>();
    popUp._messageText = &AddText(bubble.GetObject(), std::move(help), TextKind::Body, colors::snow);
    popUp._container = &bubble.GetObject().AddComponent<CanvasGroup>();
    // Starts closed until the first tap.
    popUp._container->Show(false);
    return popUp;
}

} // namespace ui
