#include "game/menus/onboarding/PlayerNameSelectionMenu.h"

#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "engine/core/Text.h"
#include "game/career/player/AvatarPictures.h"
#include "game/career/player/Names.h"
#include "game/career/player/PlayerData.h"
#include "game/menus/yard/YardFrame.h"
#include "game/ui/popups/PopUpData.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenFrame.h"

using namespace engine;
using namespace ui;
using career::OnBoardingStep;
using career::PlayerData;

namespace menus {

COMPONENT_CODE(PlayerNameSelectionMenu)

static constexpr float paperWidth = 800.0f;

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
    AddNightfall(root, 700, 0.7f);
    screen.badge = HangingBadge::Add(root, "BUS DRIVER", colors::berry, paperWidth);
    screen.badge.line->SetText("For buses of every size");
    screen.bar = &AddBar(screen);

    SceneObject& paper = AddYardPaper(root);
    paper.GetComponent<RectTransform>()->SetOffsets({-48.0f - paperWidth, 48}, {-48, -160});
    AddHeading(paper, "Who drives?");
    LinearLayout& name = AddRow(paper, 16.0f);
    screen.playerName = &AddInputField(name.GetObject(), "Your name");
    screen.playerName->characterLimit = maxCharacterlength;
    screen.playerName->GetObject().GetOrAddComponent<LayoutElement>().flexibleSize.x = 1;
    screen.randomName = &AddIconButton(name.GetObject(), Icon::Refresh, ButtonKind::Quiet);
    screen.avatars = &AvatarRows::Add(paper, career::AvatarType::PlayerAvatar);
    screen.levelUpButton = &AddButton(paper, "Level Required", ButtonKind::Quiet, Icon::Lock);
    screen.createButton = &AddButton(paper, "Create", ButtonKind::Primary, Icon::Check);
    for (const Ref<Button>& button : {screen.levelUpButton, screen.createButton}) {
        FixHeight(*button, 104);
    }
    AddMenuKey(*screen.createButton, MenuKey::Yes);
}

void PlayerNameSelectionMenu::OnInit() {
    CanvasScreen::OnInit();
    randomName->OnClicked.Add(this, &PlayerNameSelectionMenu::GendrateRandomName);
    createButton->OnClicked.Add(this, &PlayerNameSelectionMenu::CreatePlayer);
    levelUpButton->OnClicked.Add(this, [this] { OpenLevelFrom(*this, OnBoardingStep::CitySelection); });
    avatars->OnCardSelected.Add(this, &PlayerNameSelectionMenu::OnCardSelected);
    playerName->OnChanged.Add(this,
                              [this](const std::string& text) { badge.name->SetText(text.empty() ? "..." : text); });
}

void PlayerNameSelectionMenu::OnOpenStart() {
    CanvasScreen::OnOpenStart();
    isFirstTime = GetScreenController()->TryGetCustomScreenData<bool>(screenId).value_or(false);
    bar->SetActive(!isFirstTime);
    const auto player = PlayerData::Instance();
    avatars->CreateCards(player->avatarSaveItem.playerAvatarID);
    if (isFirstTime) {
        GendrateRandomName();
    } else {
        _suggested.clear();
        playerName->SetText(player->playerName);
    }
    badge.string->Push(14.0f);
}

void PlayerNameSelectionMenu::GendrateRandomName() {
    const char* names = career::GetSitter(_chosen).isWoman ? "Career/NamesOfWomen" : "Career/NamesOfMen";
    _suggested = Resources::Load<career::DefaultNamesData>(names)->GetRandom();
    playerName->SetText(_suggested);
    badge.string->Push(5.0f);
}

void PlayerNameSelectionMenu::OnCardSelected(career::AvatarID id, int missingLevel) {
    const bool fitsNoMore = career::GetSitter(id).isWoman != career::GetSitter(_chosen).isWoman;
    _chosen = id;
    if (fitsNoMore && playerName->GetText() == _suggested) {
        GendrateRandomName();
    }
    badge.Show(career::AvatarType::PlayerAvatar, id);
    createButton->GetObject().SetActive(missingLevel == 0);
    levelUpButton->GetObject().SetActive(missingLevel > 0);
    levelUpButton->GetComponentInChildren<Label>(true)->SetText(Format("Level {0} Required", missingLevel));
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
