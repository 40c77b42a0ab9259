#include "game/menus/onboarding/CompanyNameSelectionMenu.h"

#include "engine/assets/Resources.h"
#include "engine/core/Text.h"
#include "game/career/player/Names.h"
#include "game/career/player/PlayerData.h"
#include "game/menus/garage/BrandMenuController.h"
#include "game/menus/onboarding/PlayerNameSelectionMenu.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/focus/FocusName.h"
#include "game/ui/popups/PopUpData.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"

using namespace engine;
using namespace ui;
using career::PlayerData;

namespace menus {

COMPONENT_CODE(CompanyNameSelectionMenu)

void CompanyNameSelectionMenu::Build(SceneObject& root) {
    CompanyNameSelectionMenu& screen = root.AddComponent<CompanyNameSelectionMenu>();
    screen.paper =
        NamingPaper::Add(screen, "BUS COMPANY", colors::sky, "What is it called?", career::AvatarType::CompanyAvatar);
    SceneObject& names = *screen.paper.names;
    screen.companyName = &AddInputField(names, "Name of your company");
    screen.companyName->characterLimit = 24;
    screen.companyName->GetObject().GetOrAddComponent<LayoutElement>().flexibleSize.x = 1;
    root.AddComponent<FocusArea>().named = screen.companyName;
    screen.companyShortName = &AddInputField(names, "Short");
    screen.companyShortName->characterLimit = BrandMenuController::longestShortName;
    FixSize(*screen.companyShortName, {206, controlHeight});
    NameForRing(*screen.companyShortName, "Short name");
    screen.randomName = &AddIconButton(names, Icon::Refresh, ButtonKind::Quiet);
    NameForRing(*screen.randomName, "Another name");
}

void CompanyNameSelectionMenu::OnInit() {
    CanvasScreen::OnInit();
    companyName->OnChanged.Add(this, &CompanyNameSelectionMenu::OnValueChanged);
    randomName->OnClicked.Add(this, &CompanyNameSelectionMenu::GendrateRandomName);
    paper.createButton->OnClicked.Add(this, &CompanyNameSelectionMenu::CreateCompanyName);
    paper.levelUpButton->OnClicked.Add(this, [this] { OpenLevelFrom(*this, career::OnBoardingStep::BrandSelection); });
    paper.avatars->OnCardSelected.Add(this, &CompanyNameSelectionMenu::OnCardSelected);
}

void CompanyNameSelectionMenu::OnOpenStart() {
    CanvasScreen::OnOpenStart();
    isFirstTime = GetScreenController()->TryGetCustomScreenData<bool>(screenId).value_or(false);
    paper.SetFirstTime(isFirstTime);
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
    paper.avatars->CreateCards(player->avatarSaveItem.companyAvatarID);
    paper.badge.string->Push(14.0f);
}

void CompanyNameSelectionMenu::GendrateRandomName() {
    companyName->SetText(Resources::Load<career::DefaultNamesData>("Career/CompanyNames")->GetRandom());
    paper.badge.string->Push(5.0f);
}

void CompanyNameSelectionMenu::OnValueChanged(const std::string& fullName) {
    paper.badge.name->SetText(fullName.empty() ? "..." : fullName);
    paper.badge.line->SetText(BrandMenuController::GetWebsite(fullName));
    companyShortName->SetText(BrandMenuController::GetShortName(fullName));
}

void CompanyNameSelectionMenu::OnCardSelected(career::AvatarID id, int missingLevel) {
    _chosen = id;
    paper.ShowChosen(id, missingLevel);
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
    for (const Ref<InputField>& name : {companyName, companyShortName}) { // buses wear both
        if (const std::string fault = career::GetFaultOfName(name->GetText()); !fault.empty()) {
            return refuse("Invalid Company Name", fault);
        }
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
