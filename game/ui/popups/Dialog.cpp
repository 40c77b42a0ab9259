#include "game/ui/popups/Dialog.h"

#include "game/ui/focus/FocusArea.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/widgets/WidgetLooks.h"

using namespace engine;

namespace ui {

Dialog AddDialog(SceneObject& parent, float width) {
    Image& shade = parent.AddChild("Shade").AddComponent<Image>();
    shade.GetComponent<RectTransform>()->Stretch();
    shade.SetColor(Shade(colors::night, 0.5f).WithAlpha(0.66f));

    Image& window = AddPanel(parent, "Window", PanelKind::Window);
    SceneObject& object = window.GetObject();
    object.AddComponent<FocusArea>().kind = AreaKind::Question;
    object.SetTag("AnimateRect");
    window.GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {0, 0}, {width, 420});
    LinearLayout& column = object.AddComponent<LinearLayout>();
    column.expandsWidth = true;
    column.spacing = gap;
    column.padding = {largeGap, 40.0f, largeGap, 36.0f};
    object.AddComponent<SizeFitter>();

    Label& title = AddText(object, {}, TextKind::Heading);
    CenterText(title);
    return {object, title};
}

Label& AddDialogMessage(SceneObject& column) {
    Label& message = AddText(column, {}, TextKind::Body, colors::softInk);
    CenterText(message);
    return message;
}

SceneObject& AddDialogButtons(SceneObject& column) {
    LinearLayout& buttons = AddRow(column, gap);
    buttons.expandsWidth = true;
    buttons.expandsHeight = true; // as high as the one with most lines
    buttons.padding.w = smallGap;
    return buttons.GetObject();
}

DialogButton AddDialogButton(SceneObject& row, ButtonKind kind) {
    Button& button = AddButton(row, "OK", kind);
    FitIntoRow(button, true);
    if (kind == ButtonKind::Primary) {
        AddMenuKey(button, MenuKey::Yes);
    } else {
        AddEnterCap(button); // keys may begin on it
    }
    button.GetComponentInChildren<KeyCap>(true)->HangOnEdge(CapSide::Below);
    Label& label = *button.GetComponentInChildren<Label>(true);
    CenterText(label);
    LayoutElement& size = *button.GetComponent<LayoutElement>();
    size.smallestSize.y = size.preferredSize.y;
    size.preferredSize.y = -1.0f; // by its text: two lines make it higher
    TextStyle style = label.GetStyle();
    style.isAutoSized = true;
    style.largestSize = style.size;
    style.smallestSize = 0.6f * style.size;
    label.SetStyle(style);
    label.SetMargin({0, 10, 0, 14}); // its lower edge is thick
    return {button, label};
}

} // namespace ui
