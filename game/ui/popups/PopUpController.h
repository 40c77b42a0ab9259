#pragma once
// PopUpController: the pop-up that all of an interface shares. Others open it with ShowPopUp in PopUpData.h.

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/ui/popups/PayKey.h"
#include "game/ui/popups/PopUpData.h"
#include "game/ui/popups/PopUpText.h"
#include "game/ui/screens/CanvasScreen.h"

namespace ui {

struct SpriteData {
    std::string id;
    engine::Ref<engine::Sprite> sprite;

    RECORD(SpriteData, id, sprite)
};

class PopUpController : public CanvasScreen {
    COMPONENT(PopUpController, CanvasScreen)

public:
    template <class T>
    using Ref = engine::Ref<T>;

    // As a row of a screen table wants it.
    static void Build(engine::SceneObject& root);

    // An answer that was given no price is being carried out. Keys may begin on it, so it must sell nothing.
    static inline bool isAnswerFree = false;

    // For the guide that shows a new player around.
    Ref<engine::RectTransform> GetOnboardingHighlight() const { return _popUpContainer; }

    // --- Common to both layouts ---

    Ref<engine::Image> _warningImg;
    Ref<engine::Label> _title;
    Ref<engine::Button> _closeButton;
    Ref<engine::Label> subText;

    // --- With one or two buttons ---

    Ref<engine::RectTransform> _popUpContainer;
    Ref<engine::Label> _message_PopUp;
    Ref<engine::Button> _confirmButton_PopUp;
    Ref<engine::Button> _cancelButton_PopUp;
    PayKey _payKey;

    // --- With a picture ---

    Ref<engine::RectTransform> _redirectContainer;
    Ref<engine::Label> _message_Redirect;
    Ref<engine::Image> _redirectImage;
    Ref<engine::Label> _confirmButtonText_Redirect;
    Ref<engine::Button> _confirmButton_Redirect;

    std::vector<SpriteData> _spriteDatas; // pictures by their ids; of two equal ones the first counts
    std::vector<TextSpriteData> _textSpriteDatas;
    std::vector<std::string> _supTexts; // keys of small texts

    // How small a long title may become, and how far it stays from the cross, in units.
    float _titleMinSizeFraction = 0.7f;
    float _titleCloseButtonGap = 10.0f;

    FIELDS(_warningImg, _title, _closeButton, subText, _popUpContainer, _message_PopUp, _confirmButton_PopUp,
           _cancelButton_PopUp, _payKey, _redirectContainer, _message_Redirect, _redirectImage,
           _confirmButtonText_Redirect, _confirmButton_Redirect, _spriteDatas, _textSpriteDatas, _supTexts,
           _titleMinSizeFraction, _titleCloseButtonGap)

protected:
    void OnInit() override;
    void OnOpenStart() override;
    void OnCloseCompleted() override;

private:
    void Show(const PopUpData& data);
    void Show(const PopUpDataWithImage& data);
    void SetUpButton(engine::Button& button, PopUpData::Callback callback, bool hasPrice = false);
    void Answer(const PopUpData::Callback& callback);
    void ShowMessage(engine::Label& label, const std::string& message);
    void ShowSubText(engine::Label& label);
    void PrepareTitle();
    void FitTitle();
    void WrapTitle();

    engine::Vector4 _titleBaseMargin; // left, bottom, right, top
};

} // namespace ui
