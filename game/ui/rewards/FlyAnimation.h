#pragma once
// FlyAnimation: one amount on its way: icons spring out where it was earned, hang there for a moment, and fly to the
// counter, which counts and beats. For an amount that was spent they fly from the counter to where it went.

#include "engine/animation/Tween.h"
#include "engine/ui/Image.h"
#include "game/foundation/structures/ObjectPool.h"
#include "game/ui/rewards/FlyAnimationManagerSO.h"
#include "game/ui/rewards/UIAnimationData.h"
#include "game/ui/screens/CanvasElement.h"

namespace engine {
class AudioSource;
}

namespace ui {

class FlyAnimation : public CanvasElement, public foundation::IPoolItem {
    COMPONENT(FlyAnimation, CanvasElement)

public:
    using Target = engine::Ref<IFlyAnimationTerget>;

    const std::string& GetId() const { return _uiAnimationData.id; }

    void Init(engine::Ref<FlyAnimationItemSO> item, UIAnimationData request,
              engine::Ref<engine::SceneObject> targetTransform, std::vector<Target> updateTexts);
    // For a newer request of the same currency: the counters jump to the end of this one, whose callbacks are dropped.
    // The icons fly on.
    void Override();
    // Lets an object beat, more often for larger amounts.
    static engine::Tween& PopLoop(engine::SceneObject& transform, std::int64_t count);
    // Where the middle of an object lies in this one's rectangle.
    engine::Vector2 GetPosition(const engine::Ref<engine::SceneObject>& transform) const;

    void InitializePoolItem() override;
    void Restore() override;

    // For its controller.
    engine::Event<> OnStart;
    engine::Event<> OnReach;
    engine::Event<> OnReached;
    engine::Event<> OnComplete;

    engine::Ref<FlyAnimationManagerSO> flyAnimationManager;
    engine::Ref<engine::Image> itemIcon;          // the first icon; the others are made like it
    engine::Ref<engine::RectTransform> spred;     // as far as they spring out
    engine::Ref<engine::RectTransform> container; // of the icons
    engine::Ref<engine::Label> countTXT;
    engine::Ref<engine::RectTransform> countRect;
    engine::Ref<engine::CanvasGroup> countRectCanvas;
    FIELDS(flyAnimationManager, itemIcon, spred, container, countTXT, countRect, countRectCanvas)

protected:
    void OnInit() override;

private:
    struct CounterText {
        Target target;
        int announcement;
    };

    static constexpr int maxCount = 15; // icons

    void SpringOut(int icons);
    void ShowAmount();
    void Fly(int icons);
    void Land(const engine::Ref<engine::Image>& icon, int icons);
    void HandleFirstLanding();
    static void WriteAmount(const std::vector<CounterText>& texts, int amount);

    std::vector<engine::Ref<engine::Image>> itemImages;
    engine::Ref<engine::AudioSource> _audioSource;
    engine::Ref<FlyAnimationItemSO> _flyAnimationItem;
    UIAnimationData _uiAnimationData;
    engine::Ref<engine::SceneObject> _origin;
    engine::Ref<engine::SceneObject> _target;
    std::vector<CounterText> _updateTextes;
    engine::Ref<engine::Tween> _counterTween;
    engine::Vector2 _start; // where the icons spring out
    int _arrived = 0;
    bool _isOverriding = false;
};

// The template "UI/FlyAnimation".
void BuildFlyAnimation(engine::SceneObject& root);

} // namespace ui
