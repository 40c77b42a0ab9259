#include "game/menus/career/ChestRewardScreen.h"

#include "engine/core/Format.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/ui/UiTweens.h"
#include "game/career/rewards/CreditReward.h"
#include "game/foundation/helpers/Placing.h"
#include "game/menus/career/FestiveParts.h"
#include "game/menus/career/LevelRewards.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/painting/Festive.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"

#include <algorithm>
#include <cmath>
#include <utility>

using namespace engine;
using namespace ui;
using career::ChestType;

namespace menus {

COMPONENT_CODE(ChestRewardScreen)

static constexpr Vector2 chestPlace{0, 60}; // from the middle of the stage's lower edge, as all below
static constexpr Vector2 chestSize{620, 620};
static constexpr Vector2 chestMouth{0, 300};
static constexpr Vector2 cardsOver{0, 640};
static constexpr Vector2 cardsPlace{0, 550};
static constexpr float fullShare = 0.65f; // of the picture: above it is room for the open lid

static std::uint32_t GetMetal(ChestType chest) {
    return chest == ChestType::Gold     ? 0xFFC93C
           : chest == ChestType::Silver ? 0xC4D0DC
           : chest == ChestType::Bronze ? 0xC98A50
                                        : 0x3BA08F;
}

void ChestRewardScreen::Build(SceneObject& root) {
    ChestRewardScreen& screen = root.AddComponent<ChestRewardScreen>();
    root.AddComponent<FocusArea>().kind = AreaKind::Celebration;
    Image& evening = root.AddChild("Evening").AddComponent<Image>();
    evening.box = {.top = colors::night.WithAlpha(0.78f), .bottom = colors::night.WithAlpha(0.96f)};
    evening.GetComponent<RectTransform>()->Stretch();
    AddGarland(root);
    SceneObject& petals = root.AddChild("Celebration");
    petals.AddComponent<RectTransform>().Stretch();
    screen.petals = &petals.AddComponent<CanvasGroup>();
    AddPetalRain(petals);
    SceneObject& stage = AddStage(root, {30, 130, 30, 20}, {1500, 930});
    constexpr Vector2 rays{1500, 1500};
    screen._chestBoxBGImage = &AddPainted(stage, "Rays", [] { return PaintRays(512); }, rays);
    screen._chestBoxBGImage->GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {}, rays);
    screen._chestBoxBGImage->GetObject().AddComponent<Turning>();
    screen.chest = &stage.AddChild("Chest");
    screen.chest->AddComponent<RectTransform>().Place({0.5f, 0}, chestPlace, chestSize);
    screen._fillPercentText = &AddLine(stage, " ", 60, colors::snow, true, HorizontalAlignment::Center);
    screen._fillPercentText->GetComponent<RectTransform>()->Place({0.5f, 0}, {0, 520}, {400, 84});
    screen.coins = &AddCoinFountain(stage, chestMouth);
    LinearLayout& rewards = AddRow(stage, 40);
    rewards.alignment = ChildAlignment::MiddleCenter;
    rewards.GetComponent<RectTransform>()->Place({0.5f, 0}, cardsPlace, {1500, 430}).SetPivot({0.5f, 0.5f});
    screen.rewards = &rewards.GetObject();
    Image& ribbon = AddPainted(stage, "Ribbon", [] { return PaintRibbon(); }, {760, 190});
    ribbon.GetComponent<RectTransform>()->Place({0.5f, 1}, {0, 30}, {760, 190});
    AddLine(ribbon.GetObject(), "Congratulations!", 60, colors::snow, true, HorizontalAlignment::Center)
        .GetComponent<RectTransform>()
        ->Place({0.5f, 0.5f}, {0, 3}, {600, 90});
    screen._congrasCanvasGroup = &ribbon.GetObject().AddComponent<CanvasGroup>();
    screen._continueButton = &AddButton(root, "Continue", ButtonKind::Primary);
    screen._collectButton = &AddButton(root, "Collect", ButtonKind::Primary, Icon::Gift);
    for (const Ref<Button>& button : {screen._continueButton, screen._collectButton}) {
        button->GetComponent<RectTransform>()->Place({0.5f, 0}, {0, 40}, {460, 104});
        AddMenuKey(*button, MenuKey::Yes);
    }
}

void ChestRewardScreen::Show(CanvasScreenControllerSO& screens, ChestRewardScreenInput input) {
    screens.UpdateScreen(chestScreen, ScreenParameter::OpenAndFocus().SetData(std::move(input)));
}

void ChestRewardScreen::OnInit() {
    CanvasScreen::OnInit();
    _continueButton->OnClicked.Add(this, &ChestRewardScreen::Leave);
    _collectButton->OnClicked.Add(this, &ChestRewardScreen::Leave);
}

void ChestRewardScreen::OnOpenStart() {
    CanvasScreen::OnOpenStart();
    _chestRewardScreenInput = GetScreenController()->TryGetCustomScreenData<ChestRewardScreenInput>(screenId).value_or(
        ChestRewardScreenInput());
    foundation::DestroyAllChild(*rewards);
    for (const Ref<CanvasGroup>& group : {petals, _congrasCanvasGroup}) {
        Tweens::KillOf(*group);
        group->Show(false);
    }
    coins->Hide();
    PaintChest();
    StartRoutine(Play());
}

// What he hasn't seen yet flies to him all the same.
void ChestRewardScreen::OnCloseStart() {
    CanvasScreen::OnCloseStart();
    StopAllRoutines();
    _shakeLeft = 0.0f;
    career::FlyReward(std::exchange(_chestRewardScreenInput.cards, {}), *rewards);
}

void ChestRewardScreen::PaintChest() {
    foundation::DestroyAllChild(*chest);
    Tweens::KillOf(*chest);
    chest->SetLocalScale(Vector3::One());
    const auto add = [&](const char* name, ChestPart part) {
        const ChestType type = _chestRewardScreenInput.chest;
        Image& image = AddPainted(
            *chest, Format("{0} {1}", ToText(type), name),
            [metal = GetMetal(type), part] { return ui::PaintChest(metal, part); }, chestSize);
        image.GetComponent<RectTransform>()->Stretch();
        return Ref<Image>(&image);
    };
    _pale = add("chest", ChestPart::Closed);
    _pale->SetColor({0.5f, 0.5f, 0.62f, 0.55f});
    _filled = add("chest", ChestPart::Closed);
    _filled->kind = ImageKind::Filled;
    _filled->fillMethod = FillMethod::Vertical;
    _open = add("open chest", ChestPart::Open);
    _closedLight = add("light", ChestPart::ClosedLight);
    _openLight = add("open light", ChestPart::OpenLight);
    for (const Ref<Image>& later : {_open, _closedLight, _openLight, _chestBoxBGImage}) {
        later->SetColor(Color::White().WithAlpha(0));
    }
}

// --- The film ---

Routine ChestRewardScreen::Play() {
    _continueButton->GetObject().SetActive(false);
    _collectButton->GetObject().SetActive(false);
    co_await Fill();
    constexpr float full = 0.999f;
    if (std::max(_chestRewardScreenInput.startFill, _chestRewardScreenInput.endFill) <= full) {
        _continueButton->GetObject().SetActive(true);
        co_return;
    }
    _fillPercentText->GetObject().SetActive(false);
    co_await Whiten();
    ShowOpenChest();
    AddCards();
    co_await JumpIn(rewards->GetComponent<RectTransform>(), chestPlace + chestMouth, cardsOver, cardsPlace);
    co_await Congratulate();
}

Routine ChestRewardScreen::Fill() {
    const auto [from, to] =
        std::minmax({Clamp01(_chestRewardScreenInput.startFill), Clamp01(_chestRewardScreenInput.endFill)});
    const float duration = from < to ? std::max(_chestRewardScreenInput.fillDuration, 0.01f) : 0.01f;
    _fillPercentText->GetObject().SetActive(_chestRewardScreenInput.showFillPercent);
    for (float passed = 0.0f;; passed += Time::GetUnscaledDelta()) {
        const float fill = Lerp(from, to, passed / duration);
        _filled->SetFillAmount(fill * fullShare);
        _fillPercentText->SetText(std::to_string(std::lrint(fill * 100.0f)) + "%");
        if (passed >= duration) {
            co_return;
        }
        co_await NextFrame();
    }
}

Routine ChestRewardScreen::Whiten() {
    constexpr float trembling = 0.5f, whitening = 1.5f; // seconds
    _shakeLeft = trembling + whitening;
    co_await RealSeconds(trembling);
    for (float light = 0.0f; light < 1.0f; light += Time::GetUnscaledDelta() / whitening) {
        _closedLight->SetColor(Color::White().WithAlpha(light));
        _chestBoxBGImage->SetColor(Color::White().WithAlpha(light));
        co_await NextFrame();
    }
}

// White as the closed one was, and the light goes. It makes room for what was in it.
void ChestRewardScreen::ShowOpenChest() {
    constexpr float fading = 1.0f; // seconds
    for (const Ref<Image>& closed : {_pale, _filled, _closedLight}) {
        closed->GetObject().SetActive(false);
    }
    _open->SetColor(Color::White());
    _openLight->SetColor(Color::White());
    FadeTo(*_openLight, 0.0f, fading).SetUnscaled();
    chest->SetLocalScale(Vector3::One() * 1.08f);
    ScaleTo(*chest, Vector3::One() * 0.8f, 0.6f).SetEase(Ease::OutBack).SetUnscaled();
    coins->Leap();
    SoundManager::Play(SoundType::CashCollect);
}

void ChestRewardScreen::AddCards() {
    for (const RewardData& card : _chestRewardScreenInput.cards) {
        AddRewardTicket(*rewards, {.rewardType = card.rewardType, .rewardName = card.rewardName});
    }
}

Routine ChestRewardScreen::Congratulate() {
    SoundManager::Play(SoundType::Conguratulations);
    FadeTo(*_congrasCanvasGroup, 1.0f, 0.25f).SetUnscaled();
    PopIn(_congrasCanvasGroup->GetObject(), 0.0f);
    FadeTo(*petals, 1.0f, 1.0f).SetUnscaled();
    co_await RealSeconds(0.3f);
    _collectButton->GetObject().SetActive(true);
    PopIn(_collectButton->GetObject(), 0.0f, 0.25f);
}

void ChestRewardScreen::EachFrame() {
    constexpr float reach = 3.0f;
    if (_shakeLeft <= 0.0f) {
        return;
    }
    _shakeLeft -= Time::GetUnscaledDelta();
    Random& random = Random::Shared();
    const Vector2 aside =
        _shakeLeft > 0.0f ? Vector2{random.Range(-reach, reach), random.Range(-reach, reach)} : Vector2();
    chest->GetComponent<RectTransform>()->SetAnchoredPosition(chestPlace + aside);
}

} // namespace menus
