#pragma once
// TimedPopupButton: a small bubble with help that comes when it is asked for and goes by itself.

#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "game/ui/buttons/ButtonArray.h"

#include <string>

namespace ui {

class TimedPopupButton : public engine::Component {
    COMPONENT(TimedPopupButton, Component)

public:
    // Shows it from the beginning, also when it is there already.
    void Open();

    // Empty, with a line in the log, where there is no such text.
    std::string GetDescription() const;
    void SetDescription(std::string description);
    const std::string& GetMessage() const { return _messageText->GetText(); }
    void SetMessage(std::string message) { _messageText->SetText(std::move(message)); }

    engine::Ref<engine::CanvasGroup> GetContainer(); // that of its own object, unless it has another one
    engine::Ref<ButtonArray> GetBtnArray() const { return _btnArray; }

    engine::Ref<engine::CanvasGroup> _container;
    engine::Ref<ButtonArray> _btnArray;
    engine::Ref<engine::Label> _descriptionText;
    engine::Ref<engine::Label> _messageText;
    float _duration = 5.0f; // seconds

    FIELDS(_container, _btnArray, _descriptionText, _messageText, _duration)

private:
    void WhenDisabled();
    engine::Routine CloseLater();
};

} // namespace ui
