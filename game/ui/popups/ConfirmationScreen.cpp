#include "game/ui/popups/ConfirmationScreen.h"

#include "engine/core/Guarded.h"
#include "game/foundation/helpers/CanvasGroups.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/popups/Dialog.h"

#include <utility>

using namespace engine;

namespace ui {

COMPONENT_CODE(ConfirmationScreen)

void ConfirmationScreen::WhenStarted() {
    if (!_isOpen) {
        Close();
    }
}

void ConfirmationScreen::InitializeYesOrNo(std::string headingTxt, std::string descriptionText,
                                           std::string conformBtnTxt, std::string cancelTxt, Callback confirmCallback,
                                           Callback cancelCallBack, std::optional<Cost> cost) {
    if (IsTakenBeside(headingTxt, descriptionText)) {
        WaitForTurn({headingTxt, descriptionText, [=, this] {
                         InitializeYesOrNo(headingTxt, descriptionText, conformBtnTxt, cancelTxt, confirmCallback,
                                           cancelCallBack, cost);
                     }});
        return;
    }
    conformFunc = std::move(confirmCallback);
    cancelFunc = std::move(cancelCallBack);
    SetUpButton(confirmBtn, std::move(conformBtnTxt), &ConfirmationScreen::ConformBtnFun, cost);
    SetUpButton(cancelBtn, std::move(cancelTxt), &ConfirmationScreen::CancelBtnFun);
    BeginOn(cancelBtn);
    Show(std::move(headingTxt), std::move(descriptionText));
}

void ConfirmationScreen::Offer(std::string headingTxt, std::string descriptionText, Callback acceptCallback) {
    if (IsTakenBeside(headingTxt, descriptionText)) {
        WaitForTurn({headingTxt, descriptionText, [=, this] { Offer(headingTxt, descriptionText, acceptCallback); }});
        return;
    }
    InitializeYesOrNo(std::move(headingTxt), std::move(descriptionText), "Yes", "No", std::move(acceptCallback), {});
    BeginOn(confirmBtn);
}

void ConfirmationScreen::AskToPay(std::string question, std::string terms, Callback pay) {
    if (IsTakenBeside(question, terms)) {
        WaitForTurn({question, terms, [=, this] { AskToPay(question, terms, pay); }});
        return;
    }
    InitializeYesOrNo(std::move(question), std::move(terms), "Yes", "No", std::move(pay), {});
    payKey.SetOffered(true);
}

void ConfirmationScreen::InitializeOkay(std::string headingTxt, std::string descriptionText, std::string confirmBtnTxt,
                                        Callback confirmCallBack, bool pulsateConfirmBtnText) {
    if (IsTakenBeside(headingTxt, descriptionText)) {
        WaitForTurn({headingTxt, descriptionText, [=, this] {
                         InitializeOkay(headingTxt, descriptionText, confirmBtnTxt, confirmCallBack,
                                        pulsateConfirmBtnText);
                     }});
        return;
    }
    conformFunc = std::move(confirmCallBack);
    cancelFunc = {};
    SetUpButton(confirmBtn, std::move(confirmBtnTxt), &ConfirmationScreen::ConformBtnFun);
    cancelBtn.clickableButton->GetObject().SetActive(false);
    SetPulsating(pulsateConfirmBtnText);
    Show(std::move(headingTxt), std::move(descriptionText));
}

void ConfirmationScreen::SetUpButton(const ConfirmationBtnVariable& button, std::string text,
                                     void (ConfirmationScreen::*whenClicked)(), std::optional<Cost> cost) {
    if (button.buttonDisplayValue) {
        SetOffer(*button.clickableButton, std::move(text), cost);
    }
    button.clickableButton->OnClicked.Clear();
    button.clickableButton->OnClicked.Add(this, whenClicked);
    button.clickableButton->GetObject().SetActive(true);
}

void ConfirmationScreen::Show(std::string heading, std::string description) {
    payKey.SetOffered(false);
    _headingText->SetText(std::move(heading));
    descriptionTxt->SetText(std::move(description));
    _isOpen = true;
    foundation::SetCanvasGroupStatus(conformationParent, true);
}

void ConfirmationScreen::BeginOn(const ConfirmationBtnVariable& button) {
    conformationParent->GetComponentInChildren<FocusArea>(true)->first = button.clickableButton;
}

void ConfirmationScreen::Close() {
    Hide();
    ShowNext();
}

void ConfirmationScreen::Hide() {
    _isOpen = false;
    SetPulsating(false);
    foundation::SetCanvasGroupStatus(conformationParent, false);
}

void ConfirmationScreen::SetPulsating(bool isConfirmPulsating) {
    if (confirmBtn.pulsateText) {
        confirmBtn.pulsateText->SetEnabled(isConfirmPulsating);
    }
    if (cancelBtn.pulsateText) {
        cancelBtn.pulsateText->SetEnabled(false);
    }
}

bool ConfirmationScreen::IsTakenBeside(const std::string& heading, const std::string& description) const {
    return _isOpen && (_headingText->GetText() != heading || descriptionTxt->GetText() != description);
}

void ConfirmationScreen::WaitForTurn(Waiting next) {
    std::erase_if(_waiting, [&](const Waiting& other) {
        return other.heading == next.heading && other.description == next.description;
    });
    _waiting.push_back(std::move(next));
}

void ConfirmationScreen::ShowNext() {
    if (!_isOpen && !_waiting.empty()) {
        const Waiting next = std::move(_waiting.front());
        _waiting.pop_front();
        next.show();
    }
}

// The answer may lead to another question, which comes before those that wait.
void ConfirmationScreen::Answer(Callback& callback) {
    Hide();
    if (const Callback call = std::exchange(callback, {})) {
        engine::Guarded("the answer to a question", call); // others wait for their turn
    }
    ShowNext();
}

void ConfirmationScreen::ConformBtnFun() { Answer(conformFunc); }

void ConfirmationScreen::CancelBtnFun() { Answer(cancelFunc); }

ConfirmationScreen& AddConfirmationScreen(SceneObject& parent) {
    SceneObject& object = parent.AddChild("Confirmation");
    object.AddComponent<RectTransform>().Stretch();
    ConfirmationScreen& screen = object.AddComponent<ConfirmationScreen>();
    screen.conformationParent = &object.AddComponent<CanvasGroup>();
    const Dialog dialog = AddDialog(object, 860.0f);
    screen._headingText = &dialog.title;
    screen.descriptionTxt = &AddDialogMessage(dialog.window);
    SceneObject& buttons = AddDialogButtons(dialog.window);
    const DialogButton cancel = AddDialogButton(buttons, ButtonKind::Quiet);
    const DialogButton confirm = AddDialogButton(buttons, ButtonKind::Primary);
    screen.payKey = AddPayKey(confirm.button);
    screen.cancelBtn = {&cancel.button, &cancel.label, nullptr};
    screen.confirmBtn = {&confirm.button, &confirm.label, &confirm.label.GetObject().AddComponent<PulsateText>()};
    return screen;
}

} // namespace ui
