#include "game/older/screens/rewards/RewardAnimation.h"

#include "engine/ui/UiTweens.h"
#include "game/foundation/helpers/Placing.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/sounds/SoundManager.h"

using namespace engine;
using namespace ui;

namespace older {

COMPONENT_CODE(RewardAnimation)
COMPONENT_CODE(ClaimAnimationController)

static constexpr Vector2 cardSize{300, 360};

// What a developer sees who opens one of them alone.
static std::vector<RewardList> GetExamples() {
    return {{10'000, "Cash", GetIcon(Icon::Cash), false},
            {5, "Gems", GetIcon(Icon::Gem), true},
            {0, "Key", GetIcon(Icon::Key), false}};
}

static Image& AddShade(SceneObject& root) {
    Image& shade = root.AddChild("Shade").AddComponent<Image>();
    shade.GetComponent<RectTransform>()->Stretch();
    shade.SetColor(colors::night.WithAlpha(0.9f));
    return shade;
}

static SceneObject& AddRewardCard(SceneObject& row, const RewardList& item) {
    Image& card = AddPanel(row, item.rewardName, PanelKind::Card);
    card.takesPointers = false;
    if (item.isSpecial) {
        card.box.top = Shade(colors::sun, 1.6f);
        card.box.bottom = Shade(colors::sun, 1.3f);
    }
    FixSize(card, cardSize);
    SceneObject& object = card.GetObject();
    Image& icon = object.AddChild("Icon").AddComponent<Image>();
    icon.takesPointers = false;
    icon.SetSprite(item.rewardIcon);
    icon.GetComponent<RectTransform>()->Place({0.5f, 1}, {0, -40}, {160, 160});
    const auto write = [&object](std::string text, float size, float height) {
        AddLine(object, std::move(text), size, colors::ink, true, HorizontalAlignment::Center)
            .GetComponent<RectTransform>()
            ->Place({0.5f, 0}, {0, height}, {cardSize.x - 30, size * 1.4f});
    };
    write(item.rewardName, 36, 84);
    if (item.rewardQuantity > 0) {
        write(std::to_string(item.rewardQuantity), 44, 24);
    }
    return object;
}

// --- The reveal ---

void RewardAnimation::Build(SceneObject& root) {
    RewardAnimation& screen = root.AddComponent<RewardAnimation>();
    AddShade(root);
    const auto addBar = [&root](const char* name) {
        Image& bar = root.AddChild(name).AddComponent<Image>();
        bar.takesPointers = false;
        bar.SetColor(colors::sun.WithAlpha(0.35f));
        bar.GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {}, {770.5f, 254});
        return bar.GetComponent<RectTransform>();
    };
    screen.sideBarLeft = addBar("Left Bar");
    screen.sideBarRight = addBar("Right Bar");
    screen.congratzText = &AddLine(root, "Congratulations!", 96, colors::sun, true, HorizontalAlignment::Center);
    screen.congratzText->GetComponent<RectTransform>()->Place({0.5f, 1}, {0, -88}, {1400, 130});
    LinearLayout& row = AddRow(root, 30);
    row.alignment = ChildAlignment::MiddleCenter;
    screen._horizontalGroup = row.GetComponent<RectTransform>();
    screen._horizontalGroup->Place({0.5f, 0.5f}, {}, {1700, cardSize.y + 20});
    screen.tapToCollect = &AddButton(root, "Tap to collect", ButtonKind::Primary, Icon::Gift);
    screen.tapToCollect->GetComponent<RectTransform>()->Place({0.5f, 0}, {0, 90}, {460, 104});
    AddMenuKey(*screen.tapToCollect, MenuKey::Yes);
}

void RewardAnimation::OnInit() {
    CanvasScreen::OnInit();
    tapToCollect->OnClicked.Add(this, &RewardAnimation::TapToCollect);
}

void RewardAnimation::OnOpenStart() {
    CanvasScreen::OnOpenStart();
    if (_rewardingItemList.empty()) {
        _rewardingItemList = GetExamples();
    }
    StartRoutine(StartRewardAnimation());
}

void RewardAnimation::OnCloseStart() {
    CanvasScreen::OnCloseStart();
    StopAllRoutines();
    Reset();
}

void RewardAnimation::Reset() {
    foundation::DestroyAllChild(_horizontalGroup->GetObject());
    for (const Ref<RectTransform>& bar : {sideBarLeft, sideBarRight}) {
        Tweens::KillOf(*bar);
        bar->SetAnchoredPosition({});
    }
    Tweens::KillOf(congratzText->GetObject());
    congratzText->GetObject().SetLocalScale({0, 0, 1});
    tapToCollect->GetObject().SetActive(false);
}

Routine RewardAnimation::StartRewardAnimation() {
    constexpr float screenWidth = 1920;
    Reset();
    AnchoredMoveXTo(*sideBarLeft, screenWidth, 0.5f).SetUnscaled();
    AnchoredMoveXTo(*sideBarRight, -screenWidth, 0.5f).SetUnscaled();
    co_await RealSeconds(0.5f);
    ScaleTo(congratzText->GetObject(), Vector3::One(), 0.5f).SetEase(Ease::OutBack).SetUnscaled();
    co_await RealSeconds(0.5f);
    StartRoutine(PulseBanner());
    for (const RewardList& item : std::exchange(_rewardingItemList, {})) {
        AddCard(item);
        co_await RealSeconds(0.2f);
    }
    SoundManager::Play(SoundType::Conguratulations);
    tapToCollect->GetObject().SetActive(true);
}

void RewardAnimation::AddCard(const RewardList& item) {
    SceneObject& card = AddRewardCard(_horizontalGroup->GetObject(), item);
    card.SetLocalScale({0.5f, 0.5f, 1});
    ScaleTo(card, Vector3::One(), 1.0f).SetEase(Ease::OutBack).SetUnscaled();
}

Routine RewardAnimation::PulseBanner() {
    while (true) {
        for (const float scale : {0.9f, 1.0f}) {
            ScaleTo(congratzText->GetObject(), Vector3::One() * scale, 0.8f).SetEase(Ease::InOutSine).SetUnscaled();
            co_await RealSeconds(0.8f);
        }
    }
}

void RewardAnimation::TapToCollect() {
    Leave();
    OnRewardScreenClosed.Raise();
}

// --- The claim ---

void ClaimAnimationController::Build(SceneObject& root) {
    ClaimAnimationController& screen = root.AddComponent<ClaimAnimationController>();
    AddShade(root);
    Image& light = root.AddChild("Light").AddComponent<Image>();
    light.takesPointers = false;
    light.box = {.top = colors::snow.WithAlpha(0.1f),
                 .bottom = colors::snow.WithAlpha(0.1f),
                 .radius = 300,
                 .shadowSize = 300,
                 .shadowColor = colors::sun.WithAlpha(0.4f)};
    light.GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {}, {600, 600});
    screen._lightImageContainer = &light.GetObject().AddComponent<CanvasGroup>();
    Image& strip = root.AddChild("Strip").AddComponent<Image>();
    strip.takesPointers = false;
    strip.SetColor(colors::sun);
    screen._expandImage = strip.GetComponent<RectTransform>();
    screen._expandImage->Place({0.5f, 0.5f}, {}, {1920, 12});
    screen._rewardText = &AddLine(root, "Your rewards", 84, colors::sun, true, HorizontalAlignment::Center);
    screen._rewardText->GetComponent<RectTransform>()->Place({0.5f, 1}, {0, -110}, {1400, 120});
    LinearLayout& row = AddRow(root, 30);
    row.alignment = ChildAlignment::MiddleCenter;
    screen.slots = row.GetComponent<RectTransform>();
    screen.slots->Place({0.5f, 0.5f}, {}, {1700, cardSize.y + 20});
    screen._claimButton = &AddButton(root, "Claim", ButtonKind::Primary, Icon::Gift);
    screen._claimButton->GetComponent<RectTransform>()->Place({0.5f, 0}, {0, 90}, {420, 104});
    AddMenuKey(*screen._claimButton, MenuKey::Yes);
}

void ClaimAnimationController::OnInit() {
    CanvasScreen::OnInit();
    _claimButton->OnClicked.Add(this, [this] {
        Leave();
        OnRewardClaimed.Raise();
    });
}

void ClaimAnimationController::OnOpenStart() {
    CanvasScreen::OnOpenStart();
    Animate(GetExamples());
}

void ClaimAnimationController::OnCloseStart() {
    CanvasScreen::OnCloseStart();
    StopAllRoutines();
    Tweens::KillOf(_rewardText->GetObject());
    _rewardText->GetObject().SetLocalScale(Vector3::One());
}

void ClaimAnimationController::Animate(std::vector<RewardList> rewards) {
    StopAllRoutines();
    foundation::DestroyAllChild(slots->GetObject());
    _lightImageContainer->alpha = 0.0f;
    _expandImage->GetObject().SetActive(false);
    _expandImage->GetObject().SetLocalScale(Vector3::One());
    _rewardText->GetObject().SetActive(false);
    _claimButton->GetObject().SetActive(false);
    StartRoutine(Play(std::move(rewards)));
}

Routine ClaimAnimationController::Play(std::vector<RewardList> rewards) {
    SoundManager::Play(SoundType::Conguratulations);
    co_await RealSeconds(0.6f);
    FadeTo(*_lightImageContainer, 1.0f, 0.2f).SetUnscaled();
    co_await RealSeconds(0.2f);
    _expandImage->GetObject().SetActive(true);
    ScaleTo(_expandImage->GetObject(), {0, 1, 1}, 0.5f).SetUnscaled();
    co_await RealSeconds(0.5f);
    _rewardText->GetObject().SetActive(true);
    ScaleTo(_rewardText->GetObject(), {1.1f, 1.1f, 1}, 1.0f).SetLoops(-1, LoopKind::PingPong).SetUnscaled();
    for (const RewardList& reward : rewards) { // each turns once about its upright
        SceneObject& card = AddRewardCard(slots->GetObject(), reward);
        card.SetLocalScale({0, 1.5f, 1});
        ScaleTo(card, Vector3::One(), 0.6f).SetEase(Ease::OutBack).SetUnscaled();
        co_await RealSeconds(0.5f);
    }
    co_await RealSeconds(1.0f);
    _claimButton->GetObject().SetActive(true);
}

} // namespace older
