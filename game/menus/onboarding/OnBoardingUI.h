#pragma once
// OnBoardingUI: Asha, who keeps the books, stands beside the yard and says a few lines. A tap completes the line that
// she is saying, the next one leads on.
//
//   controller->UpdateScreenAsync(screens::onboarding,
//                                 ScreenParameter::OpenExclusive().SetData(OnBoardingData{"PlayerInfo", lines}));
//   OnBoardingUI::OnDialogueComplete.Add(this, &Listener::GoOn); // with "PlayerInfo"

#include "engine/ui/Controls.h"
#include "game/menus/career/FestiveParts.h"
#include "game/ui/screens/CanvasScreen.h"

namespace menus {

struct OnBoardingData {
    std::string id; // handed back when all is said
    std::vector<std::string> _contents;
    bool hideBackgroundImage = false; // the yard stays bright
    RECORD(OnBoardingData, id, _contents, hideBackgroundImage)
};

class OnBoardingUI : public ui::CanvasScreen {
    COMPONENT(OnBoardingUI, CanvasScreen)

public:
    static void Build(engine::SceneObject& root);

    static inline engine::Event<const std::string&> OnDialogueComplete;

    engine::Ref<engine::SceneObject> _backroundImage;
    engine::Ref<engine::RectTransform> guideRect;
    engine::Ref<engine::RectTransform> convoRect;
    engine::Ref<engine::SceneObject> closedEyes;
    engine::Ref<engine::SceneObject> openMouth;
    engine::Ref<engine::Label> guideInstruction;
    engine::Ref<engine::Button> continueBtton; // all of the screen
    engine::Ref<engine::CanvasGroup> tabAndContinueCanvas;
    float _typingSpeed = 0.03f; // seconds a letter
    FIELDS(_backroundImage, guideRect, convoRect, closedEyes, openMouth, guideInstruction, continueBtton,
           tabAndContinueCanvas, _typingSpeed)

protected:
    void OnInit() override;
    void OnOpenStart() override;
    void OnCloseStart() override;

private:
    engine::Routine Speak(OnBoardingData data);
    engine::Routine Say(std::string line);
    engine::Routine Blink();
    void EndLine();

    engine::Vector2 _guidePlace;
    bool clickAndContinue = false;
};

} // namespace menus
