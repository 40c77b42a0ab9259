#pragma once
// ConfirmationScreen: a question or a notice that needs no screen controller, for what may come up anywhere. Keys begin
// on a question's No, as its Yes may end a ride; only on what is offered for nothing they begin on Yes. To a price,
// which is asked for only by whoever has just pressed it, R and the west button say Yes at once.

#include "engine/scene/Component.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "game/ui/buttons/Price.h"
#include "game/ui/popups/PayKey.h"
#include "game/ui/widgets/Texts.h"

#include <deque>
#include <functional>
#include <optional>
#include <string>

namespace ui {

struct ConfirmationBtnVariable {
    engine::Ref<engine::Button> clickableButton;
    engine::Ref<engine::Label> buttonDisplayValue;
    engine::Ref<PulsateText> pulsateText;

    RECORD(ConfirmationBtnVariable, clickableButton, buttonDisplayValue, pulsateText)
};

class ConfirmationScreen : public engine::Component {
    COMPONENT(ConfirmationScreen, Component)

public:
    using Callback = std::function<void()>;

    // All show it at once, or after what it says now and what else waits. The same question again takes the place of
    // the first. Each callback runs once, after the dialog has closed.
    void InitializeYesOrNo(std::string headingTxt, std::string descriptionText, std::string conformBtnTxt,
                           std::string cancelTxt, Callback confirmCallback, Callback cancelCallBack,
                           std::optional<Cost> cost = {}); // of its Yes
    void Offer(std::string headingTxt, std::string descriptionText, Callback acceptCallback);
    void AskToPay(std::string question, std::string terms, Callback pay);
    void InitializeOkay(std::string headingTxt, std::string descriptionText, std::string confirmBtnTxt,
                        Callback confirmCallBack = {}, bool pulsateConfirmBtnText = false);
    void Close();
    void ConformBtnFun();
    void CancelBtnFun();

    bool IsOpen() const { return _isOpen; }
    bool IsQuestion() const { return cancelBtn.clickableButton->GetObject().IsActiveSelf(); }
    engine::Ref<engine::Button> GetConfirmButton() const { return confirmBtn.clickableButton; }

    engine::Ref<engine::Label> _headingText;
    engine::Ref<engine::Label> descriptionTxt;
    engine::Ref<engine::CanvasGroup> conformationParent;
    ConfirmationBtnVariable cancelBtn;
    ConfirmationBtnVariable confirmBtn;
    PayKey payKey;

    FIELDS(_headingText, descriptionTxt, conformationParent, cancelBtn, confirmBtn, payKey)

private:
    struct Waiting {
        std::string heading;
        std::string description;
        Callback show;
    };

    void WhenStarted();
    void SetUpButton(const ConfirmationBtnVariable& button, std::string text, void (ConfirmationScreen::*whenClicked)(),
                     std::optional<Cost> cost = {});
    void Show(std::string heading, std::string description);
    void BeginOn(const ConfirmationBtnVariable& button);
    void Hide();
    bool IsTakenBeside(const std::string& heading, const std::string& description) const; // by another text
    void WaitForTurn(Waiting next);
    void ShowNext();
    void Answer(Callback& callback);
    void SetPulsating(bool isConfirmPulsating);

    Callback conformFunc;
    Callback cancelFunc;
    std::deque<Waiting> _waiting;
    bool _isOpen = false;
};

// Fills `parent`.
ConfirmationScreen& AddConfirmationScreen(engine::SceneObject& parent);

} // namespace ui
