#include "game/ui/popups/PopUpNew.h"

namespace ui {

DATA_ASSET_CODE(PopUpInfoSO)
COMPONENT_CODE(PopUpNew)

void PopUpNew::WhenCreated() {
    if (popUpInfoSO->sprite) {
        imagePopUp->Show(true);
        titleText->SetText(popUpInfoSO->titleString);
        descriptionText->SetText(popUpInfoSO->descriptionString);
        confirmButtonText->SetText(popUpInfoSO->confirmButtonString);
        return;
    }
    popUp->Show(true);
    popUpTitleText->SetText(popUpInfoSO->titleString);
    popUpDescriptionText->SetText(popUpInfoSO->descriptionString);
    popUpConfirmButtonText->SetText(popUpInfoSO->confirmButtonString);
    popUpCancelButtonText->SetText(popUpInfoSO->cancelButtonString);
    popUpCancelButton->GetObject().SetActive(!popUpInfoSO->cancelButtonString.empty());
}

} // namespace ui
