#pragma once
// FlyAnimationController: plays every request of the channel "Events/Fly" in its scene.

#include "game/ui/rewards/FlyAnimation.h"
#include "game/ui/rewards/FlyAnimationCollector.h"

#include <memory>

namespace engine {
class Scene;
}

namespace ui {

class FlyAnimationController : public engine::Component {
    COMPONENT(FlyAnimationController, Component)

public:
    engine::Ref<FlyAnimationManagerSO> _flyAnimationManager;
    engine::Ref<FlyAnimation> _flyAnimation; // the samples
    engine::Ref<FlyAnimationCollector> _flyAnimationCollector;
    engine::Ref<engine::SceneObject> _flyAnimationsParent;
    engine::Ref<engine::SceneObject> _flyAnimationCollectorParent;
    FIELDS(_flyAnimationManager, _flyAnimation, _flyAnimationCollector, _flyAnimationsParent,
           _flyAnimationCollectorParent)

    // Requests for an unknown currency are ignored.
    void PlayFlyAnimation(const UIAnimationData& request);

private:
    void WhenCreated();

    engine::Ref<FlyAnimationCollector> FindCollector(const std::string& id) const;
    engine::Ref<FlyAnimationCollector> GetCollector(const UIAnimationData& request, const FlyAnimationItemSO& item);
    void HandleLanded(FlyAnimation& animation);
    void Dismiss(FlyAnimationCollector& collector);

    std::map<std::string, engine::Ref<FlyAnimationItemSO>> _flyItemsDict;
    std::unique_ptr<foundation::ObjectPool<FlyAnimation>> _flyAnimationPool;
    std::unique_ptr<foundation::ObjectPool<FlyAnimationCollector>> _collectorPool;
};

// On a canvas of its own, over the screens.
FlyAnimationController& AddFlyAnimations(engine::Scene& scene);

// The templates, and the sounds of coins and gems.
void RegisterFlyAnimations();

} // namespace ui
