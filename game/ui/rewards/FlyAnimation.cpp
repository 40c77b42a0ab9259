#include "game/ui/rewards/FlyAnimation.h"

#include "engine/assets/Resources.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Format.h"
#include "engine/core/Random.h"
#include "engine/ui/UiTweens.h"
#include "game/foundation/helpers/CashFormatUtility.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/ui/Theme.h"

using namespace engine;

namespace ui {

COMPONENT_CODE(FlyAnimation)

static constexpr int fewestIcons = 3;

void FlyAnimation::OnInit() {
    CanvasElement::OnInit();
    _audioSource = &GetObject().GetOrAddComponent<AudioSource>();
    itemIcon->GetComponent<RectTransform>()->SetAnchoredPosition({});
    itemImages = {itemIcon};
    while (itemImages.size() < maxCount) {
        Image& copy = Instantiate(*itemIcon, &container->GetObject());
        copy.SetEnabled(false);
        copy.GetObject().SetLocalScale({});
        itemImages.emplace_back(&copy);
    }
}

void FlyAnimation::InitializePoolItem() { OpenCanvas(); }

void FlyAnimation::Restore() {
    OnStart = {};
    OnComplete = {};
    OnReached = {};
    OnReach = {};
    _isOverriding = false;
    _flyAnimationItem = {};
    _uiAnimationData = {};
    _target = {};
    CloseCanvas();
}

void FlyAnimation::Init(Ref<FlyAnimationItemSO> item, UIAnimationData request, Ref<SceneObject> targetTransform,
                        std::vector<Target> updateTexts) {
    ForceOpen();
    _flyAnimationItem = item;
    _uiAnimationData = std::move(request);
    _updateTextes.clear();
    for (const Target& text : updateTexts) {
        _updateTextes.push_back({text, text->Announce()});
    }
    _origin = _uiAnimationData.IsDept() ? targetTransform : _uiAnimationData.orgin;
    _target = _uiAnimationData.IsDept() ? _uiAnimationData.orgin : targetTransform;
    _start = GetPosition(_origin);
    _arrived = 0;

    const int icons = static_cast<int>(Clamp<std::int64_t>(_uiAnimationData.GetCount(), fewestIcons, maxCount));
    SpringOut(icons);
    ShowAmount();
    _audioSource->PlayOneShot(item->burstSound);
    CallLater(this, 1.1f * flyAnimationManager->burstAnimationTime, [this, icons] { Fly(icons); }).SetUnscaled();
    if (!_isOverriding) {
        _uiAnimationData.onStart.Raise();
    }
    OnStart.Raise();
}

void FlyAnimation::SpringOut(int icons) {
    const float seconds = flyAnimationManager->burstAnimationTime;
    const Vector2 extent = spred->GetSize();
    Random& random = Random::Shared();
    for (int i = 0; i < icons; ++i) {
        Image& icon = *itemImages[static_cast<std::size_t>(i)];
        RectTransform& rect = *icon.GetComponent<RectTransform>();
        icon.SetSprite(_flyAnimationItem->itemIcon);
        icon.SetEnabled(true);
        icon.GetObject().SetLocalScale({});
        rect.SetAnchoredPosition(_start);
        const Vector2 away{random.Range(-extent.x, extent.x), random.Range(-extent.y, extent.y)};
        ScaleTo(icon.GetObject(), Vector3::One(), 0.75f * seconds).SetEase(Ease::OutBack);
        AnchoredMoveTo(rect, _start - away, random.Range(0.0f, seconds)).SetEase(Ease::OutExpo);
    }
}

void FlyAnimation::ShowAmount() {
    const bool isSpent = _uiAnimationData.IsDept();
    countTXT->SetText((isSpent ? "-" : "+") +
                      foundation::CashFormatUtility::ToCashFormat(static_cast<int>(_uiAnimationData.GetCount())));
    countTXT->SetColor(Shade(isSpent ? colors::berry : colors::leaf, 1.3f));
    Tweens::KillOf(*countRectCanvas); // the amount before may still fade
    countRect->GetObject().SetAsLastSibling();
    countRect->SetAnchoredPosition(_start);
    countRect->GetObject().SetLocalScale({});
    Tween& pop = ScaleTo(countRect->GetObject(), Vector3::One(), 0.5f).SetEase(Ease::OutBack);
    pop.OnStarted.Add(this, [this] { countRectCanvas->alpha = 1.0f; });
    pop.OnCompleted.Add(this, [this] { FadeTo(*countRectCanvas, 0.0f, 1.0f); });
}

void FlyAnimation::Fly(int icons) {
    const Vector2 end = GetPosition(_target);
    foundation::GameDebug::Log(Format("endValue  {0}", Format("({0:F2}, {1:F2})", end.x, end.y)));
    const float seconds = flyAnimationManager->flyAnimationTime;
    for (int i = 0; i < icons; ++i) {
        const Ref<Image> icon = itemImages[static_cast<std::size_t>(i)];
        AnchoredMoveTo(*icon->GetComponent<RectTransform>(), end, Random::Shared().Range(0.5f * seconds, seconds))
            .SetEase(Ease::InExpo)
            .OnCompleted.Add(this, [this, icon, icons] { Land(icon, icons); });
    }
}

void FlyAnimation::Land(const Ref<Image>& icon, int icons) {
    ++_arrived;
    if (_arrived == 1) {
        HandleFirstLanding();
    }
    icon->SetEnabled(false);
    if (!_isOverriding) {
        _uiAnimationData.onReach.Raise();
    }
    OnReach.Raise();
    _audioSource->PlayOneShot(_flyAnimationItem->collectionSound);
    if (_arrived < icons) {
        return;
    }
    if (!_isOverriding) {
        _uiAnimationData.onComplete.Raise();
    }
    OnComplete.Raise();
}

void FlyAnimation::HandleFirstLanding() {
    if (!_isOverriding) {
        _uiAnimationData.onReached.Raise();
        const auto show = [texts = _updateTextes](std::int64_t amount) {
            WriteAmount(texts, static_cast<int>(amount));
        };
        _counterTween = &Count(this, _uiAnimationData.startCount, _uiAnimationData.endCount, show,
                               flyAnimationManager->counterTime);
    }
    OnReached.Raise();
    if (_target) {
        PopLoop(*_target, _uiAnimationData.GetCount());
    }
}

// Only where no newer amount has come while the icons flew.
void FlyAnimation::WriteAmount(const std::vector<CounterText>& texts, int amount) {
    for (const auto& [text, announcement] : texts) {
        if (text && text->IsNewest(announcement)) {
            text->UpdateText(std::to_string(amount));
            text->UpdateText(amount);
        }
    }
}

Tween& FlyAnimation::PopLoop(SceneObject& transform, std::int64_t count) {
    constexpr float seconds = 0.5f; // for all beats together
    const int loops = static_cast<int>(Clamp<std::int64_t>(count / 2, 1, 6));
    Tween& pop = ScaleTo(transform, Vector3::One() * 1.25f, seconds / static_cast<float>(loops)).SetLoops(loops);
    pop.OnCompleted.Add(&transform, [&transform] { transform.SetLocalScale(Vector3::One()); });
    return pop;
}

void FlyAnimation::Override() {
    _isOverriding = true;
    if (_counterTween) {
        _counterTween->Kill();
    }
    WriteAmount(_updateTextes, _uiAnimationData.endCount);
}

Vector2 FlyAnimation::GetPosition(const Ref<SceneObject>& transform) const {
    if (!transform) {
        return {}; // the middle of the screen
    }
    const Ref<RectTransform> rect = transform->GetComponent<RectTransform>();
    const Vector2 middle = rect ? rect->GetRect().GetCenter() : Vector2();
    const Vector3 place = GetObject().InverseTransformPoint(transform->TransformPoint({middle.x, middle.y, 0}));
    return {place.x, place.y};
}

void BuildFlyAnimation(SceneObject& root) {
    root.AddComponent<RectTransform>().Stretch();
    SceneObject& icons = root.AddChild("Icons");
    icons.AddComponent<RectTransform>().Stretch();
    SceneObject& spread = root.AddChild("Spread");
    spread.AddComponent<RectTransform>().Place({0.5f, 0.5f}, {}, {130, 110});
    Image& icon = AddIcon(icons, Icon::Cash, 76.0f);

    Image& pill = AddPanel(icons, "Amount", PanelKind::Glass); // its colours need a dark ground
    pill.takesPointers = false;
    pill.box = {.top = colors::night, .bottom = Shade(colors::night, 0.8f), .radius = 100.0f};
    SceneObject& amount = pill.GetObject();
    amount.AddComponent<LinearLayout>().padding = {30, 4, 30, 6};
    amount.AddComponent<SizeFitter>().fitsWidth = true;
    Label& text = AddText(amount, {}, TextKind::Heading);

    root.AddComponent<AudioSource>().volume = 0.5f; // many coins land at once
    FlyAnimation& animation = root.AddComponent<FlyAnimation>();
    animation.flyAnimationManager = Resources::Load<FlyAnimationManagerSO>("UI/Fly");
    animation.itemIcon = &icon;
    animation.spred = spread.GetComponent<RectTransform>();
    animation.container = icons.GetComponent<RectTransform>();
    animation.countTXT = &text;
    animation.countRect = amount.GetComponent<RectTransform>();
    animation.countRectCanvas = &amount.AddComponent<CanvasGroup>();
    animation.countRectCanvas->alpha = 0.0f;
}

} // namespace ui
