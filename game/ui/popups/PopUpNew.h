#pragma once
// PopUpNew: a notice that stands in its scene and says what a data asset says.

#include "engine/assets/DataAsset.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"

namespace ui {

class PopUpInfoSO : public engine::DataAsset {
    DATA_ASSET(PopUpInfoSO, DataAsset)

public:
    std::string titleString;
    std::string descriptionString;
    std::string confirmButtonString;
    std::string cancelButtonString; // empty hides the button
    engine::Ref<engine::Sprite> sprite;

    FIELDS(titleString, descriptionString, confirmButtonString, cancelButtonString, sprite)
};

class PopUpNew : public engine::Component {
    COMPONENT(PopUpNew, Component)

public:
    template <class T>
    using Ref = engine::Ref<T>;

    Ref<PopUpInfoSO> popUpInfoSO;

    // --- Shown when there is a picture, which is a part of it ---

    Ref<engine::CanvasGroup> imagePopUp;
    Ref<engine::Label> titleText;
    Ref<engine::Label> descriptionText;
    Ref<engine::Button> confirmButton;
    Ref<engine::Label> confirmButtonText;

    // --- Shown when there is none ---

    Ref<engine::CanvasGroup> popUp;
    Ref<engine::Label> popUpTitleText;
    Ref<engine::Label> popUpDescriptionText;
    Ref<engine::Button> popUpConfirmButton;
    Ref<engine::Label> popUpConfirmButtonText;
    Ref<engine::Button> popUpCancelButton;
    Ref<engine::Label> popUpCancelButtonText;

    FIELDS(popUpInfoSO, imagePopUp, titleText, descriptionText, confirmButton, confirmButtonText, popUp, popUpTitleText,
           popUpDescriptionText, popUpConfirmButton, popUpConfirmButtonText, popUpCancelButton, popUpCancelButtonText)

private:
    void WhenCreated();
};

} // namespace ui
