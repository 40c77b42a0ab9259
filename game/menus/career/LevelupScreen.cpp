#include "game/menus/career/LevelupScreen.h"

#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "engine/ui/UiTweens.h"
#include "game/career/levels/LevelSystemSO.h"
#include "game/career/player/PlayerData.h"
#include "game/career/rewards/CreditReward.h"
#include "game/foundation/helpers/Placing.h"
#include "game/gameflow/menu/Greetings.h"
#include "game/gameflow/menu/MainMenuController.h"
#include "game/menus/MenuScreens.h"
#include "game/menus/career/FestiveParts.h"
#include "game/menus/yard/YardFrame.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/painting/Festive.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenTable.h"
#include "game/ui/sounds/ButtonSoundManager.h"

#include <algorithm>

using namespace engine;
using namespace ui;
using career::LevelSystemSO;

namespace menus {

COMPONENT_CODE(LevelupScreen)

static constexpr Vector2 stageSize{1500, 930};
static constexpr Vector4 stageRoom{30, 130, 30, 20};
static constexpr Vector2 medalAlone{0, 104}; // on the stage, from its middle
static constexpr Vector2 medalAbove{0, 262};
static constexpr float smallMedal = 0.56f;

static Label& AddCentered(SceneObject& parent, float size, Vector2 place, Vector2 extent) {
    Label& label = AddLine(parent, " ", size, colors::snow, true, HorizontalAlignment::Center);
    label.GetComponent<RectTransform>()->Place({0.5f, 0.5f}, place, extent);
    return label;
}

static Image& AddInTheMiddle(SceneObject& parent, const char* name, PaintedImage::Painter painter, Vector2 place,
                             Vector2 size) {
    Image& image = AddPainted(parent, name, std::move(painter), size);
    image.GetComponent<RectTransform>()->Place({0.5f, 0.5f}, place, size);
    return image;
}

void LevelupScreen::Build(SceneObject& root) {
    LevelupScreen& screen = root.AddComponent<LevelupScreen>();
    root.AddComponent<FocusArea>().kind = AreaKind::Celebration;
    AddNightfall(root, 900, 0.98f);
    SceneObject& light = AddStage(root, stageRoom, stageSize).AddChild("Light");
    light.AddComponent<RectTransform>().Place({0.5f, 0.5f}, medalAlone, {460, 460});
    screen.rays = light.GetComponent<RectTransform>();
    AddInTheMiddle(light, "Rays", [] { return PaintRays(512); }, {}, {1500, 1500}).GetObject().AddComponent<Turning>();
    AddGarland(root);
    AddPetalRain(root);
    SceneObject& stage = AddStage(root, stageRoom, stageSize);
    SceneObject& medal = stage.AddChild("Medal");
    medal.AddComponent<RectTransform>().Place({0.5f, 0.5f}, medalAlone, {460, 460});
    screen.medal = medal.GetComponent<RectTransform>();
    AddInTheMiddle(medal, "Medal", [] { return PaintMedal(); }, {}, {460, 460});
    screen._levelText = &AddCentered(medal, 150, {0, 4}, {240, 190});
    Image& ribbon = AddInTheMiddle(medal, "Ribbon", [] { return PaintRibbon(); }, {0, -196}, {760, 190});
    screen._title = &AddCentered(ribbon.GetObject(), 68, {0, 3}, {560, 100});
    screen._levelupDescription = &AddCentered(stage, 44, {0, -268}, {1200, 64});
    LinearLayout& rewards = AddRow(stage, 40);
    rewards.alignment = ChildAlignment::MiddleCenter;
    rewards.GetComponent<RectTransform>()->Place({0.5f, 0}, {0, 20}, {1500, 470});
    rewards.GetObject().AddComponent<SizeFitter>().fitsWidth = true; // many, after some levels at once
    screen.rewards = &rewards.GetObject();

    screen._continueButton = &AddButton(root, "Continue", ButtonKind::Primary);
    screen._rewardClaimButton = &AddButton(root, "Claim", ButtonKind::Primary, Icon::Gift);
    for (const Ref<Button>& button : {screen._continueButton, screen._rewardClaimButton}) {
        button->GetComponent<RectTransform>()->Place({0.5f, 0}, {0, 40}, {460, 104});
        AddMenuKey(*button, MenuKey::Yes);
    }
    screen._onLevelRewardsClaimed = Resources::Load<foundation::GameEventSO>("Events/Career/LevelRewardClaimed");
}

void LevelupScreen::OnInit() {
    CanvasScreen::OnInit();
    _continueButton->OnClicked.Add(this, &LevelupScreen::UpdateScreen);
    _rewardClaimButton->OnClicked.Add(this, &LevelupScreen::Claim);
}

void LevelupScreen::OnCloseStart() {
    CanvasScreen::OnCloseStart();
    StopAllRoutines();
    const int pay = LevelSystemSO::Get().GetUntoldPay();
    // Not before: whoever closes the game on the way to his rewards is told of them again.
    LevelSystemSO::SetToldLevel(LevelSystemSO::Get().GetCurrentGameLevel());
    if (pay > 0) {
        const int before = std::max(career::PlayerData::Instance()->cash - pay, 0);
        career::FlyReward({career::MakeMoneyCard(career::ItemBuyValueData::Cash(pay), before)}, *rewards);
    }
}

void LevelupScreen::OnOpenStart() {
    CanvasScreen::OnOpenStart();
    const auto gained = GetScreenController()->TryGetCustomScreenData<career::ExpAddEventData>(screenId);
    if (!gained || !gained->isLevelUp) {
        return Leave(); // there is nothing to celebrate
    }
    // Levels that he was never told of count, too, as when the game was closed.
    _rewardDatas = GetLevelRewards(std::min(LevelSystemSO::GetToldLevel(), gained->prevLevel), gained->nexLevel);
    gameflow::MainMenuController::GetInstance()->UpdateTopBar(false); // their pay comes when he claims it
    OpenLeveledAnimationScreen(gained->nexLevel);
}

void LevelupScreen::OpenLeveledAnimationScreen(int level) {
    ButtonSoundManager::Play(ButtonSoundType::LevelUp);
    _levelText->SetText(Format("{0}", level));
    _title->SetText(Format("Level {0}", level));
    _levelupDescription->SetText(Format("You have reached master level {0}", level));
    foundation::DestroyAllChild(*rewards);
    StartRoutine(Celebrate());
    _levelupDescription->GetObject().SetActive(true);
    medal->SetAnchoredPosition(medalAlone);
    rays->SetAnchoredPosition(medalAlone);
    PopIn(rays->GetObject(), 0.45f, 0.6f);
    PopIn(medal->GetObject(), 0.3f, 0.5f);
    PopIn(*_title->GetObject().GetParent(), 0.65f, 0.3f);
    PopIn(_levelupDescription->GetObject(), 0.85f, 0.25f);
}

// Nobody taps it away unseen, and nobody has to.
Routine LevelupScreen::Celebrate() {
    co_await OfferLater(_continueButton, 1.2f);
    co_await RealSeconds(1.5);
    if (_continueButton->GetObject().IsActive() && !_rewardDatas.empty()) {
        OpenRewardClaimScreen();
    }
}

Routine LevelupScreen::OfferLater(Ref<Button> button, float seconds) {
    _continueButton->GetObject().SetActive(false);
    _rewardClaimButton->GetObject().SetActive(false);
    co_await RealSeconds(seconds);
    button->GetObject().SetActive(true);
    button->GetObject().SetLocalScale({0.8f, 0.8f, 1});
    ScaleTo(button->GetObject(), Vector3::One(), 0.25f).SetEase(Ease::OutBack).SetUnscaled();
}

void LevelupScreen::UpdateScreen() {
    if (_rewardDatas.empty()) {
        return Leave();
    }
    OpenRewardClaimScreen();
}

// The medal rises and makes room; the tickets come one by one.
void LevelupScreen::OpenRewardClaimScreen() {
    _levelupDescription->GetObject().SetActive(false);
    StartRoutine(OfferLater(_rewardClaimButton, 0.8f));
    for (const Ref<RectTransform>& part : {medal, rays}) {
        Tweens::KillOf(part->GetObject());
        AnchoredMoveTo(*part, medalAbove, 0.5f).SetEase(Ease::OutBack).SetUnscaled();
        ScaleTo(part->GetObject(), Vector3::One() * smallMedal, 0.5f).SetEase(Ease::OutBack).SetUnscaled();
    }
    for (const Level_RewardData& reward : _rewardDatas) {
        AddRewardTicket(*rewards, reward);
    }
    constexpr float most = 4.0f; // that stand side by side in their full size
    rewards->SetLocalScale(Vector3::One() * std::min(1.0f, most / static_cast<float>(_rewardDatas.size())));
    for (int i = 0; i < rewards->GetChildCount(); ++i) {
        PopIn(rewards->GetChild(i), 0.25f + 0.14f * static_cast<float>(i), 0.45f);
    }
}

void LevelupScreen::Claim() {
    Leave();
    _onLevelRewardsClaimed->RaiseEvent();
}

static bool IsAnyLevelUntold() { return LevelSystemSO::GetToldLevel() < LevelSystemSO::Get().GetCurrentGameLevel(); }

static void TellLevel() {
    const int level = LevelSystemSO::Get().GetCurrentGameLevel();
    ui::GetScreenController(menuScreens)
        ->UpdateScreen(screens::levelUp, ScreenParameter::OpenExclusive().SetData(career::ExpAddEventData{
                                             .isLevelUp = true, .prevLevel = level - 1, .nexLevel = level}));
}

void AddLevelUpGreeting() {
    gameflow::Greetings::Add({.name = "level up", .order = 10, .isDue = &IsAnyLevelUntold, .open = &TellLevel});
}

} // namespace menus
