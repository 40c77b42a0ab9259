#pragma once
// UIAnimationData: a request to show an amount flying to its counter, or from there to where it was spent.
//
//   flyAnimation->RaiseEvent({.id = "Cash", .startCount = 200, .endCount = 700, .orgin = &button.GetObject()});

#include "engine/core/Event.h"
#include "engine/scene/SceneObject.h"
#include "game/foundation/events/GameEventListener.h"

#include <cstdlib>
#include <string>

namespace ui {

struct UIAnimationData {
    std::string id = {}; // of the currency: "Cash", "Gems"
    // The balance before and after.
    int startCount = 0;
    int endCount = 0;
    engine::Ref<engine::SceneObject> orgin = {}; // where it was earned or spent
    engine::Event<> onStart = {};
    engine::Event<> onReach = {};    // as each icon lands
    engine::Event<> onReached = {};  // when the first one has landed
    engine::Event<> onComplete = {}; // when the last one has

    std::int64_t GetCount() const { return std::abs(static_cast<std::int64_t>(endCount) - startCount); }
    bool IsDept() const { return endCount < startCount; }

    bool operator==(const UIAnimationData&) const = default;
};

class FlyAnimationListener;

class FlyAnimationEventSO : public foundation::GenericGameEventSO<UIAnimationData> {
    DATA_ASSET(FlyAnimationEventSO, foundation::GenericGameEventSO<UIAnimationData>)

public:
    using Listener = FlyAnimationListener;
};

class FlyAnimationListener : public foundation::GenericGameEventListener<FlyAnimationEventSO, UIAnimationData> {
    using ListenerBase = foundation::GenericGameEventListener<FlyAnimationEventSO, UIAnimationData>;
    COMPONENT(FlyAnimationListener, ListenerBase)

public:
    void OnEventRaised(const UIAnimationData& request) override;

    FIELDS(gameEvent, response)
};

} // namespace ui
