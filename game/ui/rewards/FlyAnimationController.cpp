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
        end = &collector->GetTargetRect();
        played.onReached.Add(this, [this, collector, from = request.startCount, to = request.endCount] {
            collector->Counter(from, to, _flyAnimationManager->counterTime);
        });
    }
    const auto isOfCurrency = [&](const Ref<FlyAnimation>& running) { return running->GetId() == request.id; };
    for (const Ref<FlyAnimation>& running : _flyAnimationPool->TryGetItems(isOfCurrency)) {
        running->Override();
    }
    FlyAnimation& animation = _flyAnimationPool->GetItem(_flyAnimationsParent.Get());
    animation.OnComplete.Add(this, [this, &animation] { HandleLanded(animation); });
    animation.Init(item->second, std::move(played), end, _flyAnimationManager->TryGetTextTargets(request.id));
}

Ref<FlyAnimationCollector> FlyAnimationController::FindCollector(const std::string& id) const {
    return _collectorPool->TryGetItem([&](const Ref<FlyAnimationCollector>& shown) { return shown->id == id; });
}

Ref<FlyAnimationCollector> FlyAnimationController::GetCollector(const UIAnimationData& request,
                                                                const FlyAnimationItemSO& item) {
    if (const Ref<FlyAnimationCollector> shown = FindCollector(request.id)) {
        return shown;
    }
    FlyAnimationCollector& collector = _collectorPool->GetItem(_flyAnimationCollectorParent.Get());
    collector.Open(request.id, item.itemIcon, {}, std::to_string(request.startCount));
    return &collector;
}

// A collector leaves when nothing of its currency is on the way any more and it has counted to the end.
void FlyAnimationController::HandleLanded(FlyAnimation& animation) {
    const std::string id = animation.GetId();
    _flyAnimationPool->RestoreItem(animation);
    if (const Ref<FlyAnimationCollector> collector = FindCollector(id)) {
        Tweens::KillOf(*collector); // of what landed before
        CallLater(collector.Get(), _flyAnimationManager->counterTime, [this, collector] { Dismiss(*collector); });
    }
}

void FlyAnimationController::Dismiss(FlyAnimationCollector& collector) {
    const auto comesHere = [&](const Ref<FlyAnimation>& running) { return running->GetId() == collector.id; };
    if (!_flyAnimationPool->TryGetItem(comesHere)) {
        collector.Close().OnCompleted.Add(this, [this, &collector] { _collectorPool->RestoreItem(collector); });
    }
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
    AudioClip::Register("Sounds/Fly/Burst", [] { return MakeCoins(5); });
    AudioClip::Register("Sounds/Fly/Coin", [] { return MakeCoins(1); });
    AudioClip::Register("Sounds/Fly/Gem", [] { return MakeChime({1318.5f}); });
}

} // namespace ui
