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

#include <algorithm>

using namespace engine;
using namespace ui;

namespace menus {

COMPONENT_CODE(CompanyMenuNew)

static constexpr float margin = 48.0f;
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

// A painting in its frame, as the house itself doesn't stand in the yard.
static SceneObject& AddFrame(SceneObject& root) {
    constexpr float width = 14.0f;
    Image& frame = AddPanel(root, "Frame", PanelKind::Card);
    frame.GetComponent<RectTransform>()->Stretch(margin, margin + controlHeight + 28.0f, margin + paperWidth + 24.0f,
                                                 160.0f);
    Image& sky = frame.GetObject().AddChild("Sky").AddComponent<Image>();
    sky.takesPointers = false;
    sky.box = {.top = Color::FromHex(0x7FBFE6), .bottom = Color::FromHex(0xFCE9C8), .radius = 20.0f};
    sky.GetComponent<RectTransform>()->Stretch(width, width, width, width);
    Image& street = sky.GetObject().AddChild("Street").AddComponent<Image>();
    street.takesPointers = false;
    street.box = {.top = Color::FromHex(0xD9C3A0), .bottom = Color::FromHex(0xB89C78), .radius = 20.0f};
    street.GetComponent<RectTransform>()->SetPivot({0.5f, 0}).SetAnchors({0, 0}, {1, 0}).SetOffsets({}, {0, 96});
    return sky.GetObject();
}

void CompanyMenuNew::Build(SceneObject& root) {
    CompanyMenuNew& menu = root.AddComponent<CompanyMenuNew>();
    AddNightfall(root, 1080, 0.85f);
    menu._hqBackround = &AddStage(AddFrame(root), {16, 8, 16, 16}, headOfficeSize);
    ui::AddBar(menu);
    SceneObject& paper = AddYardPaper(root);
    paper.GetComponent<RectTransform>()->SetOffsets({-margin - paperWidth, margin}, {-margin, -160});
    menu._levels = &HeadQuatersLevelUpController::Add(paper);

    LinearLayout& row = AddRow(root, smallGap);
    row.GetComponent<RectTransform>()
        ->SetPivot({0, 0})
        .SetAnchors({0, 0}, {1, 0})
        .SetOffsets({margin, margin}, {-margin - paperWidth - 24.0f, margin + controlHeight});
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
    const Vector2 size =
        headOfficeSize * std::max(1.0f, 1.6f - 0.1f * static_cast<float>(level)); // few floors look small
    AddPainted(
        *_hqBackround, Format("Head office {0}", level), [level] { return PaintHeadOffice(level); }, size)
        .GetComponent<RectTransform>()
        ->Place({0.5f, 0}, {}, size);
}

// Rides bring the levels that a larger office waits for.
void CompanyMenuNew::OpenJobs() {
    GetScreenController()->UpdateScreen(screens::jobs, ScreenParameter::OpenExclusive());
}

} // namespace menus
