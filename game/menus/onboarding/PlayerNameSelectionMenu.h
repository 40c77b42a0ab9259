#pragma once
// PlayerNameSelectionMenu: the player's name and face, as they will stand on his driver's badge.
//
//   controller->UpdateScreen(screens::playerName, ScreenParameter::OpenExclusive().SetData(true)); // the first time
//   PlayerNameSelectionMenu::OnPlayerInfoCreated.Add(this, ...); // everything is in his record by then

#include "engine/ui/Controls.h"
#include "game/career/player/PlayerData.h"
#include "game/menus/onboarding/NamingPaper.h"

namespace menus {

class PlayerNameSelectionMenu : public ui::CanvasScreen {
    COMPONENT(PlayerNameSelectionMenu, CanvasScreen)

public:
    static constexpr int maxCharacterlength = 15;

    static void Build(engine::SceneObject& root);

    static inline engine::Event<bool /*isFirstTime*/> OnPlayerInfoCreated;

    engine::Ref<engine::InputField> playerName;
    engine::Ref<engine::Button> randomName;
    NamingPaper paper;
    FIELDS(playerName, randomName, paper)

protected:
    void OnInit() override;
    void OnOpenStart() override;

private:
    void GendrateRandomName();
    void OnCardSelected(career::AvatarID id, int missingLevel);
    void CreatePlayer();

    career::AvatarID _chosen = career::AvatarID::AvatarOne;
    std::string _suggested; // a name of ours gives way when it doesn't fit the next face
    bool isFirstTime = false;
};

// "Level 6 Required": to where levels are gained, or during the first launch, why not yet.
void OpenLevelFrom(ui::CanvasScreen& screen, career::OnBoardingStep openFrom);

} // namespace menus
