// How the shared pop-up looks.

#include "game/ui/popups/Dialog.h"
#include "game/ui/popups/PopUpController.h"
#include "game/ui/ride/ButtonKey.h"
#include "game/ui/screens/ElementAnimators.h"

using namespace engine;

namespace ui {

namespace {

void AddCross(PopUpController& popUp, SceneObject& window) {
    Button& cross = AddIconButton(window, Icon::Close, ButtonKind::Quiet, 72.0f);
    cross.GetObject().GetOrAddComponent<LayoutElement>().isIgnored = true;
    cross.GetComponent<RectTransform>()->Place({1, 1}, {-28, -28}, {72, 72});
    AnswerKeys(cross, Key::None); // Escape closes it; no focus begins here
    popUp._closeButton = &cross;
    popUp._titleCloseButtonGap = 36.0f;
}

Image& AddSymbol(SceneObject& column, Icon icon, Color color, float height) {
    Image& image = AddIcon(column, icon, height, color);
    image.keepsAspect = true; // in the middle of the column's width
    image.GetObject().AddComponent<LayoutElement>().preferredSize.y = height;
    return image;
}

void AddButtonLayout(PopUpController& popUp, SceneObject& window) {
    LinearLayout& container = AddColumn(window, gap);
    container.expandsWidth = true;
    popUp._popUpContainer = container.GetComponent<RectTransform>();
    popUp._message_PopUp = &AddDialogMessage(container.GetObject());
    SceneObject& buttons = AddDialogButtons(container.GetObject());
    const DialogButton cancel = AddDialogButton(buttons, ButtonKind::Quiet);
    const DialogButton confirm = AddDialogButton(buttons, ButtonKind::Primary);
    popUp._cancelButton_PopUp = &cancel.button;
    popUp._confirmButton_PopUp = &confirm.button;
    popUp._payKey = AddPayKey(confirm.button);
}

void AddPictureLayout(PopUpController& popUp, SceneObject& window) {
    LinearLayout& container = AddColumn(window, gap);
    container.expandsWidth = true;
    popUp._redirectContainer = container.GetComponent<RectTransform>();
    popUp._redirectImage = &AddSymbol(container.GetObject(), Icon::Store, colors::sky, 190.0f);
    popUp._message_Redirect = &AddDialogMessage(container.GetObject());
    const DialogButton confirm = AddDialogButton(AddDialogButtons(container.GetObject()), ButtonKind::Primary);
    popUp._confirmButton_Redirect = &confirm.button;
    popUp._confirmButtonText_Redirect = &confirm.label;
    popUp._spriteDatas = {{"Store", GetIcon(Icon::Store)},
                          {"TruckSlot", GetIcon(Icon::Bus)},
                          {"Headquaters", GetIcon(Icon::Company)},
                          {"EmployeeSlot", GetIcon(Icon::Driver)}};
}

// It grows a little while it fades in.
void AddGrowth(SceneObject& root) {
    CanvasElementAnimator& animator = root.AddComponent<CanvasElementAnimator>();
    animator.openAnimation = {.animationType = AnimationType::Scale,
                              .easeType = Ease::OutBack,
                              .startValue = {0.86f, 0.86f, 1.0f},
                              .endValue = Vector3::One()};
    animator.UseOpenInfo();
    animator.closeAnimation.easeType = Ease::InQuad;
}

} // namespace

void PopUpController::Build(SceneObject& root) {
    PopUpController& popUp = root.AddComponent<PopUpController>();
    AddGrowth(root);
    const Dialog dialog = AddDialog(root, 900.0f);
    popUp._title = &dialog.title;
    popUp._warningImg = &AddSymbol(dialog.window, Icon::Warning, colors::berry, 104.0f);
    AddButtonLayout(popUp, dialog.window);
    AddPictureLayout(popUp, dialog.window);
    AddCross(popUp, dialog.window);
    Label& subText = AddText(dialog.window, {}, TextKind::Small, colors::berry);
    subText.GetObject().AddComponent<LayoutElement>().isIgnored = true;
    subText.GetComponent<RectTransform>()->SetPivot({0, 0});
    popUp.subText = &subText;
}

} // namespace ui
