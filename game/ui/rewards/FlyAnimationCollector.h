#pragma once
// FlyAnimationCollector: stands in for a counter where none is on the screen: it slides in from the right, counts, and
// leaves.

#include "engine/ui/Controls.h"
#include "game/foundation/structures/ObjectPool.h"
#include "game/ui/screens/CanvasElement.h"

namespace ui {

class FlyAnimationCollector : public CanvasElement, public foundation::IPoolItem {
    COMPONENT(FlyAnimationCollector, CanvasElement)

public:
    // Made at run time: the currency that it shows. Empty once it leaves.
    std::string id;

    engine::Tween& Open(std::string newId, engine::Ref<engine::Sprite> itemIcon,
                        engine::Ref<engine::Sprite> destinationIcon, std::string count);
    engine::Tween& Counter(int start, int end, float seconds);
    void StopCounter();
    engine::Tween& Close();

    // Where the icons land.
    engine::SceneObject& GetTargetRect() const { return _itemIcon->GetObject(); }

    void InitializePoolItem() override { OpenCanvas(); }
    void Restore() override { CloseCanvas(); }

    engine::Ref<engine::Image> _itemIcon;
    engine::Ref<engine::Image> _destinationIcon;
    engine::Ref<engine::Label> _itemCount;
    FIELDS(_itemIcon, _destinationIcon, _itemCount)
};

// The template "UI/FlyAnimationCollector".
void BuildFlyAnimationCollector(engine::SceneObject& root);

} // namespace ui
