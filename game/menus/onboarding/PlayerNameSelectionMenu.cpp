#include "game/menus/onboarding/PlayerNameSelectionMenu.h"

#include "engine/assets/Resources.h"
#include "engine/core/Text.h"
#include "game/career/player/AvatarPictures.h"
#include "game/career/player/Names.h"
#include "game/career/player/PlayerData.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/focus/FocusName.h"
#include "game/ui/popups/PopUpData.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"

using namespace engine;
using namespace ui;
using career::OnBoardingStep;
using career::PlayerData;

namespace menus {

COMPONENT_CODE(PlayerNameSelectionMenu)

void OpenLevelFrom(CanvasScreen& screen, OnBoardingStep openFrom) {
    if (PlayerData::Instance()->onBoardingStep >= openFrom) {
        screen.GetScreenController()->UpdateScreen(screens::masterLevel,
                                                   ScreenParameter::OpenExclusive().SetData(std::string("ML")));
        return;
    }
    ShowPopUp(*screen.GetScreenController(),
              PopUpData::Ok("Tutorial In Progress", "Please complete the tutorial before accessing this feature.", {},
                            "Continue")
                  .SetWaring(true));
}

void PlayerNameSelectionMenu::Build(SceneObject& root) {
    PlayerNameSelectionMenu& screen = root.AddComponent<PlayerNameSelectionMenu>();
    screen.paper =
        NamingPaper::Add(screen, "BUS DRIVER", colors::berry, "Who drives?", career::AvatarType::PlayerAvatar);
    screen.paper.badge.line->SetText("For buses of every size");
    SceneObject& names = *screen.paper.names;
    screen.playerName = &AddInputField(names, "Your name");
    screen.playerName->characterLimit = maxCharacterlength;
    screen.playerName->GetObject().GetOrAddComponent<LayoutElement>().flexibleSize.x = 1;
    root.AddComponent<FocusArea>().named = screen.playerName;
    screen.randomName = &AddIconButton(names, Icon::Refresh, ButtonKind::Quiet);
    NameForRing(*screen.randomName, "Another name");
}

void PlayerNameSelectionMenu::OnInit() {
    CanvasScreen::OnInit();
    randomName->OnClicked.Add(this, &PlayerNameSelectionMenu::GendrateRandomName);
    paper.createButton->OnClicked.Add(this, &PlayerNameSelectionMenu::CreatePlayer);
    paper.levelUpButton->OnClicked.Add(this, [this] { OpenLevelFrom(*this, OnBoardingStep::CitySelection); });
    paper.avatars->OnCardSelected.Add(this, &PlayerNameSelectionMenu::OnCardSelected);
    playerName->OnChanged.Add(
        this, [this](const std::string& text) { paper.badge.name->SetText(text.empty() ? "..." : text); });
}

void PlayerNameSelectionMenu::OnOpenStart() {
    CanvasScreen::OnOpenStart();
    isFirstTime = GetScreenController()->TryGetCustomScreenData<bool>(screenId).value_or(false);
    paper.SetFirstTime(isFirstTime);
    const auto player = PlayerData::Instance();
    paper.avatars->CreateCards(player->avatarSaveItem.playerAvatarID);
    if (isFirstTime) {
        GendrateRandomName();
    } else {
        _suggested.clear();
        playerName->SetText(player->playerName);
    }
    paper.badge.string->Push(14.0f);
}

void PlayerNameSelectionMenu::GendrateRandomName() {
    const char* names = career::GetSitter(_chosen).isWoman ? "Career/NamesOfWomen" : "Career/NamesOfMen";
    _suggested = Resources::Load<career::DefaultNamesData>(names)->GetRandom();
    playerName->SetText(_suggested);
    paper.badge.string->Push(5.0f);
}

void PlayerNameSelectionMenu::OnCardSelected(career::AvatarID id, int missingLevel) {
    const bool fitsNoMore = career::GetSitter(id).isWoman != career::GetSitter(_chosen).isWoman;
    _chosen = id;
    if (fitsNoMore && playerName->GetText() == _suggested) {
        GendrateRandomName();
    }
    paper.ShowChosen(id, missingLevel);
}

void PlayerNameSelectionMenu::CreatePlayer() {
    const std::string name(Trim(playerName->GetText()));
    if (name.empty()) {
        ShowPopUp(*GetScreenController(),
                  PopUpData::Ok("Invalid Player Name", "Player Name Can't be Empty.", {}, "Ok").SetWaring(true));
        return;
    }
    PlayerData::InOneWrite([&] {
        const auto player = PlayerData::Instance();
        player->playerName = name;
        player->isPlayerInfoCreated = true;
        PlayerData::UpdatePlayerAvatarID(_chosen);
    });
    if (!isFirstTime) {
        Leave();
    }
    OnPlayerInfoCreated.Raise(isFirstTime);
}

} // namespace menus
