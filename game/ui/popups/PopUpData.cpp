#include "game/ui/popups/PopUpData.h"

#include "game/ui/screens/CanvasScreenControllerSO.h"

namespace ui {

PopUpData PopUpData::Ok(std::string title, std::string message, Callback onOk, std::string okText) {
    PopUpData data;
    data.title = std::move(title);
    data.message = std::move(message);
    data.confirmButtonText = std::move(okText);
    data.onConfirm = std::move(onOk);
    return data;
}

PopUpData PopUpData::YesAndNo(std::string title, std::string message, Callback onYes, Callback onNo,
                              std::string yesText, std::string noText) {
    PopUpData data = Ok(std::move(title), std::move(message), std::move(onYes), std::move(yesText));
    data.cancelButtonText = std::move(noText);
    data.onCancel = std::move(onNo);
    return data;
}

PopUpData PopUpData::YesAndNo(std::string title, std::string message, Callback onYes, std::string yesText,
                              std::string noText) {
    return YesAndNo(std::move(title), std::move(message), std::move(onYes), {}, std::move(yesText), std::move(noText));
}

PopUpData PopUpData::SetWaring(bool status) {
    warning = status;
    return *this;
}

PopUpData PopUpData::SetOnCloseAction(Callback callback) {
    onClose = std::move(callback);
    return *this;
}

PopUpDataWithImage PopUpDataWithImage::Ok(std::string title, std::string message, std::string spriteId,
                                          std::function<void()> onOk, std::string okText) {
    return {std::move(title), std::move(message), std::move(spriteId), std::move(okText), std::move(onOk)};
}

static engine::Task<bool> Show(CanvasScreenControllerSO& controller, ScreenData data) {
    return controller.UpdateScreen(controller.GetPopUp(), ScreenParameter::OpenAdditive().SetData(std::move(data)));
}

engine::Task<bool> ShowPopUp(CanvasScreenControllerSO& controller, PopUpData data) {
    return Show(controller, std::move(data));
}

engine::Task<bool> ShowPopUp(CanvasScreenControllerSO& controller, PopUpDataWithImage data) {
    return Show(controller, std::move(data));
}

} // namespace ui
