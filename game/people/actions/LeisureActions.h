#pragma once
// What people do who only spend their time at a stand or a rest stop: they stroll about, talk on the phone, and eat.

#include "game/people/actions/PassengerAction.h"
#include "game/people/boarding/QueueResolver.h"
#include "game/people/places/SitPoint.h"

#include <deque>
#include <memory>

namespace people {

class FoodPoint;

// From one free place to the next, and rests at each. He comes back to none of the last 25.
class WanderAIAction : public PassengerAction {
    COMPONENT(WanderAIAction, PassengerAction)

public:
    bool StartAction(foundation::AIContext& context) override;
    void UpdateAction(foundation::AIContext& context) override;
    void StopAction(foundation::AIContext& context) override;

private:
    bool GoOn(foundation::AIContext& context);
    void GiveBackPlace();

    engine::Ref<WanderPoint> _currentWanderPoint;
    std::deque<engine::Ref<WanderPoint>> _history;
    float _rest = 0.0f; // seconds until he goes on
};

// Aside, until there is nothing left to say.
class UsingMobileAIAction : public PassengerAction {
    COMPONENT(UsingMobileAIAction, PassengerAction)

public:
    bool StartAction(foundation::AIContext& context) override;
    void UpdateAction(foundation::AIContext& context) override;
    void StopAction(foundation::AIContext& context) override;

private:
    void Talk(bool isOn);

    std::shared_ptr<CustomDestination> _aside;
    bool _usingMobile = false;
};

// At the nearest stall, until he isn't hungry any more.
class EatAIAction : public PassengerAction {
    COMPONENT(EatAIAction, PassengerAction)

public:
    void Initialize(foundation::AIContext& context) override;
    bool StartAction(foundation::AIContext& context) override;
    void UpdateAction(foundation::AIContext& context) override;
    void StopAction(foundation::AIContext& context) override;

private:
    void BeginEating();
    void EndEating();

    std::unique_ptr<QueueResolver> _queueResolver;
    engine::Ref<FoodPoint> _foodPoint;
    engine::Ref<engine::SceneObject> _currentFood; // in his hand
};

} // namespace people
