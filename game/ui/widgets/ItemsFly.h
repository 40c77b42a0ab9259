#pragma once
// ItemsFlyManager: icons scatter from a place and fly into a counter, which throbs as they land.
//
//   manager.PlayFlyAnimation(ItemFlyIconType::Cash, {0, 120}, Color::White(), 10);
//
// Each play has objects of its own, and takes 3.25 seconds.

#include "engine/ui/Image.h"

#include <functional>
#include <string>
#include <vector>

namespace ui {

GAME_ENUM(ItemFlyIconType, int, Gems, Cash, Ads, None, BronzeNut, SilverBolt, GoldenGear, Star, SkillPoint, Key)

struct ItemFlyTarget {
    ItemFlyIconType itemFlyIconType = ItemFlyIconType::None;
    engine::Ref<engine::Image> targetImage; // on the counter; the icons look like it

    RECORD(ItemFlyTarget, itemFlyIconType, targetImage)
};

// The icons of one play, and how they move.
class ItemsFlyingAnimation : public engine::Component {
    COMPONENT(ItemsFlyingAnimation, Component)

public:
    using Callback = std::function<void()>;

    engine::Ref<engine::Image> itemIcon;      // is copied
    engine::Ref<engine::RectTransform> spred; // as far as its size they scatter, to each side
    engine::Ref<engine::RectTransform> container;
    FIELDS(itemIcon, spred, container)

    // One icon stays at the point, and `count` more scatter around it.
    void Init(engine::Ref<engine::Sprite> sprite, int count, engine::Vector2 spawnPoint, engine::Color color,
              engine::Vector2 targetSize);
    // `whenLanded` for each but the one that stayed. Its object is destroyed at the end.
    engine::Routine FlyToLocation(engine::Ref<engine::SceneObject> target, engine::Vector3 targetPosition,
                                  Callback whenLanded, Callback whenFirstLanded, Callback whenCompleted);
    // For icons that have nowhere to go.
    engine::Routine DisapearAnimation();

    const std::vector<engine::Ref<engine::RectTransform>>& GetItemRects() const { return itemRects; }

private:
    engine::RectTransform& AddIcon(engine::Vector2 position);

    std::vector<engine::Ref<engine::RectTransform>> itemRects;
};

class ItemsFlyManager : public engine::Component {
    COMPONENT(ItemsFlyManager, Component)

public:
    engine::Ref<ItemsFlyingAnimation> _itemsFlyingAnimation; // is copied; inactive or out of sight
    std::vector<ItemFlyTarget> _itemsFlyTargets;
    FIELDS(_itemsFlyingAnimation, _itemsFlyTargets)

    engine::Event<ItemFlyIconType> OnComplete;
    engine::Event<ItemFlyIconType> OnFirstItemReached;
    engine::Event<std::string> OnError;

    // The point is an anchored position in the flying object.
    void PlayFlyAnimation(ItemFlyIconType itemFlyIconType, engine::Vector2 spawnPoint, engine::Color color, int count);
    void PopOnce(engine::SceneObject& object, float seconds);

private:
    engine::Routine Play(ItemFlyIconType itemFlyIconType, engine::Ref<engine::Image> target, engine::Vector2 spawnPoint,
                         engine::Color color, int count);
    engine::SceneObject& CopyTarget(const engine::Image& target);
    void ItemFlyComplete(ItemFlyIconType itemFlyIconType, engine::SceneObject& clone);
    void ItemFlyReached(ItemFlyIconType itemFlyIconType) { OnFirstItemReached.Raise(itemFlyIconType); }
};

} // namespace ui
