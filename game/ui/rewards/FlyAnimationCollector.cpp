#include "game/ui/rewards/FlyAnimationCollector.h"

#include "engine/ui/UiTweens.h"
#include "game/ui/Theme.h"

using namespace engine;

namespace ui {

COMPONENT_CODE(FlyAnimationCollector)

static constexpr float slideSeconds = 0.5f;

static void ShowSprite(Image& image, Ref<Sprite> sprite) {
    image.SetSprite(sprite);
    image.GetObject().SetActive(static_cast<bool>(sprite));
}

Tween& FlyAnimationCollector::Open(std::string newId, Ref<Sprite> itemIcon, Ref<Sprite> destinationIcon,
                                   std::string count) {
    RectTransform& rect = GetAnimateRect();
    Tweens::KillOf(rect);
    rect.SetAnchoredPosition({0.0f, rect.GetSize().y});
    ShowSprite(*_itemIcon, itemIcon);
    ShowSprite(*_destinationIcon, destinationIcon);
    _itemCount->SetText(std::move(count));
    id = std::move(newId);
    return AnchoredMoveYTo(rect, 0.0f, slideSeconds).SetEase(Ease::OutBack);
}

Tween& FlyAnimationCollector::Counter(int start, int end, float seconds) {
    StopCounter();
    const auto show = [this](std::int64_t amount) { _itemCount->SetText(std::to_string(amount)); };
    return Count(_itemCount.Get(), start, end, show, seconds);
}

void FlyAnimationCollector::StopCounter() { Tweens::KillOf(*_itemCount); }

Tween& FlyAnimationCollector::Close() {
    id.clear();
    RectTransform& rect = GetAnimateRect();
    Tweens::KillOf(rect);
    rect.SetAnchoredPosition({});
    return AnchoredMoveYTo(rect, rect.GetSize().y, slideSeconds).SetEase(Ease::InBack);
}

// It hangs beside the balances, and reaches beyond the edge of the screen, so that it looks like a tab there while it
// swings in.
void BuildFlyAnimationCollector(SceneObject& root) {
    constexpr Vector2 size{280, 140};
    constexpr float balances = 620.0f; // as wide as they get
    constexpr float beyondEdge = 100.0f;
    root.AddComponent<RectTransform>().Place({1, 1}, {-balances, 0}, size);
    SceneObject& card = root.AddChild("Card");
    card.SetTag("AnimateRect");
    card.AddComponent<RectTransform>().Place({0.5f, 1}, {}, size);
    Image& glass = AddPanel(card, "Glass", PanelKind::Glass);
    glass.takesPointers = false;
    glass.box.top = colors::night.WithAlpha(0.94f); // it may lie over paper
    glass.box.bottom = glass.box.top;
    glass.GetComponent<RectTransform>()->Stretch(0, 0, 0, -beyondEdge);
    LinearLayout& row = AddRow(card, 16.0f);
    row.alignment = ChildAlignment::MiddleCenter;
    row.GetComponent<RectTransform>()->Stretch(24, 0, 24, 32);

    FlyAnimationCollector& collector = root.AddComponent<FlyAnimationCollector>();
    collector._itemIcon = &AddIcon(row.GetObject(), Icon::Cash, 64.0f);
    collector._itemCount = &AddText(row.GetObject(), {}, TextKind::Number, colors::snow);
    collector._destinationIcon = &AddIcon(row.GetObject(), Icon::Cash, 48.0f);
}

} // namespace ui
