#include "game/menus/company/CompanyMenuNew.h"

#include "engine/core/Format.h"
#include "game/career/player/PlayerData.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/foundation/helpers/Placing.h"
#include "game/menus/career/FestiveParts.h"
#include "game/menus/yard/YardFrame.h"
#include "game/ui/painting/HeadOffice.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenFrame.h"

using namespace engine;
using namespace ui;

namespace menus {

COMPONENT_CODE(CompanyMenuNew)

static constexpr float margin = 48.0f;
static constexpr float paperWidth = 720.0f;

static void AddTab(CompanyMenuNew& menu, const char* name, Icon icon, ScreenName screen) {
    Button& tab = AddButton(menu._tabCanvas->GetObject(), name, ButtonKind::Dark, icon);
    FitIntoRow(tab);
    tab.OnClicked.Add(
        &menu, [&menu, screen] { menu.GetScreenController()->UpdateScreen(screen, ScreenParameter::OpenExclusive()); });
}

void CompanyMenuNew::Build(SceneObject& root) {
    CompanyMenuNew& menu = root.AddComponent<CompanyMenuNew>();
    AddNightfall(root, 1080, 0.85f);
    menu._hqBackround = &AddStage(root, {margin, 150, margin + paperWidth, 130}, headOfficeSize);
    ui::AddBar(menu);
    SceneObject& paper = AddYardPaper(root);
    paper.GetComponent<RectTransform>()->SetOffsets({-margin - paperWidth, margin}, {-margin, -160});
    menu._levels = &HeadQuatersLevelUpController::Add(paper);

    LinearLayout& tabs = AddRow(root, smallGap);
    tabs.GetComponent<RectTransform>()
        ->SetPivot({0, 0})
        .SetAnchors({0, 0}, {1, 0})
        .SetOffsets({margin, margin}, {-margin - paperWidth - 24.0f, margin + controlHeight});
    tabs.alignment = ChildAlignment::MiddleCenter;
    menu._tabCanvas = &tabs.GetObject().AddComponent<CanvasGroup>();
    AddTab(menu, "Buses", Icon::Bus, screens::company);
    AddTab(menu, "Drivers", Icon::Driver, screens::drivers);
    AddTab(menu, "Cities", Icon::Map, screens::cities);
    AddTab(menu, "Statistics", Icon::Chart, screens::statistics);
}

void CompanyMenuNew::OnInit() {
    CanvasScreen::OnInit();
    _levels->Initialize(*GetScreenController());
    _levels->OnReqLevel = [this] { OpenJobs(); };
    _levels->OnUpgraded.Add(this, &CompanyMenuNew::UpdateBG);
    ForceClose();
}

void CompanyMenuNew::OnOpenStart() {
    CanvasScreen::OnOpenStart();
    UpdateBG();
    _levels->Open();
    _tabCanvas->interactable =
        career::PlayerData::Instance()->onBoardingStep >= career::OnBoardingStep::HeadquatersIntro;
}

void CompanyMenuNew::UpdateBG() {
    const int level = company::HeadQuartersSaveData::Instance()->currentLevel;
    if (std::exchange(_shownLevel, level) == level) {
        return;
    }
    foundation::DestroyAllChild(*_hqBackround);
    AddPainted(
        *_hqBackround, Format("Head office {0}", level), [level] { return PaintHeadOffice(level); }, headOfficeSize)
        .GetComponent<RectTransform>()
        ->Place({0.5f, 0}, {}, headOfficeSize);
}

// Rides bring the levels that a larger office waits for.
void CompanyMenuNew::OpenJobs() {
    GetScreenController()->UpdateScreen(screens::jobs, ScreenParameter::OpenExclusive());
}

} // namespace menus
