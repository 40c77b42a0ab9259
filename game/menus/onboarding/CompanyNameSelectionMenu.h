#pragma once
// CompanyNameSelectionMenu: what the player's company is called, in full and in short, and its badge.
//
//   controller->UpdateScreen(screens::companyName, ScreenParameter::OpenExclusive().SetData(true)); // the first time
//   CompanyNameSelectionMenu::OnCompanyInfoCreated.Add(this, ...); // everything is in his record by then

#include "engine/ui/Controls.h"
#include "game/menus/onboarding/NamingPaper.h"

namespace menus {

class CompanyNameSelectionMenu : public ui::CanvasScreen {
    COMPONENT(CompanyNameSelectionMenu, CanvasScreen)

public:
    static void Build(engine::SceneObject& root);

    static inline engine::Event<bool /*isFirstTime*/> OnCompanyInfoCreated;

    engine::Ref<engine::InputField> companyName;
    engine::Ref<engine::InputField> companyShortName;
    engine::Ref<engine::Button> randomName;
    NamingPaper paper;
    FIELDS(companyName, companyShortName, randomName, paper)

protected:
    void OnInit() override;
    void OnOpenStart() override;

private:
    void GendrateRandomName();
    void OnValueChanged(const std::string& fullName); // a short name of one's own lasts until the full one changes
    void OnCardSelected(career::AvatarID id, int missingLevel);
    void CreateCompanyName();
    bool IsNamed() const; // or he is told

    career::AvatarID _chosen = career::AvatarID::AvatarOne;
    bool isFirstTime = false;
};

} // namespace menus
