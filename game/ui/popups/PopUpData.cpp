#include "game/ui/popups/PopUpData.h"

#include "engine/scene/Scene.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"

#include <algorithm>

using namespace engine;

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

PopUpData PopUpData::SetPrice(const Cost& cost) {
    price = cost;
    return *this;
}

PopUpDataWithImage PopUpDataWithImage::Ok(std::string title, std::string message, std::string spriteId,
                                          std::function<void()> onOk, std::string okText) {
    return {std::move(title), std::move(message), std::move(spriteId), std::move(okText), std::move(onOk)};
}

namespace {

// A place in the queue before a controller's pop-up. It is given up however the request ends.
class Turn {
public:
    Turn(ObjectId controller, std::string question) : _controller(controller), _number(++_newest) {
        _waiting.push_back({_controller, _number, std::move(question)});
    }

    ~Turn() {
        std::erase_if(_waiting, [this](const Waiting& each) { return each.number == _number; });
    }

    Turn(const Turn&) = delete;
    Turn& operator=(const Turn&) = delete;

    bool HasCome() const { return std::ranges::find(_waiting, _controller, &Waiting::controller)->number == _number; }

    static bool IsWaiting(const std::string& question) {
        return std::ranges::find(_waiting, question, &Waiting::question) != _waiting.end();
    }

private:
    struct Waiting {
        ObjectId controller;
        int number;
        std::string question;
    };

    ObjectId _controller;
    int _number;

    static inline std::vector<Waiting> _waiting;
    static inline int _newest = 0;
};

// Empty for what has only one answer.
std::string GetQuestion(const PopUpData& data) {
    return data.cancelButtonText.empty() ? "" : data.title + "\n" + data.message;
}

// By the first of two quick taps, before it covers what they press.
bool IsAboutToAsk(CanvasScreenControllerSO& controller, const std::string& question) {
    const auto next = controller.TryGetCustomScreenData<PopUpData>(controller.GetPopUp(), false);
    return Turn::IsWaiting(question) || (next && GetQuestion(*next) == question);
}

// From the request until it has faded out.
bool IsPopUpTaken(const CanvasScreenControllerSO& controller) {
    const Ref<CanvasScreenIdSO> popUp = controller.GetPopUp();
    const Ref<CanvasScreen> screen = controller.GetScreen(popUp);
    return controller.IsScreenLoading(popUp) || controller.HasCustomScreenData(popUp) ||
           (screen && (controller.IsScreenOpened(popUp) || screen->GetCanvasGroup().alpha > 0.0f));
}

Task<bool> Show(Ref<CanvasScreenControllerSO> controller, ScreenData data, std::string question) {
    if (!question.empty() && IsAboutToAsk(*controller, question)) {
        co_return false;
    }
    const Turn turn(controller.GetId(), std::move(question));
    const Ref<Scene> scene = &Scenes::GetActive();
    co_await Until([&turn, controller, scene] { return !scene || (turn.HasCome() && !IsPopUpTaken(*controller)); });
    if (!controller->IsScreenLoaded(controller->GetPopUp())) {
        co_await controller->PreloadScreenAsync(controller->GetPopUp());
    }
    if (!scene) {
        co_return false; // the next one has other things to say
    }
    co_return co_await controller->UpdateScreen(controller->GetPopUp(),
                                                ScreenParameter::OpenAdditive().SetData(std::move(data)));
}

} // namespace

Task<bool> ShowPopUp(CanvasScreenControllerSO& controller, PopUpData data) {
    std::string question = GetQuestion(data);
    return Show(&controller, std::move(data), std::move(question));
}

Task<bool> ShowPopUp(CanvasScreenControllerSO& controller, PopUpDataWithImage data) {
    return Show(&controller, std::move(data), {});
}

} // namespace ui
