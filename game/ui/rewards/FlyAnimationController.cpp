#include "game/ui/rewards/FlyAnimationController.h"

#include "engine/assets/Resources.h"
#include "engine/audio/SoundRecipes.h"

using namespace engine;

namespace ui {

COMPONENT_CODE(FlyAnimationController)

void FlyAnimationController::WhenCreated() {
    for (const Ref<FlyAnimationItemSO>& item : _flyAnimationManager->flyAnimationItems) {
        _flyItemsDict.emplace(item->id, item);
    }
    _collectorPool = std::make_unique<foundation::ObjectPool<FlyAnimationCollector>>(*_flyAnimationCollector);
    _flyAnimationPool = std::make_unique<foundation::ObjectPool<FlyAnimation>>(*_flyAnimation);
}

void FlyAnimationController::PlayFlyAnimation(const UIAnimationData& request) {
    const auto item = _flyItemsDict.find(request.id);
    if (item == _flyItemsDict.end()) {
        return;
    }
    UIAnimationData played = request;
    Ref<SceneObject> end;
    if (const Ref<IFlyAnimationTerget> target = _flyAnimationManager->TryGetTransformTarget(request.id)) {
        end = &target->GetTargetTransform();
    } else {
        const Ref<FlyAnimationCollector> collector = GetCollector(request, *item->second);
        UseCollector(played, collector);
        end = &collector->GetTargetRect();
    }
    const auto isOfCurrency = [&](const Ref<FlyAnimation>& running) { return running->GetId() == request.id; };
    for (const Ref<FlyAnimation>& running : _flyAnimationPool->TryGetItems(isOfCurrency)) {
        running->Override();
    }
    FlyAnimation& animation = _flyAnimationPool->GetItem(_flyAnimationsParent.Get());
    animation.OnComplete.Add(this, [this, &animation] { _flyAnimationPool->RestoreItem(animation); });
    animation.Init(item->second, std::move(played), end, _flyAnimationManager->TryGetTextTargets(request.id));
}

Ref<FlyAnimationCollector> FlyAnimationController::GetCollector(const UIAnimationData& request,
                                                                const FlyAnimationItemSO& item) {
    const auto isOfCurrency = [&](const Ref<FlyAnimationCollector>& collector) { return collector->id == request.id; };
    if (const Ref<FlyAnimationCollector> shown = _collectorPool->TryGetItem(isOfCurrency)) {
        return shown;
    }
    FlyAnimationCollector& collector = _collectorPool->GetItem(_flyAnimationCollectorParent.Get());
    collector.Open(request.id, item.itemIcon, {}, std::to_string(request.startCount));
    return &collector;
}

void FlyAnimationController::UseCollector(UIAnimationData& request, Ref<FlyAnimationCollector> collector) {
    const auto count = [this, collector, start = request.startCount, end = request.endCount] {
        collector->Counter(start, end, _flyAnimationManager->counterTime);
    };
    request.onReached.Add(this, count);
    request.onComplete.Add(this, [this, collector] {
        collector->Close().OnCompleted.Add(this, [this, collector] { _collectorPool->RestoreItem(*collector); });
    });
}

FlyAnimationController& AddFlyAnimations(Scene& scene) {
    SceneObject& object = scene.AddObject("Fly Animations");
    object.AddComponent<Canvas>().order = 30;
    SceneObject& collectors = object.AddChild("Collectors");
    collectors.AddComponent<RectTransform>().Stretch();
    SceneObject& animations = object.AddChild("Animations");
    animations.AddComponent<RectTransform>().Stretch();
    FlyAnimationController& controller = object.AddComponent<FlyAnimationController>();
    controller._flyAnimationManager = Resources::Load<FlyAnimationManagerSO>("UI/Fly");
    controller._flyAnimation = Resources::LoadTemplate("UI/FlyAnimation")->GetComponent<FlyAnimation>();
    controller._flyAnimationCollector =
        Resources::LoadTemplate("UI/FlyAnimationCollector")->GetComponent<FlyAnimationCollector>();
    controller._flyAnimationsParent = &animations;
    controller._flyAnimationCollectorParent = &collectors;
    return controller;
}

void RegisterFlyAnimations() {
    Resources::RegisterTemplate("UI/FlyAnimation", &BuildFlyAnimation);
    Resources::RegisterTemplate("UI/FlyAnimationCollector", &BuildFlyAnimationCollector);
    Resources::Register("Sounds/Fly/Burst", [] { return MakeCoins(5); });
    Resources::Register("Sounds/Fly/Coin", [] { return MakeCoins(1); });
    Resources::Register("Sounds/Fly/Gem", [] { return MakeChime({1318.5f}); });
}

} // namespace ui
