#pragma once
// TermsAndCondition: the first screen of a new player: on what terms he plays. Their pages on the net are offered once
// they have addresses.
//
//   TermsAndCondition::OnAgreeButtonClicked.Add(this, &Listener::TermsAgreed); // it is in his record by then

#include "engine/ui/Controls.h"
#include "game/ui/screens/CanvasScreen.h"

namespace menus {

class TermsAndCondition : public ui::CanvasScreen {
    COMPONENT(TermsAndCondition, CanvasScreen)

public:
    static void Build(engine::SceneObject& root);

    static inline engine::Event<> OnAgreeButtonClicked;
    static inline engine::Event<> OnSignInButtonClicked;

    engine::Ref<engine::Button> agreeButton;
    engine::Ref<engine::Button> signInButton; // for progress of another machine
    engine::Ref<engine::Toggle> privacyPolicyToggle;
    engine::Ref<engine::Toggle> termsServicesToggle;
    FIELDS(agreeButton, signInButton, privacyPolicyToggle, termsServicesToggle)

protected:
    void OnInit() override;

private:
    void Agree();
};

} // namespace menus
