#pragma once
// InGameUpdate: looks for a newer version while the game starts, for five seconds at most. InGameReviewManager: asks
// for a review when the menu thinks that the player likes the game. Both need a store: see StoreService.h.

#include "engine/scene/Component.h"

namespace services {

class InGameUpdate : public engine::Component {
    COMPONENT(InGameUpdate, Component)

public:
    static constexpr float UpdateInfoTimeoutSeconds = 5.0f;

    engine::Routine CheckForUpdate();

private:
    engine::Routine StartImmediateUpdate();
};

class InGameReviewManager : public engine::Component {
    COMPONENT(InGameReviewManager, Component)

public:
    static inline engine::Ref<InGameReviewManager> instance; // the first one

    static bool CanAsk();
    void RequestReviewCalling(); // only then

private:
    void WhenCreated();
    engine::Routine RequestReview();
};

} // namespace services
