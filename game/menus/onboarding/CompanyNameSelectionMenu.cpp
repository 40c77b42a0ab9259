#include "game/menus/onboarding/CompanyNameSelectionMenu.h"

#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "engine/core/Text.h"
#include "game/career/player/Names.h"
#include "game/career/player/PlayerData.h"
#include "game/menus/garage/BrandMenuController.h"
#include "game/menus/onboarding/PlayerNameSelectionMenu.h"
#include "game/menus/yard/YardFrame.h"
#include "game/ui/popups/PopUpData.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenFrame.h"

using namespace engine;
using namespace ui;
using career::PlayerData;

namespace menus {

COMPONENT_CODE(CompanyNameSelectionMenu)

static constexpr float paperWidth = 800.0f;

void CompanyNameSelectionMenu::Build(SceneObject& root) {
    CompanyNameSelectionMenu& screen = root.AddComponent<CompanyNameSelectionMenu>();
    AddNightfall(root, 700, 0.7f);
    screen.badge = HangingBadge::Add(root, "BUS COMPANY", colors::sky, paperWidth);
    screen.bar = &AddBar(screen);

    SceneObject& paper = AddYardPaper(root);
    paper.GetComponent<RectTransform>()->SetOffsets({-48.0f - paperWidth, 48}, {-48, -160});
    AddHeading(paper, "What is it called?");
    LinearLayout& name = AddRow(paper, 16.0f);
    screen.companyName = &AddInputField(name.GetObject(), "Name of your company");
    screen.companyName->characterLimit = 24;
    screen.companyName->GetObject().GetOrAddComponent<LayoutElement>().flexibleSize.x = 1;
    screen.companyShortName = &AddInputField(name.GetObject(), "Short");
    screen.companyShortName->characterLimit = 5;
    FixSize(*screen.companyShortName, {170, controlHeight});
    screen.randomName = &AddIconButton(name.GetObject(), Icon::Refresh, ButtonKind::Quiet);
    screen.avatars = &AvatarRows::Add(paper, career::AvatarType::CompanyAvatar);
    screen.levelUpButton = &AddButton(paper, "Level Required", ButtonKind::Quiet, Icon::Lock);
    screen.createButton = &AddButton(paper, "Create", ButtonKind::Primary, Icon::Check);
    for (const Ref<Button>& button : {screen.levelUpButton, screen.createButton}) {
        FixHeight(*button, 104);
    }
    AddMenuKey(*screen.createButton, MenuKey::Yes);
}

void CompanyNameSelectionMenu::OnInit() {
    CanvasScreen::OnInit();
    companyName->OnChanged.Add(this, &CompanyNameSelectionMenu::OnValueChanged);
    randomName->OnClicked.Add(this, &CompanyNameSelectionMenu::GendrateRandomName);
    createButton->OnClicked.Add(this, &CompanyNameSelectionMenu::CreateCompanyName);
    levelUpButton->OnClicked.Add(this, [this] { OpenLevelFrom(*this, career::OnBoardingStep::BrandSelection); });
    avatars->OnCardSelected.Add(this, &CompanyNameSelectionMenu::OnCardSelected);
}

void CompanyNameSelectionMenu::OnOpenStart() {
    CanvasScreen::OnOpenStart();
    isFirstTime = GetScreenController()->TryGetCustomScreenData<bool>(screenId).value_or(false);
    bar->SetActive(!isFirstTime);
    createButton->GetComponentInChildren<Label>(true)->SetText(isFirstTime ? "Create" : "Okay");
    const auto player = PlayerData::Instance();
    if (player->companyName.empty()) {
        GendrateRandomName();
        player->companyName = companyName->GetText();
        player->companyShortName = companyShortName->GetText();
        player->companyWebsiteName = BrandMenuController::GetWebsite(companyName->GetText());
        PlayerData::Save();
    } else {
        companyName->SetText(player->companyName);
        companyShortName->SetText(player->companyShortName);
    }
    avatars->CreateCards(player->avatarSaveItem.companyAvatarID);
    badge.string->Push(14.0f);
}

void CompanyNameSelectionMenu::GendrateRandomName() {
    companyName->SetText(Resources::Load<career::DefaultNamesData>("Career/CompanyNames")->GetRandom());
    badge.string->Push(5.0f);
}

void CompanyNameSelectionMenu::OnValueChanged(const std::string& fullName) {
    badge.name->SetText(fullName.empty() ? "..." : fullName);
    badge.line->SetText(BrandMenuController::GetWebsite(fullName));
    companyShortName->SetText(BrandMenuController::GetShortName(fullName));
}

void CompanyNameSelectionMenu::OnCardSelected(career::AvatarID id, int missingLevel) {
    _chosen = id;
    badge.Show(career::AvatarType::CompanyAvatar, id);
    createButton->GetObject().SetActive(missingLevel == 0);
    levelUpButton->GetObject().SetActive(missingLevel > 0);
    levelUpButton->GetComponentInChildren<Label>(true)->SetText(Format("Level {0} Required", missingLevel));
}

bool CompanyNameSelectionMenu::IsNamed() const {
    const auto refuse = [this](const char* title, const std::string& message) {
        ShowPopUp(*GetScreenController(), PopUpData::Ok(title, message, {}, "Ok").SetWaring(true));
        return false;
    };
    if (Trim(companyName->GetText()).empty()) {
        return refuse("Invalid Company Name", "Company Name Can't be Empty.");
    }
    if (Trim(companyShortName->GetText()).empty()) {
        return refuse("Invalid Company Short Name", "Company Short Name Can't be Empty.");
    }
    if (const std::string fault = career::GetFaultOfName(companyName->GetText()); !fault.empty()) { // buses wear it
        return refuse("Invalid Company Name", fault);
    }
    return true;
}

void CompanyNameSelectionMenu::CreateCompanyName() {
    if (!IsNamed()) {
        return;
    }
    PlayerData::InOneWrite([&] {
        const auto player = PlayerData::Instance();
        player->companyName = Trim(companyName->GetText());
        player->companyShortName = Trim(companyShortName->GetText());
        player->companyWebsiteName = BrandMenuController::GetWebsite(player->companyName);
        player->isCompanyInfoCreated = true;
        PlayerData::CompanyCreatedData();
        PlayerData::UpdateCompanyAvatarID(_chosen);
    });
    if (!isFirstTime) {
        Leave();
    }
    OnCompanyInfoCreated.Raise(isFirstTime);
}

} // namespace menus
