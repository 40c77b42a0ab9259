#include "game/ui/popups/PopUpController.h"

#include "engine/core/Log.h"
#include "game/foundation/helpers/CanvasGroups.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/ui/buttons/Price.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/sounds/SoundManager.h"

#include <algorithm>

using namespace engine;

namespace ui {

COMPONENT_CODE(PopUpController)

void PopUpController::OnInit() {
    CanvasScreen::OnInit();
    SetUpButton(*_closeButton, {}); // for a pop-up that was opened without anything to say
    PrepareTitle();
}

void PopUpController::OnOpenStart() {
    CanvasScreen::OnOpenStart();
    CanvasScreenControllerSO& controller = *GetScreenController();
    if (const auto data = controller.TryGetCustomScreenData<PopUpData>(screenId)) {
        Show(*data);
    } else if (const auto dataWithImage = controller.TryGetCustomScreenData<PopUpDataWithImage>(screenId)) {
        Show(*dataWithImage);
    } else {
        controller.RemoveCustomScreenData(screenId); // of another type: it would open the pop-up again and again
    }
    foundation::RebuildLayout(&GetRectTransform());
    FitTitle();
}

void PopUpController::Show(const PopUpData& data) {
    _warningImg->GetObject().SetActive(data.warning);
    SoundManager::Play(SoundType::MessageWarning, data.warning);
    _popUpContainer->GetObject().SetActive(true);
    _redirectContainer->GetObject().SetActive(false);
    _title->SetText(data.title);
    SetOffer(*_confirmButton_PopUp, data.confirmButtonText, data.confirmCost);
    SetOffer(*_cancelButton_PopUp, data.cancelButtonText, data.cancelCost);
    _cancelButton_PopUp->GetObject().SetActive(!data.cancelButtonText.empty());
    const bool hasPricesOnly =
        data.confirmCost && (data.cancelButtonText.empty() || data.cancelCost); // its cross says no
    _payKey.SetOffered(hasPricesOnly || (!data.warning && data.price));
    GetComponentInChildren<FocusArea>(true)->first = hasPricesOnly                ? _closeButton
                                                     : data.warning || data.price ? _cancelButton_PopUp
                                                                                  : nullptr;
    SetUpButton(*_confirmButton_PopUp, data.onConfirm, data.price || data.confirmCost);
    SetUpButton(*_cancelButton_PopUp, data.onCancel, data.cancelCost.has_value());
    SetUpButton(*_closeButton, data.onClose);
    ShowMessage(*_message_PopUp, data.message);
}

void PopUpController::Show(const PopUpDataWithImage& data) {
    SoundManager::Play(SoundType::MessageWarning);
    _warningImg->GetObject().SetActive(false);
    _popUpContainer->GetObject().SetActive(false);
    _redirectContainer->GetObject().SetActive(true);
    _title->SetText(data.title);
    _confirmButtonText_Redirect->SetText(data.confirmButtonText);
    SetUpButton(*_confirmButton_Redirect, data.onConfirm);
    const auto picture = std::ranges::find(_spriteDatas, data.spriteId, &SpriteData::id);
    if (picture != _spriteDatas.end()) {
        _redirectImage->SetSprite(picture->sprite);
    }
    ShowMessage(*_message_Redirect, data.message);
}

void PopUpController::SetUpButton(Button& button, PopUpData::Callback callback, bool hasPrice) {
    button.OnClicked.Clear();
    button.OnClicked.Add(this, [this, callback = std::move(callback), hasPrice] {
        isAnswerFree = !hasPrice;
        Answer(callback);
        isAnswerFree = false;
    });
}

// Whatever goes wrong with the answer, the player must get rid of the pop-up.
void PopUpController::Answer(const PopUpData::Callback& callback) {
    GetCanvasGroup().interactable = false; // one answer is enough, also when two fingers tap in the same frame
    try {
        if (callback) {
            callback();
        }
    } catch (...) {
        Log::Exception("a pop-up's callback failed", std::current_exception());
    }
    GetScreenController()->UpdateScreen(screenId, ScreenParameter::CloseAdditive());
}

// What came up while it was open is shown next, as when an answer leads to another question.
void PopUpController::OnCloseCompleted() {
    CanvasScreen::OnCloseCompleted();
    if (GetScreenController()->HasCustomScreenData(screenId)) {
        GetScreenController()->UpdateScreen(screenId, ScreenParameter::OpenAdditive());
    }
}

// --- Message ---

void PopUpController::ShowMessage(Label& label, const std::string& message) {
    label.SetText(ReplaceSpriteKeys(message, _textSpriteDatas));
    try {
        ShowSubText(label);
    } catch (...) {
        foundation::GameDebug::LogError(Log::GetReason(std::current_exception()));
    }
}

void PopUpController::ShowSubText(Label& label) {
    subText->GetObject().SetActive(false);
    const std::optional<SubTextMarker> marker = FindSubText(label.GetText(), _supTexts);
    if (!marker) {
        return;
    }
    label.SetText(std::string(label.GetText()).erase(marker->begin, marker->end - marker->begin));
    foundation::RebuildLayout(&GetRectTransform());
    if (const std::optional<Vector2> place = FindPicture(label)) {
        subText->GetObject().SetParent(&label.GetObject(), false);
        subText->GetObject().SetLocalPosition({place->x, place->y, 0.0f});
        subText->SetText(marker->text);
        subText->GetObject().SetActive(true);
    }
}

// --- Title: in the middle, clear of the cross, and in one line if it can be ---

void PopUpController::PrepareTitle() {
    TextStyle style = _title->GetStyle();
    style.largestSize = style.isAutoSized ? style.largestSize : style.size;
    style.smallestSize = style.largestSize * _titleMinSizeFraction;
    style.isAutoSized = true;
    style.wraps = false;
    _title->SetStyle(style);
    _titleBaseMargin = _title->GetMargin();
}

void PopUpController::FitTitle() {
    Vector4 margin = _titleBaseMargin;
    if (_closeButton && _closeButton->GetObject().IsActive()) {
        const Vector3 corner = _closeButton->GetComponent<RectTransform>()->GetWorldCorners()[0];
        const float crossLeft = _title->GetObject().InverseTransformPoint(corner).x;
        const float overlap = _title->GetRect().max.x - crossLeft + _titleCloseButtonGap;
        if (overlap > 0.0f) {
            margin.x = margin.z = std::max({overlap, margin.x, margin.z});
        }
    }
    _title->SetMargin(margin);
    WrapTitle();
}

// What would still run under the cross when it is smallest goes on in a second line.
void PopUpController::WrapTitle() {
    TextStyle style = _title->GetStyle();
    TextStyle smallest = style;
    smallest.isAutoSized = smallest.wraps = false;
    smallest.size = style.smallestSize;
    const float width = TextLayout::Make(_title->GetText(), smallest, {}).size.x;
    style.wraps = width > _title->GetTextRect().GetSize().x;
    style.isAutoSized = !style.wraps;
    style.size = style.wraps ? style.smallestSize : style.largestSize;
    _title->SetStyle(style);
    foundation::RebuildLayout(&GetRectTransform());
}

} // namespace ui
