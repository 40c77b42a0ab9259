#include "game/menus/career/PlayerLevelUpScreen.h"

#include "engine/core/Format.h"
#include "engine/core/Text.h"
#include "engine/ui/UiTweens.h"
#include "game/career/levels/LevelSystemSO.h"
#include "game/company/slots/HeadQuatersLevelUpData.h"
#include "game/foundation/helpers/Placing.h"
#include "game/gameflow/menu/MainMenuController.h"
#include "game/menus/AskToBuy.h"
#include "game/menus/career/FestiveParts.h"
#include "game/menus/career/LevelRewards.h"
#include "game/menus/yard/YardFrame.h"
#include "game/ui/buttons/Price.h"
#include "game/ui/popups/PopUpData.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenFrame.h"

#include <algorithm>
#include <cmath>

using namespace engine;
using namespace ui;
using career::ItemBuyValueData;
using career::LevelSystemSO;

namespace menus {

COMPONENT_CODE(PlayerLevelUpScreen)

static constexpr float paperWidth = 640.0f;
static constexpr Vector2 stageSize{1160, 1030};

static void Pulse(SceneObject& object) {
    Tweens::KillOf(object);
    object.SetLocalScale(Vector3::One());
    ScaleTo(object, {1.05f, 1.05f, 1}, 0.25f).SetEase(Ease::InOutSine).SetLoops(4, LoopKind::PingPong).SetUnscaled();
}

void PlayerLevelUpScreen::Build(SceneObject& root) {
    PlayerLevelUpScreen& screen = root.AddComponent<PlayerLevelUpScreen>();
    AddNightfall(root, 1080, 0.9f);
    SceneObject& stage = AddStage(root, {screenMargin, 36, 2 * screenMargin + paperWidth, 140}, stageSize);
    LinearLayout& column = AddColumn(stage, 20);
    column.alignment = ChildAlignment::MiddleCenter;
    column.GetComponent<RectTransform>()->Stretch();
    SceneObject& object = column.GetObject();

    SceneObject& head = AddGlass(object, "Level", true, 14, {44, 22, 44, 22}).GetObject();
    head.GetComponent<LinearLayout>()->alignment = ChildAlignment::MiddleCenter;
    SceneObject& names = AddRow(head, 40).GetObject();
    screen._playerDetails = &PlayerDetails::Add(names);
    screen._companyInfo = &CompanyInfo::Add(names);
    screen._level = &head.AddComponent<LevelNumberUI>();
    screen._level->format = "Master Level: {0}";
    screen._level->_levelNumberText = &AddLine(head, " ", 54, colors::snow, true, HorizontalAlignment::Center);
    screen._level->highlightedColor = colors::sun;
    screen._fillBar = &PlayerLevelUpFillBar::Add(head, {1000, 78});
    screen._level->_xpText = &AddLine(head, " ", 30, colors::softSnow, false, HorizontalAlignment::Center);
    screen._rewardText = &AddLine(AddGlass(object, "Next", false, 0, {30, 8, 30, 8}).GetObject(), " ", 34, colors::sun);
    LinearLayout& cards = AddRow(object, 28);
    cards.alignment = ChildAlignment::MiddleCenter;
    FixHeight(cards, 430);
    screen._sampleCardParent = &cards.GetObject();
    screen._payByGemsButton = &AddButton(object, "Level up", ButtonKind::Primary);
    SetPayment(*screen._payByGemsButton, Payment::Asked);
    FixSize(*screen._payByGemsButton, {460, 104});

    AddYardTitle(AddBar(screen), "Your Master Level");
    SceneObject& paper = AddYardPaper(root);
    paper.GetComponent<RectTransform>()->SetOffsets({-screenMargin - paperWidth, screenMargin}, {-screenMargin, -160});
    screen.headQuatersLevelUpController = &HeadQuatersLevelUpController::Add(paper);
}

void PlayerLevelUpScreen::OnInit() {
    CanvasScreen::OnInit();
    _payByGemsButton->OnClicked.Add(this, &PlayerLevelUpScreen::PayByGems);
    headQuatersLevelUpController->Initialize(*GetScreenController());
    headQuatersLevelUpController->OnReqLevel = [this] { OnReqLevel(); };
}

void PlayerLevelUpScreen::OpenForHeadquarters(int level, CanvasScreenControllerSO& screens) {
    const company::HeadQuartersLevelUpItem* item = company::HeadQuatersLevelUpData::Get().Find(level);
    screens.UpdateScreen(screens::masterLevel,
                         ScreenParameter::OpenExclusive().SetData(std::string(item && item->IsOpen() ? "HQ" : "ML")));
}

void PlayerLevelUpScreen::AskForHeadquarters(int level, const char* title, const std::string& terms,
                                             const std::string& question, CanvasScreenControllerSO& screens) {
    const company::HeadQuartersLevelUpItem& item = *company::HeadQuatersLevelUpData::Get().Find(level);
    if (!item.IsOpen()) {
        const std::string from = Format(", from Master Level {0} on.", item.requiredPlayerLevel);
        ShowPopUp(screens, PopUpData::Ok(title, terms + from, {}, "Okay"));
        return;
    }
    const auto levelUp = [&screens, level] { OpenForHeadquarters(level, screens); };
    ShowPopUp(screens, PopUpData::YesAndNo(title, terms + question, levelUp, "Level Up", "Close"));
}

void PlayerLevelUpScreen::OnOpenStart() {
    CanvasScreen::OnOpenStart();
    UpdateUI();
    if (const auto wanted = GetScreenController()->TryGetCustomScreenData<std::string>(screenId)) {
        *wanted == "ML" ? OnReqLevel() : Pulse(headQuatersLevelUpController->_upgradeButton->GetObject());
    }
}

void PlayerLevelUpScreen::OnReqLevel() { Pulse(_payByGemsButton->GetObject()); }

void PlayerLevelUpScreen::UpdateUI() {
    const LevelSystemSO& levels = LevelSystemSO::Get();
    int missing = 0;
    _playerDetails->UpdatePlayerName();
    _companyInfo->UpdateCompanyInfo();
    _level->UpdateCurrentLevelNumber();
    _fillBar->SetPlayerLevelUpFillBar(levels.GetCurrentGameLevel());
    headQuatersLevelUpController->Open();
    SetOffer(*_payByGemsButton, "Level up", Cost{Icon::Gem, GetRequiredGems(missing)});
    _payByGemsButton->GetObject().SetActive(levels.GetCurrentGameLevel() < levels.GetMaxLevel());
    ShowNextRewards();
}

void PlayerLevelUpScreen::ShowNextRewards() {
    const LevelSystemSO& levels = LevelSystemSO::Get();
    foundation::DestroyAllChild(*_sampleCardParent);
    if (levels.GetCurrentGameLevel() >= levels.GetMaxLevel()) {
        return _rewardText->SetText("Max Level Reached");
    }
    std::vector<std::string> news;
    for (const Level_RewardData& reward : GetLevelRewards(levels.GetCurrentGameLevel(), levels.GetNextLevel())) {
        AddRewardTicket(*_sampleCardParent, reward);
        const char* kind = reward.trucks.empty() ? "New Features" : "New Bus";
        if (reward.isNew && std::ranges::count(news, kind) == 0) {
            news.emplace_back(kind);
        }
    }
    _rewardText->SetText("Next level: " + (news.empty() ? "Cash" : Join(news, " And ")));
}

int PlayerLevelUpScreen::GetRequiredGems(int& xpRequire) {
    const LevelSystemSO& levels = LevelSystemSO::Get();
    const int need = std::max(levels.GetCurrentLevelXP(), 1);
    xpRequire = std::max(need - levels.GetCurrentExp(), 0);
    const int whole = levels.GetRequiredGemsForLevel(levels.GetCurrentGameLevel());
    return static_cast<int>(std::ceil(1.0 + static_cast<double>(whole - 1) * xpRequire / need));
}

void PlayerLevelUpScreen::PayByGems() {
    int missing = 0;
    const std::string gain = Format("Master Level {0}", LevelSystemSO::Get().GetNextLevel());
    const ItemBuyValueData price = ItemBuyValueData::Gems(GetRequiredGems(missing));
    AskToBuy(*GetScreenController(),
             {"Level up?", gain, price, "Level up", Format("You need {0} more XP: the fewer, the cheaper.", missing)},
             [this] {
                 if (TryBuyLevel()) {
                     UpdateUI();
                 }
             });
}

bool PlayerLevelUpScreen::TryBuyLevel() {
    LevelSystemSO& levels = LevelSystemSO::Get();
    int missing = 0;
    const int gems = GetRequiredGems(missing);
    if (levels.GetCurrentGameLevel() >= levels.GetMaxLevel() || gems < 1) {
        return false;
    }
    career::ExpAddEventData gained;
    const std::string name = "Master_" + std::to_string(levels.GetCurrentGameLevel());
    if (!gameflow::MainMenuController::GetInstance()->TrySell(ItemBuyValueData::Gems(gems),
                                                              career::ResourceArg::ItemTypeAndID("LevelUp", name),
                                                              [&] { gained = levels.GainExp(missing, "UsingGem"); })) {
        return false;
    }
    levels.Announce(gained, true);
    return true;
}

} // namespace menus
