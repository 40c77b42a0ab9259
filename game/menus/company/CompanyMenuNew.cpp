#include "game/menus/company/CompanyMenuNew.h"

#include "game/career/player/PlayerData.h"
#include "game/menus/yard/YardCamera.h"
#include "game/menus/yard/YardFrame.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenFrame.h"

using namespace engine;
using namespace ui;

namespace menus {

COMPONENT_CODE(CompanyMenuNew)

static constexpr float paperWidth = 720.0f;

struct Tab {
    const char* name;
    Icon icon;
    ScreenName screen;
};

static constexpr Tab tabs[] = {{"Buses", Icon::Bus, screens::company},
                               {"Drivers", Icon::Driver, screens::drivers},
                               {"Cities", Icon::Map, screens::cities},
                               {"Statistics", Icon::Chart, screens::statistics}};

void CompanyMenuNew::Build(SceneObject& root) {
    CompanyMenuNew& menu = root.AddComponent<CompanyMenuNew>();
    AddNightfall(root, 420, 0.75f);
    ui::AddBar(menu);
    SceneObject& paper = AddYardPaper(root);
    paper.GetComponent<RectTransform>()->SetOffsets({-screenMargin - paperWidth, screenMargin}, {-screenMargin, -160});
    menu._levels = &HeadQuatersLevelUpController::Add(paper);

    LinearLayout& row = AddRow(root, smallGap);
    row.GetComponent<RectTransform>()
        ->SetPivot({0, 0})
        .SetAnchors({0, 0}, {1, 0})
        .SetOffsets({screenMargin, screenMargin}, {-screenMargin - paperWidth - 24.0f, screenMargin + controlHeight});
    row.alignment = ChildAlignment::MiddleCenter;
    menu._tabCanvas = &row.GetObject().AddComponent<CanvasGroup>();
    for (const Tab& tab : tabs) {
        menu._tabs.emplace_back(&AddButton(row.GetObject(), tab.name, ButtonKind::Dark, tab.icon));
        FitIntoRow(*menu._tabs.back());
    }
}

void CompanyMenuNew::OnInit() {
    CanvasScreen::OnInit();
    for (std::size_t i = 0; i < _tabs.size(); ++i) {
        _tabs[i]->OnClicked.Add(this, [this, screen = tabs[i].screen] {
            GetScreenController()->UpdateScreen(screen, ScreenParameter::OpenExclusive());
        });
    }
    _levels->Initialize(*GetScreenController());
    _levels->OnReqLevel = [this] { OpenMasterLevel(); };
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

// The house in the yard, between the bar and the buttons.
void CompanyMenuNew::UpdateBG() {
    const Vector2 size = GetComponent<RectTransform>()->GetSize();
    YardCamera::ShowOfficeIn(
        {{0.03f, 190.0f / size.y}, {1.0f - (paperWidth + 2 * screenMargin) / size.x, 1.0f - 150.0f / size.y}});
}

void CompanyMenuNew::OnCloseStart() {
    CanvasScreen::OnCloseStart();
    YardCamera::ShowYard();
}

void CompanyMenuNew::OpenMasterLevel() {
    GetScreenController()->UpdateScreen(screens::masterLevel,
                                        ScreenParameter::OpenExclusive().SetData(std::string("ML")));
}

} // namespace menus
